namespace VelkGame;

/// <summary>The login sites of the player's country. If one fails, the game uses the next.</summary>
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

    /// <summary>Returns the country code in lowercase, such as "us".</summary>
    public string GetCountryCode() => countryCode;

    /// <summary>Returns the current login site, or null if the country has none.</summary>
    public string? GetLoginURL() => loginURL.ElementAtOrDefault(loginIndex);

    /// <summary>Switches to the next login site and returns it. The last one is followed by the first.</summary>
    public string? GetNextLoginURL()
    {
        loginIndex++;
        if (loginIndex >= loginURL.Count) loginIndex = 0;
        return GetLoginURL();
    }

    /// <summary>Saves the country code. It takes effect when <see cref="InitNewCountry"/> is called.</summary>
    public void CacheCountryCode(string code) => App.Current.Store.SetString(PlayerPrefsKey.CountryCode, code);

    /// <summary>Loads the saved country code and switches to the country's first login site.</summary>
    public void InitNewCountry()
    {
        string defaultCountry = LocalizationManager.Instance.CurrentLanguage == "zh-CN" ? "cn" : DefaultCountry;
        string? savedCountry = App.Current.Store.GetString(PlayerPrefsKey.CountryCode);
        countryCode = string.IsNullOrEmpty(savedCountry) ? defaultCountry : savedCountry;
        Debug.Log("DataCenter.countryCode is: " + countryCode);

        loginURL = areaMap.GetValueOrDefault(countryCode) ?? areaMap.GetValueOrDefault(DefaultCountry) ?? [];
        loginIndex = 0;
    }
}

/// <summary>The login sites of this game.</summary>
public sealed class KrDataCenter() : DataCenter(new() { ["us"] = GateKeeper.SITE_DOMAIN_US, ["cn"] = GateKeeper.SITE_DOMAIN_CN })
{
    private static KrDataCenter? _instance;

    public static KrDataCenter Instance => _instance ??= new KrDataCenter();
}
