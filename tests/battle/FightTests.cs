/*
 * Runs fights on the model alone, without any UI, and checks them against the game's tables. The
 * Fights helper supplies the config, a sample entry and the loop that advances a fight. A fight is
 * determined by its mode, entry data, seed and command log, which is what lets one test replay it
 * and another sweep all nodes.
 */
namespace VelkGame.Tests;

public class FightTests
{
    public static TheoryData<EmOperation> Modes => [EmOperation.Click, EmOperation.Slide];

    [Theory]
    [MemberData(nameof(Modes))]
    public void Automatic_fights_end_at_every_node(EmOperation mode)
    {
        NewSceneNodeListConfig[] nodes = [.. Fights.Config.NewSceneNodeListConfigs.Value!.Values.SelectMany(rows => rows.Values)];
        FightEnterData[] entries =
        [
            .. nodes.Select(node => FightEntry.Create(Fights.Config, node, Fights.Entry().heroList, power: 2000)),
            .. Fights.Config.DailyRaidConfigs.Value!.Values.SelectMany(raid => raid.Values).SelectMany(rows => rows.Values)
                .Select(raid => FightEntry.Create(Fights.Config, FightEntry.AsNode(raid), Fights.Entry().heroList, power: 2000)),
        ];
        // Plays each entry with three seeds: with 10 entries, seeds 4, 14 and 24 all play entry 4.
        // The fights run in parallel, so they must not share state that changes.
        Parallel.For(0, 3 * entries.Length, seed =>
        {
            FightModelBase fight = Fights.PlayAuto(mode, entries[seed % entries.Length], seed);
            Assert.Equal(EMGridType.ClearIng, fight.gridType);
            Assert.Equal(fight.isSuccess, fight.Roles.monsters.TrueForAll(monster => monster.isDie));
        });
    }

    /// <summary>
    /// Compares in both directions: an effect that no row uses fails, and so does a code in the
    /// tables that the enum lacks.
    /// </summary>
    [Fact]
    public void The_tables_use_every_effect_of_buffs() =>
        Assert.Equal(
            Enum.GetValues<Buff_Fuction>(),
            Fights.Config.NewBuffListConfigs.Value!.Values.Select(row => new BuffKind(row).Code).Distinct().Order());

    /// <summary>
    /// The result follows power relative to the suggestion: 600 of 1000 gives -3, 1300 gives 1, and
    /// nine times as much only 3. A suggestion of 0 gives 0.
    /// </summary>
    [Theory]
    [InlineData(0, 500, 0)]
    [InlineData(1000, 600, -3)]
    [InlineData(1000, 1000, 0)]
    [InlineData(1000, 1300, 1)]
    [InlineData(1000, 9000, 3)]
    public void A_weak_team_gets_an_easier_board(int suggested, int power, int difficulty) =>
        Assert.Equal(difficulty, FightEntry.GetClientDifficulty(Fights.Config, suggested, power));

    [Theory]
    [MemberData(nameof(Modes))]
    public void The_log_of_a_fight_plays_it_again(EmOperation mode)
    {
        FightEnterData data = Fights.Entry();
        FightModelBase fight = Fights.Create(mode);
        fight.Enter(data, seed: 7);
        // Mixes manual play, automatic play and a chosen target, so the log has commands at
        // different ticks to replay.
        Fights.Run(fight, 5);
        fight.SetFightWay(EmAutoFightWay.All);
        Fights.Run(fight, 20.5);
        fight.SelectMonster(fight.Roles.monsters[1]);
        Fights.Run(fight, 1200);

        FightModelBase again = Fights.Create(mode);
        again.Replay(data, seed: 7, fight.CommandLog);
        while (again.Clock.Tick < fight.Clock.Tick) again.Tick();

        Assert.Equal(Summary(fight), Summary(again));
        // Guards against a summary that is equal for all fights: another seed, played
        // automatically, must give a different one.
        Assert.NotEqual(Summary(fight), Summary(Fights.PlayAuto(mode, data, seed: 8)));
    }

    private static string Summary(FightModelBase fight) => string.Join(
        '\n',
        fight.allStatisticsData.Select(row => $"{row.m_Uid} {row.hurt} {row.bear} {row.cure}")
            .Concat(fight.fightBehaviorList.Select(action => action.behaviorStr))
            .Append(string.Concat(fight.Board.Items.Select(item => item.key + item.currColor))));
}
