using System.Collections;
using Common;

namespace VelkGame;

// Game data updates. Normally, the game installs them before it loads, but new players can start without them.
public sealed partial class GameLogicMgr
{
    private const string DownloadPage = "https://velkgame.example/download";
    private const int ReservedMegabytes = 50, MaxAutomaticRetries = 3;

    private bool s_needUpdate = true, isUpdateRunning, _isUpdateFinished;
    private string? updateNotice, _updateProblem;
    private int updateSize, autoUpdateRetryNums;

    /// <summary>Whether the game no longer has to wait for the update, and can continue to load.</summary>
    public bool IsDownloadDone { get; private set; }

    /// <summary>Whether all game data has arrived, including the data that new players can start without.</summary>
    public bool NewBiePatchDownLoadDone => _isUpdateFinished;

    private static IPatchUpdater Updater => PlatformTools.Updater;

    /// <summary>Starts the updater if there's enough free disk space.</summary>
    public void DoUpdate(bool is_retry)
    {
        _updateProblem = null;
        const int megabyte = 1 << 20;
        long free = PlatformTools.NqGetSystemFreeSpace();
        long needed = updateSize / megabyte + ReservedMegabytes;
        // The size only matters if there isn't a new version of the whole program.
        bool hasNewApplication = GateKeeper.ApkDownloadUrl != "";
        if (!hasNewApplication && needed >= free)
        {
            TrackUtil.LogPixel($"{ComDef.Pixel_StorageFull}_{free}_{needed}");
            Debug.LogWarning($"The update needs {needed} MB, {free} MB are free");
            _updateProblem = Localize(Texts.UpdateNeedsSpace, needed);
            return;
        }

        if (is_retry) GateKeeper.SwitchLoginSite(KrDataCenter.Instance.GetNextLoginURL());
        TrackUtil.LogPixel(ComDef.Pixel_UpdateAssetStart);

        string user = $"{PlayerContext.UserBase.UserID}";
        // Despite its text, this message says whether the player is in the tutorial.
        Debug.Log($"Start auto update for user: [{user}], use optional list: {GateKeeper.InGuide}");
        Updater.StartUpdate(user, withOptionalFiles: GateKeeper.Is50mClient);
        isUpdateRunning = true;
    }

    /// <summary>Shows new players the progress of the update if it isn't finished at the end of the tutorial.</summary>
    public void OnGuideEnd()
    {
        if (GateKeeper.IsNewbie && isUpdateRunning) PopUpUtil.OpenPatchPopUp(Texts.GameUpdate);
    }

    private IEnumerator UpdateGameData()
    {
        bool isUpdateNeeded = GateKeeper.Is50mClient || (GateKeeper.autoUpdateEnabled && s_needUpdate);
        if (isUpdateNeeded)
        {
            StartUpdate();
            IEnumerator waitForUpdate = Retry.Until(
                () => _isUpdateFinished, getProblem: () => _updateProblem, retry: () => DoUpdate(is_retry: true));
            // New players can start without the new data, which is downloaded in the background.
            if (GateKeeper.IsNewbie)
                App.Current.Routines.Start(waitForUpdate, _session);
            else
                yield return waitForUpdate;
        }
        // From now on, the game can load, even if new data is still being downloaded in the background.
        IsDownloadDone = true;
    }

    private void StartUpdate()
    {
        if (GateKeeper.NeedBinaryUpdate)
        {
            ShowUpdateTip();
            return;
        }
        if (string.IsNullOrEmpty(updateNotice))
        {
            DoUpdate(is_retry: false);
            return;
        }

        PopUpUtil.OpenPopUp(new PopUpPanelParams
        {
            Title = Texts.GameUpdate,
            Msg = updateNotice,
            StyleType = MessageBoxStyleType.OK,
            HideCloseBtn = true,
            RequiresChoice = true,
            OkAction = () => DoUpdate(is_retry: false),
        });
    }

    private void PollUpdate()
    {
        if (!isUpdateRunning) return;

        int code = Updater.Code;
        ShowUpdateProgress((int)(Updater.Progress * 100), Updater.Description);

        bool isDownloadFinished = code == IPatchUpdater.Downloading && Updater.IsDownloadFinished;
        bool isProgramOutdated = code >= IPatchUpdater.Checked && Updater.BinaryUpdated;
        if (isProgramOutdated)
        {
            isUpdateRunning = false;
            ShowUpdateTip();
        }
        else if (code >= IPatchUpdater.FirstError)
        {
            OnUpdateFailed(code);
        }
        else if (isDownloadFinished || code == IPatchUpdater.NothingToDo)
        {
            OnUpdateFinished(hasNewData: isDownloadFinished && Updater.ActualBytesDownloaded > 0);
        }
    }

    private void ShowUpdateProgress(int percent, string description)
    {
        if (GateKeeper.IsNewbie)
            Debug.Log($"Update: {percent} % {description}");
        else
            _loading.SetUpdateProValue(percent, description);
    }

    private void OnUpdateFailed(int code)
    {
        Debug.LogError($"The update failed with the code {code}");
        isUpdateRunning = false;
        autoUpdateRetryNums++;
        if (autoUpdateRetryNums <= MaxAutomaticRetries)
            DoUpdate(is_retry: true);
        else
            _updateProblem = $"{Localize(Texts.UpdateFailed)}({code})";
    }

    private void OnUpdateFinished(bool hasNewData)
    {
        isUpdateRunning = false;
        // New players don't wait for the update, so the loading screen doesn't show its progress.
        if (!GateKeeper.IsNewbie) _loading.SetProgressValue(100, "Update completed.");
        TrackUtil.LogPixel(hasNewData ? ComDef.Pixel_UpdateAssetDone : ComDef.Pixel_NoUpdateAsset);
        _isUpdateFinished = true;
        if (!hasNewData) return;

        KeyValueStore store = App.Current.Store;
        store.SetInt(PlayerPrefsKey.UpdateNums, store.GetInt(PlayerPrefsKey.UpdateNums) + 1);
        // The game only reads its data at the start.
        GameUtil.RestartGame(needKillApp: false, "UpdateFinish");
    }

    /// <summary>Tells the player that this program is outdated, opens the download page, and quits.</summary>
    private static void ShowUpdateTip()
    {
        Debug.LogWarning("The application is outdated");
        PopUpUtil.OpenPopUp(
            fromPackage: false, Texts.GameUpdate, Texts.NewVersionOut, MessageBoxStyleType.OK,
            okAction: OpenStoreAndQuit, closeAction: OpenStoreAndQuit);

        static void OpenStoreAndQuit()
        {
            PlatformTools.NqOpenUrl(DownloadPage);
            GameUtil.QuitGame();
        }
    }
}
