using System.Globalization;
using System.Net;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace VelkGame;

/// <summary>
/// What the login site answers: one JSON object, in which numbers may also come as texts. Reading a member that must be there and
/// isn't, or isn't what it should be, throws a <see cref="FormatException"/>.
/// </summary>
internal sealed class SiteReply
{
    // A member that comes twice would be found only when somebody reads it.
    private static readonly JsonDocumentOptions Once = new() { AllowDuplicateProperties = false };

    private readonly JsonObject _members;

    private SiteReply(JsonObject members) => _members = members;

    /// <summary>Null for anything that is no JSON object.</summary>
    public static SiteReply? Read(string text)
    {
        try { return JsonNode.Parse(text, documentOptions: Once) is JsonObject members ? new SiteReply(members) : null; }
        catch (JsonException) { return null; }
    }

    /// <summary>The site did what it was asked for.</summary>
    public bool IsSuccess => GetText("error") == "";

    public string? GetText(string name) => _members[name]?.ToString();

    public string GetRequiredText(string name) =>
        GetText(name) is { } text && !text.Any(char.IsControl)
            ? text : throw new FormatException($"\"{name}\" is missing or no single line");

    public int GetNumber(string name) =>
        int.TryParse(GetRequiredText(name), CultureInfo.InvariantCulture, out int number)
            ? number : throw new FormatException($"\"{name}\" is no number");

    /// <summary>The numeric address of a server.</summary>
    public string GetAddress(string name) =>
        IPAddress.TryParse(GetRequiredText(name), out _)
            ? GetRequiredText(name) : throw new FormatException($"\"{name}\" is no address");

    public int GetPort(string name) =>
        GetNumber(name) is > IPEndPoint.MinPort and <= IPEndPoint.MaxPort and int port
            ? port : throw new FormatException($"\"{name}\" is no port");

    /// <summary>Bytes of something; 0 if the site doesn't say or says nonsense.</summary>
    public int GetSize(string name)
    {
        string text = GetText(name) ?? "";
        if (int.TryParse(text, CultureInfo.InvariantCulture, out int size)) return size;
        if (text != "") Debug.LogError($"\"{name}\" is in Wrong Format: {text}");
        return 0;
    }

    public bool GetFlag(string name) => GetText(name) == "1";

    /// <summary>An object inside this one, as itself or as a text. Null if it is absent or empty.</summary>
    public SiteReply? GetObject(string name) =>
        GetText(name)?.Trim() is not { Length: > 0 } text ? null
            : Read(text) ?? throw new FormatException($"\"{name}\" is no object");

    /// <summary>The ways to the game server; null if the site doesn't name any.</summary>
    public List<ProxyData>? GetProxies(string name)
    {
        if (GetText(name) is not { } text) return null;
        try
        {
            return JsonNode.Parse(text, new JsonNodeOptions { PropertyNameCaseInsensitive = true }, Once) is JsonArray list
                ? [.. list.OfType<JsonObject>().Select(way => new ProxyData { Ip = $"{way["Ip"]}", Port = $"{way["Port"]}" })]
                : throw new FormatException($"\"{name}\" is no list");
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            throw new FormatException($"\"{name}\" can't be read", e);
        }
    }
}
