/*
 * Tests the main screen for a new player: how its menus slide away for other screens, which
 * features are locked, and how the pop-ups, chat, Titan and vigor behave. A screen that is opened
 * while the menus slide out waits until they are gone, so tests of that part depend on the exact
 * order of opening, stepping and asserting. Content supplies replaceable delegates for badges,
 * chat and Titan, and the panel reads them on a refresh, an event or a timer. Helpers at the end
 * set the vigor or a Titan's visit and check that the menus are back at rest.
 */
using Common;
using MainUI;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The main screen in the city of a new player.</summary>
[Collection("Game")]
public sealed class MainScreenTests : IDisposable
{
    private readonly MainScreenGame _game = new();

    private HeadlessApp App => _game.App;
    private UI_MainUI MainPanel => _game.MainPanel;
    private static MainUITask MainScreen => MainScreenGame.MainScreen;
    private static UIManager Screens => UIManager.Instance;
    private static MainScreenContent Content => PlayerContext.Instance.MainScreenContent;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The first assert runs right after the tap and shows that the screen waits. It must then open
    /// within a second, with the side menu already out of sight.
    /// </summary>
    [Fact]
    public void Screens_open_after_the_menus_have_slid_out()
    {
        _game.Tap(MainPanel.m_Player.m_BtnSimpleHead);
        Assert.False(Screens.IsUIShow(ComDef.PlayerSettingUI));
        Assert.True(App.StepUntil(() => Screens.IsUIShow(ComDef.PlayerSettingUI), 1));
        Assert.True(MainPanel.m_Player.OffsetX < -500);

        Screens.CloseUI(ComDef.PlayerSettingUI);
        App.Step(1);
        AssertMenusAreVisible();
    }

    /// <summary>
    /// Opening is put off while the menus slide out. ShowMenu interrupts this after 0.1 seconds,
    /// and the waiting screen must open within that call, as no step follows.
    /// </summary>
    [Fact]
    public void Screen_opens_immediately_if_the_menus_return_before_they_have_slid_out()
    {
        MainScreen.HideMenuAndBottom();
        Screens.Open(ComDef.PlayerSettingUI, push: false);
        App.Step(0.1);
        MainPanel.ShowMenu();
        Assert.True(Screens.IsUIShow(ComDef.PlayerSettingUI));
    }

    [Fact]
    public void Screen_opens_immediately_if_the_player_travels_to_a_map_while_the_menus_are_sliding_out()
    {
        MainScreen.HideMenuAndBottom();
        Screens.Open(ComDef.PlayerInfoUI, push: false);
        // Switching to the layout for a map ends the slide at once, so the waiting screen has to
        // be open without another step.
        MainPanel.ShowUIAtMap(showBoard: true, hasOverview: false);
        Assert.False(MainPanel.MenuPlaying);
        Assert.True(Screens.IsUIShow(ComDef.PlayerInfoUI));
    }

    [Fact]
    public void Locked_features_are_hidden_or_show_the_level_that_unlocks_them()
    {
        Node[] lockedFeatures =
        [
            MainPanel.m_DailyCopy, MainPanel.m_Sports, MainPanel.m_OperationalActivities,
            MainPanel.m_Ticket1, MainPanel.m_Ticket2,
        ];
        Assert.DoesNotContain(lockedFeatures, feature => feature.Visible);

        // Unlike the features above, the alliance button stays visible while locked. The tap gives
        // a message, and the menus must not start to slide out for a screen that won't open.
        _game.Tap(MainPanel.m_MainBoard.m_BtnTeam1.m_Union);
        Assert.StartsWith("Opens at castle level", MainScreenGame.Tip);
        Assert.False(MainPanel.MenuPlaying);
    }

    [Fact]
    public void Link_to_a_locked_feature_shows_a_message()
    {
        VelkUtil.Goto(JumpType.Arena);
        // Gives a wrongly opened screen time to appear, so that the last assert means something.
        App.Step(1);
        Assert.NotNull(MainScreenGame.Tip);
        Assert.False(Screens.IsUIShow(ComDef.ArenaUI));
    }

    [Fact]
    public void Buttons_appear_at_the_player_level_that_unlocks_them()
    {
        // An end one day ahead keeps the Five Days button from being hidden for lack of time,
        // which leaves the level as the deciding condition.
        Content.FiveDaysEnd = () => EngineUtil.GetServerTime() + 86400;
        (Node Button, int Level)[] cases =
            [(MainPanel.m_SevenDay, 4), (MainPanel.m_OperationalActivities, 5), (MainPanel.m_DailyCopy, 12)];
        foreach ((Node button, int level) in cases)
        {
            // Tests both sides of each limit: the button for level 4 must be hidden at 3 and
            // visible at 4.
            SetLevel(level - 1);
            Assert.False(button.VisibleInTree);
            SetLevel(level);
            Assert.True(button.VisibleInTree);
        }

        void SetLevel(int level)
        {
            PlayerContext.UserBase.Level = level;
            MainPanel.Refresh();
        }
    }

