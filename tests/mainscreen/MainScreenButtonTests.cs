using Common;
using Develop;
using ItemTip;
using MainUI;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>What the main screen says and leads to, for a player who has reached all of it.</summary>
[Collection("Game")]
public sealed class MainScreenButtonTests : IDisposable
{
    private readonly MainScreenGame _game = new(server =>
    {
        server.Save.User.level = 30;
        server.Save.City.Buildings.Single(building => building.buildingId == (int)EMBuildingType.MainCastle).level = 10;
    });

    private UI_MainUI Screen => _game.MainPanel;
    private static UIManager Screens => UIManager.Instance;
    private static MainScreenContent News => PlayerContext.Instance.MainScreenContent;

    /// <summary>A button, the screen that it is for, and whose news its red point tells.</summary>
    private (Node Button, string Screen, MainScreenBadge? News)[] Buttons =>
    [
        (Screen.m_MainBoard.m_BtnTeam1.m_Hero, ComDef.DevelopUITask, MainScreenBadge.Heroes),
        (Screen.m_MainBoard.m_BtnTeam1.m_Union, ComDef.AllianceUI, MainScreenBadge.Alliance),
        (Screen.m_MainBoard.m_BtnTeam1.m_Goods, ComDef.BackPackUI, MainScreenBadge.Bag),
        (Screen.m_MainBoard.m_BtnTeam1.m_Task, ComDef.FunctionalMissionsUI, MainScreenBadge.Missions),
        (Screen.m_Story, ComDef.StoryMissionsUI, MainScreenBadge.Story),
        (Screen.m_Sports, ComDef.ArenaUI, MainScreenBadge.Arena),
        (Screen.m_SevenDay, ComDef.RookieActivityUI, MainScreenBadge.FiveDays),
        (Screen.m_OperationalActivities, ComDef.Activityies, MainScreenBadge.Events),
        (Screen.m_PickingCard, ComDef.LuckyUITask, MainScreenBadge.LuckyDraw),
        (Screen.m_GiftNoticeIcon, ComDef.GiftNoticeUITask, MainScreenBadge.Offers),
        (Screen.m_Player.m_BtnSimpleHead, ComDef.PlayerSettingUI, MainScreenBadge.Player),
        (Screen.m_Player.m_BtnVIP, ComDef.VipMainUI, MainScreenBadge.Vip),
        (Screen.m_Player.m_Power, ComDef.FormationUITask, null),
        (Screen.m_Talk.m_TalkEnter, ComDef.ChatUI, null),
        (Screen.m_Talk.m_TalkBtn, ComDef.ChatUI, null),
        (Screen.m_MainBoard.m_BtnTeam2.m_Mail, ComDef.MailBoxUI, MainScreenBadge.Mail),
        (Screen.m_MainBoard.m_BtnTeam2.m_Shop, ComDef.ShopUI, null),
        (Screen.m_MainBoard.m_BtnTeam2.m_Rank, ComDef.RankUITask, null),
    ];

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Each_button_tells_its_own_news_and_leads_to_its_own_screen()
    {
        MainScreenBadge? told = null;
        foreach (MainScreenBadge point in Enum.GetValues<MainScreenBadge>()) News[point] = () => point == told;
        foreach ((Node button, string screen, MainScreenBadge? news) in Buttons)
        {
            told = news;
            Screen.Refresh();
            Assert.Equal(news == null ? [] : [button], Buttons.Select(entry => entry.Button).Where(HasSign));
            if (!button.VisibleInTree) _game.Tap(Screen.m_MainBoard.m_Menu);
            _game.App.Step(1);
            _game.Tap(button);
            Assert.True(_game.App.StepUntil(() => Screens.IsUIShow(screen), 10), screen);
            if (screen == ComDef.DevelopUITask) Assert.Equal("hero", Panel<UI_TeamPanel>(screen).m_c1.SelectedPage);
            Screens.CloseAllAboveMainScreen();
            _game.App.Step(1);
            Assert.Equal((true, false), (Screens.IsMainUITop, Screen.MenuPlaying));
        }
    }

