namespace Common;

/// <summary>Opens screens in response to events: fight results, the arena, attacks on the player and level-ups.</summary>
public sealed class Common : Singleton<Common>
{
    /// <summary>Subscribes to the events. Called after the first login of a session.</summary>
    public void Initialize()
    {
        EventManager.AddListener(EventNameConstant.EventOnUpdatePlayerLvSpecial, SpecialOnUpgradePlayerLevel);
        EventManager.AddListener(EventNameConstant.EventOnUpdatePlayerLv, NormalOnUpgradePlayerLevel);
        EventManager.AddListener(EventNameConstant.EventOnPopupFightLogTask, PopupFightLogTask);
        EventManager.AddListener(EventNameConstant.EventOnCloseFightLogTask, CloseFightLogTask);
        EventManager.AddListener(EventNameConstant.EventOnOpenArenaTask, OpenArenaTask);
        EventManager.AddListener(EventNameConstant.EventOnOpenPvpWinTask, OpenPvpWinTask);
        EventManager.AddListener(EventNameConstant.EventOnOpenPvpLoseTask, OpenPvpLoseTask);
        EventManager.AddListener(EventNameConstant.EventOnOpenPveWinTask, OpenPveWinTask);
        EventManager.AddListener(EventNameConstant.EventOnOpenPveLoseTask, OpenPveLoseTask);
    }

    /// <summary>Starts the arena fight that has been set up.</summary>
    public void PauseArena()
    {
        UIManager.ShowResourceLab(false);
        FightUtil.EnterFight(FightUtil.Session.Setup);
    }

    public static void OnUpgradePlayerLevel(int beforeLevel, int afterLevel) => Open(
        ComDef.PlayerUpgradeUITask, push: false,
        ("PlayerName", PlayerContext.UserBase.Nickname), ("BeforeLevel", beforeLevel), ("AfterLevel", afterLevel));

    private static void OpenPveWinTask(object?[] objs) => Open(ComDef.PveWinUITask, push: false);

    private static void OpenPveLoseTask(object?[] objs) => Open(ComDef.PveLoseUITask, push: false);

    private static void OpenPvpWinTask(object?[] objs) => Open(ComDef.PvpWinUITask, push: false);

    private static void OpenPvpLoseTask(object?[] objs) => Open(ComDef.PvpLoseUITask, push: false);

    private static void OpenArenaTask(object?[] objs) =>
        UIManager.Instance.MainUITask?.HideMenusAndOpen(() => Open(ComDef.ArenaUI, push: true));

    /// <summary>Shows the log of attacks on the player as soon as the main screen is free.</summary>
    private static void PopupFightLogTask(object?[] objs) =>
        UIManager.Instance.AddMainPopupAction(() => Open(ComDef.FightLog, push: true, ("type", 1)));

    private static void CloseFightLogTask(object?[] objs) => UIManager.Instance.CloseUI(ComDef.FightLog);

    /// <summary>Shows a level gained in a fight or a sweep, after the result screen has filled the experience bar.</summary>
    private static void SpecialOnUpgradePlayerLevel(object?[] objs)
    {
        ShowLevelUp(objs);
        PlayerContext.UserBase.CanShowLvChange = true;
    }

    private static void NormalOnUpgradePlayerLevel(object?[] objs)
    {
        if (PlayerContext.UserBase.CanShowLvChange && !PVEMessage.Instance.IsSweeping) ShowLevelUp(objs);
    }

    /// <param name="levels">The new level, followed by the old one.</param>
    private static void ShowLevelUp(object?[] levels)
    {
        int afterLevel = (int)levels[0]!;
        int beforeLevel = (int)levels[1]!;
        OnUpgradePlayerLevel(beforeLevel, afterLevel);
    }

    private static UITaskBase? Open(string screen, bool push, params ReadOnlySpan<(string Key, object? Value)> parameters) =>
        UIManager.Instance.Open(screen, push, parameters);
}
