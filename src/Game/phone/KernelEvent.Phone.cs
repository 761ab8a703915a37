namespace VelkGame;

// What the login site tells of game data to fetch and of linked accounts, and what the platform tells of its own.
public sealed partial class KernelEvent
{
    /// <summary>Hears of the next sign-in to the platform's game account.</summary>
    public Action? OnGooglePlayLogin { get; set; }

    /// <param name="id">The account; empty when the sign-in failed.</param>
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

    private static void ReadAccounts(SiteAnswer site)
    {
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
                App.Current.Store.SetString(PlayerPrefsKey.UpdateFileNums, files);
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
        if (site.Text("optional_file_size") is not { } said) return;
        int size = site.Size("optional_file_size"), known = App.Current.Store.GetInt(PlayerPrefsKey.BgDoptional_file_size);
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