    [Fact]
    public void The_ways_to_the_maps_lead_there_and_home_again_and_the_Titan_to_his_page()
    {
        int monster = ConfigDataMgr.Instance.RoleListConfigs.Value!.Keys.First();
        News.Titan = () => new TitanVisit(monster, EngineUtil.GetServerTime() + 3600);
        foreach ((Node button, GameSceneState there) in ((Node, GameSceneState)[])
            [(Screen.m_MainBoard.m_Fight, GameSceneState.AtPve), (Screen.m_DailyCopy, GameSceneState.AtDailyCopy)])
        {
            _game.Tap(button);
            Assert.True(_game.App.StepUntil(() => GameSceneMgr.CurState == there, 10), $"{there}");
            Assert.Equal(there == GameSceneState.AtPve, Screen.m_BtnBoss.Visible);
            if (Screen.m_BtnBoss.Visible)
            {
                _game.App.Step(1);
                _game.Tap(Screen.m_BtnBoss);
                Assert.True(_game.App.StepUntil(() => Screens.IsUIShow(ComDef.AllianceUI), 10));
                Assert.Equal("titan", Panel<UIPrefab.UI_Canvas_Alliance>(ComDef.AllianceUI).m_inside.SelectedPage);
                Screens.CloseUI(ComDef.AllianceUI);
                _game.App.Step(1);
                // The city's menu doesn't come back with him.
                Assert.True(Screen.m_Player.OffsetX < -500);
            }
            // Above a map stands what one pays with there.
            Assert.True(_game.ResourceBar.m_Ticket.VisibleInTree);
            if (there == GameSceneState.AtPve) _game.Tap(Screen.m_MainBoard.m_BackHome);
            else
            {
                // While a lesson points at something, no key leads away from it.
                _game.App.App.Root.AllowedTouchArea = () => default;
                _game.App.Press(Key.Escape).Step(1);
                Assert.Equal(there, GameSceneMgr.CurState);
                _game.App.App.Root.AllowedTouchArea = null;
                _game.App.Press(Key.Escape);
            }
            Assert.True(_game.App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtMain, 10));
            _game.App.Step(1);
            Assert.False(_game.ResourceBar.m_Ticket.VisibleInTree);
        }
    }

    [Fact]
    public void Each_way_that_missions_and_items_name_leads_to_its_screen()
    {
        foreach ((string way, string screen) in ((string, string)[])
            [("3", ComDef.ArenaUI), ("4;1", ComDef.ShopUI), ("8", ComDef.DevelopUITask), ("9", ComDef.DevelopUITask),
            ("10", ComDef.VipMainUI), ("11", ComDef.LuckyUITask), ("12", ComDef.RankUITask), ("14", ComDef.AllianceUI),
            ("15", ComDef.Activityies), ("16;1", ComDef.Activityies), ("19;1", ComDef.FunctionalMissionsUI),
            ("19;3", ComDef.StoryMissionsUI), ("24", ComDef.VipUI)])
        {
            VelkUtil.Goto(way);
            Assert.True(_game.App.StepUntil(() => Screens.IsUIShow(screen), 10), screen);
            if (screen == ComDef.DevelopUITask)
                Assert.Equal(way == "8" ? "hero" : "soldier", Panel<UI_TeamPanel>(screen).m_c1.SelectedPage);
            if (way == "4;1") Assert.True(Panel<Shop.UI_ShopPanel>(screen).m_ArenaPanel.VisibleInTree);
            if (way == "16;1") Assert.Equal(1, Panel<Activities.UI_ActivitiesPanel>(screen).m_ActivityTabList.m_c1.SelectedIndex);
            if (way == "19;1") Assert.Equal(1, Panel<MissionsUI.UI_FunctionMissionsPanel>(screen).m_Task_btn.SelectedIndex);
            Screens.CloseUI(screen);
            _game.App.Step(1);
        }
    }

    [Fact]
    public void Who_asks_for_help_is_seen_and_helped_with_a_tap()
    {
        bool wanted = true;
        News.IsHelpWanted = () => wanted;
        News.HelpMembers = () => wanted = false;
        Screen.Refresh();
        _game.Tap(Screen.m_AllianceHelp);
        Assert.False(wanted);
        Screen.Refresh();
        Assert.False(Screen.m_AllianceHelp.Visible);
    }

    [Fact]
    public void The_player_reads_who_he_is_how_far_he_has_come_and_how_long_his_five_days_last()
    {
        News.Chapter = () => ("The Feast", "2/5");
        News.FiveDaysEnd = () => _game.App.App.Clock.GetUtcNow().ToUnixTimeSeconds() + 2 * 86400 + 5 * 3600 + 30;
        int next = PlayerContext.Instance.InfoSettingData.getUpLevelExp();
        PlayerContext.Instance.UpdateCurrency4Server(
            new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_EXP, num = next / 4 });
        Screen.Refresh();
        UI_PlayerHead player = Screen.m_Player;
        Assert.Equal(25, player.m_Exp.Value, 0.1);
        Assert.Equal(("30", "VIP 0"), (player.m_PlayerLv.Text, player.m_BtnVIP.Title));
        Assert.Equal($"{PlayerContext.Instance.formationModel.GetDefaultFormationData().power}", player.m_Power.Text);
        Assert.Equal(("The Feast", "2/5"), (Screen.m_Story.m_Title.Text, Screen.m_Story.m_Story.Text));
        Assert.Equal((true, "2d 5h"), (Screen.m_SevenDay.Visible, Screen.m_SevenDay.m_Time.Text));

        News.FiveDaysEnd = () => 0;
        _game.App.Step(1.1);
        Assert.False(Screen.m_SevenDay.Visible);
    }

    [Fact]
    public void Each_counter_names_what_it_counts_and_sells_the_same()
    {
        Regeneration[] points = [Regeneration.Vigor, Regeneration.ArenaTickets, Regeneration.TitanVigor];
        CURRENCY_TYPE[] kinds = [.. points.Select(kind => kind.Currency)];
        _game.Online.Server.Edit(server =>
        {
            for (int i = 0; i < kinds.Length; i++) server.Pay(kinds[i], server.Amount(kinds[i]) - i);
        });
        PlayerContext.Instance.GetVigorPoint();
        _game.Online.WaitUntil(() => PlayerContext.Instance.GetCurrencyNumById(kinds[0]) == 0);
        _game.App.Step();
        for (int i = 0; i < kinds.Length; i++)
        {
            var counter = (UI_TicketNumberItem)Screen.m_Player.m_TicketNumber.ChildAt(i);
            Assert.Contains($"]{i}[", counter.m_Number1.m_Number.Text);
            _game.Tap(counter.m_Btn1);
            UI_Tip tip = Panel<UI_Tip>(ComDef.ItemTipUI);
            string name = tip.m_Name.Text;
            Assert.Contains(Duration.Full(PlayerContext.Instance.GetSecondsToNextPoint(points[i])), tip.m_Text3.Text);
            Assert.Equal(Localize(ConfigDataMgr.Instance.GetItemListConfig((int)kinds[i])!.Name), name);
            _game.App.Step(1).Click(5, 1300).Step(1);
            _game.Tap(counter.m_Number1.m_BtnAdd);
            Assert.Contains(name, BootedGame.MessageBox.m_BoxName.Text);
            Screens.CloseUI(ComDef.PopUpPanel);
            // Who misses some elsewhere is led to the same question.
            VelkUtil.Goto(JumpType.BuyVigor, (int)kinds[i]);
            Assert.Contains(name, BootedGame.MessageBox.m_BoxName.Text);
            _game.App.Step(1);
            string offer = BootedGame.MessageBox.m_msg.VisibleText();
            int diamonds = PlayerContext.UserBase.Diamond;
            _game.Tap(BootedGame.MessageBox.m_Btn_ok);
            _game.Online.WaitUntil(() => PlayerContext.Instance.GetCurrencyNumById(kinds[i]) > i);
            int[] traded = [diamonds - PlayerContext.UserBase.Diamond, PlayerContext.Instance.GetCurrencyNumById(kinds[i]) - i];
            Assert.All(traded, amount => Assert.Matches($@"\b{amount}\b", offer));
        }
    }

    /// <summary>The sign of the player's own page lies beside its button, and an offer's entry is a sign itself.</summary>
    private bool HasSign(Node button) =>
        button == Screen.m_GiftNoticeIcon ? button.Visible
        : button == Screen.m_Player.m_BtnSimpleHead ? Screen.m_Player.m_Read.Visible
        : Signs(button).Any(sign => sign.Visible);

    private static IEnumerable<Node> Signs(Node node) =>
        node.Children.SelectMany(Signs).Concat(node.Children.Where(child => child.Icon == "red-point"));
}