    [Fact]
    public void Menus_return_if_a_link_to_an_item_does_not_open_a_screen()
    {
        // Replaces the shop's jump with one that reports failure, so that following the link
        // leaves no new screen behind for which the menus would stay hidden.
        JumpTable.Instance.Register(JumpType.Shop, (_, _) => false);
        Screens.Open(ComDef.GetItemUITask, push: false, ("Open", ConfigDataMgr.Instance.GetItemListConfig(1101)));
        var panel = Panel<UI_AccessPanel>(ComDef.GetItemUITask);
        panel.m_GetItemList.Children.Cast<Develop.UI_AccessCell>().Last().m_Goto.Click();
        App.Step(1);
        AssertMenusAreVisible();
    }

    [Fact]
    public void Game_continues_after_the_player_has_closed_the_pop_up_with_a_new_hero()
    {
        // Set by the callback for closing, which stands for the rest of the game waiting behind
        // the pop-up.
        bool hasContinued = false;
        LuckyTurnData hero = LuckyTurnData.Create(new Item { configId = 2001, count = 1 });
        TipsUtil.OpenLuckyObatinTips(hero, onClose: () => hasContinued = true);
        App.Step(2);
        _game.Tap(Panel<UIPrefab.UI_LuckyObtainTips>(ComDef.LuckyObtainTipsUITask).m_bg);
        Assert.True(hasContinued);
    }

    [Fact]
    public void Game_continues_if_a_new_hero_cannot_be_shown()
    {
        // The broken hero is expected to cause a log entry, so the log is silenced for a moment.
        // The old sink returns before the asserts, so a failed assert can't leave later tests
        // without a log.
        Action<string, Exception?> sink = EngineLog.Sink;
        EngineLog.Sink = (_, _) => { };
        bool hasContinued = false;
        Action onClose = () => hasContinued = true;
        // The array holds a single null, so there is a card to show but no data for it.
        var missingHero = new LuckyTurnData[1];
        Screens.Open(ComDef.LuckyObtainTipsUITask, push: false, ("cards", missingHero), ("closed", onClose));
        App.Step(1);
        EngineLog.Sink = sink;

        Assert.True(hasContinued);
        AssertMenusAreVisible();
    }

    [Fact]
    public void Power_is_updated_when_research_finishes()
    {
        string power = MainPanel.m_Player.m_Power.Text;
        CityData city = PlayerContext.Instance.cityData;
        ResearchData technology = city.GetResearchDataListByType(EMResearchType.Military)[0];
        // The research has one second left, so the step of 1.1 seconds completes it. The panel
        // isn't refreshed by the test and has to update the power itself.
        city.m_ResearchInstituteData!.StartResearch(technology, total: 1, rest: 1);
        App.Step(1.1);
        Assert.NotEqual(power, MainPanel.m_Player.m_Power.Text);
    }

    [Fact]
    public void Tutorial_switches_to_the_first_row_of_buttons_even_while_the_rows_are_changing()
    {
        UI_MainBoard board = MainPanel.m_MainBoard;
        _game.Tap(board.m_Menu);
        // Stops in the middle of the change to the second row. The request for the first row must
        // win over it once everything has settled.
        App.Step(0.1);
        MainScreen.SwitchButtomMenu(bFirstLine: true);
        App.Step(1);
        Assert.True(board.m_BtnTeam1.Visible);
        Assert.False(board.m_BtnTeam2.Visible);
    }

    /// <summary>
    /// The menu button stands in for badges that can't be seen, so it must ignore those of the
    /// visible row. The test goes through three states: a badge in the visible row, one in the
    /// hidden row, and the rows swapped.
    /// </summary>
    [Fact]
    public void Menu_button_shows_a_badge_for_the_hidden_row_of_buttons()
    {
        UI_MainBoard board = MainPanel.m_MainBoard;
        bool hasMail = false;
        // Hero and mission badges are in the first row, mail is in the second. Fixing all three
        // makes the result independent of the player's save.
        Content[MainScreenBadge.Heroes] = () => false;
        Content[MainScreenBadge.Missions] = () => true;
        Content[MainScreenBadge.Mail] = () => hasMail;
        MainPanel.Refresh();
        Assert.True(board.m_BtnTeam1.m_Task.m_Read.Visible);
        Assert.False(board.m_Menu.m_Read.Visible);

        hasMail = true;
        // Changing the flag alone isn't noticed. The event makes the screen read the condition
        // again.
        EventManager.Brocast(EventNameConstant.EventOnRefreshMailBoxRedPoint);
        App.Step();
        Assert.True(board.m_Menu.m_Read.Visible);

        // After the swap the first row is the hidden one, so its mission badge has to go. The mail
        // badge is still on, but now in plain view.
        Content[MainScreenBadge.Missions] = () => false;
        EventManager.Brocast(EventNameConstant.EventOnRefreshMissionsRedPoint);
        _game.Tap(board.m_Menu);
        App.Step(1);
        Assert.False(board.m_Menu.m_Read.Visible);
    }

