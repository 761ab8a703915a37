using System.Globalization;
using System.Net;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace VelkGame;

/// <summary>
/// A reply from the login site: a JSON object in which numbers can also be strings. Reading a required value throws a
/// <see cref="FormatException"/> if it's missing or invalid.
/// </summary>
internal sealed class SiteReply
{
    // Reject duplicate names when the reply is parsed. By default, they'd only cause an exception later, when a value is read.
    private static readonly JsonDocumentOptions NoDuplicates = new() { AllowDuplicateProperties = false };

    private readonly JsonObject _members;

    private SiteReply(JsonObject members) => _members = members;

    /// <summary>Parses the text of a reply. Returns null if it isn't a JSON object.</summary>
    public static SiteReply? Parse(string text)
    {
        try
        {
            JsonNode? root = JsonNode.Parse(text, documentOptions: NoDuplicates);
            return root is JsonObject members ? new SiteReply(members) : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>Whether the request was successful.</summary>
    public bool IsSuccess => GetText("error") == "";

    public string? GetText(string name) => _members[name]?.ToString();

    public string GetRequiredText(string name)
    {
        string? text = GetText(name);
        if (text == null || text.Any(char.IsControl)) throw new FormatException($"\"{name}\" is missing or not a single line");

        return text;
    }

    public int GetNumber(string name)
    {
        bool isNumber = int.TryParse(GetRequiredText(name), CultureInfo.InvariantCulture, out int number);
        return isNumber ? number : throw new FormatException($"\"{name}\" isn't a number");
    }

    /// <summary>Returns the value with this name, which must be an IP address.</summary>
    public string GetIPAddress(string name)
    {
        string text = GetRequiredText(name);
        return IPAddress.TryParse(text, out _) ? text : throw new FormatException($"\"{name}\" isn't an IP address");
    }

    public int GetPort(string name)
    {
        int port = GetNumber(name);
        bool isValid = port is > IPEndPoint.MinPort and <= IPEndPoint.MaxPort;
        return isValid ? port : throw new FormatException($"\"{name}\" isn't a port");
    }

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
    public SiteReply? GetObject(string name)
    {
        string? text = GetText(name)?.Trim();
        if (string.IsNullOrEmpty(text)) return null;

        return Parse(text) ?? throw new FormatException($"\"{name}\" isn't an object");
    }

    /// <summary>Returns the addresses of the game server, or null if there are none.</summary>
    public List<ProxyData>? GetProxies(string name)
    {
        string? text = GetText(name);
        if (string.IsNullOrEmpty(text)) return null;

        try
        {
            var options = new JsonNodeOptions { PropertyNameCaseInsensitive = true };
            if (JsonNode.Parse(text, options, NoDuplicates) is not JsonArray proxies)
                throw new FormatException($"\"{name}\" isn't a list");

            return
            [
                .. proxies.OfType<JsonObject>()
                    .Select(proxy => new ProxyData { Ip = $"{proxy["Ip"]}", Port = $"{proxy["Port"]}" }),
            ];
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            throw new FormatException($"\"{name}\" can't be read", e);
        }
    }
}
