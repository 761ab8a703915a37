/*
 * Plays fights in which the player taps groups of equal neighboring items, and checks combos,
 * refusals, special items, hints and the automatic battle. A test lays out the board from strings,
 * taps with ItemClick and lets the fight run for some seconds, since taps, clears and the
 * monsters' turn follow the fight's clock. The results are read from the model and from the
 * RecordingView. The last string is the bottom row, so key 0_0 is its first item; in special items
 * like 6_1, the second number is the color.
 */
namespace VelkGame.Tests;

public class TapModeTests
{
    private readonly RecordingView _view = new();

    /// <summary>
    /// The size of the group decides: four items leave a normal one, five a rocket, seven a bomb
    /// and nine an element. For five, the direction counts as well: a horizontal group leaves a row
    /// rocket and a vertical one a column rocket. Slashes separate the rows.
    /// </summary>
    [Theory]
    [InlineData("1 1 1 1 2 3 4", EMElementType.Norm)]
    [InlineData("1 1 1 1 1 2 3", EMElementType.RocketRow)]
    [InlineData("1 3/1 4/1 3/1 4/1 5", EMElementType.RocketColumn)]
    [InlineData("1 1 1 1 1 1 1", EMElementType.Bomb)]
    [InlineData("1 1 1 1 1 1 1 1 1", EMElementType.Element)]
    public void Large_group_leaves_a_special_item_on_the_tapped_square(string rows, EMElementType type)
    {
        FightModelBase fight = StartOnBoard(rows.Split('/'));
        fight.ItemClick("0_0");
        Fights.Run(fight, 0.92);
        Assert.Equal(type, fight.At("0_0").currType);
        Assert.Equal(EMElementColor.Red, fight.At("0_0").currColor);
    }

    /// <summary>
    /// Each tap hits a pair in the bottom row, half a second after the previous one, which is soon
    /// enough to continue the combo. The fourth pair could be cleared too, but the third tap has
    /// ended the player's turn.
    /// </summary>
    [Fact]
    public void Board_is_locked_after_a_combo_of_three_taps()
    {
        FightModelBase fight = StartOnBoard("1 1 2 2 3 3 4 4 5", "5 5 4 4 5 5 1 1 3");
        foreach (string key in (string[])["0_0", "0_2", "0_4", "0_6"])
        {
            fight.ItemClick(key);
            Fights.Run(fight, 0.5);
        }
        Assert.Equal([1, 2, 3], _view.Combos);
        Assert.Equal([RefusalReason.BoardLocked], _view.Refusals);
        Assert.Equal(EMGridType.Lock, fight.gridType);
    }

    /// <summary>
    /// The time for another tap ends between 0.6 and 0.8 seconds after the first one. The board is
    /// then locked for the monsters' turn, and the round is counted when it opens again.
    /// </summary>
    [Fact]
    public void Monsters_attack_if_the_player_does_not_continue_the_combo()
    {
        FightModelBase fight = StartOnBoard("1 1 2 3 4 5 4 2 3");
        fight.ItemClick("0_0");
        Fights.Run(fight, 0.6);
        Assert.Equal(EMGridType.Select, fight.gridType);
        Fights.Run(fight, 0.2);
        Assert.Equal(EMGridType.Lock, fight.gridType);
        Fights.Run(fight, 15);
        Assert.Equal(EMGridType.Select, fight.gridType);
        Assert.Equal(1, fight.currBout);
    }

    /// <summary>
    /// The refusals differ by square: an item without an equal neighbor and a rock have nothing to
    /// clear, -2 makes a hole, and 9_9 lies outside the board.
    /// </summary>
    [Theory]
    [InlineData("0_1", RefusalReason.NothingToClear, "1 2 1 3 4 5 4 2 3")]
    [InlineData("0_0", RefusalReason.NothingToClear, "rock 2 2 3 4 5 4 2 3")]
    [InlineData("0_0", RefusalReason.Hole, "-2 2 2 3 4 5 4 2 3")]
    [InlineData("9_9", RefusalReason.NoSuchSquare, "1 2 2 3 4 5 4 2 3")]
    public void Tap_that_clears_nothing_is_refused(string key, RefusalReason reason, string row)
    {
        FightModelBase fight = StartOnBoard("1 3 4 5 5 1 2 3 4", row);
        fight.ItemClick(key);
        fight.Tick();
        Assert.Equal([reason], _view.Refusals);
    }