    [Fact]
    public void Double_tap_on_the_menu_button_only_switches_the_bottom_menu_once()
    {
        UI_MainBoard board = MainPanel.m_MainBoard;
        // No step lies between the taps, so the second arrives while the rows are changing. If it
        // counted, the first row would be back at the end.
        _game.Tap(board.m_Menu);
        _game.Tap(board.m_Menu);
        App.Step(1);
        Assert.Equal("BtnTeam2", board.m_c1.SelectedPage);
        Assert.True(board.m_BtnTeam2.Visible);
        Assert.False(board.m_BtnTeam1.Visible);
    }

    [Fact]
    public void Board_of_the_main_screen_blocks_taps_between_its_buttons()
    {
        // NodeAt finds the node that a tap at this point would hit. A result other than null means
        // that the board catches the tap instead of letting it through to the city.
        Assert.NotNull(MainPanel.m_MainBoard.NodeAt(690, 170));
    }

    [Fact]
    public void Confirmation_appears_again_if_the_price_of_vigor_has_changed()
    {
        SetVigor(0);
        BuyVigorWhenEmpty();
        UI_PopUpPanel messageBox = BootedGame.MessageBox;
        // The text ends with the purchases left, and the word boundaries keep 20 from matching
        // inside a longer number such as 120.
        Assert.Matches(@"\b20\b.*\b2/2$", messageBox.m_msg.VisibleText());

        // Changes the purchase count behind the open box, so its text is out of date. The first OK
        // must therefore show the new price instead of buying.
        PlayerContext.Instance.buyModel.UpdateBuyList(EASY_BUY_TYPE.PVE_VIGOR, 3);
        _game.TapOk();
        // The second half of a double tap doesn't confirm the new price.
        App.Step(0.1);
        _game.TapOk();
        Assert.True(Screens.IsUIShow(ComDef.PopUpPanel));
        Assert.Matches(@"\b40\b.*\b0/2$", messageBox.m_msg.VisibleText());
    }

    [Fact]
    public void Vigor_cannot_be_bought_after_the_last_purchase_of_the_day()
    {
        PlayerContext player = PlayerContext.Instance;
        VigorPack pack = VigorPack.All.Single(pack => pack.Kind == Regeneration.Vigor);
        // The daily limit depends on the VIP level. Setting the count of purchases to that limit
        // leaves none for today.
        player.buyModel.UpdateBuyList(EASY_BUY_TYPE.PVE_VIGOR, pack.GetDailyLimit(player.vipData.m_CurrLevelConfig));
        BuyVigorWhenEmpty();
        BootedGame.MessageBox.m_Btn_ok.Click();
        Assert.Equal(Localize(Texts.NoPurchasesLeftToday), MainScreenGame.Tip);
    }

    [Fact]
    public void Chat_shows_the_newest_message_first_and_then_older_ones()
    {
        // The lines are given from oldest to newest, but the display has to start at the end of
        // the list.
        Content.ChatLines = () => ["old", "middle", "new"];
        EventManager.Brocast(EventNameConstant.EventOnRefreshNowChat);

        List list = MainPanel.m_Talk.m_TalkEnter.m_Chatlist;
        var seen = new List<string>();
        // A round takes 2.5 seconds, so the list is read after 1, 3.5, 6 and 8.5 seconds. The
        // fourth reading shows that it starts over after the oldest line.
        for (int i = 0; i < 4; i++)
        {
            App.Step(1);
            // The line in view is the one whose position equals the scroll position. Single fails
            // if the list is caught between two lines.
            UI_ChatItem visible = list.Children.OfType<UI_ChatItem>().Single(line => line.Y == list.ScrollPosition);
            seen.Add(visible.m_Text.Text);
            App.Step(1.5);
        }
        Assert.Equal(["new", "middle", "old", "new"], seen);

        Content.ChatLines = () => ["middle", "new", "newest"];
        EventManager.Brocast(EventNameConstant.EventOnRefreshNowChat);
        App.Step(1);
        Assert.Contains("newest", list.VisibleText());
    }

