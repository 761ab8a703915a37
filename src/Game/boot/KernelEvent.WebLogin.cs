namespace VelkGame;

// The login site's answer fills the session.
public sealed partial class KernelEvent
{
    /// <summary>The site's own words are told when they are no more than a few lines.</summary>
    private const int LongestReason = 200;

    /// <summary>Why the last login failed: a key of the texts, or words.</summary>
    public string LoginTrouble { get; private set; } = "";

    /// <summary>Takes over the session that the site opened. Anything but a whole successful answer is a failed login.</summary>
    public void notifyLoginResult(string answer)
    {
        bool accepted = false, needUpdate = false;
        string? notice = null;
        int size = 0;
        // What the site itself didn't write comes from a gateway before it.
        LoginTrouble = Texts.StartLoginFailed;
        if (SiteAnswer.Read(answer) is { } site)
        {
            LoginTrouble = Texts.StartLoginRefused;
            string? error = site.Text("error");
            if (error == "" && site.Flag("ISSERVERDOWN")) LoginTrouble = "KEY.31069";
            else if (error != "" && LocalizationManager.Instance.HasKey(error)) LoginTrouble = error!;
            else if (error is { Length: > 0 and <= LongestReason })
                LoginTrouble = $"{Words.Of(Texts.StartLoginRefused)}\n{Markup.Literal(error)}";
            else if (error == "")
            {
                try
                {
                    Check(site);
                    OpenSession(site);
                    (needUpdate, notice, size) = ReadUpdate(site);
                    accepted = true;
                    TrackUtil.LogPixel(ComDef.Pixel_WebLoginSuccess);
                }
                catch (FormatException e) { Debug.LogError("The login site's answer can't be used: " + e.Message); }
            }
        }
        onWebLogin?.Invoke(accepted, needUpdate, notice, size + GateKeeper.ApkSize);
    }

    /// <summary>Finds whatever is missing or unreadable, so that a broken answer changes nothing.</summary>
    private static void Check(SiteAnswer site)
    {
        foreach (string text in (string[])["sessionKey", "uin", "serverId", "deviceID", "uuid", "ISAUON", "ISLOGON"])
            site.Needed(text);
        foreach (string number in (string[])["userId", "newbie", "ISDELJSON"]) site.Number(number);
        site.Address("serverIP");
        site.Port("serverPort");
        site.Proxies("game_server_arr");
        if (site.Inner("paramSet") is not { } all) throw new FormatException("\"paramSet\" is empty");
        all.Inner("updateInfo");
    }

    private static void OpenSession(SiteAnswer site)
    {
        ServerSettingComponent session = PlayerContext.ServerSetting;
        session.Uin = site.Needed("uin");
        session.SessionId = site.Needed("sessionKey");
        session.ServerId = site.Needed("serverId");
        session.Address = site.Needed("serverIP");
        session.Port = site.Number("serverPort");
        session.ProxyList = site.Proxies("game_server_arr") ?? session.ProxyList;
        session.LogEnabled = Logger.Enable = site.Flag("ISLOGON");
        PlayerContext.UserBase.UserID = site.Number("userId");

        GateKeeper.DeviceID = site.Needed("deviceID");
        GateKeeper.LoginUUID = site.Needed("uuid");
        GateKeeper.autoUpdateEnabled = site.Flag("ISAUON");
        GateKeeper.IsNewbie = site.Number("newbie") == 1;
        GateKeeper.NeedWebSetName |= site.Flag("setPlayerName");
        if (site.Text("pre_select_room") is { } room) GateKeeper.PreSelectGameRoom = room != "0";
        if (site.Text("in_guide") != null) GateKeeper.InGuide = site.Flag("in_guide");
        ReadAccounts(site);
    }

    private static void MoveTo(string country)
    {
        KrDataCenter centre = KrDataCenter.Instance;
        if (country == "" || country == centre.GetCountryCode()) return;
        centre.CacheCountryCode(country);
        centre.InitNewCountry();
        GateKeeper.MoveTo(centre.GetLoginURL());
    }
}
