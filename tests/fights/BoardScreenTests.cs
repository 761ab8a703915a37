/*
 * Plays fights through the real fight screen: helpers of the base class start a fight and simulate
 * touches, and the tests compare the commands sent to the fight, the hint or the state of the
 * cells. StartFight has to come first, because the fight, its view and its controller are used
 * after it. Touches and animations advance when the game is stepped. Squares are named row_column,
 * and row numbers grow upwards.
 */
using System.Numerics;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests touches on the board, and what the board shows.</summary>
[Collection("Game")]
public sealed class BoardScreenTests : FightScreens
{
    /// <summary>
    /// Moving 0.4 squares still counts as a tap, while a whole square is too far for one in click
    /// mode. In slide mode the direction matters and not the distance: a swipe over 8 squares swaps
    /// with the direct neighbor. Moving down lowers the row, from 3_4 to 2_4.
    /// </summary>
    [Theory]
    [InlineData(EmOperation.Click, 0, 0, "ItemClick 3_4")]
    [InlineData(EmOperation.Click, 0.4f, 0, "ItemClick 3_4")]
    [InlineData(EmOperation.Click, 1, 0, "")]
    [InlineData(EmOperation.Slide, 0, 0, "ItemClick 3_4")]
    [InlineData(EmOperation.Slide, 1, 0, "ItemDown 3_4 3_5")]
    [InlineData(EmOperation.Slide, -1, 0, "ItemDown 3_4 3_3")]
    [InlineData(EmOperation.Slide, 0, 1, "ItemDown 3_4 2_4")]
    [InlineData(EmOperation.Slide, 0, -1, "ItemDown 3_4 4_4")]
    [InlineData(EmOperation.Slide, 0, 8, "ItemDown 3_4 2_4")]
    public void Tap_or_swipe_on_the_board_makes_at_most_one_move(EmOperation mode, float right, int down, string command)
    {
        StartFight(mode);
        Drag(3, 4, right, down);
        // This swipe starts outside of the board. It would only send a command if the previous tap or swipe hadn't ended.
        Game.Drag(375, 300, 375, 700).Step();
        Assert.Equal(command, Commands);
    }

    [Fact]
    public void Two_fingers_can_swipe_at_the_same_time()
    {
        StartFight(EmOperation.Slide);
        Input input = Game.App.Input;
        // The first argument identifies the finger. Both are down in the same frames, so each
        // needs its own starting square for the two swaps to come out right.
        input.Touch(1, GetCenter(1, 1), down: true);
        input.Touch(2, GetCenter(5, 7), down: true);
        Game.Step();
        input.Touch(1, GetCenter(1, 2), down: true);
        input.Touch(2, GetCenter(4, 7), down: true);
        Game.Step();
        input.Touch(1, GetCenter(1, 2), down: false);
        input.Touch(2, GetCenter(4, 7), down: false);
        Game.Step();
        Assert.Equal("ItemDown 1_1 1_2, ItemDown 5_7 4_7", Commands);
    }

    [Theory]
    [InlineData(EmOperation.Click, 4)]
    [InlineData(EmOperation.Slide, 5)]
    public void Touch_has_no_effect_if_a_screen_has_covered_the_board_since_it_began(EmOperation mode, int lastColumn)
    {
        StartFight(mode);
        Input input = Game.App.Input;
        input.Touch(1, GetCenter(3, 4), down: true);
        Game.Step();
        // The screen opens after the finger went down but before it moves or lifts. Without it,
        // the rest of the gesture would make a tap or a swap.
        UIManager.Instance.Open(ComDef.GuideEmptyUITask, push: false);
        input.Touch(1, GetCenter(3, lastColumn), down: true);
        Game.Step();
        input.Touch(1, GetCenter(3, lastColumn), down: false);
        Game.Step();
        Assert.Equal("", Commands);
    }

    [Fact]
    public void Tutorial_can_limit_taps_to_one_group_of_items()
    {
        StartFight(EmOperation.Click);
        Controller.SetFightLimit(3, list: ["2_3", "2_4"]);
        TapSquare(5, 5);
        TapSquare(2, 3);
        Assert.Equal("ItemClick 2_3", Commands);
    }

