/*
 * Runs the background download of optional game data as a state machine, with bgdStatus as the
 * state that the steps share. StartBgDownload only requests the download, and each Update then
 * handles one state, so a new state takes effect in the next call. The normal path goes from the
 * space check through the download and its installation to Finished. The updater does the
 * transfer, and MonitorDownload polls it.
 */
using UIPrefab;

namespace VelkGame;

/// <summary>Downloads optional game data in the background, and retries if that fails.</summary>
public sealed class GameGlobal : BehaviourSingleton<GameGlobal>
{
    private const int MaxRetries = 3, Megabyte = 1 << 20;
    private const double MinFreeMegabytes = 10.1;

    private readonly DownloadSpeed _speed = new();
    private int autoUpdateRetryNums;

    public BgdStatus bgdStatus { get; private set; }

    /// <summary>Whether a background download has been started but not installed yet. This is saved on the device.</summary>
    public static bool BgDownUnfinished
    {
        get => PlayerPrefsPro.GetValue<bool>(PlayerPrefsKey.BgDownUnfinished);
        private set => PlayerPrefsPro.Save(PlayerPrefsKey.BgDownUnfinished, value);
    }

    private static IPatchUpdater Updater => PlatformTools.Updater;

    public void StartBgDownload()
    {
        Debug.Log("[BGDL] StartBgDownload");
        GateKeeper.ConfirmBgDownload = true;
        bgdStatus = BgdStatus.Checking;
    }

    public override void Destroy()
    {
        // The badge is static and belongs to the root node, so it would stay on screen without
        // this call. Hiding it doesn't create one if there is none.
        UI_UIDowningBg.SetHidorSHow(false);
        base.Destroy();
    }

    protected override void Update()
    {
        switch (bgdStatus)
        {
            case BgdStatus.Checking:
                CheckSpace();
                break;
            case BgdStatus.StartBGDL:
                StartDownload();
                break;
            case BgdStatus.Downloading:
                MonitorDownload();
                break;
            case BgdStatus.Finishing:
                GateKeeper.ConfirmBgDownload = false;
                bgdStatus = BgdStatus.ApplyPatch;
                break;
            case BgdStatus.ApplyPatch:
                InstallDownload();
                break;
            case BgdStatus.Retry:
                RetryDownload();
                break;
            case BgdStatus.DiskFull:
                GiveUp("[BGDL] Disk is not enough!!");
                break;
        }
    }

    private void CheckSpace()
    {
        const int reservedMegabytes = 10;
        // If the download is tiny or its size is unknown, only require a minimum of free space.
        int optionalMegabytes = GateKeeper.OptionalSize / Megabyte;
        double needed = optionalMegabytes < 1 ? MinFreeMegabytes : optionalMegabytes + reservedMegabytes;
        long free = PlatformTools.NqGetSystemFreeSpace();
        Debug.Log($"[BGDL] checkDisk:: needSpace: {needed}, freeSpace: {free}");
        // The free space must exceed the need. For 5.5 MB of data, the division gives 5, so 15 MB
        // are needed and 16 must be free.
        if (needed >= free)
        {
            bgdStatus = BgdStatus.DiskFull;
            return;
        }

        bgdStatus = BgdStatus.StartBGDL;
        // This only decides whether the pixel is logged; the download starts on any network.
        bool isMobileConnection = PlatformTools.NqGetNetworkType() != "WIFI";
        if (isMobileConnection) TrackUtil.LogPixel("NB_4G_DownLoad");
    }

    private void StartDownload()
    {
        bgdStatus = BgdStatus.Downloading;
        // Saved before the transfer starts, so the flag remains true if the game is closed midway
        // or the retries run out.
        BgDownUnfinished = true;
        string user = $"{PlayerContext.UserBase.UserID}";
        Updater.StartPartialDownload(GateKeeper.CHECK_VERSION_URL, GateKeeper.getPixelParam, user);
    }

    private void MonitorDownload()
    {
        int code = Updater.Code;
        float progress = Updater.Progress;
        bool isDownloading = code == IPatchUpdater.Downloading;
        // The code is still Downloading when the transfer is complete, so the code alone can't
        // show the end.
        bool hasAllData = progress >= 1 || (isDownloading && Updater.IsDownloadFinished);
        bool isFinished = code == IPatchUpdater.NothingToDo || hasAllData;
        // For example, at progress 0.4 with the transfer still running, code 3 refreshes the
        // badge, code 5 leads to a retry, and code 2 just waits for the next Update.
        if (isFinished)
            bgdStatus = BgdStatus.Finishing;
        else if (code >= IPatchUpdater.FirstError)
            bgdStatus = BgdStatus.Retry;
        else if (isDownloading)
            UI_UIDowningBg.SettingInfos(progress, _speed.DescribeSpeed(progress, Updater.Description));

        // The badge with the progress is only visible during the download.
        bool hasEnded = bgdStatus != BgdStatus.Downloading;
        if (hasEnded) UI_UIDowningBg.SetHidorSHow(show: false);
    }

    private void InstallDownload()
    {
        Updater.ApplyPartialDownload();
        TrackUtil.LogPixel(ComDef.Pixel_SecondPatchDone);
        // Cleared only after the installation call has returned, so an exception there leaves the
        // download marked as unfinished.
        BgDownUnfinished = false;
        bgdStatus = BgdStatus.Finished;
        Debug.Log("[BGDL] Successfully!!");
    }

    private void RetryDownload()
    {
        autoUpdateRetryNums++;
        // Failures 1 to 3 start the download again without another space check, and the fourth
        // gives up.
        if (autoUpdateRetryNums > MaxRetries)
        {
            GiveUp("[BGDL] Failed!!");
            return;
        }

        TrackUtil.LogPixel(ComDef.Pixel_RetrySecondPatch);
        bgdStatus = BgdStatus.StartBGDL;
    }

    /// <summary>
    /// Update has no case for Failed, so nothing more happens until StartBgDownload is called
    /// again.
    /// </summary>
    private void GiveUp(string reason)
    {
        Debug.LogWarning(reason);
        GateKeeper.ConfirmBgDownload = false;
        bgdStatus = BgdStatus.Failed;
    }
}

public enum BgdStatus
{
    /// <summary>
    /// The default value, with which Update does nothing.
    /// </summary>
    Uninited = 0,
    Checking = 1,
    StartBGDL = 2,
    Downloading = 3,
    Downloading_WithUI = 4,
    Finishing = 5,
    ApplyPatch = 6,
    Finished = 7,
    Retry = 8,
    DiskFull = 9,
    Failed = 10,
}
