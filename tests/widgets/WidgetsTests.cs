/*
 * Exercises message boxes, tooltips, item and hero cells, pagers, progress bars and other widgets
 * inside a complete headless game. xUnit creates a new instance of the class for a test case, so a
 * case starts with a fresh PlayerGame and disposes it at the end. Tests open screens through
 * helpers such as PopUpUtil and TipsUtil or add a bare node with AddToScreen, then click nodes or
 * touch coordinates, let game time pass with App.Step, and read the resulting node properties.
 * Screens, player data and jump handlers are reached through static instances, so a test has to
 * work on the game that was started for it.
 */
using Common;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>
/// Classes that share an xUnit collection run one after another. That matters here because
/// UIManager.Instance, PlayerContext.Instance and similar objects are static and can't serve two
/// running games at once.
/// </summary>
[Collection("Game")]
public sealed class WidgetsTests : IDisposable
{
    /// <summary>
    /// These IDs must exist in the game's config data with the traits the tests rely on: Book gives
    /// hero experience and is owned by the player, SpeedUp has a label and two stars, and
    /// HeroFragment has the debris mark but no label.
    /// </summary>
    private const int Book = 1101, SpeedUp = 1201, HeroFragment = 3001;

    /// <summary>
    /// Level 12 is how Hero_cell_shows_level_and_stars finds its hero: it expects exactly one hero
    /// of that level in the roster, so change both places together.
    /// </summary>
    private readonly PlayerGame _game = new(prepare: server => server.Save.Heroes[0].level = 12);

    private static UIManager Manager => UIManager.Instance;
    private HeadlessApp App => _game.Online.App;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Item_cell_shows_the_details_of_its_item()
    {
        UI_ItemCell cell = AddToScreen(UI_ItemCell.CreateInstance());

        cell.Refresh(SpeedUp, count: 7, showCount: true, showName: false, isNew: true);
        Assert.Equal("7", cell.m_Count.Text);
        Assert.True(cell.m_Count.Visible);
        Assert.False(cell.m_ItemName.Visible);
        Assert.True(cell.m_LabeText.Visible);
        Assert.True(cell.m_new.Visible);
        Assert.False(cell.m_IsDebris.Visible);
        Assert.Equal(2, cell.m_ItemStarList.ItemCount);

        // The same cell is refreshed with a different item, and isNew is left out. The label and
        // the new mark of the previous item must therefore be cleared, not just left untouched.
        cell.Refresh(HeroFragment, 2, showCount: true, showName: false);
        Assert.False(cell.m_LabeText.Visible);
        Assert.False(cell.m_new.Visible);
        Assert.True(cell.m_IsDebris.Visible);

        // An invalid ID changes nothing.
        cell.Refresh(configId: 0, count: 5, showCount: true, showName: false);
        Assert.Equal(HeroFragment, cell._configId);
        Assert.Equal("2", cell.m_Count.Text);
    }

    [Fact]
    public void Tapping_an_item_cell_opens_a_tooltip()
    {
        UI_ItemCell cell = AddToScreen(UI_ItemCell.CreateInstance());
        cell.Refresh(HeroFragment, 2, showCount: true, showName: false);

        cell.Click();
        Assert.True(Manager.IsUIShow(ComDef.ItemTipUI));
        // This point is near the bottom right corner of the 750 x 1334 screen, away from the
        // tooltip, so the tap counts as one outside it.
        App.Click(700, 1300);
        Assert.False(Manager.IsUIShow(ComDef.ItemTipUI));

        // An ID without any config must leave the tooltip closed instead of opening an empty one.
        const int unknownItem = 999999;
        TipsUtil.OpenItemTips(unknownItem, fromPackage: true, cell);
        Assert.False(Manager.IsUIShow(ComDef.ItemTipUI));
    }

    /// <summary>
    /// With nothing selected, only the available number is shown: red if it is 0, otherwise white.
    /// With a selection, the selected number comes first in green, and long pairs such as 100 and
    /// 999 get a line break before the slash.
    /// </summary>
    [Theory]
    [InlineData(0, 0, "[color=#FF3030]0[/color]")]
    [InlineData(0, 12, "[color=#FFFFFF]12[/color]")]
    [InlineData(3, 12, "[color=#7CCD7C]3[/color]/[color=#FFFFFF]12[/color]")]
    [InlineData(100, 999, "[color=#7CCD7C]100[/color]\n/[color=#FFFFFF]999[/color]")]
    public void Item_cell_shows_how_many_items_are_selected_and_available(int selected, int available, string text)
    {
        var item = new PackagePanelPropItem(AddToScreen(UI_ItemCell.CreateInstance()));
        item.InitItem(ConfigDataMgr.Instance.GetItemListConfig(Book)!, null);
        // UpdateCount receives only the selected number, so the total has to be set before it for
        // the text to contain both.
        item.InitTotalCount(available);
        item.UpdateCount(selected);
        Assert.Equal(text, item.m_PackageItem.m_Count.Text);
        Assert.Equal($"{item.m_Config!.HeroExp}", item.m_PackageItem.m_LabeText.Text);
    }

