namespace VelkGame;

/// <summary>The session that the login site opened: where the game server is, and who the player is there.</summary>
public class ServerSettingComponent
{
    /// <summary>A numeric address. Together with <see cref="Port"/> it follows the proxy in use.</summary>
    public string? Address { get; set; }
    public int Port { get; set; }
    public List<ProxyData>? ProxyList { get; set; }

    public string? ServerId { get; set; }

    /// <summary>The session key. It opens the connection and enciphers the messages, so it is never logged.</summary>
    public string? SessionId { get; set; }

    /// <summary>The player's account number.</summary>
    public string? Uin { get; set; }

    public bool LogEnabled { get; set; }
    public bool OffLine { get; set; }
    public bool isHDDisplay;
    public bool EditorWebLogin = true;

    public bool IsHDDisplay() => isHDDisplay;

    public void Clear()
    {
        Debug.Log("Clear server settings");
        Uin = "";
        SessionId = "";
    }
}

/// <summary>One way to the game server.</summary>
public class ProxyData
{
    public string Ip { get; set; } = "";
    public string Port { get; set; } = "";
}
