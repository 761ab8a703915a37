using MainUI;

namespace VelkGame;

// What the buttons of the main screen open.
public sealed partial class MainUITask
{
    private const string Nowhere = "";
    private const int HeroesTab = 1, AllTabs = (int)EMShopTagType.None;

    private static PlayerContext Player => PlayerContext.Instance;

    /// <summary>A button and the screen behind it.</summary>
    /// <param name="Slides">The menus make room before the screen comes.</param>
    private sealed record Door(
        Node Button, string Screen, bool Slides = true, (string Key, Func<object> Value)? Parameter = null);

    private Door[] Doors
    {
        get
        {
            UI_BtnTeam1 first = panel.m_MainBoard.m_BtnTeam1;
            UI_BtnTeam2 second = panel.m_MainBoard.m_BtnTeam2;
            return
            [
                new(first.m_Hero, ComDef.DevelopUITask, Parameter: ("Tag", () => HeroesTab)),
                new(first.m_Goods, ComDef.BackPackUI),
                new(first.m_Task, ComDef.FunctionalMissionsUI),
                new(second.m_Mail, ComDef.MailBoxUI),
                new(second.m_Shop, ComDef.ShopUI, Slides: false, Parameter: ("Tag", () => AllTabs)),
                new(second.m_Rank, ComDef.RankUITask),
                new(panel.m_Player.m_BtnSimpleHead, ComDef.PlayerSettingUI),
                new(panel.m_Player.m_BtnVIP, ComDef.VipMainUI, Parameter: ("Open", () => Player.vipData.m_VIPLevel)),
                new(panel.m_SevenDay, ComDef.RookieActivityUI),
                new(panel.m_OperationalActivities, ComDef.Activityies, Parameter: ("Open", () => 0)),
                new(panel.m_GiftNoticeIcon, ComDef.GiftNoticeUITask),
                new(panel.m_FirstGiftIcon, ComDef.FirstChargeUI, Slides: false),
                new(panel.m_PickingCard, ComDef.LuckyUITask),
                new(panel.m_Story, ComDef.StoryMissionsUI),
                new(panel.m_Talk.m_TalkEnter, ComDef.ChatUI),
                new(panel.m_Talk.m_TalkBtn, ComDef.ChatUI),
                new(panel.m_CombatActivities, Nowhere),
                new(panel.m_Player.m_Power, ComDef.FormationUITask),
            ];
        }
    }

    /// <summary>Opens the alliance; so does the alliance hall.</summary>
    public void EventOnGuildBtnClick()
    {
        if (Player.cityData.m_AllianceHallData is { m_BuildingLockState: EMBuildingLockState.Locked } hall)
            TipsUtil.OpenTips(Localize(Texts.HallOpensAtCastleLevel, hall.m_UnlockLevel));
        else OpenScreen(ComDef.AllianceUI);
    }

    /// <summary>Opens the arena; so does its building.</summary>
    public void EventOnArenaBtnClick() => Player.GetPvpInfo();

    private void Connect()
    {
        foreach (Door door in Doors)
            door.Button.Clicked.Set(() => OpenScreen(door.Screen, door.Slides, parameter: door.Parameter));
        panel.m_MainBoard.m_BtnTeam1.m_Union.Clicked.Set(EventOnGuildBtnClick);
        panel.m_Sports.Clicked.Set(EventOnArenaBtnClick);
        panel.m_AllianceHelp.Clicked.Set(() => Player.MainScreenContent.HelpMembers());
        panel.m_MainBoard.m_Fight.Clicked.Set(WhenStill(EventOnPveBtnClick));
        panel.m_MainBoard.m_BackHome.Clicked.Set(WhenStill(EventOnCityBtnClick));
        panel.m_DailyCopy.Clicked.Set(EventOnDailyCopy);
        panel.m_BtnMap.Clicked.Set(EventOnPveMap);
        panel.m_BtnBoss.Clicked.Set(EventOnBoss);
    }

    /// <summary>A way to another place can't be taken while the screen is changing for the last one.</summary>
    private Action WhenStill(Action move) => () =>
    {
        if (!panel.MenuPlaying && !panel.m_MainBoard.m_tPveCity.Playing) move();
    };

    /// <summary>Opens a screen over the main screen. One that doesn't come leaves everything as it was.</summary>
    private static void OpenScreen(
        string screen, bool slides = true, string mode = "Main", (string Key, Func<object> Value)? parameter = null)
    {
        if (UIManager.Instance.MainUITask is not { panel.MenuPlaying: false } main) return;
        (string, object?)[] parameters = parameter is { } named ? [(named.Key, named.Value())] : [];
        if (slides && ScreenAttribute.Find(screen) != null) main.HideMenusFor(Open);
        else Open();

        void Open() => UIManager.Instance.Open(screen, push: true, mode, parameters);
    }
}
