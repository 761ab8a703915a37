/*
 * Plays fights in which the player swaps neighboring items to form lines of three or more. A test
 * lays out a board from strings, sends a swipe with ItemDown or a tap with ItemClick, and lets the
 * fight run; it then checks the model and what the RecordingView has noted. The last string is the
 * bottom row, and keys are row and column, so 0_2 is the third square from the left at the bottom.
 * A plain number is a color, with 1 for red and 2 for purple, and a pair like 7_2 is a special
 * item of type 7 with color 2.
 */
namespace VelkGame.Tests;

public class SlideModeTests
{
    /// <summary>Two refills: the first one makes a purple line in the bottom row, and the second one makes no lines.</summary>
    private const string RefillsWithLine = "0_0=2|0_1=2|0_2=2;0_0=3|0_1=4|0_2=5";

    /// <summary>
    /// xUnit creates a new instance of the class for each test, so the recorded lists start out
    /// empty.
    /// </summary>
    private readonly RecordingView _view = new();

    /// <summary>
    /// The two swapped items have the same color, so the board stays as it was. It is locked while
    /// the swap is shown and undone, and 0.7 seconds later the player can choose again.
    /// </summary>
    [Fact]
    public void Swap_that_makes_no_line_is_undone_and_does_not_use_up_a_round()
    {
        FightModelBase fight = StartOnBoard("3 4 5 3 4 5 3 4 5", "1 2 1 2 3 2 3 4 4");
        fight.ItemDown("0_7", "0_8");
        fight.Tick();
        Assert.Equal(EMGridType.Lock, fight.gridType);
        Fights.Run(fight, 0.7);
        Assert.Equal(EMGridType.Select, fight.gridType);
        Assert.Equal(0, fight.currBout);
    }

    /// <summary>
    /// In each case the swap brings a red item to the target square. Four reds in a row leave a
    /// column rocket, five an element, and four in a column a row rocket; three in a row and three
    /// in a column that cross leave a bomb. The special item stays on the target square and keeps
    /// the color of the line.
    /// </summary>
    [Theory]
    [InlineData("1_2", "0_2", EMElementType.RocketColumn, "3 4 1 3 4 5 3 4 5", "1 1 2 1 3 5 4 5 4")]
    [InlineData("1_2", "0_2", EMElementType.Element, "3 4 1 3 4 5 3 4 5", "1 1 2 1 1 5 4 5 4")]
    [InlineData(
        "2_0", "2_1", EMElementType.RocketRow, "4 1 4 3 4 5 3 4 5", "1 3 3 2 5 4 2 5 3",
        "4 1 5 3 4 5 3 4 5", "3 1 4 2 3 5 4 5 4")]
    [InlineData("2_0", "2_1", EMElementType.Bomb, "1 3 1 1 4 5 3 4 5", "4 1 5 3 4 5 3 4 5", "3 1 4 2 3 5 4 5 4")]
    public void Shape_of_a_line_decides_which_special_item_it_leaves(
        string from, string to, EMElementType special, params string[] rows)
    {
        FightModelBase fight = StartOnBoard(rows);
        fight.ItemDown(from, to);
        Fights.Run(fight, 1.1);
        Assert.Equal(special, fight.At(to).currType);
        Assert.Equal(EMElementColor.Red, fight.At(to).currColor);
    }

