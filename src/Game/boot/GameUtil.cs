namespace VelkGame;

/// <summary>Functions that concern the whole program, such as restarting and quitting.</summary>
public static class GameUtil
{
    /// <summary>Restarts the game.</summary>
    /// <param name="needKillApp">Whether to close the program and start it again, instead of only starting a new session.</param>
    /// <param name="reason">Why the game restarts. If it's empty, the player has to confirm the restart of the program.</param>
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
        else if (reason == "")
        {
            PlatformTools.NqPopupRestartGameMessage(Texts.GameNeedsRestart, Texts.Restart);
        }
        else
        {
            PlatformTools.NqRestartGame();
        }
    }

    public static void QuitGame() => TrackUtil.LogPixelAndQuit(ComDef.Pixel_QuitGame);

    public static void GCCollect() => PlatformTools.NqGCCollect();

    /// <summary>Returns an ID of 32 hexadecimal digits, which is always the same on this device.</summary>
    public static string GenerateUuid() => HashUtil.ComputeHash(App.Current.Host.DeviceId, HashUtil.HashType.MD5);
}
