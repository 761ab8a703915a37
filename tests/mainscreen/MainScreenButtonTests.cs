/*
 * Opens screens from the main screen by its buttons, by links and by travelling to maps, and
 * checks the badges, texts and counters around them. The save has player level 30 and castle level
 * 10, so that no feature is locked. Many tests replace a delegate in Content, which the panel
 * reads for its badges and notices, then refresh the panel and look at the controls. Opening a
 * screen or changing the scene takes time, so the tests step the app until the state is reached or
 * a limit of 10 seconds has passed. The currency tests instead change the server's save and wait
 * for the client to catch up.
 */
using Common;
using Develop;
using ItemTip;
using MainUI;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The buttons of the main screen, for a player who has unlocked all of them.</summary>
[Collection("Game")]
public sealed class MainScreenButtonTests : IDisposable
{
    private readonly MainScreenGame _game = new(server =>
    {
        server.Save.User.level = 30;
        server.Save.City.Buildings.Single(building => building.buildingId == (int)EMBuildingType.MainCastle).level = 10;
    });

    private UI_MainUI MainPanel => _game.MainPanel;
    private static PlayerContext Player => PlayerContext.Instance;
    private static UIManager Screens => UIManager.Instance;
    private static MainScreenContent Content => PlayerContext.Instance.MainScreenContent;

    /// <summary>The main screen's buttons, with the screen that each of them opens and its notification badge.</summary>
    private (Node Button, string Screen, MainScreenBadge? Badge)[] Buttons =>
    [
        (MainPanel.m_MainBoard.m_BtnTeam1.m_Hero, ComDef.DevelopUITask, MainScreenBadge.Heroes),
        (MainPanel.m_MainBoard.m_BtnTeam1.m_Union, ComDef.AllianceUI, MainScreenBadge.Alliance),
        (MainPanel.m_MainBoard.m_BtnTeam1.m_Goods, ComDef.BackPackUI, MainScreenBadge.Bag),
        (MainPanel.m_MainBoard.m_BtnTeam1.m_Task, ComDef.FunctionalMissionsUI, MainScreenBadge.Missions),
        (MainPanel.m_Story, ComDef.StoryMissionsUI, MainScreenBadge.Story),
        (MainPanel.m_Sports, ComDef.ArenaUI, MainScreenBadge.Arena),
        (MainPanel.m_SevenDay, ComDef.RookieActivityUI, MainScreenBadge.FiveDays),
        (MainPanel.m_OperationalActivities, ComDef.Activityies, MainScreenBadge.Events),
        (MainPanel.m_PickingCard, ComDef.LuckyUITask, MainScreenBadge.LuckyDraw),
        (MainPanel.m_GiftNoticeIcon, ComDef.GiftNoticeUITask, MainScreenBadge.Offers),
        (MainPanel.m_Player.m_BtnSimpleHead, ComDef.PlayerSettingUI, MainScreenBadge.Player),
        (MainPanel.m_Player.m_BtnVIP, ComDef.VipMainUI, MainScreenBadge.Vip),
        (MainPanel.m_Player.m_Power, ComDef.FormationUITask, null),
        (MainPanel.m_Talk.m_TalkEnter, ComDef.ChatUI, null),
        (MainPanel.m_Talk.m_TalkBtn, ComDef.ChatUI, null),
        (MainPanel.m_MainBoard.m_BtnTeam2.m_Mail, ComDef.MailBoxUI, MainScreenBadge.Mail),
        (MainPanel.m_MainBoard.m_BtnTeam2.m_Shop, ComDef.ShopUI, null),
        (MainPanel.m_MainBoard.m_BtnTeam2.m_Rank, ComDef.RankUITask, null),
    ];

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Walks through the table of buttons. For an entry, its badge alone is switched on, the
    /// buttons with a visible badge are compared with the expected one, and then the button is
    /// tapped and its screen closed again.
    /// </summary>
    [Fact]
    public void Each_button_shows_its_own_badge_and_opens_its_own_screen()
    {
        MainScreenBadge? visibleBadge = null;
        // Replaces the condition of each badge, so the player's real state has no influence. The
        // lambdas share visibleBadge, so assigning it in the loop below moves the badge from
        // button to button.
        foreach (MainScreenBadge badge in Enum.GetValues<MainScreenBadge>()) Content[badge] = () => badge == visibleBadge;

        foreach ((Node button, string screen, MainScreenBadge? badge) in Buttons)
        {
            // For an entry without a badge this is null, which equals none of the enum's values,
            // so no button at all may show a badge.
            visibleBadge = badge;
            MainPanel.Refresh();
            Node[] expected = badge == null ? [] : [button];
            Assert.Equal(expected, Buttons.Select(entry => entry.Button).Where(HasBadge));

            // The bottom board shows one of two rows at a time. A button that isn't visible in the
            // tree must be in the other row, which the menu button brings up.
            bool isOnOtherRow = !button.VisibleInTree;
            if (isOnOtherRow) _game.Tap(MainPanel.m_MainBoard.m_Menu);
            // Lets the change of rows finish, because Tap aims at the button's current position.
            _game.App.Step(1);
            _game.Tap(button);
            Assert.True(_game.App.StepUntil(() => Screens.IsUIShow(screen), 10), screen);
            // The link tests open the same screen on its "soldier" page, so an open screen alone
            // doesn't prove that the button chose heroes.
            if (screen == ComDef.DevelopUITask) Assert.Equal("hero", Panel<UI_TeamPanel>(screen).m_c1.SelectedPage);

            // The next entry needs the main screen on top and its menus at rest, otherwise its tap
            // could miss. The two asserts below make sure of that.
            Screens.CloseAllAboveMainScreen();
            _game.App.Step(1);
            Assert.True(Screens.IsMainUITop);
            Assert.False(MainPanel.MenuPlaying);
        }
    }