    [Fact]
    public void Tutorial_can_limit_the_next_move_to_one_swap()
    {
        StartFight(EmOperation.Slide);
        // The swap is allowed in both directions: the tap and the downward swipe are ignored, but
        // swiping from 2_4 to 2_3 works.
        Controller.SetFightLimit(2, "2_3", "2_4");
        TapSquare(2, 3);
        Drag(2, 3, right: 0, down: 1);
        Drag(2, 4, right: -1, down: 0);
        Assert.Equal("ItemDown 2_4 2_3", Commands);

        // The limit covers one move, so after a second any other swap is accepted again.
        Game.Step(1);
        Drag(5, 5, right: 0, down: 1);
        Assert.Equal("ItemDown 2_4 2_3, ItemDown 5_5 4_5", Commands);
    }

    [Fact]
    public void Tutorial_can_limit_the_next_move_to_one_tap()
    {
        StartFight(EmOperation.Slide);
        Controller.SetFightLimit(1, "1_1");
        Drag(2, 3, right: 1, down: 0);
        TapSquare(3, 3);
        TapSquare(1, 1);
        Assert.Equal("ItemClick 1_1", Commands);
    }

    [Theory]
    [InlineData("1", "ice", "d1 ice", "FightTapIce")]
    [InlineData("2", "vines", "d2 vines", "FightTapVines")]
    [InlineData("3", "chain", "d3 chain", "FightTapChain")]
    [InlineData("crate", "", "crate", "FightTapCrate")]
    [InlineData("rock", "", "rock", "FightTapRock")]
    [InlineData("6_1", "", "bomb red", "FightTapBomb")]
    [InlineData("7_2", "", "rocket-row purple", "FightTapRocket")]
    [InlineData("8_3", "", "rocket-column green", "FightTapRocket")]
    [InlineData("9_4", "", "orb yellow", "FightTapOrb")]
    public void Each_kind_of_board_item_has_its_own_picture_and_hint(string kind, string cover, string pictures, string hint)
    {
        StartFight(EmOperation.Slide);
        // Start with a different item and cover.
        Fight.PlaceItem("3_4", "5", cover == "ice" ? "chain" : "ice");
        // The cell already shows another item, so a picture or cover that isn't replaced would be
        // noticed. Crates and rocks also have to remove the old cover.
        Fight.PlaceItem("3_4", kind, cover);
        UI_ItemCell cell = View.GetItemCell("3_4")!;
        Assert.Equal(pictures, $"{GetPicture(cell.m_bg)} {GetPicture(cell.m_coexistBg)}".Trim());

        TapSquare(3, 4);
        Assert.Equal(Localize(hint), Hint);

        // A hidden picture counts as empty, and its old icon is ignored.
        static string GetPicture(Image image) => image.VisibleInTree ? $"{image.Icon} {image.Colors}".Trim() : "";
    }

    [Fact]
    public void Possible_move_is_highlighted_after_a_while()
    {
        StartFight(EmOperation.Slide);
        WaitUntil(() => GetCells(cell => cell.m_Hint.Visible).Length > 0, timeout: 20);
    }

    [Fact]
    public void Only_the_item_that_was_tapped_last_is_selected()
    {
        StartFight(EmOperation.Slide);
        // These items are too far apart to be swapped.
        foreach (string key in (string[])["1_4", "6_4"])
        {
            Click(View.GetItemCell(key)!);
            Assert.Equal([key], GetCells(cell => cell.m_Select.Visible));
        }
    }

    [Fact]
    public void Player_who_only_taps_in_slide_mode_is_told_to_slide()
    {
        StartFight(EmOperation.Slide);
        PlaceItemsWithoutMoves();
        // These taps swap two neighboring items, so they don't count.
        TapSquare(3, 4);
        TapSquare(3, 5);
        // The swap has no effect on the items, but the board has to accept input again before the
        // next taps.
        WaitUntil(() => Fight.gridType == EMGridType.Select);

        // These two squares are too far apart for a swap. The first tap gives the usual
        // explanation, and the second one brings the advice to slide.
        TapSquare(1, 4);
        Assert.Equal(Localize("FightTapNoRow"), Hint);
        TapSquare(6, 4);
        Assert.Equal(Localize("FightTapToSlide"), Hint);
    }