    [Fact]
    public void Item_cell_has_room_for_two_lines_of_numbers()
    {
        var item = new PackagePanelPropItem(AddToScreen(UI_ItemCell.CreateInstance()));
        item.InitTotalCount(999);
        item.UpdateCount(100);
        Text count = item.m_PackageItem.m_Count;
        // 100 of 999 is the pair that is split into two lines. If the text were shrunk to fit, its
        // height would fall below two full font sizes.
        Assert.True(count.TextHeight >= 2 * count.FontSize, "The numbers are shrunk.");
    }

    /// <summary>
    /// The limit is inclusive: with 5 needed, 2 available is red, while exactly 5 is already green.
    /// </summary>
    [Theory]
    [InlineData(2, "[color=#FF3030]2[/color]/[color=#FFFFFF]5[/color]")]
    [InlineData(5, "[color=#7CCD7C]5[/color]/[color=#FFFFFF]5[/color]")]
    public void Number_of_available_items_is_red_until_there_are_enough(int available, string text)
    {
        var item = new PackagePanelPropItem(AddToScreen(UI_ItemCell.CreateInstance()));
        item.SetNeedHas(available, need: 5);
        Assert.Equal(text, item.m_PackageItem.m_Count.Text);
    }

    [Fact]
    public void New_message_box_replaces_the_previous_one()
    {
        var confirmed = new List<string>();
        Open("first");
        Open("second");

        BootedGame.MessageBox.m_Btn_ok.Click();

        // The first action is dropped, not queued: one click runs only the second action, and no
        // other message box appears afterwards.
        Assert.Equal(["second"], confirmed);
        Assert.False(Manager.IsUIShow(ComDef.PopUpPanel));

        void Open(string name) => PopUpUtil.Confirm("Sure?", () => confirmed.Add(name));
    }

    [Fact]
    public void Closing_a_replaced_message_box_does_not_close_the_new_one()
    {
        var first = new PopUpPanelParams { Msg = "first" };
        var second = new PopUpPanelParams { Msg = "second" };
        PopUpUtil.OpenPopUp(first);
        PopUpUtil.OpenPopUp(second);

        // The parameters object identifies the message box to close. The first box has already
        // been replaced, so closing it must leave the second one on the screen.
        PopUpUtil.ClosePopUp(first);
        Assert.Equal("second", BootedGame.Message);

        PopUpUtil.ClosePopUp(second);
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Each_button_of_a_message_box_runs_its_own_action()
    {
        var actions = new List<string>();
        // Functions are used instead of the buttons themselves because the message box is opened
        // again in each round, and the button is looked up in the box that is open then.
        Func<UI_PopUpPanel, Button>[] buttons = [box => box.m_Btn_ok, box => box.m_Btn_cancel, box => box.m_closeButton];
        foreach (Func<UI_PopUpPanel, Button> getButton in buttons)
        {
            PopUpUtil.OpenPopUp(new PopUpPanelParams
            {
                Msg = "Sure?",
                StyleType = MessageBoxStyleType.OK_CANCLE,
                OkTitle = "Buy",
                OkAction = () => actions.Add("buy"),
                CancleTitle = "Keep",
                CancleAction = () => actions.Add("keep"),
                CloseAction = () => actions.Add("close"),
            });
            Assert.Equal("Buy", BootedGame.MessageBox.m_Btn_ok.Title);
            Assert.Equal("Keep", BootedGame.MessageBox.m_Btn_cancel.Title);

            getButton(BootedGame.MessageBox).Click();
            Assert.False(Manager.IsUIShow(ComDef.PopUpPanel));
        }
        // One entry per click also proves that the actions don't overlap: canceling, for example,
        // closes the box without running CloseAction as well.
        Assert.Equal(["buy", "keep", "close"], actions);
    }

    [Fact]
    public void Message_box_without_a_question_has_a_single_button()
    {
        bool isConfirmed = false;
        PopUpUtil.OpenPopUp(fromPackage: false, "", "Done.", MessageBoxStyleType.OK, okAction: () => isConfirmed = true);
        UI_PopUpPanel box = BootedGame.MessageBox;
        // The OK style has a button of its own, m_Btn_okm, in place of the pair used for
        // questions. VisibleInTree also takes hidden parents into account, so it doesn't matter
        // which node is switched off.
        Assert.True(box.m_Btn_okm.VisibleInTree);
        Assert.False(box.m_Btn_ok.VisibleInTree);
        Assert.False(box.m_Btn_cancel.VisibleInTree);

        box.m_Btn_okm.Click();
        Assert.True(isConfirmed);
    }

    [Fact]
    public void Purchase_is_canceled_if_the_price_changes_before_the_player_confirms()
    {
        int price = 5;
        var paid = new List<int>();
        // The value of dependsOn when the box opens is compared with its value at the click. Here
        // 5 has become 4, so the action is skipped. In the second round it is 4 both times, and
        // the action runs once.
        PopUpUtil.Confirm("Buy?", () => paid.Add(price), dependsOn: () => price);
        price = 4;
        BootedGame.MessageBox.m_Btn_ok.Click();
        Assert.Empty(paid);

        PopUpUtil.Confirm("Buy?", () => paid.Add(price), dependsOn: () => price);
        BootedGame.MessageBox.m_Btn_ok.Click();
        Assert.Equal([4], paid);
    }

    [Fact]
    public void Message_box_shows_the_current_price_and_closes_when_there_is_nothing_left_to_pay()
    {
        int price = 4;
        // The text is requested again through getCurrentMsg when the screen refreshes, and null
        // means that the question no longer applies, which closes the box.
        PopUpUtil.OpenCityPopUp("", "For 4?", okTitle: null, okAction: () => { }, getCurrentMsg: GetMessage);

        SetPrice(3);
        Assert.Equal("For 3?", Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask).m_msg.Text);
        Assert.True(Manager.IsUIShow(ComDef.PopUpPanelWithSkipUITask));

        SetPrice(0);
        // The closed panel keeps its last text: a null message must not be written to it, so the
        // player doesn't see the text vanish.
        Assert.Equal("For 3?", Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask).m_msg.Text);
        Assert.False(Manager.IsUIShow(ComDef.PopUpPanelWithSkipUITask));

