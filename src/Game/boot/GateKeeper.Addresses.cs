namespace VelkGame;

// The login site's URLs.
public static partial class GateKeeper
{
    public static string DEVICE_LOGIN_URL => GetUrlWithClientInfo("hero/DeviceID");

    public static string getSiteDomainUpdate => "https://" + SITE_DOMAIN;

    /// <summary>
    /// Name of the setting that stores this device's ID. Each login site assigns its own ID, which no other site may see.
    /// </summary>
    public static string DeviceIdKey { get; private set; } = PlayerPrefsKey.LocalDeviceId;

    /// <summary>Uses one host as the login site for all countries.</summary>
    public static void OverrideLoginSites(string host)
    {
        // The device has a different ID on this site, so save it under a different name.
        DeviceIdKey = $"{PlayerPrefsKey.LocalDeviceId}@{host}";
        foreach (List<string> sites in new[] { SITE_DOMAIN_US, SITE_DOMAIN_CN })
        {
            sites.Clear();
            sites.Add(host);
        }
    }

    /// <summary>Switches to a different login site, which the updater uses, too. Does nothing if the site is null.</summary>
    public static void SwitchLoginSite(string? site)
    {
        if (site == null) return;

        SITE_DOMAIN = site;
        PlatformTools.Updater.Create(CHECK_VERSION_URL, getPixelParam);
    }

    /// <summary>Returns the URL parameters that identify the client.</summary>
    public static string getExtraUrl(bool noVersion)
    {
        string version = noVersion ? "" : "&client_version=" + GAME_VERSION;
        return $"&ct=2&APP_HD={APP_HD_VALUE}{version}&device_type={PlatformTools.PlatformName}" +
            $"&game_language={LocalizationManager.Instance.CurrentLanguage}";
    }

    private static string GetUrlWithClientInfo(string route) => GetRouteUrl(route) + getExtraUrl(noVersion: false);

    private static string GetRouteUrl(string route) => $"{getSiteDomainUpdate}/index.php?r={route}";
}
