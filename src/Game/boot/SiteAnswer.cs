using System.Globalization;
using System.Net;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace VelkGame;

/// <summary>
/// What the login site answers: one JSON object, in which numbers may also come as texts. Reading a member that must be there and
/// isn't, or isn't what it should be, throws a <see cref="FormatException"/>.
/// </summary>
internal sealed class SiteAnswer
{
    // A member that comes twice would be found only when somebody reads it.
    private static readonly JsonDocumentOptions Once = new() { AllowDuplicateProperties = false };

    private readonly JsonObject _members;

    private SiteAnswer(JsonObject members) => _members = members;

    /// <summary>Null for anything that is no JSON object.</summary>
    public static SiteAnswer? Read(string text)
    {
        try { return JsonNode.Parse(text, documentOptions: Once) is JsonObject members ? new SiteAnswer(members) : null; }
        catch (JsonException) { return null; }
    }

    /// <summary>The site did what it was asked for.</summary>
    public bool Success => Text("error") == "";

    public string? Text(string name) => _members[name]?.ToString();

    public string Needed(string name) =>
        Text(name) is { } text && !text.Any(char.IsControl)
            ? text : throw new FormatException($"\"{name}\" is missing or no single line");

    public int Number(string name) =>
        int.TryParse(Needed(name), CultureInfo.InvariantCulture, out int number)
            ? number : throw new FormatException($"\"{name}\" is no number");

    /// <summary>The numeric address of a server.</summary>
    public string Address(string name) =>
        IPAddress.TryParse(Needed(name), out _) ? Needed(name) : throw new FormatException($"\"{name}\" is no address");

    public int Port(string name) =>
        Number(name) is > IPEndPoint.MinPort and <= IPEndPoint.MaxPort and int port
            ? port : throw new FormatException($"\"{name}\" is no port");

    /// <summary>Bytes of something; 0 if the site doesn't say or says nonsense.</summary>
    public int Size(string name)
    {
        string text = Text(name) ?? "";
        if (int.TryParse(text, CultureInfo.InvariantCulture, out int size)) return size;
        if (text != "") Debug.LogError($"\"{name}\" is in Wrong Format: {text}");
        return 0;
    }

    public bool Flag(string name) => Text(name) == "1";

    /// <summary>An object inside this one, as itself or as a text. Null if it is absent or empty.</summary>
    public SiteAnswer? Inner(string name) =>
        Text(name)?.Trim() is not { Length: > 0 } text ? null
            : Read(text) ?? throw new FormatException($"\"{name}\" is no object");

    /// <summary>The ways to the game server; null if the site doesn't name any.</summary>
    public List<ProxyData>? Proxies(string name)
    {
        if (Text(name) is not { } text) return null;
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
