namespace VelkGame;

// What the login site says of this client.
public static partial class GateKeeper
{
    /// <summary>The site's id for this device.</summary>
    public static string DeviceID { get; set; } = "";

    /// <summary>The site's id for this login; goes with requests about linked accounts.</summary>
    public static string LoginUUID { get; set; } = "";

    /// <summary>New game data may be fetched without asking.</summary>
    public static bool autoUpdateEnabled { get; set; }

    public static bool IsNewbie { get; set; }
    public static bool NeedWebSetName { get; set; }
    public static bool PreSelectGameRoom { get; set; } = true;

    /// <summary>The player is still in the tutorial, so the optional files are fetched later.</summary>
    public static bool InGuide { get; set; }

    /// <summary>Bytes of the optional files.</summary>
    public static int OptionalSize { get; set; }

    public static bool ConfirmBgDownload { get; set; }

    /// <summary>The application itself must be replaced.</summary>
    public static bool NeedBinaryUpdate { get; set; }

    // The new application package that the site offers.
    public static string ApkDownloadUrl { get; set; } = "";
    public static string ApkVersion { get; set; } = "";
    public static string ApkMd5 { get; set; } = "";
    public static int ApkSize { get; set; }
}
