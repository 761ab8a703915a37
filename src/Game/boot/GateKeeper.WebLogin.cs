namespace VelkGame;

// Data from the login site's reply.
public static partial class GateKeeper
{
    /// <summary>The ID that the login site has assigned to this device.</summary>
    public static string DeviceID { get; set; } = "";

    /// <summary>The ID of this login, which is sent with requests about linked accounts.</summary>
    public static string LoginUUID { get; set; } = "";

    public static bool IsNewbie { get; set; }
    public static bool NeedWebSetName { get; set; }
    public static bool PreSelectGameRoom { get; set; } = true;

    /// <summary>Whether the player is still in the tutorial.</summary>
    public static bool InGuide { get; set; }
}
