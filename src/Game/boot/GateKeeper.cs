using System.Globalization;

namespace VelkGame;

/// <summary>What the client knows of its web side and of its own versions.</summary>
public static partial class GateKeeper
{
    /// <summary>The build's own login site; players elsewhere may be sent to another one.</summary>
    private const string DefaultSite = "login.velkgame.example";

    /// <summary>Host name of the login site in use. All addresses below lie on it.</summary>
    public static string SITE_DOMAIN { get; set; } = DefaultSite;

    // The login sites of a country, in the order in which they are tried.
    public static List<string> SITE_DOMAIN_US { get; } = [DefaultSite];
    public static List<string> SITE_DOMAIN_CN { get; } = [DefaultSite];

    /// <summary>Names the build of the client's code: three parts, the last one "v" and the version.</summary>
    public static string CS_DLL_VERSION { get; } = "velk_desktop_v" + PlatformTools.Version;

    /// <summary>How this program was built and delivered, as the platform said it.</summary>
    public static string savedAppParam { get; private set; } = "";

    /// <summary>Version of the application: three numbers separated by dots.</summary>
    public static string AppVersion { get; set; } = "";

    /// <summary>The same as one number; 0 for a version with fewer parts.</summary>
    public static int AppVersionNumber { get; private set; }

    /// <summary>Version of the data that came with the application.</summary>
    public static int ObbVersion { get; private set; }

    /// <summary>Version of the installed game data; empty until it is asked for.</summary>
    public static string GameVersion { get; set; } = "";

    public static int APP_HD_VALUE { get; set; }

    /// <summary>This client came small and fetches the rest of the game while it runs.</summary>
    public static bool Is50mClient { get; private set; } = true;
    public static bool IsAmazonApp { get; private set; }
    public static bool IsWithCG { get; private set; }
    public static bool IS_CHINA_VERSION { get; private set; }
    public static string Channel { get; private set; } = "";
    public static string PixelUUID { get; private set; } = "";

    /// <summary>ID for the web statistics: from the platform, or else from this device.</summary>
    public static string VisitorId => PixelUUID != "" ? PixelUUID : GameUtil.GenerateUuid();

    /// <summary>The version of the installed game data, as the updater reads it.</summary>
    public static string GAME_VERSION => GameVersion != "" ? GameVersion : GameVersion = PlatformTools.Updater.ClientVersion;
    public static int GAME_HD => APP_HD_VALUE;
    public static bool IsAlpha => false;
    public static bool IsBeta => false;

    public static void ClearGameVersion() => GameVersion = "";

    /// <summary>Takes over the platform's key=value items, joined by ampersands. What has no known key is skipped.</summary>
    public static void ReadAppParam(string text)
    {
        savedAppParam = text;
        foreach (string item in text.Split('&'))
        {
            if (item.Split('=') is not [var key, var value, ..]) continue;
            switch (key)
            {
                case "is50mClient": Is50mClient = value == "1"; break;
                case "isAmazonApp": IsAmazonApp = value == "1"; break;
                case "isWithCG": IsWithCG = value == "1"; break;
                case "appVersion": (AppVersion, AppVersionNumber) = (value, NumberOf(value)); break;
                case "obbVersion": ObbVersion = Number(value); break;
                case "PixelUUID": PixelUUID = value; break;
                case "Channel": (Channel, IS_CHINA_VERSION) = (value, IS_CHINA_VERSION || value == "audit"); break;
                case "isHD": APP_HD_VALUE = Number(value); break;
            }
        }
        Debug.Log($"App parameters: {text}, pixel id: {PixelUUID}");
    }

    /// <summary>
    /// Whether the first <paramref name="length"/> parts of a version are newer. Versions with different numbers of parts,
    /// too few parts or parts that are no numbers can't be compared and never are.
    /// </summary>
    public static bool IsNewVersion(string newVer, string oldVer, int length)
    {
        string[] newParts = newVer.Split('.'), oldParts = oldVer.Split('.');
        if (newParts.Length != oldParts.Length || newParts.Length < length) return false;
        int order = 0;
        for (int i = 0; i < length; i++)
        {
            if (!int.TryParse(newParts[i], CultureInfo.InvariantCulture, out int newPart) ||
                !int.TryParse(oldParts[i], CultureInfo.InvariantCulture, out int oldPart))
            {
                Debug.LogError($"Versions \"{newVer}\" and \"{oldVer}\" can't be compared");
                return false;
            }
            if (order == 0) order = newPart.CompareTo(oldPart);
        }
        return order > 0;
    }

    private static int NumberOf(string version) =>
        version.Split('.') is [var a, var b, var c, ..] ? Number(a) * 1_000_000 + Number(b) * 1_000 + Number(c) : 0;

    private static int Number(string text) => short.TryParse(text, CultureInfo.InvariantCulture, out short number) ? number : 0;
}
