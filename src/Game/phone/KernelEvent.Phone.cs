namespace VelkGame;

// Reads data about updates and linked accounts from the login site's reply, and handles sign-ins to the platform's game account.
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

        string? gameAccount = site.GetText("game_center_id");
        // Only for this account, an empty value means that nothing has changed.
        if (!string.IsNullOrEmpty(gameAccount)) player.bindGoogleOrAppleID = gameAccount;

        // Accounts of other services, by the service's number.
        const string tovarinService = "100";
        SiteReply? otherAccounts = SiteReply.Parse(site.GetText("third_bind") ?? "");
        player.TovarinAccount = otherAccounts?.GetText(tovarinService) ?? player.TovarinAccount;
    }

    /// <summary>
    /// Processes everything in the reply that concerns updates. Returns whether the game data must be updated before the game
    /// loads, what to tell the player, and the size of the download in bytes.
    /// </summary>
    private static (bool Need, string? Notice, int Size) ProcessUpdateData(SiteReply site)
    {
        SiteReply parameters = site.GetObject("paramSet")!;
        (bool needUpdate, string? notice, int size) = ReadUpdateInfo(parameters.GetObject("updateInfo"));

        string? country = parameters.GetText("user_country");
        if (country != null) SwitchCountry(country.ToLowerInvariant());

        // The updater has two lists of installed files. Deleting list 1 or 2 makes it check the files again.
        int fileListToDelete = site.GetNumber("ISDELJSON");
        if (fileListToDelete is 1 or 2)
        {
            PlatformTools.Updater.DeleteJsonFile(fileListToDelete);
            needUpdate = true;
        }

        ReadPackageInfo(site);
        ReadOptionalSize(site);
        return (needUpdate, notice, size);
    }

    private static (bool Need, string? Notice, int Size) ReadUpdateInfo(SiteReply? update)
    {
        if (update == null) return (false, null, 0);

        bool needUpdate = update.GetText("needUpdate") != "0" || PlatformTools.Updater.HasMissingFiles;
        GateKeeper.NeedBinaryUpdate = needUpdate && update.GetFlag("binaryUpdate");
        if (!needUpdate) return (false, null, 0);

        string? notice = update.GetText("update_notice");
        string? fileCount = update.GetText("active_file_nums");
        // Without these values, the size of the download is ignored.
        if (fileCount == null || update.GetText("latest_version") == null) return (true, notice, 0);

        int size = update.GetSize("file_size");
        App.Current.Store.SetString(PlayerPrefsKey.UpdateFileNums, fileCount);
        App.Current.Store.Save();
        return (true, notice, size);
    }

    private static void ReadPackageInfo(SiteReply site)
    {
        GateKeeper.ApkDownloadUrl = site.GetText("apkDownloadUrl") ?? "";
        GateKeeper.ApkVersion = site.GetText("apkVersion") ?? "";
        GateKeeper.ApkMd5 = site.GetText("apkMd5") ?? "";
        GateKeeper.ApkSize = site.GetSize("apkSize");
        if (GateKeeper.ApkDownloadUrl == "" || GateKeeper.ApkVersion == "") return;

        // Let the updater look for the data of the new version.
        PlatformTools.Updater.Create(
            GateKeeper.CHECK_VERSION_URL + "&incoming_app_version=" + GateKeeper.ApkVersion, GateKeeper.getPixelParam);
    }

    /// <summary>
    /// Updates the total size of the optional game data. The largest reported size counts, because the site reports less if some
    /// of the files are already installed.
    /// </summary>
    private static void ReadOptionalSize(SiteReply site)
    {
        string? text = site.GetText("optional_file_size");
        if (text == null) return;

        KeyValueStore store = App.Current.Store;
        int size = site.GetSize("optional_file_size");
        int savedSize = store.GetInt(PlayerPrefsKey.BgDoptional_file_size);
        // GetSize also returns 0 if the text isn't a number.
        bool isInvalid = size == 0 && text != "0";
        if (isInvalid)
        {
            GateKeeper.OptionalSize = 0;
            return;
        }

        GateKeeper.OptionalSize = Math.Max(size, Math.Max(savedSize, GateKeeper.OptionalSize));
        bool isNewMaximum = size > savedSize && size == GateKeeper.OptionalSize;
        if (!isNewMaximum) return;

        store.SetInt(PlayerPrefsKey.BgDoptional_file_size, size);
        store.Save();
    }
}
