namespace VelkGame;

// The login site's URLs and data for updates and linked accounts.
public static partial class GateKeeper
{
    private const string AccountRoute = "hero/GameCenter/";

    public static string GAMECENTER_LOGIN_CHECK_URL => GetUrlWithClientInfo(AccountRoute + "CheckLink");
    public static string GAMECENTER_BING_NEW_URL => GetUrlWithClientInfo(AccountRoute + "LinkNew");
    public static string AMAZON_GOOGLE_ACCOUNT_LOGIN_URL => GetRouteUrl("hero/Google");
    public static string GAMECENTER_LOGIN_CHECK_FACEBOOK_URL => GetUrlWithClientInfo(AccountRoute + "checklinkfb");
    public static string GAMECENTER_FACEBOOK_LINK_URL => GetUrlWithClientInfo(AccountRoute + "linkfb");
    public static string GAMECENTER_FACEBOOK_UNLINK_URL => GetUrlWithClientInfo(AccountRoute + "unlinkfb");
    public static string GAMECENTER_UNLINK_URL => GetUrlWithClientInfo(AccountRoute + "unlink");
    public static string GAMECENTER_LOGIN_CHECK_TOVARIN_URL => GetUrlWithClientInfo(AccountRoute + "checklink3");
    public static string GAMECENTER_TOVARIN_LINK_URL => GetUrlWithClientInfo(AccountRoute + "link3");
    public static string GAMECENTER_TOVARIN_UNLINK_URL => GetUrlWithClientInfo(AccountRoute + "unlink3");
    public static string ANDROID_PUSH_TOKEN_URL => GetUrlWithClientInfo("hero/Account/activegcm");
    public static string IOS_PUSH_TOKEN_URL => GetUrlWithClientInfo("hero/Account/activeios");
    public static string RESTART_URL => GetUrlWithClientInfo("hero/Account/ReStart");

    /// <summary>URL of the file list for the updater.</summary>
    public static string CHECK_VERSION_URL => GetRouteUrl("Updatelist") + getExtraUrl(noVersion: true);

    /// <summary>URL parameters that identify the client to the updater.</summary>
    public static string getPixelParam =>
        $"&hd={APP_HD_VALUE}&appVersion={AppVersion}&obbVersion={ObbVersion}&channel={Channel}&uuid={VisitorId}";

    public static string PushToken { get; set; } = "";

    /// <summary>Whether the login site has enabled automatic updates.</summary>
    public static bool autoUpdateEnabled { get; set; }

    /// <summary>Total size of the optional game data, in bytes.</summary>
    public static int OptionalSize { get; set; }

    public static bool ConfirmBgDownload { get; set; }

    /// <summary>Whether the application itself has to be updated.</summary>
    public static bool NeedBinaryUpdate { get; set; }

    // The new application package that the login site offers.
    public static string ApkDownloadUrl { get; set; } = "";
    public static string ApkVersion { get; set; } = "";
    public static string ApkMd5 { get; set; } = "";
    public static int ApkSize { get; set; }
}