    [Fact]
    public void Tutorial_can_give_the_player_unlimited_time_for_the_next_tap_of_a_combo()
    {
        FightModelBase fight = StartOnBoard("1 1 2 2 3 3 4 4 5");
        fight.SetComboPaused(true);
        fight.ItemClick("0_0");
        Fights.Run(fight, 5);
        Assert.Equal(EMGridType.Select, fight.gridType);
        // While the combo is paused, cleared squares aren't refilled. The tapped square is
        // therefore still marked as deleted, and a second tap on it is refused for that reason.
        Assert.Equal(EMItemActive.Del, fight.At("0_0").currActive);
        fight.ItemClick("0_0");
        fight.Tick();
        Assert.Equal([RefusalReason.AlreadyCleared], _view.Refusals);

        fight.SetComboPaused(false);
        Fights.Run(fight, 15);
        Assert.Equal(EMGridType.Select, fight.gridType);
        Assert.Equal(1, fight.currBout);
        Assert.DoesNotContain(fight.Board.Items, item => item.currActive == EMItemActive.Del);
    }

    /// <summary>
    /// The pair lies at 2_3 and 2_4 on a board of five by nine squares. One bomb clears 3 x 3 = 9
    /// squares and two clear 5 x 5 = 25; a bomb with a row rocket clears three rows, or 27;
    /// crossing rockets clear 9 + 5 - 1 = 13. With an element and a bomb, the red corner becomes a
    /// bomb that reaches four squares, which makes 6 with the pair.
    /// </summary>
    [Theory]
    [InlineData("6_1 3", 9)]
    [InlineData("7_1 3", 9)]
    [InlineData("8_1 3", 5)]
    [InlineData("9_1 3", 2, 1)]
    [InlineData("6_1 6_2", 25)]
    [InlineData("6_1 7_2", 27)]
    [InlineData("6_1 8_2", 15)]
    [InlineData("7_1 8_2", 13)]
    [InlineData("9_1 9_2", 45)]
    [InlineData("9_1 6_2", 6, 1)]
    [InlineData("9_1 7_2", 7, 1)]
    public void Special_items_clear_more_squares_when_they_fuse(string pair, int cleared, int corner = 3)
    {
        // The pair is in the middle of five rows without red or purple items, except for a corner that can become a bomb.
        FightModelBase fight = StartOnBoard(
            $"{corner} 4 5 3 4 5 3 4 5",
            "4 5 3 4 5 3 4 5 3",
            $"5 3 4 {pair} 5 3 4 5",
            "3 4 5 3 4 5 3 4 5",
            "4 5 3 4 5 3 4 5 3");
        fight.ItemClick("2_3");
        Fights.Run(fight, 6);
        Assert.Equal(cleared, _view.Cleared[0].Length);
        // Each cleared square sends one soldier, including squares cleared later in the chain.
        // Special items don't count towards a combo.
        Assert.Equal(_view.Cleared.Sum(keys => keys.Length), _view.Soldiers.Count);
        Assert.Empty(_view.Combos);
    }

    /// <summary>
    /// Three neighboring pairs compete in the bottom row, and the element with the bomb at 0_3 and
    /// 0_4 must win. Clearing the red pair and finishing the round comes first, as the marks are
    /// checked after that.
    /// </summary>
    [Fact]
    public void Strongest_pair_of_neighboring_special_items_is_marked_and_fuses_when_tapped()
    {
        FightModelBase fight = StartOnBoard("3 4 5 3 4 5 3 1 1", "4 5 7_3 9_1 6_2 7_3 4 5 3");
        fight.ItemClick("1_7");
        fight.FinishRound();
        IEnumerable<ItemCellData> marked = fight.Board.Items.Where(item => item.isShowNearSpecial);
        Assert.Equal(["0_3", "0_4"], marked.Select(item => item.key).Order());

        fight.ItemClick("0_3");
        fight.Tick();
        Assert.Equal(EMFuseType.Bomb_Element, Assert.Single(_view.Fusions).Type);
    }

