using System.Globalization;

namespace VelkGame;

/// <summary>The versions of the client and its data, how it was built, and the addresses of its web services.</summary>
public static partial class GateKeeper
{
    /// <summary>The default login site. Some countries may use a different one.</summary>
    private const string DefaultSite = "login.velkgame.example";

    /// <summary>Host name of the current login site.</summary>
    public static string SITE_DOMAIN { get; set; } = DefaultSite;

    // Each country's login sites, in the order in which they're tried.
    public static List<string> SITE_DOMAIN_US { get; } = [DefaultSite];
    public static List<string> SITE_DOMAIN_CN { get; } = [DefaultSite];

    /// <summary>
    /// Name of the client's build, in three parts separated by underscores. The last part is "v" and the version.
    /// </summary>
    public static string CS_DLL_VERSION { get; } = "velk_desktop_v" + PlatformTools.Version;

    /// <summary>The text that was passed to <see cref="ReadAppParam"/>.</summary>
    public static string savedAppParam { get; private set; } = "";

    /// <summary>Version of the application: three numbers separated by dots.</summary>
    public static string AppVersion { get; set; } = "";

    /// <summary><see cref="AppVersion"/> as one number, or 0 if it has fewer than three parts.</summary>
    public static int AppVersionNumber { get; private set; }

    /// <summary>Version of the data that's included with the application.</summary>
    public static int ObbVersion { get; private set; }

    /// <summary>Version of the installed game data. It's empty until <see cref="GAME_VERSION"/> is read.</summary>
    public static string GameVersion { get; set; } = "";

    public static int APP_HD_VALUE { get; set; }

    /// <summary>Whether this is the small client, which downloads the rest of the game later.</summary>
    public static bool Is50mClient { get; private set; } = true;
    public static bool IsAmazonApp { get; private set; }
    public static bool IsWithCG { get; private set; }
    public static bool IS_CHINA_VERSION { get; private set; }
    public static string Channel { get; private set; } = "";
    public static string PixelUUID { get; private set; } = "";

    /// <summary>ID for web statistics: the one from the platform or, if there's none, the device's own.</summary>
    public static string VisitorId => PixelUUID != "" ? PixelUUID : GameUtil.GenerateUuid();

    /// <summary>Version of the installed game data, according to the updater.</summary>
    public static string GAME_VERSION
    {
        get
        {
            if (GameVersion == "") GameVersion = PlatformTools.Updater.ClientVersion;
            return GameVersion;
        }
    }

    public static int GAME_HD => APP_HD_VALUE;
    public static bool IsAlpha => false;
    public static bool IsBeta => false;

    public static void ClearGameVersion() => GameVersion = "";

    /// <summary>Reads the platform's parameters: key=value pairs, separated by ampersands. Unknown keys are ignored.</summary>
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
                case "obbVersion": ObbVersion = ParseNumber(value); break;
                case "PixelUUID": PixelUUID = value; break;
                case "isHD": APP_HD_VALUE = ParseNumber(value); break;
                case "appVersion":
                    AppVersion = value;
                    AppVersionNumber = GetVersionNumber(value);
                    break;
                case "Channel":
                    Channel = value;
                    // This channel also marks the Chinese version.
                    IS_CHINA_VERSION |= value == "audit";
                    break;
            }
        }
        Debug.Log($"App parameters: {text}, pixel id: {PixelUUID}");
    }

    /// <summary>Returns whether a version is newer than another one.</summary>
    /// <param name="length">
    /// Number of parts to compare. If a version has fewer or invalid parts, or if the versions have different numbers of parts,
    /// the result is false.
    /// </param>
    public static bool IsNewVersion(string newVer, string oldVer, int length)
    {
        string[] newParts = newVer.Split('.');
        string[] oldParts = oldVer.Split('.');
        if (newParts.Length != oldParts.Length || newParts.Length < length) return false;

        // The first difference decides which version is newer. Check the remaining parts anyway, because all of them must be
        // numbers.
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

    private static int GetVersionNumber(string version)
    {
        if (version.Split('.') is not [var major, var minor, var patch, ..]) return 0;

        return ParseNumber(major) * 1_000_000 + ParseNumber(minor) * 1_000 + ParseNumber(patch);
    }

    private static int ParseNumber(string text) =>
        short.TryParse(text, CultureInfo.InvariantCulture, out short number) ? number : 0;
}
