namespace VelkGame;

// The addresses of the login site.
public static partial class GateKeeper
{
    public static string DEVICE_LOGIN_URL => Address("hero/DeviceID");

    public static string getSiteDomainUpdate => "https://" + SITE_DOMAIN;

    /// <summary>Where the id of this device is kept: each site gives one of its own, which no other may learn.</summary>
    public static string DeviceIdKey { get; private set; } = PlayerPrefsKey.LocalDeviceId;

    /// <summary>Uses this host as the login site of all countries.</summary>
    public static void SetSite(string host)
    {
        DeviceIdKey = $"{PlayerPrefsKey.LocalDeviceId}@{host}";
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