    /// <summary>
    /// The first monster is dead, so the automatic battle must choose the pair at 0_7 and 0_8 below
    /// the living one and not the equal pair on the left. The second monster's high life keeps the
    /// fight going for the later check of a second combo.
    /// </summary>
    [Fact]
    public void Auto_battle_casts_skills_before_clearing_items()
    {
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Click, ["1 1 3 4 5 3 4 2 2"], _view,
            Fights.CreateData() with { tempMonsterList = [Fights.Monster(), Fights.Monster(place: 2, life: 100000)] });
        fight.Roles.monsters[0].currHp = 0;
        HeroData hero = fight.Roles.heros[4];
        hero.currMp = Role.maxMp;
        fight.SetAutoBattleMode(EmAutoFightWay.All);
        fight.TickUntil(() => _view.Cleared.Count > 0);
        Assert.Same(hero, Assert.Single(_view.Attacks).Attacker);
        Assert.Equal(["0_7", "0_8"], _view.Cleared[0].Order());
        Assert.InRange(fight.Clock.Now, 1, 10);

        Fights.Run(fight, 60);
        Assert.Contains(2, _view.Combos);
    }

    [Fact]
    public void Auto_battle_taps_slowly_enough_for_the_player_to_follow()
    {
        FightModelBase fight = StartOnBoard("1 1 2 2 3 3 4 4 5", "5 5 4 4 5 5 1 1 3");
        fight.SetAutoBattleMode(EmAutoFightWay.All);
        double previousTap = 0;
        for (int tap = 1; tap <= 10; tap++)
        {
            fight.TickUntil(() => _view.Combos.Count == tap);
            // There is just a lower limit: at least 0.4 seconds between two taps. The first gap is
            // measured from the start of the fight.
            Assert.InRange(fight.Clock.Now - previousTap, 0.4, double.MaxValue);
            previousTap = fight.Clock.Now;
        }
    }

    /// <summary>
    /// The row rocket at 0_0 clears the bottom row except for 0_7, where it hits a bomb. The bomb
    /// goes off in a second clear with its own square and the three above it, since 0_6 and 0_8 are
    /// already gone. The column rocket at 2_3 is out of reach and stays.
    /// </summary>
    [Fact]
    public void Special_item_activates_others_that_it_hits()
    {
        FightModelBase fight = StartOnBoard("3 4 5 8_1 4 5 3 4 5", "4 5 3 4 5 3 4 5 3", "7_2 3 4 3 5 3 4 6_1 5");
        fight.ItemClick("0_0");
        Fights.Run(fight, 6);
        string[] cleared = ["0_0 0_1 0_2 0_3 0_4 0_5 0_6 0_8", "0_7 1_6 1_7 1_8"];
        Assert.Equal(cleared, _view.Cleared.Select(keys => string.Join(' ', keys.Order())));
    }

    /// <summary>
    /// The group of three 2s is larger than the pair of 1s. The check at 2.9 seconds sets the lower
    /// limit for the delay, and the ten seconds after it would reveal a repeated hint.
    /// </summary>
    [Fact]
    public void Largest_group_is_highlighted_once_after_three_seconds_without_a_tap()
    {
        FightModelBase fight = StartOnBoard("1 1 2 2 2 3 4 5 3");
        Fights.Run(fight, 2.9);
        Assert.Empty(_view.Hints);
        Fights.Run(fight, 10);
        Assert.Equal(["0_2 0_3 0_4"], _view.Hints);
    }

    private FightModelBase StartOnBoard(params string[] rows) => Fights.StartOnBoard(EmOperation.Click, rows, _view);
}
