/*
 * Tests how covers such as ice, vines and chains, and obstacles such as crates and rocks, react to
 * moves, refills and the passing of rounds. Most tests draw a small board, make one move, let the
 * fight run and then inspect squares or what the view has recorded. Squares are named by row and
 * column, and row 0 is the last row drawn, so "1_0" is the left square of the second row from the
 * bottom. Gaps are filled from below, which means that items move towards higher rows.
 */
namespace VelkGame.Tests;

public class ObstacleTests
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so the records start empty.
    /// </summary>
    private readonly RecordingView _view = new();

    [Fact]
    public void Ice_keeps_its_item_on_the_board_until_it_breaks()
    {
        FightModelBase fight = StartOnBoard("1 1 1 1 2 3 4 5 3");
        ItemCellData frozen = fight.At("0_1");
        frozen.AddCover(Fights.Tables.FindElement("ice")!);
        // The frozen item can't start a clear, so this tap is refused. The next tap clears its
        // three neighbors of the same color and only cracks the ice, which leaves one hit.
        fight.ItemClick("0_1");
        fight.ItemClick("0_0");
        fight.Tick();
        Assert.Equal([RefusalReason.NothingToClear], _view.Refusals);
        Assert.Equal(["0_0", "0_2", "0_3"], Assert.Single(_view.Cleared));
        Assert.True(frozen.IsCoexist);
        Assert.Equal(1, frozen.ClearCounts);
        Assert.Empty(_view.Broken);
    }

    [Fact]
    public void Item_freed_from_vines_cannot_be_cleared_before_the_refill()
    {
        FightModelBase fight = StartOnBoard("1 1 1 1 2 3 4 5 3");
        fight.At("0_1").AddCover(Fights.Tables.FindElement("vines")!);
        // Clears the other three items and removes the vines. The freed item has no partner left,
        // so the tap right after it has to be refused.
        fight.ItemClick("0_0");
        fight.ItemClick("0_1");
        fight.Tick();
        Assert.Equal([RefusalReason.NothingToClear], _view.Refusals);

        Fights.Run(fight, 1);
        // One soldier for each of the three cleared items, and none for the item that was only
        // freed.
        Assert.Equal(3, _view.Soldiers.Count);
        Fights.Run(fight, 12);
        Assert.False(fight.At("0_1").IsCoexist);
    }

    [Fact]
    public void Vines_spread_in_every_third_round()
    {
        FightModelBase fight = StartOnBoard("5 5 4 5 4 3 3 5 5", "1 1 3 4 3 2 2 1 1", "2 2 4 3 5 1 1 2 2");
        fight.At("1_3").AddCover(Fights.Tables.FindElement("vines")!);
        fight.At("2_3").AddCover(Fights.Tables.FindElement("vines")!);
        // The count is checked before each move, so the vines must not spread after the first or
        // second round, only after the third.
        for (int round = 0; round < 3; round++)
        {
            Assert.Equal(2, CountCovers(fight, "vines"));
            fight.TapAnyItem(IsAwayFromVines);
            fight.FinishRound();
        }
        Assert.Equal(3, CountCovers(fight, "vines"));

        // The countdown has started again, so the vines spread after three more refills.
        var obstacles = new ObstacleRules(fight);
        // Calls the countdown directly instead of playing three more rounds, so no move can remove
        // vines in between.
        for (int refill = 0; refill < 3; refill++) obstacles.CountDownObstaclesAfterRefill();
        Assert.Equal(4, CountCovers(fight, "vines"));

        // The vines grow in column 3. Groups that touch columns 2 to 4 are avoided, because
        // clearing beside the vines would remove them.
        bool IsAwayFromVines(ItemCellData item) =>
            fight.Board.GetColorGroup(item).TrueForAll(member => member.column is < 2 or > 4);
    }

    [Fact]
    public void Broken_crate_is_replaced_by_an_item()
    {
        FightModelBase fight = StartOnBoard("3 4 3 5 3 4 5 3 4", "crate 1 1 4 5 3 4 1 1");
        // One hit is left, so clearing the pair beside the crate breaks it at once.
        fight.At("0_0").ClearCounts = 1;
        fight.ItemClick("0_1");
        fight.FinishRound();
        Assert.Equal(EMElementType.Norm, fight.At("0_0").currType);
    }

    [Theory]
    [InlineData("0_1", "crate", 1)]
    [InlineData("0_1", "rock", 2)]
    [InlineData("0_5", "rock", 1)]
    public void Only_special_items_damage_rocks_but_any_item_damages_crates(string tapped, string obstacle, int hitsLeft)
    {
        // Crates and rocks start with two hits. Clearing the 1s takes one from a crate but none
        // from a rock, while the special item at 0_5 takes one from a rock five columns away.
        FightModelBase fight = StartOnBoard("4 1 1 4 3 4 5 3 4", $"{obstacle} 1 1 5 3 7_4 5 3 4");
        fight.ItemClick(tapped);
        Fights.Run(fight, 1);
        Assert.Equal(hitsLeft, fight.At("0_0").ClearCounts);

        string icon = hitsLeft == 1 ? $"{obstacle}-cracked" : obstacle;
        Assert.Equal(icon, fight.At("0_0").GetSnapshot().Icon);
    }

    [Fact]
    public void Vines_spread_to_a_neighbor_if_they_are_not_cleared()
    {
        // With a limit of one round, the fight soon ends and no more moves interfere with the
        // countdown below.
        FightModelBase fight = Fights.PlayAuto(EmOperation.Slide, Fights.CreateData(board: 104, maxBout: 1), seed: 1);
        int before = CountCovers(fight, "vines");
        // There must be vines on the board, or they would have nothing to spread from.
        Assert.InRange(before, 1, 3);

        var obstacles = new ObstacleRules(fight);
        for (int refill = 0; refill < 3; refill++) obstacles.CountDownObstaclesAfterRefill();
        Assert.True(CountCovers(fight, "vines") > before);
    }

    [Fact]
    public void Chained_item_keeps_its_chain_when_it_moves_up()
    {
        FightModelBase fight = StartOnBoard("1 3 4 5 3 4 5 3 4", "1 4 3 4 5 3 4 5 3", "2 3 4 5 3 4 5 3 5", "4 5 3 4 5 3 4 5 2");
        fight.At("1_0").AddCover(Fights.Tables.FindElement("chain")!);
        // Clears the two 1s at the top of column 0. The chained item moves up two squares from 1_0
        // to 3_0, and the one below it from 0_0 to 2_0.
        fight.ItemClick("3_0");
        Fights.Run(fight, 2);
        Assert.Equal(EMElementColor.Purple, fight.At("3_0").currColor);
        Assert.True(fight.At("3_0").IsCoexist);
        Assert.Equal(EMElementColor.Yellow, fight.At("2_0").currColor);
    }

    [Fact]
    public void Rock_stops_items_from_moving_up_into_the_gaps_above_it()
    {
        FightModelBase fight = StartOnBoard(
            "4 3 4 5 3 4 5 3 1", "5 4 3 4 5 3 4 5 1", "2 3 4 5 3 4 5 3 rock", "4 5 3 4 5 3 4 5 2");
        // Clears the pair above the rock in column 8. The rock stays at 1_8 and blocks the item at
        // 0_8, so both gaps have to remain empty.
        fight.ItemClick("3_8");
        Fights.Run(fight, 2);
        Assert.Equal(EMElementType.Null, fight.At("3_8").currType);
        Assert.Equal(EMElementType.Null, fight.At("2_8").currType);
    }

    [Fact]
    public void Three_items_of_one_color_are_not_cleared_while_rocks_cover_them()
    {
        FightModelBase fight = Fights.StartOnBoard(EmOperation.Slide, ["4 5 4 5 4 5 4 5 4", "1 1 2 1 5 3 5 3 5"]);
        foreach (string key in (string[])["1_6", "1_7", "1_8"])
        {
            fight.At(key).Recolor(fight.Tables.GetItem(EMElementColor.Purple));
            fight.At(key).AddCover(Fights.Tables.FindElement("rock")!);
        }
        // The bottom row starts with 1 1 2 1, so this swap lines up three 1s. The three covered
        // items also have one color in a row, and the fight still has to get through this move.
        fight.ItemDown("0_3", "0_2");
        Fights.Run(fight, 60);
        Assert.Equal(1, fight.currBout);
    }

    [Fact]
    public void Scripted_refill_puts_ice_on_top_of_an_item()
    {
        // The refill names a square and the element that arrives there. Ice needs something to
        // freeze, so an item with a color has to come with it.
        FightModelBase fight = Fights.StartOnBoard(EmOperation.Click, ["1 1 3 4 5 3 4 5 3"], refills: "0_0=ice");
        fight.ItemClick("0_0");
        Fights.Run(fight, 3);
        Assert.Equal("ice", fight.At("0_0").Cover?.Id);
        Assert.NotEqual(EMElementColor.None, fight.At("0_0").currColor);
    }

    /// <summary>
    /// The rule specifies the probability that a new item is frozen, and the minimum and maximum number of frozen items.
    /// </summary>
    [Theory]
    [InlineData("1;ice;0;2;9", 2)]
    [InlineData("1;ice;1000000;0;3", 3)]
    [InlineData("0;0;0;0;0", 0)]
    public void Number_of_frozen_items_in_a_refill_stays_within_the_boards_limits(string rule, int count)
    {
        // The tap clears the whole bottom row, which leaves room for nine new items. A chance of 0
        // still gives the minimum of 2, and a chance of 1000000 stops at the maximum of 3.
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Click, ["3 4 5 3 4 5 3 4 5", "1 1 1 1 1 1 1 1 1"], _view, obstacles: rule);
        fight.ItemClick("0_0");
        fight.FinishRound();
        Assert.Equal(count, CountCovers(fight, "ice"));
    }

    [Fact]
    public void Crate_at_the_top_breaks_after_two_rounds_and_sends_a_soldier()
    {
        // The rows above the drawn ones are holes, so the crate at 1_0 is at the top of its
        // column.
        FightModelBase fight = StartOnBoard("crate 3 3 5 3 4 5 3 4", "2 5 3 4 5 5 4 5 3");
        for (int round = 0; round < 2; round++)
        {
            Assert.Equal(EMElementType.Obstacle, fight.At("1_0").currType);
            Assert.DoesNotContain(_view.Soldiers, IsSpecial);
            fight.TapAnyItem(item => item.column > 1);
            Fights.Run(fight, 12);
        }
        Assert.Single(_view.Soldiers, IsSpecial);
        Assert.Equal(["1_0"], _view.Broken);
        Assert.Equal(EMElementType.Norm, fight.At("1_0").currType);

        static bool IsSpecial(SoldierData soldier) => soldier.currSoldierType == EMSoldierType.Special;
    }

    [Fact]
    public void Crate_below_other_items_does_not_break_on_its_own()
    {
        FightModelBase fight = StartOnBoard("3 4 3 5 3 4 5 3 4", "crate 5 3 4 5 5 4 5 3");
        // One round more than it takes to break a crate at the top.
        for (int round = 0; round < 3; round++)
        {
            fight.TapAnyItem(item => item.column > 1);
            fight.FinishRound();
        }
        Assert.Equal(EMElementType.Obstacle, fight.At("0_0").currType);
    }

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void Board_gets_a_special_item_if_no_move_is_possible(EmOperation mode)
    {
        // Rocks separate the random items, so no two of them are adjacent and no ordinary move
        // exists.
        FightModelBase fight = Fights.StartOnBoard(mode, ["rock 0 rock 0 rock 0 rock 0 rock"]);
        Assert.Contains(fight.Board.Items, item => item.IsSpecialType);
        fight.SetAutoBattleMode(EmAutoFightWay.All);
        Fights.Run(fight, 60);
        // Several rounds within a minute show that the fight goes on after the special item has
        // appeared.
        Assert.True(fight.currBout > 3);
    }

    /// <summary>
    /// Tap mode with the recording view. Tests that need slides, refills or obstacle rules call
    /// Fights.StartOnBoard themselves.
    /// </summary>
    private FightModelBase StartOnBoard(params string[] rows) => Fights.StartOnBoard(EmOperation.Click, rows, _view);

    private static int CountCovers(FightModelBase fight, string id) =>
        fight.Board.Items.Count(item => item.Cover?.Id == id);
}
