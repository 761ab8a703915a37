namespace VelkGame;

/// <summary>Knows the login sites of the player's country and goes from one to the next when a site fails.</summary>
public class DataCenter
{
    private const string DefaultCountry = "us";

    private string countryCode = DefaultCountry;
    private List<string> loginURL = [];
    private int loginIndex;

    protected DataCenter(Dictionary<string, List<string>> areaMap)
    {
        this.areaMap = areaMap;
        InitNewCountry();
    }

    protected Dictionary<string, List<string>> areaMap { get; }

    /// <summary>In lower case: "us", "cn" or what the login site said.</summary>
    public string GetCountryCode() => countryCode;

    /// <summary>The site in use; null if the country has none.</summary>
    public string? GetLoginURL() => loginURL.ElementAtOrDefault(loginIndex);

    /// <summary>Goes on to the next site, after the last one to the first.</summary>
    public string? GetNextLoginURL()
    {
        loginIndex = loginIndex + 1 < loginURL.Count ? loginIndex + 1 : 0;
        return GetLoginURL();
    }

    /// <summary>Remembers a country also for later starts.</summary>
    public void CacheCountryCode(string code) => App.Current.Store.SetString(PlayerPrefsKey.CountryCode, code);

    /// <summary>Reads the country again and begins with its first site.</summary>
    public void InitNewCountry()
    {
        string fallback = LocalizationManager.Instance.CurrentLanguage == "zh-CN" ? "cn" : DefaultCountry;
        countryCode = App.Current.Store.GetString(PlayerPrefsKey.CountryCode) is { Length: > 0 } known ? known : fallback;
        Debug.Log("DataCenter.countryCode is: " + countryCode);
        loginURL = areaMap.GetValueOrDefault(countryCode) ?? areaMap.GetValueOrDefault(DefaultCountry) ?? [];
        loginIndex = 0;
    }
}

/// <summary>The login sites that the client uses.</summary>
public sealed class KrDataCenter() : DataCenter(new() { ["us"] = GateKeeper.SITE_DOMAIN_US, ["cn"] = GateKeeper.SITE_DOMAIN_CN })
{
    private static KrDataCenter? _instance;

    public static KrDataCenter Instance => _instance ??= new KrDataCenter();
}
