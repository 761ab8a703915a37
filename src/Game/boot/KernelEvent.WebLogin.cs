namespace VelkGame;

// The login site's answer fills the session.
public sealed partial class KernelEvent
{
    private const string UpdateFileNums = "updateFileNums";

    /// <summary>Why the last login failed: a key of the texts.</summary>
    public string LoginTrouble { get; private set; } = "";

    /// <summary>Takes over the session that the site opened. Anything but a whole successful answer is a failed login.</summary>
    public void notifyLoginResult(string answer)
    {
        bool accepted = false, needUpdate = false;
        string? notice = null;
        int size = 0;
        LoginTrouble = "StartLoginFailed";
        if (SiteAnswer.Read(answer) is { } site)
        {
            string? error = site.Text("error");
            if (error == "" && site.Flag("ISSERVERDOWN")) LoginTrouble = "KEY.31069";
            else if (error != "" && LocalizationManager.Instance.HasKey(error)) LoginTrouble = error!;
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

        PlayerContext player = PlayerContext.Instance;
        player.bindFacebookID = site.Text("facebookID") ?? player.bindFacebookID;
        if (site.Text("game_center_id") is { Length: > 0 } account) player.bindGoogleOrAppleID = account;
        player.TovarinAccount = SiteAnswer.Read(site.Text("third_bind") ?? "")?.Text("100") ?? player.TovarinAccount;
    }

    /// <summary>Finds out whether new game data must come first, and from where.</summary>
    private static (bool Need, string? Notice, int Size) ReadUpdate(SiteAnswer site)
    {
        SiteAnswer all = site.Inner("paramSet")!;
        bool need = false;
        string? notice = null;
        int size = 0;
        if (all.Inner("updateInfo") is { } update)
        {
            need = update.Text("needUpdate") != "0" || PlatformTools.Updater.HasMissingFiles;
            GateKeeper.NeedBinaryUpdate = need && update.Flag("binaryUpdate");
            if (need) notice = update.Text("update_notice");
            if (need && update.Text("latest_version") != null && update.Text("active_file_nums") is { } files)
            {
                size = update.Size("file_size");
                App.Current.Store.SetString(UpdateFileNums, files);
                App.Current.Store.Save();
            }
        }
        if (all.Text("user_country") is { } country) MoveTo(country.ToLowerInvariant());
        if (site.Number("ISDELJSON") is 1 or 2)
        {
            PlatformTools.Updater.DeleteJsonFile(site.Number("ISDELJSON"));
            need = true;
        }
        ReadPackage(site);
        ReadOptionalSize(site);
        return (need, notice, size);
    }

    private static void MoveTo(string country)
    {
        KrDataCenter centre = KrDataCenter.Instance;
        if (country == "" || country == centre.GetCountryCode()) return;
        centre.CacheCountryCode(country);
        centre.InitNewCountry();
        GateKeeper.MoveTo(centre.GetLoginURL());
    }

    private static void ReadPackage(SiteAnswer site)
    {
        GateKeeper.ApkDownloadUrl = site.Text("apkDownloadUrl") ?? "";
        GateKeeper.ApkVersion = site.Text("apkVersion") ?? "";
        GateKeeper.ApkMd5 = site.Text("apkMd5") ?? "";
        GateKeeper.ApkSize = site.Size("apkSize");
        if (GateKeeper.ApkDownloadUrl == "" || GateKeeper.ApkVersion == "") return;
        PlatformTools.Updater.Create(
            GateKeeper.CHECK_VERSION_URL + "&incoming_app_version=" + GateKeeper.ApkVersion, GateKeeper.getPixelParam);
    }

    /// <summary>The largest size ever heard counts: the site names less when part of the files are here.</summary>
    private static void ReadOptionalSize(SiteAnswer site)
    {
        if (site.Text("optional_file_size") == null) return;
        int size = site.Size("optional_file_size"), known = App.Current.Store.GetInt(PlayerPrefsKey.BgDoptional_file_size);
        if (size == 0) GateKeeper.OptionalSize = 0;
        else if (size <= known || size < GateKeeper.OptionalSize)
            GateKeeper.OptionalSize = Math.Max(GateKeeper.OptionalSize, known);
        else
        {
            GateKeeper.OptionalSize = size;
            App.Current.Store.SetInt(PlayerPrefsKey.BgDoptional_file_size, size);
            App.Current.Store.Save();
        }
    }
}
