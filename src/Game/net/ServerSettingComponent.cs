namespace VelkGame;

/// <summary>Where the game server is, and the session that the login site opened there. The session key is never logged.</summary>
public sealed class ServerSettingComponent
{
    public string? Address { get; set; }
    public int Port { get; set; }

    /// <summary>Other ways to the same server; null if the login offered none.</summary>
    public List<ProxyData>? ProxyList { get; set; }

    public string? ServerId { get; set; }

    /// <summary>The session key; its first 16 characters encrypt the requests.</summary>
    public string? SessionId { get; set; }

    /// <summary>The player's account number.</summary>
    public string? Uin { get; set; }

    public bool LogEnabled { get; set; }
}

/// <summary>One address of the game server.</summary>
public sealed record ProxyData(string Ip, string Port);
