namespace VelkGame;

// What the login site says of this client.
public static partial class GateKeeper
{
    /// <summary>The site's id for this device.</summary>
    public static string DeviceID { get; set; } = "";

    /// <summary>The site's id for this login; goes with requests about linked accounts.</summary>
    public static string LoginUUID { get; set; } = "";

    public static bool IsNewbie { get; set; }
    public static bool NeedWebSetName { get; set; }
    public static bool PreSelectGameRoom { get; set; } = true;

    /// <summary>The player is still in the tutorial, so the optional files are fetched later.</summary>
    public static bool InGuide { get; set; }
}
