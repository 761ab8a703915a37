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
        if (SiteReply.Parse(answer) is { } site)
        {
            LoginTrouble = Texts.StartLoginRefused;
            string? error = site.GetText("error");
            if (error == "" && site.GetFlag("ISSERVERDOWN")) LoginTrouble = "KEY.31069";
            else if (error != "" && LocalizationManager.Instance.HasKey(error)) LoginTrouble = error!;
            else if (error is { Length: > 0 and <= LongestReason })
                LoginTrouble = $"{Localize(Texts.StartLoginRefused)}\n{Markup.Escape(error)}";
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
    private static void Check(SiteReply site)
    {
        foreach (string text in (string[])["sessionKey", "uin", "serverId", "deviceID", "uuid", "ISAUON", "ISLOGON"])
            site.GetRequiredText(text);
        foreach (string number in (string[])["userId", "newbie", "ISDELJSON"]) site.GetNumber(number);
        site.GetAddress("serverIP");
        site.GetPort("serverPort");
        site.GetProxies("game_server_arr");
        if (site.GetObject("paramSet") is not { } all) throw new FormatException("\"paramSet\" is empty");
        all.GetObject("updateInfo");
    }

    private static void OpenSession(SiteReply site)
    {
        ServerSettingComponent session = PlayerContext.ServerSetting;
        session.Uin = site.GetRequiredText("uin");
        session.SessionId = site.GetRequiredText("sessionKey");
        session.ServerId = site.GetRequiredText("serverId");
        session.Address = site.GetRequiredText("serverIP");
        session.Port = site.GetNumber("serverPort");
        session.ProxyList = site.GetProxies("game_server_arr") ?? session.ProxyList;
        session.LogEnabled = Logger.Enable = site.GetFlag("ISLOGON");
        PlayerContext.UserBase.UserID = site.GetNumber("userId");

        GateKeeper.DeviceID = site.GetRequiredText("deviceID");
        GateKeeper.LoginUUID = site.GetRequiredText("uuid");
        GateKeeper.autoUpdateEnabled = site.GetFlag("ISAUON");
        GateKeeper.IsNewbie = site.GetNumber("newbie") == 1;
        GateKeeper.NeedWebSetName |= site.GetFlag("setPlayerName");
        if (site.GetText("pre_select_room") is { } room) GateKeeper.PreSelectGameRoom = room != "0";
        if (site.GetText("in_guide") != null) GateKeeper.InGuide = site.GetFlag("in_guide");
        ReadAccounts(site);
    }

    private static void MoveTo(string country)
    {
        KrDataCenter center = KrDataCenter.Instance;
        if (country == "" || country == center.GetCountryCode()) return;
        center.CacheCountryCode(country);
        center.InitNewCountry();
        GateKeeper.MoveTo(center.GetLoginURL());
    }
}