        string? GetMessage() => price > 0 ? $"For {price}?" : null;

        void SetPrice(int newPrice)
        {
            price = newPrice;
            // Any event refreshes all open screens.
            EventManager.Brocast(EventNameConstant.EventOnRefreshDailyMissions);
            App.Step();
        }
    }

    [Fact]
    public void Player_who_runs_out_of_a_currency_other_than_diamonds_can_open_the_shop()
    {
        int openedTab = -1;
        // The handler only records the requested tab, so the test can check the destination
        // without opening the shop.
        JumpTable.Instance.Register(JumpType.Shop, (arguments, _) =>
        {
            openedTab = arguments[0];
            return true;
        });

        // For diamonds, a short tip is shown and there is no question. For another currency,
        // confirming the message box leads to the shop tab with the same number as the currency's
        // tag type.
        PopUpUtil.OpenPopUp_RechargeTip(fromPackage: false, (int)EMShopTagType.Diamond);
        Assert.Null(BootedGame.Message);
        Assert.Equal(Localize(Texts.NotEnoughDiamonds), MainScreenGame.Tip);

        PopUpUtil.OpenPopUp_RechargeTip(fromPackage: false, (int)EMShopTagType.Arena);
        BootedGame.MessageBox.m_Btn_ok.Click();
        Assert.Equal((int)EMShopTagType.Arena, openedTab);
    }

    /// <summary>
    /// Hiding the close button doesn't matter by itself, as the second case shows. Only
    /// RequiresChoice keeps the box open.
    /// </summary>
    [Theory]
    [InlineData(false, false, true)]
    [InlineData(true, false, true)]
    [InlineData(true, true, false)]
    public void Tapping_outside_a_message_box_closes_it_unless_it_requires_a_choice(
        bool hideCloseButton, bool requiresChoice, bool closes)
    {
        var question = new PopUpPanelParams { Msg = "Sure?", HideCloseBtn = hideCloseButton, RequiresChoice = requiresChoice };
        PopUpUtil.OpenPopUp(question);
        BootedGame.MessageBox.m_Btn_Bg.Click();
        Assert.Equal(closes, !Manager.IsUIShow(ComDef.PopUpPanel));

        // Escape closes the message box in the same cases as a tap outside.
        PopUpUtil.OpenPopUp(question);
        // The pause makes sure that Escape isn't ignored merely because the box has just appeared.
        // What remains is the effect of RequiresChoice.
        App.Step(1).Press(Key.Escape);
        Assert.Equal(closes, !Manager.IsUIShow(ComDef.PopUpPanel));
    }

    [Fact]
    public void Tapping_the_text_of_a_message_box_leaves_it_open()
    {
        PopUpUtil.OpenPopUp(fromPackage: false, "", "Sure?", MessageBoxStyleType.OK_CANCLE);
        App.Step(1);
        var box = BootedGame.MessageBox;
        // The centers of the text and the frame are tapped by screen position, not with Click on a
        // node, so that the game itself decides which node is hit. A tap that fell through to
        // m_Btn_Bg would close the box.
        foreach (Node part in (Node[])[box.m_msg, box.m_frame])
        {
            (float x, float y) = part.LocalToGlobal(part.Width / 2, part.Height / 2);
            App.Click(x, y).Step(0.5);
            Assert.True(Manager.IsUIShow(ComDef.PopUpPanel));
        }
    }

    [Fact]
    public void Message_box_grows_so_that_a_long_text_does_not_cover_its_buttons()
    {
        string longText = string.Join('\n', Enumerable.Repeat("Sure?", 12));
        PopUpUtil.OpenPopUp(fromPackage: false, "", longText, MessageBoxStyleType.OK_CANCLE);
        // The two kinds of message boxes are separate screens, so both can be open at the same
        // time and be measured after a single wait.
        PopUpUtil.OpenCityPopUp("", longText, okTitle: null, okAction: () => { });
        App.Step(1);

        UI_PopUpPanel box = BootedGame.MessageBox;
        AssertIsBelowText(box.m_Btn_ok, box.m_msg, box.m_frame);
        AssertIsBelowText(box.m_Btn_cancel, box.m_msg, box.m_frame);

        var cityBox = Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask);
        AssertIsBelowText(cityBox.m_Btn_ok, cityBox.m_msg, cityBox.m_frame);
        AssertIsBelowText(cityBox.m_Btn_cancel, cityBox.m_msg, cityBox.m_frame);
        AssertIsBelowText(cityBox.m_BtnCheck, cityBox.m_msg, cityBox.m_frame);

        static void AssertIsBelowText(Node button, Node text, Node frame)
        {
            // Global coordinates are compared because the text, the buttons and the frame may have
            // different parents. Y grows downwards, so a button is below the text if its top is at
            // or after the bottom of the text.
            Assert.True(text.GlobalRect.Bottom <= button.GlobalRect.Top, $"{button.Name} overlaps the text");
            Assert.True(button.GlobalRect.Bottom < frame.GlobalRect.Bottom, $"{button.Name} is outside the frame");
        }
    }

    [Fact]
    public void Tapping_outside_a_help_text_does_not_press_buttons_below_it()
    {
        int clicks = 0;
        // The button covers the whole screen and is added at index 0, behind everything else. Any
        // tap that the help screen lets through would be counted.
        var below = new Button { Width = 750, Height = 1334 };
        below.Clicked.Add(() => clicks++);
        App.App.Root.AddAt(below, 0);

        TipsUtil.OpenHelpTips("Help", "Some\nmore\nwords");
        var help = Panel<UI_HelpPanel>(ComDef.HelpPanel);
        Assert.Equal("Help", help.m_BoxName.Text);
        Assert.Equal("Some\nmore\nwords", help.m_msg.Text);
        Assert.True(help.m_msg.GlobalRect.Bottom < help.GlobalRect.Bottom);

        // The corner is outside the help text. The tap must be swallowed there: it neither reaches
        // the button behind nor closes the help screen.
        App.Step(1).Click(5, 5);
        Assert.Equal(0, clicks);
        Assert.True(Manager.IsUIShow(ComDef.HelpPanel));
    }

    [Theory]
    [InlineData(BackPack.UI_ItemOperatePanel.Use, Texts.Use)]
    [InlineData(BackPack.UI_ItemOperatePanel.Sell, Texts.Sell)]
    public void Item_panel_button_says_whether_items_are_used_or_sold(int type, string buttonText)
    {
        // The player must own a Book from the start, because the operation panel is opened for an
        // owned item, not for an ID.
        PopUpUtil.OpenItemOperate(type, PlayerContext.Instance.GetItemByConfigID(Book)!);
        var panel = Panel<BackPack.UI_ItemOperatePanel>(ComDef.ItemOperateUI);
        Assert.Equal(Localize(buttonText), panel.m_Use.Title);
    }

    [Theory]
    [InlineData(ComDef.PopUpPanel)]
    [InlineData(ComDef.PopUpPanelWithSkipUITask)]
    public void Repeated_tapping_does_not_confirm_a_message_box_that_has_just_appeared(string messageBox)
    {
        int confirmations = 0;
        var openButton = new Button { Width = 750, Height = 1334 };
        // The message box is opened from within a click, which is what makes accidental taps
        // likely. Boxes that other tests open directly from code accept a click at once, unless
        // they require a choice.
        openButton.Clicked.Set(() =>
        {
            if (messageBox == ComDef.PopUpPanel)
                PopUpUtil.Confirm("Sure?", () => confirmations++);
            else
                PopUpUtil.OpenCityPopUp("", "Sure?", okTitle: null, okAction: () => confirmations++);
        });
        App.App.Root.AddAt(openButton, 0);

        openButton.Click();
        Component box = Panel<Component>(messageBox);
        (float x, float y) = box.FindDeep("Btn_ok")!.LocalToGlobal(50, 50);
        // Cancel has to be ignored as well. If it closed the box, the following taps would land on
        // openButton and open another one.
        box.FindDeep("Btn_cancel")!.Click();
        // The player keeps tapping, and hasn't noticed the message box yet.
        for (int i = 0; i < 7; i++) App.Click(x, y).Step(0.25);
        Assert.Equal(0, confirmations);

        App.Step(1).Click(x, y);
        Assert.Equal(1, confirmations);
    }

    [Fact]
    public void Repeated_tapping_does_not_cancel_an_unexpected_message_box()
    {
        int cancellations = 0;
        // No click precedes this message box. RequiresChoice alone makes it ignore the first
        // moments, since it can interrupt a player who is tapping something else.
        PopUpUtil.OpenPopUp(new PopUpPanelParams
        {
            Msg = "Wait on?",
            StyleType = MessageBoxStyleType.OK_CANCLE,
            RequiresChoice = true,
            CancleAction = () => cancellations++,
        });

        // The early click must be dropped completely: the action doesn't run, and the box stays
        // open so that the player can still answer.
        BootedGame.MessageBox.m_Btn_cancel.Click();
        Assert.Equal(0, cancellations);
        Assert.Equal("Wait on?", BootedGame.Message);

        App.Step(1);
        BootedGame.MessageBox.m_Btn_cancel.Click();
        Assert.Equal(1, cancellations);
        Assert.Null(BootedGame.Message);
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
        // One step comes from the tap above, so holding for 2 seconds adds 7 to 11 steps, about
        // four or five per second. The range leaves room for the delay before the repetition
        // starts.
        Assert.InRange(steps, 8, 12);
    }

    [Fact]
    public void Canceling_a_purchase_in_the_city_can_still_turn_off_future_confirmations()
    {
        int bought = 0;
        StartPurchase();
        var box = Panel<UI_PopUpWithSkip>(ComDef.PopUpPanelWithSkipUITask);
        // The close button and the background cancel the purchase like the cancel button does. The
        // box is opened again at the end of each round, so it is open after the loop, and the same
        // panel object is reused throughout.
        foreach (Node cancelButton in (Node[])[box.m_closeButton, box.m_Btn_Bg])
        {
            cancelButton.Click();
            Assert.False(Manager.IsUIShow(ComDef.PopUpPanelWithSkipUITask));
            StartPurchase();
        }

        // The player doesn't want to be asked again, but cancels this purchase.
        box.m_BtnCheck.Click();
        // The check box must take effect even though the purchase is canceled. The next purchase
        // then runs its action immediately, without a message box, so bought goes from 0 to 1.
        box.m_Btn_cancel.Click();
        Assert.Equal(0, bought);

        StartPurchase();
        Assert.Equal(1, bought);

        void StartPurchase() => PopUpUtil.OpenCityPopUp("", "Buy?", okTitle: null, okAction: () => bought++);
    }

    [Fact]
    public void Unknown_link_shows_a_message_and_does_not_close_the_screen()
    {
        PopUpUtil.OpenPopUp(fromPackage: false, "", "Sure?", MessageBoxStyleType.OK);
        // The second argument names the screen that the link is on. It must stay open if the link
        // leads nowhere, or the player would lose it and get only the tip.
        VelkUtil.Goto("999;1", ComDef.PopUpPanel);
        Assert.True(Manager.IsUIShow(ComDef.TipsPanel));
        Assert.True(Manager.IsUIShow(ComDef.PopUpPanel));
    }

    [Fact]
    public void Buying_a_currency_that_is_not_for_sale_does_nothing()
    {
        // Money can't be bought this way, so the request must end without a message box.
        PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_MONEY, fromPackage: false);
        Assert.Null(BootedGame.Message);
    }

    [Fact]
    public void Long_press_shows_a_tooltip_and_a_tap_runs_the_action()
    {
        var log = new List<string>();
        Button button = AddToScreen(new Button { Width = 100, Height = 100 });
        TipsController.AddTips(button, isPressed => log.Add(isPressed ? "tooltip" : "end"), _ => log.Add("tap"));

        App.Click(50, 50);
        // Releasing the button reports the end of the press even after a short tap that showed no
        // tooltip, and it does so before the tap action.
        AssertLog("end", "tap");

        Touch(50, isDown: true);
        App.Step(1);
        AssertLog("tooltip");
        Touch(50, isDown: false);
        // Releasing after a long press ends the tooltip only. No "tap" is logged, so looking at a
        // tooltip doesn't trigger the button.
        AssertLog("end");

        // Moving away from the button closes the tooltip, too.
        Touch(50, isDown: true);
        App.Step(1);
        // Another touch with isDown: true moves the finger that is already down. The position
        // (300, 300) is outside the button, which is 100 x 100.
        Touch(300, isDown: true);
        AssertLog("tooltip", "end");
        Touch(300, isDown: false);

        // A tap still works after a long press.
        App.Click(50, 50);
        // Only the last entry is compared, because a click logs "end" before "tap".
        Assert.Equal("tap", log[^1]);

        void Touch(float position, bool isDown)
        {
            App.App.Input.Touch(0, new(position, position), isDown);
            App.Step();
        }

        void AssertLog(params string[] expected)
        {
            // The log is cleared after each check, so an expectation lists just what has happened
            // since the previous one.
            Assert.Equal(expected, log);
            log.Clear();
        }
    }

    [Fact]
    public void Text_box_limits_the_length_and_replaces_forbidden_words()
    {
        TextInput input = AddToScreen(new TextInput { PlainText = "Åsgard" });
        Text counter = AddToScreen(new Text());
        // The limit counts bytes, not characters. "Å" takes two bytes in UTF-8, so "Åsga" has 2 +
        // 1 + 1 + 1 = 5 bytes, and the rest is cut off. The returned length and the counter are in
        // bytes, too.
        int length = InputLimits.LimitLength(input, maxBytes: 5, counter);
        Assert.Equal(5, length);
        Assert.Equal("Åsga", input.Text);
        Assert.Equal("5/5", counter.Text);
        Assert.True(InputLimits.CheckForbiddenWords(input));

        // The word is taken from the config data, so the test keeps working when the list of words
        // changes.
        string forbidden = ConfigDataMgr.Instance.DirtywordsListConfigs.Value!.Values.First().Dirtywords;
        input.PlainText = $"You {forbidden}!";
        // The check does more than return false: it also replaces the word in the text box and
        // shows a tip.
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
        Assert.Equal("12", cell.m_HeroLevel.Text);
        Assert.Equal(hero.m_Stars, cell.m_HeroStarList.ItemCount);
        Assert.EndsWith($"_{hero.m_Quality}", cell.m_Quality.Url);
        Assert.True(cell.m_Card.Visible);
        Assert.False(cell.m_Add.Visible);

        // Without a hero, the cell turns into an empty slot: the card is hidden, and the add sign
        // takes its place.
        cell.Refresh(0, null);
        Assert.False(cell.m_Card.Visible);
        Assert.True(cell.m_Add.Visible);
    }

    [Fact]
    public void Hero_icon_shows_which_teams_the_hero_is_in()
    {
        UI_HeroIcon icon = AddToScreen(UI_HeroIcon.CreateInstance());
        // A hero in no team has no team label at all, rather than an empty one.
        icon.ShowTeams([]);
        Assert.False(icon.m_Team.VisibleInTree);

        icon.ShowTeams([2]);
        Assert.True(icon.m_Team.VisibleInTree);
        Assert.Contains('2', icon.m_Team.Text);
    }

    [Fact]
    public void Character_can_have_its_own_background_and_base()
    {
        var stage = AddToScreen(UIPrefab.UI_ShowModelToUI.CreateInstance());
        // The default has to be read before the first model is shown, because a model can replace
        // it.
        string defaultBackground = stage.m_Background.Icon;

        var birchModel = new ModelListConfig { ModelID = 1, ResourceUI = "hero-2001", UIBG = "birch", UIPlatform = "0" };
        stage.ShowModel(birchModel, bIdle: true);
        Assert.Equal("birch", stage.m_Background.Icon);

        // This model has no background of its own, so the default must come back instead of the
        // birch background of the previous model. The previous figure must be removed as well,
        // leaving a single one.
        var shieldModel = new ModelListConfig { ModelID = 2, ResourceUI = "hero-2002", UIPlatform = "shield" };
        stage.ShowModel(shieldModel, bIdle: true);
        Assert.Equal(defaultBackground, stage.m_Background.Icon);
        Assert.Equal("shield", stage.m_Base.Icon);
        Assert.Equal("hero-2002", Assert.Single(stage.m_ModelParent.Children.OfType<Figure>()).Name);
    }

    [Fact]
    public void Missing_item_shows_links_to_its_sources()
    {
        // The starting value -1 isn't a tab, so the 0 expected below proves that the handler was
        // called.
        int openedTab = -1;
        JumpTable.Instance.Register(JumpType.Shop, (arguments, _) =>
        {
            openedTab = arguments[0];
            return true;
        });
        Manager.Open(ComDef.GetItemUITask, push: false, ("Open", ConfigDataMgr.Instance.GetItemListConfig(Book)), ("Need", 50));
        var panel = Panel<UI_AccessPanel>(ComDef.GetItemUITask);
        Assert.False(panel.m_NoChannelTips.Visible);
        // The order of the list matters here: the campaign is the first source, and the shop is
        // the last.
        var campaign = (Develop.UI_AccessCell)panel.m_GetItemList.Children[0];
        var shop = (Develop.UI_AccessCell)panel.m_GetItemList.Children[^1];
        Assert.Equal("Chapter1", campaign.m_Name.Text);
        Assert.Equal(Texts.Shop, shop.m_Name.Text);

        campaign.m_Goto.Click();
        // Going to a fight remembers the item together with the needed amount, which is the 50
        // passed as "Need".
        Assert.Equal(50, PlayerContext.Instance.BackPackData.TrackedItem!.m_Value);

        shop.m_Goto.Click();
        Assert.Equal(0, openedTab);
        Assert.False(Manager.IsUIShow(ComDef.GetItemUITask));
        // The item is only tracked if the player goes to a fight to get it, not if they go to the shop.
        Assert.Null(PlayerContext.Instance.BackPackData.TrackedItem);
    }

    [Fact]
    public void Item_without_sources_shows_a_message_instead()
    {
        Manager.Open(ComDef.GetItemUITask, push: false, ("Open", ConfigDataMgr.Instance.GetItemListConfig(1)));
        var panel = Panel<UI_AccessPanel>(ComDef.GetItemUITask);
        Assert.True(panel.m_NoChannelTips.Visible);
        Assert.Equal(0, panel.m_GetItemList.ChildCount);
    }

    [Fact]
    public void Item_source_screen_shows_how_many_of_the_item_the_player_has()
    {
        Manager.Open(ComDef.GetItemUITask, push: false, ("Open", ConfigDataMgr.Instance.GetItemListConfig(Book)));
        ItemBase book = PlayerContext.Instance.GetItemByConfigID(Book)!;

        // The last argument is the new total, not the difference, so 7 is added to the current
        // count.
        PlayerContext.Instance.UpdateItem(book.InstanceId, Book, book.Count + 7);
        Manager.GetTaskBaseByName(ComDef.GetItemUITask)!.Refresh();

        var panel = Panel<UI_AccessPanel>(ComDef.GetItemUITask);
        Assert.Equal($"{book.Count}", panel.m_itemcell.m_Count.Text);
    }

    [Fact]
    public void Rewards_are_shown_one_after_another_with_identical_items_combined()
    {
        RewardPopups.Show([new Item { configId = Book, count = 1 }]);
        // This second list has to wait until the first is closed. Its two entries have the same ID
        // and are merged into one cell with 2 + 3 = 5.
        RewardPopups.Show([new Item { configId = Book, count = 2 }, new Item { configId = Book, count = 3 }]);

        var screen = Panel<UI_ObtainingItems>(ComDef.ObtainingItems);
        Assert.Equal("1", GetOnlyCount());
        TapTwice();
        Assert.Equal("5", GetOnlyCount());
        TapTwice();
        Assert.False(Manager.IsUIShow(ComDef.ObtainingItems));

        // Assert.Single fails if identical items are spread over several cells, so reading the
        // count also checks that they are combined.
        string GetOnlyCount() => ((UI_ItemCell2)Assert.Single(screen.m_ItemList.Children)).m_Btn_ItemCell.m_Count.Text;

        // The first tap finishes the animation, and the second one closes the list of rewards.
        void TapTwice()
        {
            screen.m_BtnAnywhere.Click();
            screen.m_BtnAnywhere.Click();
        }
    }

    [Fact]
    public void Short_message_lists_each_item_with_its_amount()
    {
        LocalizationManager.Instance.Init();
        TipsUtil.OpenTips([new Item { configId = 1, count = 15 }, new Item { configId = 2, count = 2400 }], "Yours: ");
        // Only the amounts and their order are fixed. The names around them may be any text
        // without digits, and 2400 must be written out in full. The markup is parsed first so that
        // digits inside tags don't count.
        Assert.Matches(@"^Yours: \D*15\D+2400\D*$", Markup.Parse(MainScreenGame.Tip!).Text);
        App.Step(5);
        Assert.Null(MainScreenGame.Tip);
    }

    [Theory]
    [InlineData(100, false)]
    [InlineData(1_000_000_000, true)]
    public void Received_resources_show_whether_the_storage_is_full(int stored, bool isFull)
    {
        const CURRENCY_TYPE food = CURRENCY_TYPE.CURRENCY_TYPE_FOOD;
        PlayerContext player = PlayerContext.Instance;
        // The warehouse data arrives some time after the start, and the cell needs it to tell
        // whether the storage is full.
        _game.Online.WaitUntil(() => player.cityData.m_WarehouseData != null);
        player.UpdateCurrencyManager4Server(new CurrencyManager { currency = { new Currency { type = food, num = stored } } });
        UI_ResCell cell = AddToScreen(UI_ResCell.CreateInstance());

        // The config ID of a resource is the number of its currency type.
        cell.Refresh(0, new Item { configId = (int)food, count = 50 });
        Assert.Equal("50", cell.m_ShuLiang.Text);
        Assert.Equal(isFull, cell.m_CangKuMan.Visible);

        cell.playAnim = true;
        cell.Refresh(0, new Item { configId = (int)food, count = 70 });
        // With playAnim, the number is animated, so the final 70 is only checked after the
        // animation has had time to finish.
        App.Step(2.1);
        Assert.Equal("70", cell.m_ShuLiang.Text);
    }

    [Fact]
    public void Arena_chest_also_contains_rewards_at_the_highest_grade()
    {
        // The number of configured levels is used as the highest grade. This is the edge case,
        // since there is no further grade whose rewards could be shown.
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

        // Showing the same effect again restarts it.
        Assert.Same(first, FXManager.ShowEffectAtPackage("fx_ui_Collect", holder));
        Assert.True(first.Running);
        // The effect is centered on its holder, which is 100 x 60 and lies at the origin of the
        // screen.
        Assert.Equal((50, 30), first.LocalToGlobal(first.Width / 2, first.Height / 2));

        // Showing a different effect returns the first one to the pool.
        Effect other = FXManager.ShowEffectAtPackage("fx_UI_unlock", holder)!;
        Assert.Equal([other], holder.Children);
        // The first effect is already back in the pool, so this second recycling must not add it
        // again. Otherwise the two calls below would both return it, and it would be used in two
        // places.
        FXManager.Instance.RecycleEffect(first);
        Assert.Same(first, FXManager.Instance.GetEffect("fx_ui_Collect", holder));
        Assert.NotSame(first, FXManager.Instance.GetEffect("fx_ui_Collect", holder));

        Assert.Null(FXManager.Instance.GetEffect("0", holder));
    }

    [Fact]
    public void Progress_bar_passes_through_each_level_gained_or_lost()
    {
        ProgressBar bar = AddToScreen(new ProgressBar());
        int finished = 0;
        int levelsGained = 0;

        // The bar fills up twice and then stops at 0.3 of the next level, which is a value of 30.
        // The end is reported once, the gained levels one by one.
        bar.AnimateLevels(levels: 2, progress: 0.3, onEnd: () => finished++, onLevelGained: () => levelsGained++);
        App.Step(2);
        Assert.Equal(1, finished);
        Assert.Equal(2, levelsGained);
        Assert.Equal(30, Math.Round(bar.Value));

        // A negative number of levels runs the bar backwards: from 30 down past zero, then from
        // the top down to 80. Lost levels don't call onLevelGained, so the count stays at 2.
        bar.AnimateLevels(levels: -1, progress: 0.8, onEnd: () => finished++, onLevelGained: () => levelsGained++);
        App.Step(2);
        Assert.Equal(2, finished);
        Assert.Equal(2, levelsGained);
        Assert.Equal(80, Math.Round(bar.Value));
    }

    [Fact]
    public void Loading_bar_keeps_moving_while_there_is_no_progress()
    {
        var bar = new ProgressBar();
        var smoothBar = new SmoothProgressBar(bar);
        bool isFinished = false;
        smoothBar.Init(() => isFinished = true);

        smoothBar.Show(0.5f);
        // A lower value is ignored, because progress never decreases.
        smoothBar.Show(0.3f);
        Wait(1.5);
        Assert.Equal(50, bar.Value, 1);

        // Without any progress, the bar moves more and more slowly.
        Wait(10.5);
        // The bar has crept about 8 points past the reported 50 in some 10 seconds. The next 60
        // seconds may add only a few more, so it doesn't suggest that loading is nearly done.
        Assert.InRange(bar.Value, 57, 59);
        Wait(60);
        Assert.InRange(bar.Value, 58, 63);

        smoothBar.Show(1);
        Wait(1);
        Assert.True(isFinished);

        void Wait(double seconds)
        {
            // Time passes in small steps because the smooth bar is moved by its own Tick, which
            // has to be called along with the game's clock.
            for (double passed = 0; passed < seconds; passed += 0.05)
            {
                App.Step(0.05);
                smoothBar.Tick(0.05f);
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
        var shownPages = new List<int>();
        var pager = new Pager(list) { OnPageChanged = (_, page) => shownPages.Add(page) };

        pager.TurnAutomatically(2, list.Scope);
        // With a turn every 2 seconds, 7 seconds contain three turns, at about 2, 4 and 6 seconds.
        // The list loops, so page 0 follows page 2.
        App.Step(7);
        Assert.Equal([1, 2, 0], shownPages);

        // The page doesn't turn while the player is dragging.
        Touch(x: 300, isDown: true);
        Touch(x: 250, isDown: true);
        // The finger stays down for longer than two intervals, so a timer that ignored the drag
        // would have turned the page by now.
        App.Step(5);
        Assert.Equal([1, 2, 0], shownPages);

        Touch(x: 250, isDown: false);
        App.Step(0.5);
        pager.TurnLeft();
        App.Step(0.5);
        // Dragging by 50 of 702 units was too short to change the page. The list is still on page
        // 0, and turning left wraps around to page 2.
        Assert.Equal(2, shownPages[^1]);
        App.Step(2);
        // Automatic turning resumes after the drag: one more interval leads from page 2 back to
        // page 0.
        Assert.Equal(0, shownPages[^1]);

        void Touch(float x, bool isDown)
        {
            App.App.Input.Touch(0, new(x, 80), isDown);
            App.Step();
        }
    }

    [Fact]
    public void Pages_can_be_selected_while_the_list_is_still_moving()
    {
        List list = AddToScreen(new List { Layout = ListLayout.Row, DefaultItem = "ui://BackPack/Btn-Active" });
        list.SetSize(702, 176);
        list.ItemCount = 9;
        var shownPages = new List<int>();
        var pager = new Pager(list) { OnPageChanged = (_, page) => shownPages.Add(page) };

        pager.OnClickSlide(7);
        App.Step(0.05);
        pager.OnClickSlide(2);
        App.Step(0.05);
        // The list is still far from page 2 at this moment. Turning left counts from the selected
        // page, not from the visible position, and therefore selects page 1.
        pager.TurnLeft();
        App.Step(1);
        // Only the selected pages are reported, not those in between.
        Assert.Equal([7, 2, 1], shownPages);
        Assert.Equal(1, list.Page);

        // If the player drags the list back in time, the old page stays the current one.
        pager.TurnRight();
        App.Step(0.02);
        App.Drag(300, 80, 420, 80).Step(1);
        // Turning right reports page 2 at once, before the list gets there. Dragging it back
        // reports page 1 again, so listeners end up with the page that is really shown.
        Assert.Equal([7, 2, 1, 2, 1], shownPages);
    }

    [Fact]
    public void Arrow_buttons_change_the_selection_and_stop_at_both_ends()
    {
        var left = new Button();
        var right = new Button();
        List pages = AddToScreen(new List { Layout = ListLayout.Row, DefaultItem = "ui://BackPack/Btn-Active" });
        pages.SetSize(702, 176);
        var picker = new ItemPicker<int>(pages, left, right, [10, 20, 30], (page, row) => page.Data = row);
        // The selection starts in the middle, so both directions are possible at first.
        picker.Select(row => row == 20);
        Assert.Equal(20, picker.Selected);

        var selected = new List<int>();
        foreach (Button arrow in (Button[])[right, right, left, left, left])
        {
            arrow.Click();
            // The list gets time to finish scrolling before the next click.
            App.Step(1);
            selected.Add(picker.Selected);
        }
        // The second click to the right and the third to the left hit the ends, where the
        // selection stays at 30 and 10 instead of wrapping around.
        Assert.Equal([30, 30, 20, 10, 10], selected);
    }

    /// <summary>
    /// Gains get an explicit plus sign, zero gets no sign, and large amounts are shortened: -250000
    /// becomes -250K, while 1500 is still written in full.
    /// </summary>
    [Theory]
    [InlineData(1500, "+1500")]
    [InlineData(-1500, "-1500")]
    [InlineData(-250000, "-250K")]
    [InlineData(0, "0")]
    public void Gains_and_losses_are_shown_with_their_sign(long value, string expected)
    {
        var text = AddToScreen(new Text());
        VelkUtil.SetText4LongValue(value, text);
        Assert.Equal(expected, text.Text);
    }

    /// <summary>
    /// Returns the node so that it can be created and added in one expression. Nodes keep their
    /// default position at the top left corner, which is why tests tap a 100 x 100 button at (50,
    /// 50).
    /// </summary>
    private T AddToScreen<T>(T node) where T : Node
    {
        App.App.Root.Add(node);
        return node;
    }
}