    /// <summary>
    /// The ticket counter in the resource bar tells the two places apart: it's shown in the
    /// campaign and gone in the city.
    /// </summary>
    [Fact]
    public void Player_can_travel_to_the_campaign_and_back()
    {
        TravelTo(MainPanel.m_MainBoard.m_Fight, GameSceneState.AtPve);
        Assert.True(_game.ResourceBar.m_Ticket.VisibleInTree);

        _game.Tap(MainPanel.m_MainBoard.m_BackHome);
        WaitForCity();
        Assert.False(_game.ResourceBar.m_Ticket.VisibleInTree);
    }

    [Fact]
    public void Escape_key_returns_from_the_Daily_Trials()
    {
        // With a Titan present, the hidden button checked below is due to the place and not to a
        // lack of visits.
        AddTitan();
        TravelTo(MainPanel.m_DailyCopy, GameSceneState.AtDailyCopy);
        Assert.True(_game.ResourceBar.m_Ticket.VisibleInTree);
        Assert.False(MainPanel.m_BtnBoss.Visible);

        _game.App.Press(Key.Escape);
        WaitForCity();
        Assert.False(_game.ResourceBar.m_Ticket.VisibleInTree);
    }

    [Fact]
    public void Tapping_the_Titan_on_the_campaign_map_opens_the_Titan_page()
    {
        // Must come before the journey, since it changes the source of the visit without
        // refreshing the panel.
        AddTitan();
        TravelTo(MainPanel.m_MainBoard.m_Fight, GameSceneState.AtPve);
        Assert.True(MainPanel.m_BtnBoss.Visible);

        _game.App.Step(1);
        _game.Tap(MainPanel.m_BtnBoss);
        Assert.True(_game.App.StepUntil(() => Screens.IsUIShow(ComDef.AllianceUI), 10));
        // The alliance screen has several pages, so the test also checks that the Titan's page is
        // the selected one.
        Assert.Equal("titan", Panel<UIPrefab.UI_Canvas_Alliance>(ComDef.AllianceUI).m_inside.SelectedPage);

        Screens.CloseUI(ComDef.AllianceUI);
        _game.App.Step(1);
        // On a map the side menu stays away after a screen has closed, whereas in the city it
        // slides back in.
        AssertSideMenuIsHidden();
    }

    [Fact]
    public void Links_of_missions_and_items_open_the_right_screens()
    {
        (string Link, string Screen)[] cases =
        [
            ("3", ComDef.ArenaUI), ("4;1", ComDef.ShopUI), ("8", ComDef.DevelopUITask), ("9", ComDef.DevelopUITask),
            ("10", ComDef.VipMainUI), ("11", ComDef.LuckyUITask), ("12", ComDef.RankUITask), ("14", ComDef.AllianceUI),
            ("15", ComDef.Activityies), ("16;1", ComDef.Activityies), ("19;1", ComDef.FunctionalMissionsUI),
            ("19;3", ComDef.StoryMissionsUI), ("24", ComDef.VipUI),
        ];
        foreach ((string link, string screen) in cases)
        {
            // A link is a number for the kind of jump, optionally followed by a semicolon and an
            // argument. The argument can change the screen itself: "19;1" opens the functional
            // missions, "19;3" the story missions.
            VelkUtil.Goto(link);
            Assert.True(_game.App.StepUntil(() => Screens.IsUIShow(screen), 10), screen);
            CheckTab(link, screen);
            // Neighboring cases such as "8" and "9" share a screen. Without closing it, the second
            // could pass on the screen that the first has left open.
            Screens.CloseUI(screen);
            _game.App.Step(1);
        }

        // Checks the selected tab for links that ask for one. The others match no case, so for
        // them the open screen is enough.
        static void CheckTab(string link, string screen)
        {
            switch (link)
            {
                case "8":
                    Assert.Equal("hero", Panel<UI_TeamPanel>(screen).m_c1.SelectedPage);
                    break;
                case "9":
                    Assert.Equal("soldier", Panel<UI_TeamPanel>(screen).m_c1.SelectedPage);
                    break;
                case "4;1":
                    Assert.True(Panel<Shop.UI_ShopPanel>(screen).m_ArenaPanel.VisibleInTree);
                    break;
                case "16;1":
                    Assert.Equal(1, Panel<Activities.UI_ActivitiesPanel>(screen).m_ActivityTabList.m_c1.SelectedIndex);
                    break;
                case "19;1":
                    Assert.Equal(1, Panel<MissionsUI.UI_FunctionMissionsPanel>(screen).m_Task_btn.SelectedIndex);
                    break;
            }
        }
    }