    [Theory]
    [InlineData(EmOperation.Click, 0, "FightTapAlone")]
    [InlineData(EmOperation.Slide, 1, "FightTapNoRow")]
    public void Player_gets_an_explanation_after_the_first_invalid_move(EmOperation mode, int right, string hint)
    {
        StartFight(mode);
        PlaceItemsWithoutMoves();
        Drag(3, 4, right, down: 0);
        Assert.Equal(Localize(hint), Hint);
        // An invalid move doesn't use up a round.
        Assert.Equal(0, Fight.currBout);

        // The first hint has to fade completely, or the check after the second move couldn't tell
        // an old hint from a new one.
        WaitUntil(() => View.m_Answer.Alpha == 0);
        Drag(3, 4, right, down: 0);
        Assert.Equal(0, View.m_Answer.Alpha);
    }

    [Fact]
    public void Hint_explains_soldiers_without_a_hero_of_their_color()
    {
        StartFight(EmOperation.Click, hasRedHero: false);
        PlaceRedPair();
        TapSquare(3, 4);
        // The hint doesn't appear at once, so the test waits for it.
        WaitUntil(() => Hint == Localize("FightTapNoHero"));
    }

    [Fact]
    public void Swap_combo_counter_is_visible_for_a_second()
    {
        StartFight(EmOperation.Slide);
        ((IFightView)View).ShowCombo(23);
        // The number is split into digits with a picture for each: 23 becomes 2 and 3.
        Assert.Equal("2", View.m_comboView2.m_Icon1.Icon);
        Assert.Equal("3", View.m_comboView2.m_Icon2.Icon);
        Game.Step(1.1);
        Assert.False(View.m_comboView2.Visible);
    }

    [Fact]
    public void Tap_combo_counter_disappears_a_second_after_the_third_tap()
    {
        StartFight(EmOperation.Click);
        ((IFightView)View).ShowCombo(2);
        Assert.False(View.m_comboView.m_ComboIcon1.VisibleInTree);
        Assert.True(View.m_comboView.m_ComboIcon2.VisibleInTree);
        ((IFightView)View).ShowCombo(3);
        Assert.True(View.m_comboView.m_ComboIcon3.VisibleInTree);
        Game.Step(1.1);
        Assert.False(View.m_comboView.Visible);
    }

    [Fact]
    public void Breaking_crate_does_not_hide_the_next_item()
    {
        const int boardWithCrates = 103;
        // A fixed seed makes the board develop the same way in each run. The limit of 30 rounds
        // and the large number of hit points leave room for the 12 rounds played here.
        FightUtil.Session.Seed = 3;
        StartFight(EmOperation.Click, new() { BoutRestrict = 30, ChessboardInitialize = boardWithCrates }, life: 1000000);
        Fight.SetAutoBattleMode(EmAutoFightWay.All);
        for (int round = 1; round <= 12; round++)
        {
            // Items are compared while the board waits for a move, when no animation of the last
            // round should be hiding them.
            WaitUntil(() => Fight.currBout == round && Fight.gridType == EMGridType.Select, timeout: 60);
            IEnumerable<ItemCellData> items = Fight.Board.Items.Where(item => item.currActive == EMItemActive.Norm);
            Assert.All(items, item => Assert.True(View.GetItemCell(item.key)!.m_bg.Visible));
        }
    }

    /// <summary>Creates a board without groups and without possible swaps.</summary>
    private static void PlaceItemsWithoutMoves()
    {
        // Kinds differ by 1 between rows and by 2 between columns, modulo 5, so neighbors are
        // never equal. The nearest equal items are a knight's move apart: 0_0 and 1_2 are both of
        // kind 1.
        foreach (ItemCellData item in Fight.Board.Items) Fight.PlaceItem(item.key, $"{(item.row + 2 * item.column) % 5 + 1}", "");
    }

    private static string[] GetCells(Func<UI_ItemCell, bool> condition) =>
        [.. View.m_itemPanel.Children.OfType<UI_ItemCell>().Where(condition).Select(cell => cell.Name)];
}
