namespace VelkGame;

// What the login site says about updates and linked accounts, and events of the platform's accounts.
public sealed partial class KernelEvent
{
    /// <summary>Called after each attempt to sign in to the platform's game account.</summary>
    public Action? OnGooglePlayLogin { get; set; }

    /// <param name="id">ID of the account; empty if the sign-in failed.</param>
    public void notifyGooglePlayLoginResult(string id)
    {
        PlayerContext.Instance.LoginGoogleOrAppleID = id;
        PlayerContext.Instance.SDKLogin = id != "";
        OnGooglePlayLogin?.Invoke();
    }

    public void OnAPNSTokenResult(string? token)
    {
        if (token != null) GateKeeper.PushToken = token.Replace(" ", "");
    }

    private static void ReadAccounts(SiteReply site)
    {
        PlayerContext player = PlayerContext.Instance;
        player.bindFacebookID = site.GetText("facebookID") ?? player.bindFacebookID;
        if (site.GetText("game_center_id") is { Length: > 0 } account) player.bindGoogleOrAppleID = account;
        player.TovarinAccount = SiteReply.Parse(site.GetText("third_bind") ?? "")?.GetText("100") ?? player.TovarinAccount;
    }

    /// <summary>
    /// Returns whether the game data must be updated first, what to tell the player, and the size of the download in bytes.
    /// </summary>
    private static (bool Need, string? Notice, int Size) ReadUpdate(SiteReply site)
    {
        SiteReply all = site.GetObject("paramSet")!;
        bool need = false;
        string? notice = null;
        int size = 0;
        if (all.GetObject("updateInfo") is { } update)
        {
            need = update.GetText("needUpdate") != "0" || PlatformTools.Updater.HasMissingFiles;
            GateKeeper.NeedBinaryUpdate = need && update.GetFlag("binaryUpdate");
            if (need) notice = update.GetText("update_notice");
            if (need && update.GetText("latest_version") != null && update.GetText("active_file_nums") is { } files)
            {
                size = update.GetSize("file_size");
                App.Current.Store.SetString(PlayerPrefsKey.UpdateFileNums, files);
                App.Current.Store.Save();
            }
        }
        if (all.GetText("user_country") is { } country) SwitchCountry(country.ToLowerInvariant());
        if (site.GetNumber("ISDELJSON") is 1 or 2)
        {
            PlatformTools.Updater.DeleteJsonFile(site.GetNumber("ISDELJSON"));
            need = true;
        }
        ReadPackage(site);
        ReadOptionalSize(site);
        return (need, notice, size);
    }

    private static void ReadPackage(SiteReply site)
    {
        GateKeeper.ApkDownloadUrl = site.GetText("apkDownloadUrl") ?? "";
        GateKeeper.ApkVersion = site.GetText("apkVersion") ?? "";
        GateKeeper.ApkMd5 = site.GetText("apkMd5") ?? "";
        GateKeeper.ApkSize = site.GetSize("apkSize");
        if (GateKeeper.ApkDownloadUrl == "" || GateKeeper.ApkVersion == "") return;
        PlatformTools.Updater.Create(
            GateKeeper.CHECK_VERSION_URL + "&incoming_app_version=" + GateKeeper.ApkVersion, GateKeeper.getPixelParam);
    }

    /// <summary>
    /// Updates the size of the optional files. The largest one counts, because the site reports less if some of the files are
    /// already installed.
    /// </summary>
    private static void ReadOptionalSize(SiteReply site)
    {
        if (site.GetText("optional_file_size") is not { } said) return;
        int size = site.GetSize("optional_file_size"), known = App.Current.Store.GetInt(PlayerPrefsKey.BgDoptional_file_size);
        if (size == 0 && said != "0") GateKeeper.OptionalSize = 0;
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
