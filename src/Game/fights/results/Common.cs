namespace Common;

/// <summary>Opens the screens that follow an event of the game: a fight's result, the arena, a new level.</summary>
public sealed class Common : Singleton<Common>
{
    /// <summary>Starts to listen; the first login of a session calls this.</summary>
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

    /// <summary>The way from the arena's screen into a fight.</summary>
    public void PauseArena()
    {
        UIManager.ShowResourceLab(false);
        FightUtil.EnterFight(FightUtil.Session.Target);
    }

    public static void OnUpgradePlayerLevel(int beforeLevel, int afterLevel) => Open(ComDef.PlayerUpgradeUITask, push: false,
        ("PlayerName", PlayerContext.UserBase.Nickname), ("BeforeLevel", beforeLevel), ("AfterLevel", afterLevel));

    private static void OpenPveWinTask(object?[] objs) => Open(ComDef.PveWinUITask, push: false);

    private static void OpenPveLoseTask(object?[] objs) => Open(ComDef.PveLoseUITask, push: false);

    private static void OpenPvpWinTask(object?[] objs) => Open(ComDef.PvpWinUITask, push: false);

    private static void OpenPvpLoseTask(object?[] objs) => Open(ComDef.PvpLoseUITask, push: false);

    private static void OpenArenaTask(object?[] objs) =>
        UIManager.Instance.MainUITask?.HideMenusFor(() => Open(ComDef.ArenaUI, push: true));

    /// <summary>Tells of the attacks on the player when the main screen is free.</summary>
    private static void PopupFightLogTask(object?[] objs) =>
        UIManager.Instance.AddMainPopupAction(() => Open(ComDef.FightLog, push: true, ("type", 1)));

    private static void CloseFightLogTask(object?[] objs) => UIManager.Instance.CloseUI(ComDef.FightLog);

    /// <summary>A level that a fight or a sweep gained, told when its result has shown the way there.</summary>
    private static void SpecialOnUpgradePlayerLevel(object?[] objs)
    {
        OnUpgradePlayerLevel((int)objs[1]!, (int)objs[0]!);
        PlayerContext.UserBase.CanShowLvChange = true;
    }

    private static void NormalOnUpgradePlayerLevel(object?[] objs)
    {
        if (PlayerContext.UserBase.CanShowLvChange && !PVEMessage.Instance.IsSweeping)
            OnUpgradePlayerLevel((int)objs[1]!, (int)objs[0]!);
    }

    private static UITaskBase? Open(string screen, bool push, params ReadOnlySpan<(string Key, object? Value)> parameters) =>
        UIManager.Instance.Open(screen, push, parameters);
}
