namespace VelkGame.Tests;

public class FightTests
{
    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void Automatic_fights_end_on_every_board(EmOperation mode)
    {
        int[] boards = [.. new ConfigDataMgr().SceneDungeonChessboardConfigs.Value!.Keys];
        Parallel.For(0, 100, seed =>
        {
            FightModelBase fight = Fights.PlayAuto(mode, Fights.Entry(boards[seed % boards.Length]), seed);
            Assert.Equal(EMGridType.ClearIng, fight.gridType);
            Assert.Equal(fight.isSuccess, fight.Roles.monsters.TrueForAll(monster => monster.isDie));
        });
    }

    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void The_log_of_a_fight_plays_it_again(EmOperation mode)
    {
        FightEnterData data = Fights.Entry();
        FightModelBase fight = Fights.Create(mode);
        fight.Enter(data, seed: 7);
        Fights.Run(fight, 5);
        fight.SetFightWay(EmAutoFightWay.All);
        Fights.Run(fight, 20.5);
        fight.SelectMonster(fight.Roles.monsters[1]);
        Fights.Run(fight, 1200);

        FightModelBase again = Fights.Create(mode);
        again.Replay(data, seed: 7, fight.CommandLog);
        while (again.Clock.Tick < fight.Clock.Tick) again.Tick();

        Assert.Equal(Summary(fight), Summary(again));
        Assert.NotEqual(Summary(fight), Summary(Fights.PlayAuto(mode, data, seed: 8)));
    }

    private static string Summary(FightModelBase fight) => string.Join(
        '\n',
        fight.allStatisticsData.Select(row => $"{row.m_Uid} {row.hurt} {row.bear} {row.cure}")
            .Concat(fight.fightBehaviorList.Select(action => action.behaviorStr))
            .Append(string.Concat(fight.Board.Items.Select(item => item.key + item.currColor))));
}
