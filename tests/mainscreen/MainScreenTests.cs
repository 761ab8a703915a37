using Common;
using MainUI;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The main screen over a city whose player has just logged in.</summary>
[Collection("Game")]
public sealed class MainScreenTests : IDisposable
{
    private readonly MainScreenGame _game = new();

    private HeadlessApp App => _game.App;
    private UI_MainUI Screen => _game.MainPanel;
    private static MainUITask Task => MainScreenGame.MainScreen;
    private static UIManager Screens => UIManager.Instance;
    private static MainScreenContent News => PlayerContext.Instance.MainScreenContent;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_screen_comes_when_the_menus_have_left_and_they_return_after_it()
    {
        _game.Tap(Screen.m_Player.m_BtnSimpleHead);
        Assert.False(Screens.IsUIShow(ComDef.PlayerSettingUI));
        Assert.True(App.StepUntil(() => Screens.IsUIShow(ComDef.PlayerSettingUI), 1));
        Assert.True(Screen.m_Player.OffsetX < -500);

        Screens.CloseUI(ComDef.PlayerSettingUI);
        App.Step(1);
        Assert.Equal((0, 0), (Screen.m_Player.OffsetX, Screen.m_MainBoard.OffsetY));
        Assert.False(Screen.MenuPlaying);
    }

    [Fact]
    public void A_slide_that_is_cut_short_still_lets_the_screens_come_that_wait_for_it()
    {
        Task.HideMenuAndBottom();
        Screens.Open(ComDef.PlayerSettingUI, push: false);
        App.Step(0.1);
        Screen.ShowMenu();
        Assert.True(Screens.IsUIShow(ComDef.PlayerSettingUI));

        Screens.Open(ComDef.PlayerInfoUI, push: false);
        Screen.ShowUIAtMap(showBoard: true, hasOverview: false);
        Assert.False(Screen.MenuPlaying);
        Assert.True(Screens.IsUIShow(ComDef.PlayerInfoUI));
    }

    [Fact]
    public void A_feature_that_opens_later_says_when_and_the_menus_stay()
    {
        Node[] later =
            [Screen.m_DailyCopy, Screen.m_Sports, Screen.m_OperationalActivities, Screen.m_Ticket1, Screen.m_Ticket2];
        Assert.DoesNotContain(later, entry => entry.Visible);
        _game.Tap(Screen.m_MainBoard.m_BtnTeam1.m_Union);
        Assert.StartsWith("Opens at castle level", MainScreenGame.Tip);
        Assert.False(Screen.MenuPlaying);

        // So do the ways that lead there from elsewhere.
        Screens.CloseUI(ComDef.TipsPanel);
        VelkUtil.Goto(JumpType.Arena);
        App.Step(1);
        Assert.NotNull(MainScreenGame.Tip);
        Assert.False(Screens.IsUIShow(ComDef.ArenaUI));
    }

    [Fact]
    public void An_entry_comes_with_the_level_that_opens_it()
    {
        News.FiveDaysEnd = () => EngineUtil.GetServerTime() + 86400;
        foreach ((Node entry, int level) in ((Node, int)[])
            [(Screen.m_SevenDay, 4), (Screen.m_OperationalActivities, 5), (Screen.m_DailyCopy, 12)])
        {
            Assert.Equal((false, true), (ShowsAt(level - 1), ShowsAt(level)));

            bool ShowsAt(int reached)
            {
                PlayerContext.UserBase.Level = reached;
                Screen.Refresh();
                return entry.VisibleInTree;
            }
        }
    }

    [Fact]
    public void The_menus_return_when_a_way_to_an_item_leads_nowhere()
    {
        JumpTable.Instance.Register(JumpType.Shop, (_, _) => false);
        Screens.Open(ComDef.GetItemUITask, push: false, ("Open", ConfigDataMgr.Instance.GetItemListConfig(1101)));
        var ways = Panel<UI_AccessPanel>(ComDef.GetItemUITask);
        ways.m_GetItemList.Children.Cast<Develop.UI_AccessCell>().Last().m_Goto.Click();
        App.Step(1);
        Assert.Equal((0, 0), (Screen.m_Player.OffsetX, Screen.m_MainBoard.OffsetY));
        Assert.False(Screen.MenuPlaying);
    }

