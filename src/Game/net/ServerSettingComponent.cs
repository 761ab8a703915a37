namespace VelkGame;

/// <summary>The session that the login site has opened: the address of the game server, and the player's account.</summary>
public class ServerSettingComponent
{
    /// <summary>IP address of the game server or of the current proxy.</summary>
    public string? Address { get; set; }
    public int Port { get; set; }
    public List<ProxyData>? ProxyList { get; set; }

    public string? ServerId { get; set; }

    /// <summary>The session key, which also encrypts the messages. It must never be logged.</summary>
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

/// <summary>The address of a proxy for the game server.</summary>
public class ProxyData
{
    public string Ip { get; set; } = "";
    public string Port { get; set; } = "";
}
