/*
 * Sends text commands to the fight console and checks their effect on the fight model behind it.
 * The constructor connects console, controller and model and ticks the fight until the board waits
 * for a move, so each test starts from the same state. The game keeps its services in singletons,
 * so the tests share a collection, which xUnit doesn't run in parallel, and Dispose clears them
 * after each test.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class FightConsoleTests : IDisposable
{
    /// <summary>
    /// Field initializers run in textual order, so the app exists before the configuration
    /// singleton is read.
    /// </summary>
    private readonly HeadlessApp _app = new();
    private readonly FightModel _fight = new(ConfigDataMgr.Instance.FightTables);
    private readonly FightConsole _console;

    public FightConsoleTests()
    {
        _console = new FightConsole(new FightController(new FightSetup(EMFightSource.WorldMap), _fight));
        _fight.Enter(Fights.CreateData(), seed: 1);
        _fight.TickUntil(() => _fight.gridType == EMGridType.Select);
    }

    public void Dispose()
    {
        Singleton.Destroy(false);
        _app.Dispose();
    }

    [Fact]
    public void Console_commands_can_replace_items_on_the_board()
    {
        // Turns the item at 3_4 into a purple bomb. In the second command, the text after the
        // semicolon names the cover.
        _console.Run("3_4=6_2");
        Assert.Equal(EMElementType.Bomb, _fight.At("3_4").currType);
        Assert.Equal(EMElementColor.Purple, _fight.At("3_4").currColor);

        _console.Run("2_2=1;ice");
        Assert.Equal(EMElementColor.Red, _fight.At("2_2").currColor);
        Assert.Equal("ice", _fight.At("2_2").Cover!.Id);
    }

    [Fact]
    public void Console_command_cannot_raise_the_difficulty_above_the_maximum()
    {
        _console.Run("mod=9");
        // The requested value is kept as it is, and only the difficulty in the fight's data is
        // limited.
        Assert.Equal(9, FightUtil.serverDifficulty);
        Assert.Equal(FightEntry.MaxDifficulty, _fight.enterData!.Difficulty);

        // The value 99 only logs the current difficulty.
        _console.Run("mod=99");
        Assert.Equal(9, FightUtil.serverDifficulty);
    }

    [Fact]
    public void Console_commands_can_fill_energy_and_end_the_wave()
    {
        _console.Run("3");
        Assert.All(_fight.Roles.heros, hero => Assert.True(hero.isFullMp));

        _console.Run("1");
        Assert.True(_fight.isSuccess);
        // The command sets the success at once, but the model needs game time to reach the next
        // selection.
        Fights.Run(_fight, seconds: 10);
        Assert.Equal(3, _fight.copyIndex);
        Assert.Equal(EMGridType.Select, _fight.gridType);
    }

    [Theory]
    [InlineData("")]
    [InlineData("9_9=1")]
    [InlineData("3_4=none")]
    [InlineData("map=x")]
    [InlineData("7")]
    [InlineData("a=b=c")]
    public void Invalid_console_commands_are_ignored(string command)
    {
        // Snapshots are taken before and after, so any changed item fails the test, as does an
        // exception from the console.
        ItemSnapshot[] items = GetItems();
        _console.Run(command);
        Assert.Equal(items, GetItems());

        ItemSnapshot[] GetItems() => [.. _fight.Board.Items.Select(item => item.GetSnapshot())];
    }

    [Fact]
    public void Console_commands_add_and_remove_buffs()
    {
        Role[] roles = [_fight.Roles.heros[0], _fight.Roles.monsters[0]];
        _console.Run("5");
        Assert.All(roles, role => Assert.Equal(4, role.buffs.Count(buff => buff.isHaveIcon)));
        BuffBase shield = roles[0].buffs.Find(buff => buff.FunctionType == Buff_Fuction.BuffFucShield)!;
        // The tip's text must be a whole number, at least 1 and no more than the fighter's entire
        // shield.
        Assert.InRange(int.Parse(new FightHeroTipsBuffData(shield).GetAddValue), 1, roles[0].Shield);

        _console.Run("6");
        Assert.All(roles, role => Assert.Empty(role.buffs));
    }

    [Fact]
    public void Exported_statistics_contain_running_totals_and_averages()
    {
        _fight.RoundCounts.AddRange([(5, 12), (0, 3), (7, 9)]);
        // The last row covers all three rounds: 5 + 0 + 7 = 12 and 12 + 3 + 9 = 24. The averages
        // are 12 / 3 = 4 and 24 / 3 = 8, so the round with a zero counts too.
        Assert.Equal([3, 12, 7, 24, 4f, 8f, 2, 0], RoundStatistics.GetRoundRows([_fight], serverDifficulty: 2).Last());
    }
}