    [Fact]
    public void The_menus_return_and_the_rest_follows_when_somebody_new_cant_be_shown()
    {
        Action<string, Exception?> sink = EngineLog.Sink;
        EngineLog.Sink = (_, _) => { };
        bool goesOn = false;
        Action closed = () => goesOn = true;
        TipsUtil.OpenLuckyObatinTips(LuckyTurnData.Create(new Item { configId = 2001, count = 1 }), onClose: closed);
        App.Step(2);
        _game.Tap(Panel<UIPrefab.UI_LuckyObtainTips>(ComDef.LuckyObtainTipsUITask).m_bg);
        Assert.True(goesOn);

        goesOn = false;
        Screens.Open(ComDef.LuckyObtainTipsUITask, push: false, ("cards", new LuckyTurnData[1]), ("closed", closed));
        App.Step(1);
        EngineLog.Sink = sink;
        Assert.Equal((0, 0), (Screen.m_Player.OffsetX, Screen.m_MainBoard.OffsetY));
        Assert.True(goesOn);
    }

    [Fact]
    public void Power_rises_before_the_players_eyes_when_a_research_ends()
    {
        string power = Screen.m_Player.m_Power.Text;
        CityData city = PlayerContext.Instance.cityData;
        city.m_ResearchInstituteData!.StartResearch(city.GetResearchDataListByType(EMResearchType.Military)[0], 1, 1);
        App.Step(1.1);
        Assert.NotEqual(power, Screen.m_Player.m_Power.Text);
    }

    [Fact]
    public void The_menu_button_tells_of_news_on_the_line_that_is_turned_away()
    {
        bool mail = false, mission = true;
        News[MainScreenBadge.Heroes] = () => false;
        News[MainScreenBadge.Missions] = () => mission;
        News[MainScreenBadge.Mail] = () => mail;
        Screen.Refresh();
        UI_MainBoard board = Screen.m_MainBoard;
        Assert.Equal((true, false), (board.m_BtnTeam1.m_Task.m_Read.Visible, board.m_Menu.m_Read.Visible));

        mail = true;
        EventManager.Brocast(EventNameConstant.EventOnRefreshMailBoxRedPoint);
        App.Step();
        Assert.True(board.m_Menu.m_Read.Visible);

        mission = false;
        EventManager.Brocast(EventNameConstant.EventOnRefreshMissionsRedPoint);
        _game.Tap(board.m_Menu);
        _game.Tap(board.m_Menu);
        App.Step(1);
        Assert.Equal(("BtnTeam2", false), (board.m_c1.SelectedPage, board.m_Menu.m_Read.Visible));
        Assert.True(board.m_BtnTeam2.Visible && !board.m_BtnTeam1.Visible);
        // Beside the buttons, where a building may stand behind the wood.
        Assert.NotNull(board.NodeAt(690, 170));
    }

    [Fact]
    public void A_purchase_that_comes_through_meanwhile_brings_the_question_anew_with_its_new_price()
    {
        const CURRENCY_TYPE vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;
        PlayerContext player = PlayerContext.Instance;
        player.UpdateCurrencyManager4Server(new CurrencyManager { currency = { new Currency { type = vigor, num = 0 } } });
        PopUpUtil.OpenPopUp_BuyVigor((int)vigor, false);
        var box = BootedGame.MessageBox;
        Assert.Matches(@"\b20\b.*\b2/2$", box.m_msg.VisibleText());
        player.buyModel.UpdateBuyList(EASY_BUY_TYPE.PVE_VIGOR, 3);
        box.m_Btn_ok.Click();
        Assert.True(Screens.IsUIShow(ComDef.PopUpPanel));
        Assert.Matches(@"\b40\b.*\b0/2$", box.m_msg.VisibleText());

        int most = VigorPack.All.Single(pack => pack.Kind == Regeneration.Vigor).Most(player.vipData.m_CurrLevelConfig);
        player.buyModel.UpdateBuyList(EASY_BUY_TYPE.PVE_VIGOR, most);
        PopUpUtil.OpenPopUp_BuyVigor((int)vigor, false);
        box.m_Btn_ok.Click();
        Assert.Equal(Localize(Texts.NoPurchasesLeftToday), MainScreenGame.Tip);
    }