    [Fact]
    public void Titan_disappears_at_the_end_of_the_countdown_and_is_reloaded_once()
    {
        int reloads = 0;
        Content.ReloadTitan = () => reloads++;
        // Of the 3 seconds, 0.9 are left after the first step, so the Titan must still be there.
        // The second step goes well past the end, which would reveal a reload that repeats each
        // second.
        AddTitan(secondsLeft: 3);
        Assert.Equal("00:00:03", MainPanel.m_BtnBoss.m_Time.Text);

        App.Step(2.1);
        Assert.True(MainPanel.m_BtnBoss.Visible);
        Assert.Equal(0, reloads);

        App.Step(5);
        Assert.False(MainPanel.m_BtnBoss.Visible);
        Assert.Equal(1, reloads);
    }

    [Fact]
    public void Titan_disappears_after_its_defeat()
    {
        AddTitan(secondsLeft: 3600);
        Assert.True(MainPanel.m_BtnBoss.Visible);

        // Almost an hour is left on the countdown, so the button can't vanish because of the time.
        // It has to follow the missing visit.
        Content.Titan = () => null;
        MainPanel.Refresh();
        Assert.False(MainPanel.m_BtnBoss.Visible);
    }

    /// <summary>
    /// The cap is 62. Reaching it exactly still gives white, and 63 is the first amount shown in
    /// green.
    /// </summary>
    [Theory]
    [InlineData(10, "[color=#FFFFFF]10[/color]/62")]
    [InlineData(62, "[color=#FFFFFF]62[/color]/62")]
    [InlineData(63, "[color=#00FF00]63[/color]/62")]
    public void Vigor_is_green_above_the_cap(int amount, string expected)
    {
        SetVigor(amount);
        Assert.Equal(expected, PlayerContext.Instance.GetVigorText(Regeneration.Vigor));
    }

    [Theory]
    [InlineData(61, true)]
    [InlineData(62, false)]
    [InlineData(63, false)]
    public void Vigor_can_only_be_bought_below_the_cap(int amount, bool canBuy)
    {
        SetVigor(amount);
        // Removes a message that may still be open, so that the tip read below can come from this
        // tap alone.
        Screens.CloseUI(ComDef.TipsPanel);
        _game.Tap(MainPanel.m_Ticket0.m_Number1.m_BtnAdd);
        Assert.Equal(canBuy, Screens.IsUIShow(ComDef.PopUpPanel));
        // Exactly one of the two appears: at 61 the offer without a tip, at 62 or 63 the tip
        // without an offer.
        Assert.Equal(canBuy ? null : "Your vigor is full.", MainScreenGame.Tip);
    }

    /// <summary>
    /// Offsets of 0 are the resting positions of the side menu and the bottom board. MenuPlaying
    /// must be false as well, so that no slide is still running.
    /// </summary>
    private void AssertMenusAreVisible()
    {
        Assert.Equal(0, MainPanel.m_Player.OffsetX);
        Assert.Equal(0, MainPanel.m_MainBoard.OffsetY);
        Assert.False(MainPanel.MenuPlaying);
    }

    private void AddTitan(int secondsLeft)
    {
        int monster = ConfigDataMgr.Instance.RoleListConfigs.Value!.Keys.First();
        // Computed once, outside the lambda, so that the countdown really runs down. Inside it,
        // the end would move along with the time.
        long end = EngineUtil.GetServerTime() + secondsLeft;
        Content.Titan = () => new TitanVisit(monster, end);
        MainPanel.ShowBossBtn(true);
    }

    /// <summary>
    /// Sets the vigor to 0 in the client's data alone, because the offer opens just below the cap.
    /// The server keeps its own amount.
    /// </summary>
    private static void BuyVigorWhenEmpty()
    {
        var noVigor = new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, num = 0 };
        PlayerContext.Instance.UpdateCurrencyManager4Server(new CurrencyManager { currency = { noVigor } });
        PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, fromPackage: false);
    }

    /// <summary>
    /// Brings server and client to the same amount. Going from 62 to 10 gives a difference of -52,
    /// so 52 are paid; going from 62 to 63 gives 1. If the amount is already right, 0 is given.
    /// </summary>
    private void SetVigor(int amount)
    {
        const CURRENCY_TYPE vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;
        _game.Online.Server.Edit(server =>
        {
            int difference = amount - server.Amount(vigor);
            if (difference < 0)
                server.Pay(vigor, -difference);
            else
                server.Give(vigor, difference);
        });
        // The edit reaches just the server, so the client asks for its vigor again, and the wait
        // ends when the new amount has arrived.
        PlayerContext.Instance.GetVigorPoint();
        _game.Online.WaitUntil(() => PlayerContext.UserBase.PVEStrength == amount);
    }
}
