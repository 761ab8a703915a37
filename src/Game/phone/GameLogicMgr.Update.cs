using System.Collections;
using Common;

namespace VelkGame;

// New game data comes before the game loads; a new player doesn't wait for it.
public sealed partial class GameLogicMgr
{
    private const string StorePage = "https://velkgame.example/download";
    private const int SpareMegabytes = 50, QuietRetries = 3;

    private bool s_needUpdate = true, isUpdateRunning, _updateEnded;
    private string? updateNotice, _updateTrouble;
    private int updateSize, autoUpdateRetryNums;

    /// <summary>The game may go on with the data that it has.</summary>
    public bool IsDownloadDone { get; private set; }

    /// <summary>All data that a new player could start without have come.</summary>
    public bool NewBiePatchDownLoadDone { get; private set; }

    private static IPatchUpdater Updater => PlatformTools.Updater;

    /// <summary>Starts the updater, if there is room for what it will fetch.</summary>
    public void DoUpdate(bool is_retry)
    {
        _updateTrouble = null;
        long free = PlatformTools.NqGetSystemFreeSpace(), needed = updateSize / (1 << 20) + SpareMegabytes;
        if (GateKeeper.ApkDownloadUrl == "" && needed >= free)
        {
            TrackUtil.LogPixel($"{ComDef.Pixel_StorageFull}_{free}_{needed}");
            Debug.LogWarning($"The update needs {needed} MB, {free} MB are free");
            _updateTrouble = Localize("KEY.31414", needed);
            return;
        }
        if (is_retry) GateKeeper.MoveTo(KrDataCenter.Instance.GetNextLoginURL());
        TrackUtil.LogPixel(ComDef.Pixel_UpdateAssetStart);
        string user = $"{PlayerContext.UserBase.UserID}";
        Debug.Log($"Start auto update for user: [{user}], use optional list: {GateKeeper.InGuide}");
        Updater.StartUpdate(user, withOptionalFiles: GateKeeper.Is50mClient);
        isUpdateRunning = true;
    }

    /// <summary>At the end of the tutorial a new player waits for the rest of the game, if it hasn't come yet.</summary>
    public void OnGuideEnd()
    {
        if (GateKeeper.IsNewbie && isUpdateRunning) PopUpUtil.OpenPatchPopUp(Texts.GameUpdate);
    }

    private IEnumerator Update()
    {
        if (GateKeeper.autoUpdateEnabled && s_needUpdate || GateKeeper.Is50mClient)
        {
            StartUpdate();
            IEnumerator update = Retry.Until(() => _updateEnded, () => _updateTrouble, () => DoUpdate(is_retry: true));
            if (!GateKeeper.IsNewbie) yield return update;
            else App.Current.Routines.Start(update, _session);
        }
        IsDownloadDone = true;
    }

    private void StartUpdate()
    {
        if (GateKeeper.NeedBinaryUpdate) ShowUpdateTip();
        else if (string.IsNullOrEmpty(updateNotice)) DoUpdate(is_retry: false);
        else PopUpUtil.OpenPopUp(new PopUpPanelParams
        {
            Title = Texts.GameUpdate, Msg = updateNotice, StyleType = MessageBoxStyleType.OK,
            HideCloseBtn = true, RequiresChoice = true,
            OkAction = () => DoUpdate(is_retry: false),
        });
    }

    private void PollUpdate()
    {
        if (!isUpdateRunning) return;
        int code = Updater.Code;
        ShowUpdate((int)(Updater.Progress * 100), Updater.Description);
        if (code >= 2 && Updater.BinaryUpdated)
        {
            isUpdateRunning = false;
            ShowUpdateTip();
        }
        else if (code >= 5) OnUpdateFailed(code);
        else if (code == 4 || code == 3 && Updater.IsDownloadFinished)
            OnUpdateEnd(fetched: code == 3 && Updater.ActualBytesDownloaded > 0);
    }

    private void ShowUpdate(int percent, string description)
    {
        if (GateKeeper.IsNewbie) Debug.Log($"Update: {percent} % {description}");
        else _loading.SetUpdateProValue(percent, description);
    }

    private void OnUpdateFailed(int code)
    {
        Debug.LogError($"The update failed with the code {code}");
        isUpdateRunning = false;
        if (++autoUpdateRetryNums <= QuietRetries) DoUpdate(is_retry: true);
        else _updateTrouble = $"{Localize("KEY.31072")}({code})";
    }

    private void OnUpdateEnd(bool fetched)
    {
        isUpdateRunning = false;
        if (!GateKeeper.IsNewbie) _loading.SetProgressValue(100, "Update completed.");
        TrackUtil.LogPixel(fetched ? ComDef.Pixel_UpdateAssetDone : ComDef.Pixel_NoUpdateAsset);
        _updateEnded = NewBiePatchDownLoadDone = true;
        if (!fetched) return;
        KeyValueStore store = App.Current.Store;
        store.SetInt(PlayerPrefsKey.UpdateNums, store.GetInt(PlayerPrefsKey.UpdateNums) + 1);
        GameUtil.RestartGame(false, "UpdateFinish");
    }

    /// <summary>This program is too old for the game; the new one lies in the store.</summary>
    private static void ShowUpdateTip()
    {
        Debug.LogWarning("The application must be replaced");
        PopUpUtil.OpenPopUp(
            false, Texts.GameUpdate, Texts.NewVersionOut, MessageBoxStyleType.OK, okAction: Leave, closeAction: Leave);

        static void Leave()
        {
            PlatformTools.NqOpenUrl(StorePage);
            GameUtil.QuitGame();
        }
    }
}
