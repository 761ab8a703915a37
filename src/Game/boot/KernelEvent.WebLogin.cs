namespace VelkGame;

// Processes the login site's reply.
public sealed partial class KernelEvent
{
    /// <summary>Longer error messages from the login site aren't shown to the player.</summary>
    private const int MaxErrorLength = 200;

    /// <summary>Why the last login failed, as a text or the key of one.</summary>
    public string LoginProblem { get; private set; } = "";

    /// <summary>
    /// Opens the session described in the login site's reply. Unless the reply is complete and successful, the login has failed.
    /// </summary>
    public void notifyLoginResult(string answer)
    {
        bool accepted = false, needUpdate = false;
        string? notice = null;
        int size = 0;
        // If the reply isn't readable, it's from a gateway in front of the login site.
        LoginProblem = Texts.StartLoginFailed;
        if (SiteReply.Parse(answer) is { } site)
        {
            LoginProblem = Texts.StartLoginRefused;
            string? error = site.GetText("error");
            if (error == "" && site.GetFlag("ISSERVERDOWN")) LoginProblem = "KEY.31069";
            else if (error != "" && LocalizationManager.Instance.HasKey(error)) LoginProblem = error!;
            else if (error is { Length: > 0 and <= MaxErrorLength })
                LoginProblem = $"{Localize(Texts.StartLoginRefused)}\n{Markup.Escape(error)}";
            else if (error == "")
            {
                try
                {
                    CheckReply(site);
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

    /// <summary>
    /// Throws a <see cref="FormatException"/> if anything is missing or invalid, before the reply changes anything.
    /// </summary>
    private static void CheckReply(SiteReply site)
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

    private static void SwitchCountry(string country)
    {
        KrDataCenter center = KrDataCenter.Instance;
        if (country == "" || country == center.GetCountryCode()) return;
        center.CacheCountryCode(country);
        center.InitNewCountry();
        GateKeeper.MoveTo(center.GetLoginURL());
    }
}
