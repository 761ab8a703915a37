using MainUI;

namespace VelkGame;

// The buttons on the main screen and what they open.
public sealed partial class MainUITask
{
    private const string NoScreen = "";
    private const int HeroesTab = 1, AllTabs = (int)EMShopTagType.None;

    private static PlayerContext Player => PlayerContext.Instance;

    /// <summary>A button and the screen that it opens.</summary>
    /// <param name="SlidesMenus">Whether the menus slide out of view before the screen opens.</param>
    private sealed record ScreenButton(
        Node Button, string Screen, bool SlidesMenus = true, (string Key, Func<object> Value)? Parameter = null);

    private ScreenButton[] ScreenButtons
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
                new(second.m_Shop, ComDef.ShopUI, SlidesMenus: false, Parameter: ("Tag", () => AllTabs)),
                new(second.m_Rank, ComDef.RankUITask),
                new(panel.m_Player.m_BtnSimpleHead, ComDef.PlayerSettingUI),
                new(panel.m_Player.m_BtnVIP, ComDef.VipMainUI, Parameter: ("Open", () => Player.vipData.m_VIPLevel)),
                new(panel.m_SevenDay, ComDef.RookieActivityUI),
                new(panel.m_OperationalActivities, ComDef.Activityies, Parameter: ("Open", () => 0)),
                new(panel.m_GiftNoticeIcon, ComDef.GiftNoticeUITask),
                new(panel.m_FirstGiftIcon, ComDef.FirstChargeUI, SlidesMenus: false),
                new(panel.m_PickingCard, ComDef.LuckyUITask),
                new(panel.m_Story, ComDef.StoryMissionsUI),
                new(panel.m_Talk.m_TalkEnter, ComDef.ChatUI),
                new(panel.m_Talk.m_TalkBtn, ComDef.ChatUI),
                new(panel.m_CombatActivities, NoScreen),
                new(panel.m_Player.m_Power, ComDef.FormationUITask),
            ];
        }
    }

    /// <summary>Opens the alliance screen. Also called when the player taps the alliance hall in the city.</summary>
    public void EventOnGuildBtnClick()
    {
        if (Player.cityData.m_AllianceHallData is { m_BuildingLockState: EMBuildingLockState.Locked } hall)
            TipsUtil.OpenTips(Localize(Texts.HallOpensAtCastleLevel, hall.m_UnlockLevel));
        else
            OpenScreen(ComDef.AllianceUI);
    }

    /// <summary>Opens the arena. Also called when the player taps the arena building in the city.</summary>
    public void EventOnArenaBtnClick() => Player.GetPvpInfo();

    private void ConnectButtons()
    {
        foreach (ScreenButton entry in ScreenButtons)
            entry.Button.Clicked.Set(() => OpenScreen(entry.Screen, entry.SlidesMenus, parameter: entry.Parameter));

        panel.m_MainBoard.m_BtnTeam1.m_Union.Clicked.Set(EventOnGuildBtnClick);
        panel.m_Sports.Clicked.Set(EventOnArenaBtnClick);
        panel.m_AllianceHelp.Clicked.Set(() => Player.MainScreenContent.HelpMembers());
        panel.m_MainBoard.m_Fight.Clicked.Set(IgnoreWhileMoving(EventOnPveBtnClick));
        panel.m_MainBoard.m_BackHome.Clicked.Set(IgnoreWhileMoving(EventOnCityBtnClick));
        panel.m_DailyCopy.Clicked.Set(EventOnDailyCopy);
        panel.m_BtnMap.Clicked.Set(EventOnPveMap);
        panel.m_BtnBoss.Clicked.Set(EventOnBoss);
    }

    /// <summary>Wraps an action so that it does nothing while parts of the main screen are moving.</summary>
    private Action IgnoreWhileMoving(Action action) => () =>
    {
        if (!panel.MenuPlaying && !panel.m_MainBoard.m_tPveCity.Playing) action();
    };

    /// <summary>
    /// Opens a screen over the main screen, unless the menus are moving. If the screen doesn't open, the menus return.
    /// </summary>
    private static void OpenScreen(
        string screen, bool slidesMenus = true, string mode = "Main", (string Key, Func<object> Value)? parameter = null)
    {
        MainUITask? main = UIManager.Instance.MainUITask;
        if (main == null || main.panel.MenuPlaying) return;

        // Get the parameter's current value, because it can change during the game.
        (string, object?)[] parameters = [];
        if (parameter is { } named) parameters = [(named.Key, named.Value())];

        bool exists = ScreenAttribute.FindClass(screen) != null;
        if (slidesMenus && exists)
            main.HideMenusAndOpen(Open);
        else
            Open();

        void Open() => UIManager.Instance.Open(screen, push: true, mode, parameters);
    }
}
