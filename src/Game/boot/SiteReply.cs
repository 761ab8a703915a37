using System.Globalization;
using System.Net;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace VelkGame;

/// <summary>
/// A reply of the login site: a JSON object in which numbers can also be strings. Reading a required value throws a
/// <see cref="FormatException"/> if it's missing or invalid.
/// </summary>
internal sealed class SiteReply
{
    // Reject duplicate names when the reply is parsed. By default, they'd only cause an exception later, when a value is read.
    private static readonly JsonDocumentOptions NoDuplicates = new() { AllowDuplicateProperties = false };

    private readonly JsonObject _members;

    private SiteReply(JsonObject members) => _members = members;

    /// <summary>Returns null if the text isn't a JSON object.</summary>
    public static SiteReply? Parse(string text)
    {
        try { return JsonNode.Parse(text, documentOptions: NoDuplicates) is JsonObject members ? new SiteReply(members) : null; }
        catch (JsonException) { return null; }
    }

    /// <summary>Whether the request was successful.</summary>
    public bool IsSuccess => GetText("error") == "";

    public string? GetText(string name) => _members[name]?.ToString();

    public string GetRequiredText(string name) =>
        GetText(name) is { } text && !text.Any(char.IsControl)
            ? text : throw new FormatException($"\"{name}\" is missing or no single line");

    public int GetNumber(string name) =>
        int.TryParse(GetRequiredText(name), CultureInfo.InvariantCulture, out int number)
            ? number : throw new FormatException($"\"{name}\" is no number");

    /// <summary>Returns the IP address of a server.</summary>
    public string GetAddress(string name) =>
        IPAddress.TryParse(GetRequiredText(name), out _)
            ? GetRequiredText(name) : throw new FormatException($"\"{name}\" is no address");

    public int GetPort(string name) =>
        GetNumber(name) is > IPEndPoint.MinPort and <= IPEndPoint.MaxPort and int port
            ? port : throw new FormatException($"\"{name}\" is no port");

    /// <summary>Returns a size in bytes, or 0 if it's missing or invalid.</summary>
    public int GetSize(string name)
    {
        string text = GetText(name) ?? "";
        if (int.TryParse(text, CultureInfo.InvariantCulture, out int size)) return size;
        if (text != "") Debug.LogError($"\"{name}\" is in Wrong Format: {text}");
        return 0;
    }

    public bool GetFlag(string name) => GetText(name) == "1";

    /// <summary>Returns a nested object, which can also be a string with JSON. Returns null if it's missing or empty.</summary>
    public SiteReply? GetObject(string name) =>
        GetText(name)?.Trim() is not { Length: > 0 } text ? null
            : Parse(text) ?? throw new FormatException($"\"{name}\" is no object");

    /// <summary>Returns the addresses of the game server, or null if there are none.</summary>
    public List<ProxyData>? GetProxies(string name)
    {
        if (GetText(name) is not { } text) return null;
        try
        {
            return JsonNode.Parse(text, new JsonNodeOptions { PropertyNameCaseInsensitive = true }, NoDuplicates) is JsonArray list
                ? [.. list.OfType<JsonObject>().Select(way => new ProxyData { Ip = $"{way["Ip"]}", Port = $"{way["Port"]}" })]
                : throw new FormatException($"\"{name}\" is no list");
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            throw new FormatException($"\"{name}\" can't be read", e);
        }
    }
}