    [Fact]
    public void Help_button_disappears_after_helping_the_alliance()
    {
        // The two delegates share this flag: it decides whether the button is wanted, and helping
        // clears it. The tap must therefore reach HelpMembers for the test to pass.
        bool isHelpWanted = true;
        Content.IsHelpWanted = () => isHelpWanted;
        Content.HelpMembers = () => isHelpWanted = false;
        MainPanel.Refresh();

        _game.Tap(MainPanel.m_AllianceHelp);
        Assert.False(isHelpWanted);

        MainPanel.Refresh();
        Assert.False(MainPanel.m_AllianceHelp.Visible);
    }

    [Fact]
    public void Main_screen_shows_the_level_and_power_of_the_player()
    {
        int neededExp = Player.InfoSettingData.getUpLevelExp();
        // A quarter of the needed experience should fill a quarter of the bar. The division drops
        // the remainder, hence the tolerance: 1001 needed gives 250, which is 24.98 percent.
        Player.UpdateCurrency4Server(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_EXP, num = neededExp / 4 });
        MainPanel.Refresh();

        UI_PlayerHead player = MainPanel.m_Player;
        Assert.Equal("30", player.m_PlayerLv.Text);
        Assert.Equal(25, player.m_Exp.Value, 0.1);
        Assert.Equal("VIP 0", player.m_BtnVIP.Title);
        Assert.Equal($"{Player.formationModel.GetDefaultFormationData().power}", player.m_Power.Text);
    }

    [Fact]
    public void Story_button_shows_the_chapter_and_its_progress()
    {
        Content.Chapter = () => ("The Feast", "2/5");
        MainPanel.Refresh();
        Assert.Equal("The Feast", MainPanel.m_Story.m_Title.Text);
        Assert.Equal("2/5", MainPanel.m_Story.m_Story.Text);
    }

    [Fact]
    public void Five_Days_button_counts_down_and_disappears_at_the_end()
    {
        const int twoDaysAndFiveHours = (2 * 24 + 5) * 3600;
        // The end is computed anew on each call and so stays equally far away. The extra 30
        // seconds keep the text from falling to "2d 4h" when a moment passes before it's
        // formatted.
        Content.FiveDaysEnd = () => _game.App.App.Clock.GetUtcNow().ToUnixTimeSeconds() + twoDaysAndFiveHours + 30;
        MainPanel.Refresh();
        Assert.True(MainPanel.m_SevenDay.Visible);
        Assert.Equal("2d 5h", MainPanel.m_SevenDay.m_Time.Text);

        // Zero lies far in the past. There is no refresh here, so the button has to notice the end
        // by itself within about a second.
        Content.FiveDaysEnd = () => 0;
        _game.App.Step(1.1);
        Assert.False(MainPanel.m_SevenDay.Visible);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void Icon_of_a_currency_opens_its_tooltip(int index)
    {
        (Regeneration kind, UI_TicketNumberItem counter) = PrepareCurrency(index);
        // The amount stands between color tags, as in "[color=#FFFFFF]1[/color]/62". Including the
        // brackets matches the whole amount, so neither 10 nor the cap can pass for 1.
        Assert.Contains($"]{index}[", counter.m_Number1.m_Number.Text);

        _game.Tap(counter.m_Btn1);
        UI_Tip tooltip = Panel<UI_Tip>(ComDef.ItemTipUI);
        Assert.Equal(GetName(kind), tooltip.m_Name.Text);
        Assert.Contains(Duration.Full(Player.GetSecondsToNextPoint(kind)), tooltip.m_Text3.Text);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void Plus_button_next_to_a_currency_offers_more_of_it(int index)
    {
        (Regeneration kind, UI_TicketNumberItem counter) = PrepareCurrency(index);
        _game.Tap(counter.m_Number1.m_BtnAdd);
        Assert.Contains(GetName(kind), BootedGame.MessageBox.m_BoxName.Text);
        // Closes the first offer, so that the next assert can't be satisfied by a box that was
        // still open.
        Screens.CloseUI(ComDef.PopUpPanel);

        // Links from other screens open the same offer.
        VelkUtil.Goto(JumpType.BuyVigor, (int)kind.Currency);
        Assert.Contains(GetName(kind), BootedGame.MessageBox.m_BoxName.Text);
        _game.App.Step(1);

        // Read before the purchase, because the text has to be compared with what is actually paid
        // and received.
        string offer = BootedGame.MessageBox.m_msg.VisibleText();
        int diamonds = PlayerContext.UserBase.Diamond;
        _game.TapOk();
        // PrepareCurrency has left exactly index units, so a higher amount means that the purchase
        // has arrived.
        _game.Online.WaitUntil(() => Player.GetCurrencyNumById(kind.Currency) > index);
        int paid = diamonds - PlayerContext.UserBase.Diamond;
        int received = Player.GetCurrencyNumById(kind.Currency) - index;
        // The numbers come from the change in the balances, not from constants. The word
        // boundaries demand a whole number: if 20 diamonds were paid, "120" in the offer doesn't
        // match.
        Assert.Matches($@"\b{paid}\b", offer);
        Assert.Matches($@"\b{received}\b", offer);
    }

    /// <summary>
    /// Gives the player a different amount of each regenerating currency (0, 1 and 2), so that the test notices if they're mixed
    /// up.
    /// </summary>
    private (Regeneration Kind, UI_TicketNumberItem Counter) PrepareCurrency(int index)
    {
        // The order must be that of the counters in the panel, because the same index picks the
        // currency here and the child node below.
        Regeneration[] kinds = [Regeneration.Vigor, Regeneration.ArenaTickets, Regeneration.TitanVigor];
        _game.Online.Server.Edit(server =>
        {
            // Pays all but i units: with 62 in stock and i = 2, it pays 60 and leaves 2.
            for (int i = 0; i < kinds.Length; i++) server.Pay(kinds[i].Currency, server.Amount(kinds[i].Currency) - i);
        });
        // The edit changes the server's save, so the client has to ask for the new amounts. Vigor
        // comes first in the list and is thus expected to reach 0. The step afterwards updates the
        // counters.
        Player.GetVigorPoint();
        _game.Online.WaitUntil(() => Player.GetCurrencyNumById(Regeneration.Vigor.Currency) == 0);
        _game.App.Step();
        return (kinds[index], (UI_TicketNumberItem)MainPanel.m_Player.m_TicketNumber.ChildAt(index));
    }

    /// <summary>
    /// The number of a currency is also the ID of its item, whose configuration holds the key of
    /// the localized name.
    /// </summary>
    private static string GetName(Regeneration kind) =>
        Localize(ConfigDataMgr.Instance.GetItemListConfig((int)kind.Currency)!.Name);

    /// <summary>
    /// Announces a visit by the first configured role, which is sure to exist. The end is computed
    /// on each call, so it stays an hour away and can't run out during a test.
    /// </summary>
    private static void AddTitan()
    {
        int monster = ConfigDataMgr.Instance.RoleListConfigs.Value!.Keys.First();
        Content.Titan = () => new TitanVisit(monster, EngineUtil.GetServerTime() + 3600);
    }

    private void TravelTo(Node button, GameSceneState destination)
    {
        _game.Tap(button);
        Assert.True(_game.App.StepUntil(() => GameSceneMgr.CurState == destination, 10), $"{destination}");
    }

    /// <summary>
    /// The scene's state changes before the menus have come to rest, so another second passes
    /// before the test goes on.
    /// </summary>
    private void WaitForCity()
    {
        Assert.True(_game.App.StepUntil(() => GameSceneMgr.CurState == GameSceneState.AtMain, 10));
        _game.App.Step(1);
    }

    /// <summary>
    /// At rest in the city the offset is 0. A value below -500 means that the panel has slid out to
    /// the left.
    /// </summary>
    private void AssertSideMenuIsHidden() => Assert.True(MainPanel.m_Player.OffsetX < -500);

    private bool HasBadge(Node button)
    {
        // The button for offers has no badge, but is only visible if there are offers. The badge for the player's profile is next
        // to its button, not inside it.
        if (button == MainPanel.m_GiftNoticeIcon) return button.Visible;
        if (button == MainPanel.m_Player.m_BtnSimpleHead) return MainPanel.m_Player.m_Read.Visible;
        return GetBadges(button).Any(badge => badge.Visible);
    }

    /// <summary>
    /// Collects the red points at any depth below a node, but not the node itself. A node without
    /// children yields nothing, which ends the recursion.
    /// </summary>
    private static IEnumerable<Node> GetBadges(Node node) =>
        node.Children.SelectMany(GetBadges).Concat(node.Children.Where(child => child.Icon == "red-point"));
}
