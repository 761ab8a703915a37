namespace VelkGame;

/// <summary>What concerns the whole program: restarting, quitting, memory, and this device's id.</summary>
public static class GameUtil
{
    /// <summary>Starts the game anew.</summary>
    /// <param name="needKillApp">The program itself ends and starts again; without a reason the player is asked first.</param>
    public static void RestartGame(bool needKillApp, string reason)
    {
        Debug.Log($"================ Restart Game for [{reason}], kill app: {needKillApp} =============");
        App.Current.Store.SetString(PlayerPrefsKey.RestartReason, reason);
        App.Current.Store.Save();
        if (!needKillApp)
        {
            GateKeeper.ClearGameVersion();
            GameLogicMgr.ResetGame();
        }
        else if (reason == "") PlatformTools.NqPopupRestartGameMessage(Texts.GameNeedsRestart, Texts.Restart);
        else PlatformTools.NqRestartGame();
    }

    public static void QuitGame() => TrackUtil.LogPixelAndQuit(ComDef.Pixel_QuitGame);

    public static void GCCollect() => PlatformTools.NqGCCollect();

    /// <summary>The same 32 digits in every run on this device.</summary>
    public static string GenerateUuid() => HashUtil.ComputeHash(App.Current.Host.DeviceId, HashUtil.HashType.MD5);
}