    [Fact]
    public void The_chat_shows_the_newest_line_and_then_the_older_ones()
    {
        News.ChatLines = () => ["old", "middle", "new"];
        EventManager.Brocast(EventNameConstant.EventOnRefreshNowChat);
        var seen = new List<string>();
        for (int i = 0; i < 4; i++)
        {
            App.Step(1);
            List lines = Screen.m_Talk.m_TalkEnter.m_Chatlist;
            seen.Add(lines.Children.OfType<UI_ChatItem>().Single(line => line.Y == lines.ScrollPosition).m_Text.Text);
            App.Step(1.5);
        }
        Assert.Equal(["new", "middle", "old", "new"], seen);

        News.ChatLines = () => ["middle", "new", "newest"];
        EventManager.Brocast(EventNameConstant.EventOnRefreshNowChat);
        App.Step(1);
        Assert.Contains("newest", Screen.m_Talk.m_TalkEnter.m_Chatlist.VisibleText());
    }

    [Fact]
    public void The_titan_counts_to_its_end_and_is_then_asked_for_once()
    {
        int asked = 0;
        long end = EngineUtil.GetServerTime() + 3;
        News.Titan = () => new TitanVisit(ConfigDataMgr.Instance.RoleListConfigs.Value!.Keys.First(), end);
        News.ReloadTitan = () => asked++;
        Screen.ShowBossBtn(true);
        Assert.Equal("00:00:03", Screen.m_BtnBoss.m_Time.Text);
        App.Step(2.1);
        Assert.Equal((true, 0), (Screen.m_BtnBoss.Visible, asked));
        App.Step(5);
        Assert.Equal((false, 1), (Screen.m_BtnBoss.Visible, asked));

        // Nor does he stay when he is beaten.
        end += 3600;
        News.Titan = () => new TitanVisit(ConfigDataMgr.Instance.RoleListConfigs.Value!.Keys.First(), end);
        Screen.ShowBossBtn(true);
        Assert.True(Screen.m_BtnBoss.Visible);
        News.Titan = () => null;
        Screen.Refresh();
        Assert.False(Screen.m_BtnBoss.Visible);
    }

    [Theory]
    [InlineData(10, "[color=#FFFFFF]10[/color]")]
    [InlineData(62, "[color=#FFFFFF]62[/color]")]
    [InlineData(63, "[color=#00FF00]63[/color]")]
    public void Vigor_is_green_only_above_its_top(int amount, string shown)
    {
        const CURRENCY_TYPE vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;
        _game.Online.Server.Edit(server =>
        {
            if (amount < server.Amount(vigor)) server.Pay(vigor, server.Amount(vigor) - amount);
            else server.Give(vigor, amount - server.Amount(vigor));
        });
        PlayerContext.Instance.GetVigorPoint();
        _game.Online.WaitUntil(() => PlayerContext.UserBase.PVEStrength == amount);
        Assert.Equal(shown + "/62", PlayerContext.Instance.GetVigorText(Regeneration.Vigor));

        Screens.CloseUI(ComDef.TipsPanel);
        _game.Tap(Screen.m_Ticket0.m_Number1.m_BtnAdd);
        Assert.Equal(amount < 62, Screens.IsUIShow(ComDef.PopUpPanel));
        Assert.Equal(amount < 62 ? null : "Your vigor is full.", MainScreenGame.Tip);
    }
}
