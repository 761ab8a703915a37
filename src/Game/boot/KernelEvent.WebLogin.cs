namespace VelkGame;

// Processes the login site's reply.
public sealed partial class KernelEvent
{
    /// <summary>Longer error messages from the login site aren't shown to the player.</summary>
    private const int MaxErrorLength = 200;

    private const string ServerDownFlag = "ISSERVERDOWN";

    /// <summary>Why the last login failed, as text or as a text key.</summary>
    public string LoginProblem { get; private set; } = "";

    /// <summary>
    /// Opens the session described in the login site's reply. Unless the reply is complete and successful, the login has failed.
    /// </summary>
    public void notifyLoginResult(string reply)
    {
        SiteReply? site = SiteReply.Parse(reply);
        LoginProblem = GetLoginProblem(site);

        bool isAccepted = false, needUpdate = false;
        string? notice = null;
        int size = 0;
        if (site is { IsSuccess: true } && !site.GetFlag(ServerDownFlag))
        {
            try
            {
                ValidateReply(site);
                OpenSession(site);
                (needUpdate, notice, size) = ProcessUpdateData(site);
                isAccepted = true;
                TrackUtil.LogPixel(ComDef.Pixel_WebLoginSuccess);
            }
            catch (FormatException e)
            {
                Debug.LogError("The login site's reply is invalid: " + e.Message);
            }
        }
        onWebLogin?.Invoke(isAccepted, needUpdate, notice, size + GateKeeper.ApkSize);
    }

    /// <summary>Returns what to tell the player if the login fails.</summary>
    private static string GetLoginProblem(SiteReply? site)
    {
        // An unreadable reply doesn't come from the login site itself, but from a gateway in front of it.
        if (site == null) return Texts.StartLoginFailed;

        string? error = site.GetText("error");
        if (error == "") return site.GetFlag(ServerDownFlag) ? Texts.ServerIsUpdating : Texts.StartLoginRefused;
        if (LocalizationManager.Instance.HasKey(error)) return error!;
        if (error == null || error.Length > MaxErrorLength) return Texts.StartLoginRefused;

        return $"{Localize(Texts.StartLoginRefused)}\n{Markup.Escape(error)}";
    }

    /// <summary>
    /// Throws a <see cref="FormatException"/> if a required value is missing or invalid. Called before any value is applied, so
    /// that an invalid reply doesn't change anything.
    /// </summary>
    private static void ValidateReply(SiteReply site)
    {
        foreach (string name in (string[])["sessionKey", "uin", "serverId", "deviceID", "uuid", "ISAUON", "ISLOGON"])
            site.GetRequiredText(name);
        foreach (string name in (string[])["userId", "newbie", "ISDELJSON"])
            site.GetNumber(name);
        site.GetIPAddress("serverIP");
        site.GetPort("serverPort");
        site.GetProxies("game_server_arr");

        SiteReply? parameters = site.GetObject("paramSet");
        if (parameters == null) throw new FormatException("\"paramSet\" is empty");
        parameters.GetObject("updateInfo");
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
        session.LogEnabled = site.GetFlag("ISLOGON");
        Logger.Enable = session.LogEnabled;
        PlayerContext.UserBase.UserID = site.GetNumber("userId");

        GateKeeper.DeviceID = site.GetRequiredText("deviceID");
        GateKeeper.LoginUUID = site.GetRequiredText("uuid");
        GateKeeper.autoUpdateEnabled = site.GetFlag("ISAUON");
        GateKeeper.IsNewbie = site.GetNumber("newbie") == 1;
        GateKeeper.NeedWebSetName |= site.GetFlag("setPlayerName");
        // If these values are missing, the previous ones remain.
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
        GateKeeper.SwitchLoginSite(center.GetLoginURL());
    }
}