    /// <summary>
    /// The swap turns the bottom row's 1 1 2 into 1 1 1, and the first refill puts three purple
    /// items on the same squares. Both clears belong to one move: they count as combos 1 and 2 but
    /// use up a single round.
    /// </summary>
    [Fact]
    public void Lines_made_by_a_refill_are_cleared_as_well()
    {
        // The red item above the line and the purple item next to the second line must stay.
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Slide, ["1 4 1 5 4 5 3 5 4", "1 1 2 3 5 3 4 4 5"], _view, refills: RefillsWithLine);
        fight.ItemDown("0_2", "1_2");
        Fights.Run(fight, 15);
        Assert.Equal(["0_0 0_1 0_2", "0_0 0_1 0_2"], _view.Cleared.Select(keys => string.Join(' ', keys.Order())));
        Assert.Equal(EMElementColor.Red, fight.At("1_0").currColor);
        Assert.Equal(EMElementColor.Purple, fight.At("1_2").currColor);
        Assert.Equal([1, 2], _view.Combos);
        Assert.Equal(EMGridType.Select, fight.gridType);
        Assert.Equal(1, fight.currBout);
    }

    /// <summary>
    /// Three red and three purple items are cleared, so the first two heroes get 3 * 714 energy
    /// each and the others none. Six soldiers with 14 to 15 damage each add up to between 84 and
    /// 90.
    /// </summary>
    [Fact]
    public void Each_cleared_item_sends_a_soldier_who_gives_energy_and_deals_damage()
    {
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Slide, ["1 4 1 5 4 5 3 5 4", "1 1 2 3 5 3 4 4 5"], _view, refills: RefillsWithLine);
        fight.ItemDown("0_2", "1_2");
        Fights.Run(fight, 15);
        Assert.Equal("Red Red Red Purple Purple Purple", string.Join(' ', _view.Soldiers.Select(soldier => soldier.currColor)));
        Assert.Equal([3 * 714f, 3 * 714f, 0, 0, 0], fight.Roles.heros.Select(hero => hero.currMp));

        MonsterData monster = fight.Roles.monsters[0];
        Assert.InRange(monster.maxHp - monster.currHp, 6 * 14, 6 * 15);
    }

    /// <summary>
    /// The first wave's monster has one life point, so the fight moves on to the second wave during
    /// this move. The first hero has used a skill before the swap; the second one still has full
    /// energy and must be the one who can cast afterwards.
    /// </summary>
    [Fact]
    public void Heroes_can_use_skills_in_the_next_wave_after_a_cascade()
    {
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Slide, ["1 4 1 5 4 5 3 5 4", "1 1 2 3 5 3 4 4 5"], _view,
            Fights.CreateData() with { tempMonsterList = [Fights.Monster(life: 1), Fights.Monster(wave: 2)] },
            refills: RefillsWithLine);
        HeroData first = fight.Roles.heros[0];
        HeroData second = fight.Roles.heros[1];
        first.currMp = Role.maxMp;
        second.currMp = Role.maxMp;
        fight.HeroClick(first);
        fight.ItemDown("0_2", "1_2");
        Fights.Run(fight, 20);
        Assert.Equal(2, _view.Combos.Count);
        Assert.Equal(EMGridType.Select, fight.gridType);
        Assert.Equal(2, fight.Roles.monsters[0].Wave);
        Assert.Same(second, fight.Roles.GetHeroCanUseSkill());
    }

    /// <summary>
    /// The board has three rows of nine squares, so a row and a column clear 9 + 3 - 1 = 11
    /// squares, as they share one.
    /// </summary>
    [Fact]
    public void Swapping_two_special_items_fuses_them()
    {
        FightModelBase fight = StartOnBoard("3 4 5 3 4 1 3 4 5", "4 5 3 4 5 2 4 3 4", "7_2 7_3 4 5 1 2 3 4 5");
        fight.ItemDown("0_0", "0_1");
        Fights.Run(fight, 15);
        // The fusion clears the bottom row and the column to which the first item has moved.
        Assert.Equal(11, _view.Cleared[0].Length);
        Assert.True(fight.currBout > 0);
    }

    /// <summary>
    /// In the first case the rocket clears the nine squares of its row. In the second one a red
    /// item changes places with the rocket and also completes a column of three reds, which adds
    /// the two squares above the row: 9 + 2 = 11.
    /// </summary>
    [Theory]
    [InlineData("0_0", "0_1", 9)]
    [InlineData("0_4", "0_5", 11)]
    public void Swapping_a_special_item_activates_it_even_without_a_line(string from, string to, int cleared)
    {
        FightModelBase fight = StartOnBoard("3 4 5 3 4 1 3 4 5", "4 5 3 4 5 1 4 3 4", "7_2 3 4 5 1 7_3 3 4 5");
        fight.ItemDown(from, to);
        Fights.Run(fight, 2.5);
        Assert.Equal(cleared, _view.Cleared.Sum(keys => keys.Length));
    }

    [Fact]
    public void Tap_activates_a_special_item_but_a_swipe_off_the_board_only_selects_it()
    {
        FightModelBase fight = StartOnBoard("3 4 5 3 4 1 3 4 5", "4 5 3 4 5 2 4 3 4", "7_2 3 4 5 1 2 3 4 5");
        fight.ItemDown("0_0", "9_9");
        fight.Tick();
        Assert.Equal(EMGridType.Select, fight.gridType);
        Assert.Equal([RefusalReason.NoSuchSquare], _view.Refusals);

        fight.ItemClick("0_0");
        fight.Tick();
        Assert.Equal(EMGridType.Lock, fight.gridType);
    }

    /// <summary>
    /// Two swaps would make a line: 0_2 with 1_2 on the left, and 0_8 with 1_8 on the right. The
    /// first monster is dead and the living one stands at place 2, so the right swap must be
    /// hinted, and just once.
    /// </summary>
    [Fact]
    public void Hint_shows_a_swap_below_a_living_monster()
    {
        FightModelBase fight = Fights.StartOnBoard(
            EmOperation.Slide, ["3 4 1 3 5 5 3 4 2", "1 1 3 4 5 4 2 2 5"], _view,
            Fights.CreateData() with { tempMonsterList = [Fights.Monster(), Fights.Monster(place: 2)] });
        fight.Roles.monsters[0].currHp = 0;
        Fights.Run(fight, 4);
        Assert.Equal(["0_8", "1_8"], Assert.Single(_view.Hints).Split(' ').Order());
    }

    [Theory]
    [InlineData("0_0")]
    [InlineData("1_0")]
    public void Swipe_moves_the_touched_item_even_if_another_one_was_selected(string selected)
    {
        FightModelBase fight = StartOnBoard("3 4 5 3 4 1 3 4 5", "4 5 3 4 5 2 4 3 4", "7_2 3 4 5 1 2 3 4 5");
        // A swipe to a square that doesn't exist leaves its start selected, which prepares both
        // cases: the touched item itself and a different one.
        fight.ItemDown(selected, "9_9");
        fight.ItemDown("0_0", "0_1");
        fight.Tick();
        Assert.Equal(EMElementType.RocketRow, fight.At("0_1").currType);
    }

    /// <summary>
    /// Tries fifty seeds, because the board is random and a single one could pass by luck. The seed
    /// makes a failure repeatable.
    /// </summary>
    [Fact]
    public void First_board_has_a_possible_move_but_no_complete_line()
    {
        for (int seed = 0; seed < 50; seed++)
        {
            var fight = new FightModel2(Fights.Tables);
            fight.Enter(Fights.CreateData(), seed);
            Assert.All(fight.Board.Items.Where(item => item.IsNormChange), item => Assert.False(fight.Board.IsInLine(item)));
            Assert.All(fight.Board.Items, item => Assert.Equal(item.Kind!.Color, item.currColor));
            Assert.True(fight.HasPossibleMove());
        }
    }

    /// <summary>
    /// Covers tests that need neither fixed refills nor their own monsters; the others call
    /// Fights.StartOnBoard directly.
    /// </summary>
    private FightModelBase StartOnBoard(params string[] rows) => Fights.StartOnBoard(EmOperation.Slide, rows, _view);
}
