namespace VelkGame;

// The addresses of the login site.
public static partial class GateKeeper
{
    private const string Accounts = "hero/GameCenter/";

    public static string DEVICE_LOGIN_URL => Address("hero/DeviceID");
    public static string GAMECENTER_LOGIN_CHECK_URL => Address(Accounts + "CheckLink");
    public static string GAMECENTER_BING_NEW_URL => Address(Accounts + "LinkNew");
    public static string AMAZON_GOOGLE_ACCOUNT_LOGIN_URL => Route("hero/Google");
    public static string GAMECENTER_LOGIN_CHECK_FACEBOOK_URL => Address(Accounts + "checklinkfb");
    public static string GAMECENTER_FACEBOOK_LINK_URL => Address(Accounts + "linkfb");
    public static string GAMECENTER_FACEBOOK_UNLINK_URL => Address(Accounts + "unlinkfb");
    public static string GAMECENTER_UNLINK_URL => Address(Accounts + "unlink");
    public static string GAMECENTER_LOGIN_CHECK_TOVARIN_URL => Address(Accounts + "checklink3");
    public static string GAMECENTER_TOVARIN_LINK_URL => Address(Accounts + "link3");
    public static string GAMECENTER_TOVARIN_UNLINK_URL => Address(Accounts + "unlink3");
    public static string ANDROID_PUSH_TOKEN_URL => Address("hero/Account/activegcm");
    public static string IOS_PUSH_TOKEN_URL => Address("hero/Account/activeios");
    public static string RESTART_URL => Address("hero/Account/ReStart");

    /// <summary>Where the updater finds its list.</summary>
    public static string CHECK_VERSION_URL => Route("Updatelist") + getExtraUrl(noVersion: true);

    public static string getSiteDomainUpdate => "https://" + SITE_DOMAIN;

    /// <summary>Tells the updater who asks.</summary>
    public static string getPixelParam =>
        $"&hd={APP_HD_VALUE}&appVersion={AppVersion}&obbVersion={ObbVersion}&channel={Channel}&uuid={Visitor}";

    /// <summary>Makes one host the login site of all countries.</summary>
    public static void UseSite(string host)
    {
        foreach (List<string> sites in new[] { SITE_DOMAIN_US, SITE_DOMAIN_CN })
        {
            sites.Clear();
            sites.Add(host);
        }
    }

    /// <summary>Turns to another login site, with the updater. Without one, the present site stays.</summary>
    public static void MoveTo(string? site)
    {
        if (site == null) return;
        SITE_DOMAIN = site;
        PlatformTools.Updater.Create(CHECK_VERSION_URL, getPixelParam);
    }

    /// <summary>What every address of the site ends with.</summary>
    public static string getExtraUrl(bool noVersion) =>
        $"&ct=2&APP_HD={APP_HD_VALUE}{(noVersion ? "" : "&client_version=" + GAME_VERSION)}" +
        $"&device_type={PlatformTools.PlatformName}&game_language={LocalizationManager.Instance.CurrentLanguage}";

    private static string Address(string route) => Route(route) + getExtraUrl(noVersion: false);

    private static string Route(string route) => $"{getSiteDomainUpdate}/index.php?r={route}";
}
