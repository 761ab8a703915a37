using Common;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class WidgetsTests : IDisposable
{
    private readonly PlayerGame _game = new(prepare: server => server.Save.Heroes[0].level = 12);

    private static UIManager Manager => UIManager.Instance;
    private HeadlessApp App => _game.Online.App;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Item_cell_shows_its_item_and_opens_a_tooltip()
    {
        UI_ItemCell cell = AddToScreen(UI_ItemCell.CreateInstance());
        cell.Refresh(1201, 7, showCount: true, showName: false, isNew: true);
        Assert.Equal(("7", true, false), (cell.m_Count.Text, cell.m_Count.Visible, cell.m_ItemName.Visible));
        Assert.Equal((true, true, false), (cell.m_LabeText.Visible, cell.m_new.Visible, cell.m_IsDebris.Visible));
        Assert.Equal(2, cell.m_ItemStarList.ItemCount);
        cell.Refresh(3001, 2, showCount: true, showName: false);
        Assert.Equal((false, false, true), (cell.m_LabeText.Visible, cell.m_new.Visible, cell.m_IsDebris.Visible));
        cell.Refresh(0, 5, showCount: true, showName: false);
        Assert.Equal((3001, "2"), (cell._configId, cell.m_Count.Text));

        cell.Click();

        Assert.True(Manager.IsUIShow(ComDef.ItemTipUI));
        App.Click(700, 1300);
        Assert.False(Manager.IsUIShow(ComDef.ItemTipUI));
        TipsUtil.OpenItemTips(999999, true, cell);
        Assert.False(Manager.IsUIShow(ComDef.ItemTipUI));
    }

    [Theory]
    [InlineData(0, 0, "[color=#FF3030]0[/color]")]
    [InlineData(0, 12, "[color=#FFFFFF]12[/color]")]
    [InlineData(3, 12, "[color=#7CCD7C]3[/color]/[color=#FFFFFF]12[/color]")]
    [InlineData(100, 999, "[color=#7CCD7C]100[/color]\n/[color=#FFFFFF]999[/color]")]
    public void Item_cell_shows_the_selected_and_the_available_number(int chosen, int held, string text)
    {
        var item = new PackagePanelPropItem(AddToScreen(UI_ItemCell.CreateInstance()));
        item.InitItem(ConfigDataMgr.Instance.GetItemListConfig(1101)!, null);
        item.InitTotalCount(held);
        item.UpdateCount(chosen);
        Assert.Equal(text, item.m_PackageItem.m_Count.Text);
        Assert.Equal($"{item.m_Config!.HeroExp}", item.m_PackageItem.m_LabeText.Text);
    }

    [Theory]
    [InlineData(2, "[color=#FF3030]2[/color]/[color=#FFFFFF]5[/color]")]
    [InlineData(5, "[color=#7CCD7C]5[/color]/[color=#FFFFFF]5[/color]")]
    public void Required_number_is_red_until_the_player_has_enough(int held, string text)
    {
        var item = new PackagePanelPropItem(AddToScreen(UI_ItemCell.CreateInstance()));
        item.SetNeedHas(held, 5);
        Assert.Equal(text, item.m_PackageItem.m_Count.Text);
    }

    [Fact]
    public void New_message_box_replaces_the_previous_one()
    {
        var answers = new List<string>();
        Ask("first");
        Ask("second");
        var box = BootedGame.MessageBox;
        box.m_Btn_ok.Click();
        Assert.Equal(["second"], answers);
        Assert.False(Manager.IsUIShow(ComDef.PopUpPanel));

        // Closing a message box doesn't close the one that has replaced it.
        PopUpPanelParams first = new() { Msg = "first" }, second = new() { Msg = "second" };
        PopUpUtil.OpenPopUp(first);
        PopUpUtil.OpenPopUp(second);
        PopUpUtil.ClosePopUp(first);
        Assert.Equal("second", BootedGame.Message);
        PopUpUtil.ClosePopUp(second);
        Assert.Null(BootedGame.Message);

        void Ask(string answer) =>
            PopUpUtil.OpenPopUp(false, "", "Sure?", MessageBoxStyleType.OK_CANCLE, okAction: () => answers.Add(answer));
    }

    [Fact]
    public void Each_button_of_a_message_box_runs_its_own_action()
    {
        var answers = new List<string>();
        Func<UI_PopUpPanel, Button>[] buttons = [box => box.m_Btn_ok, box => box.m_Btn_cancel, box => box.m_closeButton];
        foreach (Func<UI_PopUpPanel, Button> button in buttons)
        {
            PopUpUtil.OpenPopUp(
                false, "", "Sure?", MessageBoxStyleType.OK_CANCLE, "Buy", () => answers.Add("yes"),
                "Keep", () => answers.Add("no"), closeAction: () => answers.Add("closed"));
            Assert.Equal(("Buy", "Keep"), (BootedGame.MessageBox.m_Btn_ok.Title, BootedGame.MessageBox.m_Btn_cancel.Title));
            button(BootedGame.MessageBox).Click();
            Assert.False(Manager.IsUIShow(ComDef.PopUpPanel));
        }
        Assert.Equal(["yes", "no", "closed"], answers);

        // A message without a question has a single button in the middle.
        PopUpUtil.OpenPopUp(false, "", "Done.", MessageBoxStyleType.OK, okAction: () => answers.Add("read"));
        var box = BootedGame.MessageBox;
        Assert.Equal((true, false, false), (
            box.m_Btn_okm.VisibleInTree, box.m_Btn_ok.VisibleInTree, box.m_Btn_cancel.VisibleInTree));
        box.m_Btn_okm.Click();
        Assert.Equal("read", answers[^1]);
    }

    [Fact]
    public void Nothing_is_bought_if_the_price_changes_before_the_confirmation()
    {
        int price = 5;
        var paid = new List<int>();
        for (int i = 0; i < 2; i++)
        {
            PopUpUtil.Confirm("Buy?", () => paid.Add(price), dependsOn: () => price);
            price = 4;
            BootedGame.MessageBox.m_Btn_ok.Click();
        }
        Assert.Equal([4], paid);

        // If the price decreases over time, the message box shows the current one, and closes when there's nothing left to pay.
        PopUpUtil.OpenCityPopUp("", "For 4?", null, () => { }, getCurrentMsg: () => price > 0 ? $"For {price}?" : null);
        foreach (int later in (int[])[3, 0])
        {
            price = later;
            EventManager.Brocast(EventNameConstant.EventOnRefreshDailyMissions);
            App.Step();
            Assert.Equal(later > 0, Manager.IsUIShow(ComDef.PopUpPanelWithSkipUITask));
            Assert.Equal("For 3?", Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask).m_msg.Text);
        }
    }

    [Fact]
    public void Player_without_enough_of_a_currency_can_open_the_shop_except_for_diamonds()
    {
        int shelf = -1;
        JumpTable.Instance.Register(JumpType.Shop, (to, _) => (shelf = to[0]) >= 0);
        PopUpUtil.OpenPopUp_RechargeTip(false, (int)EMShopTagType.Diamond);
        Assert.Equal((null, Localize(Texts.NotEnoughDiamonds)), (BootedGame.Message, MainScreenGame.Tip));
        PopUpUtil.OpenPopUp_RechargeTip(false, (int)EMShopTagType.Arena);
        BootedGame.MessageBox.m_Btn_ok.Click();
        Assert.Equal((int)EMShopTagType.Arena, shelf);
    }

    [Theory]
    [InlineData(false, false, true)]
    [InlineData(true, false, true)]
    [InlineData(true, true, false)]
    public void Tapping_outside_a_message_box_closes_it_unless_it_requires_a_choice(bool hidesCross, bool needsAnswer, bool closes)
    {
        var question = new PopUpPanelParams { Msg = "Sure?", HideCloseBtn = hidesCross, RequiresChoice = needsAnswer };
        PopUpUtil.OpenPopUp(question);
        BootedGame.MessageBox.m_Btn_Bg.Click();
        Assert.Equal(closes, !Manager.IsUIShow(ComDef.PopUpPanel));

        // Escape does the same, unless the tutorial only allows taps somewhere else.
        PopUpUtil.OpenPopUp(question);
        App.App.Root.AllowedTouchArea = () => new SkiaSharp.SKRect(100, 1200, 200, 1300);
        App.Step(1).Press(Key.Escape);
        Assert.True(Manager.IsUIShow(ComDef.PopUpPanel));
        App.App.Root.AllowedTouchArea = null;
        App.Press(Key.Escape);
        Assert.Equal(closes, !Manager.IsUIShow(ComDef.PopUpPanel));
    }

    [Fact]
    public void Tapping_the_text_of_a_message_box_leaves_it_open()
    {
        PopUpUtil.OpenPopUp(false, "", "Sure?", MessageBoxStyleType.OK_CANCLE);
        App.Step(1);
        var box = BootedGame.MessageBox;
        foreach (Node part in (Node[])[box.m_msg, box.m_frame])
        {
            (float x, float y) = part.LocalToGlobal(part.Width / 2, part.Height / 2);
            App.Click(x, y).Step(0.5);
            Assert.True(Manager.IsUIShow(ComDef.PopUpPanel));
        }
    }

    [Fact]
    public void Message_box_grows_with_its_text_and_keeps_its_buttons_below()
    {
        string words = string.Join('\n', Enumerable.Repeat("Sure?", 12));
        PopUpUtil.OpenPopUp(false, "", words, MessageBoxStyleType.OK_CANCLE);
        PopUpUtil.OpenCityPopUp("", words, null, () => { });
        App.Step(1);
        var box = BootedGame.MessageBox;
        var other = Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask);
        foreach ((Node frame, Node text, Node[] buttons) in ((Node, Node, Node[])[])
            [(box.m_frame, box.m_msg, [box.m_Btn_ok, box.m_Btn_cancel]),
            (other.m_frame, other.m_msg, [other.m_Btn_ok, other.m_Btn_cancel, other.m_BtnCheck])])
        {
            Assert.All(buttons, button => Assert.True(
                text.GlobalRect.Bottom <= button.GlobalRect.Top && button.GlobalRect.Bottom < frame.GlobalRect.Bottom));
        }
    }

    [Fact]
    public void Tapping_outside_a_help_text_does_not_press_buttons_below_it()
    {
        int clicks = 0;
        var below = new Button { Width = 750, Height = 1334 };
        below.Clicked.Add(() => clicks++);
        App.App.Root.AddAt(below, 0);
        TipsUtil.OpenHelpTips("Help", "Some\nmore\nwords");
        var help = Panel<UI_HelpPanel>(ComDef.HelpPanel);
        Assert.Equal(("Help", "Some\nmore\nwords"), (help.m_BoxName.Text, help.m_msg.Text));
        Assert.True(help.m_msg.GlobalRect.Bottom < help.GlobalRect.Bottom);
        App.Step(1).Click(5, 5);
        Assert.Equal((0, true), (clicks, Manager.IsUIShow(ComDef.HelpPanel)));
    }

    [Theory]
    [InlineData(BackPack.UI_ItemOperatePanel.Use, Texts.Use)]
    [InlineData(BackPack.UI_ItemOperatePanel.Sell, Texts.Sell)]
    public void Item_panel_offers_to_use_or_sell_as_requested(int what, string button)
    {
        PopUpUtil.OpenItemOperate(what, PlayerContext.Instance.GetItemByConfigID(1101)!);
        var box = Panel<BackPack.UI_ItemOperatePanel>(ComDef.ItemOperateUI);
        Assert.Equal(Localize(button), box.m_Use.Title);
    }

    [Theory]
    [InlineData(ComDef.PopUpPanel)]
    [InlineData(ComDef.PopUpPanelWithSkipUITask)]
    public void Repeated_tapping_does_not_confirm_a_message_box_that_has_just_appeared(string question)
    {
        int agreed = 0;
        var asks = new Button { Width = 750, Height = 1334 };
        asks.Clicked.Set(() =>
        {
            if (question == ComDef.PopUpPanel) PopUpUtil.Confirm("Sure?", () => agreed++);
            else PopUpUtil.OpenCityPopUp("", "Sure?", null, () => agreed++);
        });
        App.App.Root.AddAt(asks, 0);
        asks.Click();
        Component box = Panel<Component>(question);
        (float x, float y) = box.FindDeep("Btn_ok")!.LocalToGlobal(50, 50);
        box.FindDeep("Btn_cancel")!.Click();
        for (int i = 0; i < 7; i++) App.Click(x, y).Step(0.25);
        Assert.Equal(0, agreed);
        App.Step(1).Click(x, y);
        Assert.Equal(1, agreed);
    }

    [Fact]
    public void Repeated_tapping_does_not_cancel_an_unexpected_message_box()
    {
        int left = 0;
        PopUpUtil.OpenPopUp(new PopUpPanelParams
        {
            Msg = "Wait on?", StyleType = MessageBoxStyleType.OK_CANCLE, RequiresChoice = true, CancleAction = () => left++,
        });
        BootedGame.MessageBox.m_Btn_cancel.Click();
        Assert.Equal((0, "Wait on?"), (left, BootedGame.Message));
        App.Step(1);
        BootedGame.MessageBox.m_Btn_cancel.Click();
        Assert.Equal((1, null), (left, BootedGame.Message));
    }

    [Fact]
    public void Holding_a_button_repeats_its_action()
    {
        int steps = 0;
        AddToScreen(new Button { Width = 100, Height = 100 }).SetRepeatingAction(() => steps++);
        App.Click(50, 50);
        Assert.Equal(1, steps);
        App.App.Input.Touch(0, new(50, 50), down: true);
        App.Step(2);
        Assert.InRange(steps, 8, 12);
    }

    [Fact]
    public void Confirmations_in_the_city_can_be_turned_off_even_when_canceling()
    {
        int bought = 0;
        PopUpUtil.OpenCityPopUp("", "Buy?", null, () => bought++);
        var box = Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask);
        foreach (Node no in (Node[])[box.m_closeButton, box.m_Btn_Bg])
        {
            no.Click();
            Assert.Equal((0, false), (bought, Manager.IsUIShow(ComDef.PopUpPanelWithSkipUITask)));
            PopUpUtil.OpenCityPopUp("", "Buy?", null, () => bought++);
        }
        box.m_BtnCheck.Click();
        box.m_Btn_cancel.Click();
        Assert.Equal(0, bought);
        PopUpUtil.OpenCityPopUp("", "Buy?", null, () => bought++);
        Assert.Equal(1, bought);
    }

    [Fact]
    public void Unknown_link_shows_a_message_and_does_not_close_the_screen()
    {
        PopUpUtil.OpenPopUp(false, "", "Sure?", MessageBoxStyleType.OK);
        VelkUtil.Goto("999;1", ComDef.PopUpPanel);
        Assert.True(Manager.IsUIShow(ComDef.TipsPanel) && Manager.IsUIShow(ComDef.PopUpPanel));
        PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY, false);
    }

    [Fact]
    public void Long_press_shows_a_tooltip_and_a_tap_runs_the_action()
    {
        var log = new List<string>();
        Button button = AddToScreen(new Button { Width = 100, Height = 100 });
        TipsController.AddTips(button, isOn => log.Add(isOn ? "words" : "gone"), _ => log.Add("tap"));
        App.Click(50, 50);
        Assert.Equal(["gone", "tap"], log);
        log.Clear();
        App.App.Input.Touch(0, new(50, 50), down: true);
        App.Step(1);
        Assert.Equal(["words"], log);
        App.App.Input.Touch(0, new(50, 50), down: false);
        App.Step();
        Assert.Equal(["words", "gone"], log);
        log.Clear();
        App.App.Input.Touch(0, new(50, 50), down: true);
        App.Step(1);
        App.App.Input.Touch(0, new(300, 300), down: true);
        App.Step();
        Assert.Equal(["words", "gone"], log);
        App.App.Input.Touch(0, new(300, 300), down: false);
        App.Step();
        // A tap still works after a long press.
        App.Click(50, 50);
        Assert.Equal("tap", log[^1]);
    }

    [Fact]
    public void Text_box_limits_the_length_and_replaces_forbidden_words()
    {
        TextInput input = AddToScreen(new TextInput { PlainText = "Åsgard" });
        Text counter = AddToScreen(new Text());
        Assert.Equal((5, "Åsga", "5/5"), (InputLimits.LimitLength(input, 5, counter), input.Text, counter.Text));
        Assert.True(InputLimits.CheckForbiddenWords(input));
        string forbidden = ConfigDataMgr.Instance.DirtywordsListConfigs.Value!.Values.First().Dirtywords;
        input.PlainText = $"You {forbidden}!";
        Assert.False(InputLimits.CheckForbiddenWords(input));
        Assert.DoesNotContain(forbidden, input.Text);
        Assert.True(Manager.IsUIShow(ComDef.TipsPanel));
    }

    [Fact]
    public void Hero_cell_shows_level_and_stars()
    {
        HeroDevelopData hero = PlayerGame.Roster.GetHeroData().Values.Single(hero => hero.m_Level == 12);
        UI_HeroCell cell = AddToScreen(UI_HeroCell.CreateInstance());
        cell.Refresh(0, hero);
        Assert.Equal(("12", hero.m_Stars), (cell.m_HeroLevel.Text, cell.m_HeroStarList.ItemCount));
        Assert.True(cell.m_Card.Visible && !cell.m_Add.Visible);
        Assert.EndsWith($"_{hero.m_Quality}", cell.m_Quality.Url);
        cell.Refresh(0, null);
        Assert.True(!cell.m_Card.Visible && cell.m_Add.Visible);

        // The icon in the list of all heroes also shows their teams.
        UI_HeroIcon icon = AddToScreen(UI_HeroIcon.CreateInstance());
        foreach (int[] teams in (int[][])[[], [2]])
        {
            icon.ShowTeams(teams);
            Assert.Equal(teams.Length > 0, icon.m_Team.VisibleInTree && icon.m_Team.Text.Contains('2'));
        }
    }

    [Fact]
    public void Models_can_have_their_own_background_and_base()
    {
        var stage = AddToScreen(UIPrefab.UI_ShowModelToUI.CreateInstance());
        string usual = stage.m_Background.Icon;
        stage.ShowModel(
            new ModelListConfig { ModelID = 1, ResourceUI = "hero-2001", UIBG = "birch", UIPlatform = "0" }, bIdle: true);
        Assert.Equal("birch", stage.m_Background.Icon);
        stage.ShowModel(new ModelListConfig { ModelID = 2, ResourceUI = "hero-2002", UIPlatform = "shield" }, bIdle: true);
        Assert.Equal((usual, "shield"), (stage.m_Background.Icon, stage.m_Base.Icon));
        Assert.Equal("hero-2002", Assert.Single(stage.m_ModelParent.Children.OfType<Figure>()).Name);
    }

    [Fact]
    public void Missing_item_shows_its_sources_with_links()
    {
        Manager.Open(ComDef.GetItemUITask, push: false, ("Open", ConfigDataMgr.Instance.GetItemListConfig(1101)), ("Need", 50));
        var panel = Panel<UI_AccessPanel>(ComDef.GetItemUITask);
        IEnumerable<Develop.UI_AccessCell> rows = panel.m_GetItemList.Children.Cast<Develop.UI_AccessCell>();
        Assert.Equal(["Chapter1", Texts.Shop], [rows.First().m_Name.Text, rows.Last().m_Name.Text]);
        Assert.False(panel.m_NoChannelTips.Visible);
        int tab = -1;
        JumpTable.Instance.Register(JumpType.Shop, (to, _) => (tab = to[0]) >= 0);

        rows.First().m_Goto.Click();
        Assert.Equal(50, PlayerContext.Instance.BackPackData.TrackedItem!.m_Value);
        rows.Last().m_Goto.Click();

        Assert.Equal(0, tab);
        Assert.False(Manager.IsUIShow(ComDef.GetItemUITask));
        // The item is only tracked in fights, not when it's bought.
        Assert.Null(PlayerContext.Instance.BackPackData.TrackedItem);

        Manager.Open(ComDef.GetItemUITask, push: false, ("Open", ConfigDataMgr.Instance.GetItemListConfig(1)));
        Assert.True(panel.m_NoChannelTips.Visible);
        Assert.Equal(0, panel.m_GetItemList.ChildCount);
    }

    [Fact]
    public void Sources_of_an_item_show_how_many_the_player_has()
    {
        Manager.Open(ComDef.GetItemUITask, push: false, ("Open", ConfigDataMgr.Instance.GetItemListConfig(1101)));
        ItemBase book = PlayerContext.Instance.GetItemByConfigID(1101)!;
        PlayerContext.Instance.UpdateItem(book.InstanceId, 1101, book.Count + 7);
        Manager.GetTaskBaseByName(ComDef.GetItemUITask)!.Refresh();
        var ways = Panel<UI_AccessPanel>(ComDef.GetItemUITask);
        Assert.Equal($"{book.Count}", ways.m_itemcell.m_Count.Text);
    }

    [Fact]
    public void Rewards_are_shown_one_after_another_and_identical_items_are_combined()
    {
        RewardPopups.Show([new Item { configId = 1101, count = 1 }]);
        RewardPopups.Show([new Item { configId = 1101, count = 2 }, new Item { configId = 1101, count = 3 }]);
        var page = Panel<UI_ObtainingItems>(ComDef.ObtainingItems);
        Assert.Equal("1", Only());
        page.m_BtnAnywhere.Click();
        page.m_BtnAnywhere.Click();
        Assert.Equal("5", Only());
        page.m_BtnAnywhere.Click();
        page.m_BtnAnywhere.Click();
        Assert.False(Manager.IsUIShow(ComDef.ObtainingItems));

        string Only() => ((UI_ItemCell2)Assert.Single(page.m_ItemList.Children)).m_Btn_ItemCell.m_Count.Text;
    }

    [Fact]
    public void Short_message_lists_each_item_with_its_amount()
    {
        LocalizationManager.Instance.Init();
        TipsUtil.OpenTips([new Item { configId = 1, count = 15 }, new Item { configId = 2, count = 2400 }], "Yours: ");
        Assert.Matches(@"^Yours: \D*15\D+2400\D*$", Markup.Parse(MainScreenGame.Tip!).Text);
        App.Step(5);
        Assert.Null(MainScreenGame.Tip);
    }

    [Theory]
    [InlineData(100, false)]
    [InlineData(1_000_000_000, true)]
    public void Received_resources_show_whether_the_storage_is_full(int held, bool isFull)
    {
        PlayerContext player = PlayerContext.Instance;
        _game.Online.WaitUntil(() => player.cityData.m_WarehouseData != null);
        const CURRENCY_TYPE food = CURRENCY_TYPE.CURRENCY_TYPE_FOOD;
        player.UpdateCurrencyManager4Server(new CurrencyManager { currency = { new Currency { type = food, num = held } } });
        UI_ResCell cell = AddToScreen(UI_ResCell.CreateInstance());
        cell.Refresh(0, new Item { configId = (int)food, count = 50 });
        Assert.Equal(("50", isFull), (cell.m_ShuLiang.Text, cell.m_CangKuMan.Visible));
        cell.playAnim = true;
        cell.Refresh(0, new Item { configId = (int)food, count = 70 });
        App.Step(2.1);
        Assert.Equal("70", cell.m_ShuLiang.Text);
    }

    [Fact]
    public void Arena_chest_has_rewards_at_the_highest_grade()
    {
        PlayerContext.Instance.arenaData.Grade = ConfigDataMgr.Instance.GetArenaLevelConfigList().Count;
        Manager.Open(ComDef.JumpItemUI, push: false);
        var chest = Panel<PVP.UI_RankRewardTip>(ComDef.JumpItemUI);
        Assert.True(chest.m_Middle.m_rewardList.ItemCount > 0);
    }

    [Fact]
    public void Effects_are_reused_but_never_play_in_two_places_at_once()
    {
        var holder = AddToScreen(new Graph { Width = 100, Height = 60 });
        Effect first = FXManager.ShowEffectAtPackage("fx_ui_Collect", holder)!;
        App.Step(5);
        Assert.False(first.Running);
        Assert.Same(first, FXManager.ShowEffectAtPackage("fx_ui_Collect", holder));
        Assert.True(first.Running);
        Assert.Equal((50, 30), first.LocalToGlobal(first.Width / 2, first.Height / 2));
        Effect other = FXManager.ShowEffectAtPackage("fx_UI_unlock", holder)!;
        Assert.Equal([other], holder.Children);
        FXManager.Instance.RecycleEffect(first);
        Assert.Same(first, FXManager.Instance.GetEffect("fx_ui_Collect", holder));
        Assert.NotSame(first, FXManager.Instance.GetEffect("fx_ui_Collect", holder));
        Assert.Null(FXManager.Instance.GetEffect("0", holder));
    }

    [Fact]
    public void Progress_bar_passes_through_each_level_gained_or_lost()
    {
        ProgressBar bar = AddToScreen(new ProgressBar());
        int ended = 0, won = 0;
        bar.AnimateLevels(2, 0.3, () => ended++, () => won++);
        App.Step(2);
        Assert.Equal((1, 2, 30), (ended, won, Math.Round(bar.Value)));
        bar.AnimateLevels(-1, 0.8, () => ended++, () => won++);
        App.Step(2);
        Assert.Equal((2, 2, 80), (ended, won, Math.Round(bar.Value)));
    }

    [Fact]
    public void Loading_bar_keeps_moving_while_there_is_no_progress()
    {
        var bar = new ProgressBar();
        var smooth = new SmoothProgressBar(bar);
        bool finished = false;
        smooth.Init(() => finished = true);
        smooth.Show(0.5f);
        smooth.Show(0.3f);
        Wait(1.5);
        Assert.Equal(50, bar.Value, 1);
        Wait(10.5);
        Assert.InRange(bar.Value, 57, 59);
        Wait(60);
        Assert.InRange(bar.Value, 58, 63);
        smooth.Show(1);
        Wait(1);
        Assert.True(finished);

        void Wait(double seconds)
        {
            for (double passed = 0; passed < seconds; passed += 0.05)
            {
                App.Step(0.05);
                smooth.Tick(0.05f);
            }
        }
    }

    [Fact]
    public void Pages_turn_automatically_except_while_dragging()
    {
        List list = AddToScreen(new List { Layout = ListLayout.Row, Loop = true, Virtual = true });
        list.DefaultItem = "ui://BackPack/Btn-Active";
        list.SetSize(702, 176);
        list.ItemCount = 3;
        var turned = new List<int>();
        var pager = new Pager(list) { OnPageChanged = (_, page) => turned.Add(page) };
        pager.TurnAutomatically(2, list.Scope);
        App.Step(7);
        Assert.Equal([0, 1, 2, 0], turned);
        App.App.Input.Touch(0, new(300, 80), down: true);
        App.Step();
        App.App.Input.Touch(0, new(250, 80), down: true);
        App.Step(5);
        Assert.Equal([0, 1, 2, 0], turned);
        App.App.Input.Touch(0, new(250, 80), down: false);
        App.Step(0.5);
        pager.TurnLeft();
        App.Step(0.5);
        Assert.Equal(2, turned[^1]);
        App.Step(2);
        Assert.Equal(0, turned[^1]);
    }

    [Fact]
    public void Arrow_buttons_change_the_selection_and_stop_at_both_ends()
    {
        Button left = new(), right = new();
        List pages = AddToScreen(new List { Layout = ListLayout.Row, DefaultItem = "ui://BackPack/Btn-Active" });
        pages.SetSize(702, 176);
        var choice = new ItemPicker<int>(pages, left, right, [10, 20, 30], (page, row) => page.Data = row);
        choice.Select(row => row == 20);
        var chosen = new List<int> { choice.Selected };
        foreach (Button arrow in (Button[])[right, right, left, left, left])
        {
            arrow.Click();
            App.Step(1);
            chosen.Add(choice.Selected);
        }
        Assert.Equal([20, 30, 30, 20, 10, 10], chosen);
    }

    [Theory]
    [InlineData(1500, "+1500")]
    [InlineData(-1500, "-1500")]
    [InlineData(-250000, "-250K")]
    [InlineData(0, "0")]
    public void Gains_and_losses_are_shown_with_their_sign(long value, string words)
    {
        var text = AddToScreen(new Text());
        VelkUtil.SetText4LongValue(value, text);
        Assert.Equal(words, text.Text);
    }

    private T AddToScreen<T>(T node) where T : Node
    {
        App.App.Root.Add(node);
        return node;
    }
}
