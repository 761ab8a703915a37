namespace VelkGame.Tests;

public class FightTests
{
    public static TheoryData<EmOperation> Modes => [EmOperation.Click, EmOperation.Slide];

    [Theory]
    [MemberData(nameof(Modes))]
    public void Auto_battle_finishes_the_fight_at_every_node(EmOperation mode)
    {
        NewSceneNodeListConfig[] nodes = [.. Fights.Config.NewSceneNodeListConfigs.Value!.Values.SelectMany(rows => rows.Values)];
        FightEnterData[] entries =
        [
            .. nodes.Select(node => FightEntry.Create(Fights.Config, node, Fights.CreateData().heroList, power: 2000)),
            .. Fights.Config.DailyRaidConfigs.Value!.Values.SelectMany(raid => raid.Values).SelectMany(rows => rows.Values)
                .Select(raid => FightEntry.Create(Fights.Config, FightEntry.ToNode(raid), Fights.CreateData().heroList, power: 2000)),
            Fights.CreateData() with
            {
                tempMonsterList =
                    [.. Fights.CreateData().heroList.Select(hero => hero with { StrikeColumns = [.. Enumerable.Range(0, 9)] })],
            },
        ];
        Assert.All(entries, entry => Assert.True(entry is { mapid: > 0, maxBout: >= 10 }));
        // Only the arena has no enemies of its own.
        Assert.Single(entries, entry => entry.tempMonsterList.Count == 0);
        Parallel.For(0, 3 * entries.Length, seed =>
        {
            FightModelBase fight = Fights.PlayAuto(mode, entries[seed % entries.Length], seed);
            Assert.Equal(EMGridType.ClearIng, fight.gridType);
            Assert.Equal(fight.isSuccess, fight.Roles.monsters.TrueForAll(monster => monster.isDie));
        });
    }

    /// <summary>
    /// Sends random input for a minute, with gates that open late. Afterward, auto-battle must finish the fight, and replaying
    /// the log must give the same result.
    /// </summary>
    [Theory]
    [MemberData(nameof(Modes))]
    public void Fight_can_be_finished_and_replayed_after_any_input(EmOperation mode)
    {
        int[] boards = [.. Fights.Config.SceneDungeonChessboardConfigs.Value!.Keys];
        Parallel.For(0, 200, seed =>
        {
            var chance = new Random(seed);
            var view = new RecordingView();
            FightModelBase fight = Fights.Create(mode);
            var gates = new LateGates(fight, chance);
            FightEnterData data = Fights.CreateData(boards[seed % boards.Length], monsterLife: seed % 3 == 0 ? 300 : 3000);
            foreach (FighterData monster in data.tempMonsterList)
                monster.Properties[(int)FightPropertyType.Attack] = seed % 5 == 0 ? 1500 : 110;
            fight.Enter(data, seed, view, gates);
            for (int step = 0; step < 600; step++)
            {
                Disturb(fight, chance);
                Wait(6);
            }

            fight.SetPauseCombo(false);
            fight.SetFightWay(EmAutoFightWay.All);
            for (int second = 0; second < 1200 && view.Results.Count <= fight.resurgenceNum; second++) Wait(60);
            Assert.True(view.Results.Count == fight.resurgenceNum + 1, $"Seed {seed} hangs in {fight.gridType}, bout {fight.currBout}");
            Assert.Equal(Summary(fight), Summary(Replay(fight, mode, data, seed)));

            void Wait(int ticks)
            {
                for (; ticks > 0; ticks--)
                {
                    gates.Open();
                    fight.Tick();
                }
            }
        });

        static void Disturb(FightModelBase fight, Random chance)
        {
            string Square() => FightBoard.GetKey(chance.Next(7), chance.Next(9));
            ItemCellData from = fight.Board.Items[chance.Next(63)];
            switch (chance.Next(100))
            {
                case < 40:
                    fight.ItemClick(Square());
                    break;
                case < 70:
                    fight.ItemDown(from.key, chance.Next(2) == 0 ? from.RightKey : from.UpKey);
                    break;
                case < 80:
                    fight.HeroClick(fight.Roles.heros[chance.Next(5)]);
                    break;
                case < 84:
                    fight.SelectMonster(fight.Roles.monsters.ElementAtOrDefault(chance.Next(3)));
                    break;
                case < 88:
                    fight.SetFightWay((EmAutoFightWay)chance.Next(3));
                    break;
                case < 92:
                    fight.SetPauseCombo(chance.Next(4) == 0);
                    break;
                case < 94:
                    fight.Resurgence();
                    break;
                case 99 when chance.Next(4) == 0:
                    fight.KillAllHero();
                    break;
            }
        }
    }

