namespace VelkGame.Tests;

[Collection("Game")]
public sealed class FightConsoleTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly FightModelBase _fight = Fights.Create(EmOperation.Click);
    private readonly FightConsole _console;

    public FightConsoleTests()
    {
        _console = new FightConsole(new FightController(new FightSetup(EMFightSource.WorldMap), _fight));
        _fight.Enter(Fights.CreateData(), seed: 1);
        while (_fight.gridType != EMGridType.Select) _fight.Tick();
    }

    public void Dispose()
    {
        Singleton.Destroy(false);
        _app.Dispose();
    }

    [Fact]
    public void Commands_change_items_difficulty_and_fighters()
    {
        _console.Run("3_4=6_2");
        _console.Run("2_2=1;ice");
        Assert.Equal((EMElementType.Bomb, EMElementColor.Purple), (_fight.At("3_4").currType, _fight.At("3_4").currColor));
        Assert.Equal((EMElementColor.Red, "ice"), (_fight.At("2_2").currColor, _fight.At("2_2").Cover!.Id));

        _console.Run("mod=9");
        Assert.Equal((9, FightEntry.MaxDifficulty), (FightUtil.serverDifficulty, _fight.enterData!.Difficulty));
        _console.Run("mod=99");
        Assert.Equal(9, FightUtil.serverDifficulty);

        _console.Run("3");
        Assert.All(_fight.Roles.heros, hero => Assert.True(hero.isFullMp));
        foreach (string nonsense in (string[])["", "9_9=1", "3_4=none", "map=x", "7", "a=b=c"]) _console.Run(nonsense);

        _console.Run("1");
        Assert.True(_fight.isSuccess);
        Fights.Run(_fight, 10);
        Assert.Equal((3, EMGridType.Select), (_fight.copyIndex, _fight.gridType));
    }

    [Fact]
    public void Commands_add_and_remove_buffs()
    {
        var fight = new FightModel(ConfigDataMgr.Instance.FightTables);
        var console = new FightConsole(new FightController(new FightSetup(EMFightSource.WorldMap), fight));
        fight.Enter(Fights.CreateData(), seed: 1);
        while (fight.gridType != EMGridType.Select) fight.Tick();
        Role[] roles = [fight.Roles.heros[0], fight.Roles.monsters[0]];

        console.Run("5");
        Assert.All(roles, role => Assert.Equal(4, role.buffs.Count(buff => buff.isHaveIcon)));
        BuffBase shield = roles[0].buffs.Find(buff => buff.FunctionType == Buff_Fuction.BuffFucShield)!;
        Assert.InRange(int.Parse(new FightHeroTipsBuffData(shield).GetAddValue), 1, roles[0].Shield);
        console.Run("6");
        Assert.All(roles, role => Assert.Empty(role.buffs));
    }

    [Fact]
    public void Statistics_contain_totals_and_averages_for_each_round()
    {
        _fight.RoundCounts.AddRange([(5, 12), (0, 3), (7, 9)]);
        Assert.Equal([3, 12, 7, 24, 4f, 8f, 2, 0], RoundStatistics.GetRows([_fight], serverDifficulty: 2).Last());
    }
}