    [Fact]
    public void Tables_contain_every_buff_effect() =>
        Assert.Equal(
            Enum.GetValues<Buff_Fuction>(),
            Fights.Config.NewBuffListConfigs.Value!.Values.Select(row => new BuffKind(row).Code).Distinct().Order());

    [Theory]
    [InlineData(0, 500, 0)]
    [InlineData(1000, 600, -3)]
    [InlineData(1000, 1000, 0)]
    [InlineData(1000, 1300, 1)]
    [InlineData(1000, 9000, 3)]
    public void Weak_teams_get_an_easier_board(int suggested, int power, int difficulty) =>
        Assert.Equal(difficulty, FightEntry.GetClientDifficulty(Fights.Config, suggested, power));

    [Theory]
    [MemberData(nameof(Modes))]
    public void Easy_boards_have_larger_groups(EmOperation mode)
    {
        Assert.True(Grouped(-FightEntry.MaxDifficulty) > 1.2 * Grouped(FightEntry.MaxDifficulty));

        int Grouped(int difficulty)
        {
            FightEnterData data = FightEntry.Create(Fights.Config, new(), Fights.CreateData().heroList, power: 0, difficulty);
            return Enumerable.Range(0, 50).Sum(seed =>
            {
                FightModelBase fight = Fights.Create(mode);
                fight.Enter(data, seed);
                return fight.Board.Items.Count(item => fight.Board.GetColorGroup(item).Count >= 3);
            });
        }
    }

    [Theory]
    [MemberData(nameof(Modes))]
    public void Replaying_the_log_gives_the_same_fight_on_every_thread(EmOperation mode)
    {
        FightEnterData data = Fights.CreateData();
        FightModelBase fight = Fights.Create(mode);
        fight.Enter(data, seed: 7, new RecordingView());
        Fights.Run(fight, 5);
        fight.SetFightWay(EmAutoFightWay.All);
        Fights.Run(fight, 20.5);
        fight.SelectMonster(fight.Roles.monsters[1]);
        Fights.Run(fight, 1200);

        string played = Summary(fight);
        Parallel.For(0, 4, _ => Assert.Equal(played, Summary(Replay(fight, mode, data, seed: 7))));
        Assert.NotEqual(Summary(fight), Summary(Fights.PlayAuto(mode, data, seed: 8)));
    }

    /// <summary>Opens each gate after a random delay.</summary>
    private sealed class LateGates(FightModelBase fight, Random chance) : IFightGates
    {
        private readonly List<(double Time, Action Resume)> _held = [];

        public void PauseAt(FightPoint point, int wave, Action resume) =>
            _held.Add((fight.Clock.Now + chance.NextDouble() * 3, resume));

        public void Open()
        {
            foreach (var held in _held.FindAll(held => held.Time <= fight.Clock.Now)) held.Resume();
            _held.RemoveAll(held => held.Time <= fight.Clock.Now);
        }
    }

    private static FightModelBase Replay(FightModelBase fight, EmOperation mode, FightEnterData data, int seed)
    {
        FightModelBase again = Fights.Create(mode);
        again.Replay(data, seed, fight.CommandLog);
        while (again.Clock.Tick < fight.Clock.Tick) again.Tick();
        return again;
    }

    private static string Summary(FightModelBase fight) => string.Join(
        '\n',
        fight.allStatisticsData.Select(row => $"{row.m_Uid} {row.hurt} {row.bear} {row.cure}")
            .Concat(fight.fightBehaviorList.Select(action => action.behaviorStr))
            .Append(string.Concat(fight.Board.Items.Select(item => item.key + item.currColor))));
}
