/*
 * Plays whole fights on the model without a screen, and checks that they finish and that equal
 * input gives an equal fight. A seed picks the board, the strength of the monsters, the input and
 * the length of pauses, so a failing seed can be run again alone. Random fights are driven through
 * LateGates, which ticks the fight and ends its pauses. Replay repeats a fight from its data, seed
 * and command log, and Describe turns both into text for the comparison. Many fights run in
 * parallel, so a fight must not change data that it shares with others.
 */
namespace VelkGame.Tests;

public class FightTests
{
    public static TheoryData<EmOperation> Modes => [EmOperation.Click, EmOperation.Slide];

    [Theory]
    [MemberData(nameof(Modes))]
    public void Auto_battle_finishes_the_fight_at_every_node(EmOperation mode)
    {
        FightEnterData[] fights = [.. GetNodes().Select(CreateData), CreateArenaData()];
        Assert.All(fights, data => Assert.True(data is { mapid: > 0, maxBout: >= 10 }));
        // Only the arena's node has no monsters, because players fight each other's heroes there.
        Assert.Single(fights, data => data.tempMonsterList.Count == 0);

        // Plays each fight with three seeds. With 100 fights, the seeds 5, 105 and 205 would all
        // play fights[5], possibly at the same time.
        Parallel.For(0, 3 * fights.Length, seed =>
        {
            FightModelBase fight = Fights.PlayAuto(mode, fights[seed % fights.Length], seed);
            Assert.Equal(EMGridType.ClearIng, fight.gridType);
            // TrueForAll is also true for an empty list, so a fight without monsters has to count
            // as a success.
            Assert.Equal(fight.isSuccess, fight.Roles.monsters.TrueForAll(monster => monster.isDie));
        });

        static FightEnterData CreateData(NewSceneNodeListConfig node) =>
            FightEntry.Create(Fights.Config, node, Fights.CreateData().heroList, power: 2000);
    }

    /// <summary>
    /// Sends random input for a minute, while the fight is paused for random times. Afterward, auto-battle must finish the fight,
    /// and replaying the log must give the same result.
    /// </summary>
    [Theory]
    [MemberData(nameof(Modes))]
    public void Random_input_never_prevents_a_fight_from_being_finished_or_replayed(EmOperation mode)
    {
        int[] boards = [.. Fights.Config.SceneDungeonChessboardConfigs.Value!.Keys];
        Parallel.For(0, 200, seed =>
        {
            // The two remainders mix the cases: seed 9 has weak monsters, seed 10 deadly ones,
            // seed 15 both and seed 1 neither.
            bool hasWeakMonsters = seed % 3 == 0;
            bool hasDeadlyMonsters = seed % 5 == 0;
            FightEnterData data = Fights.CreateData(boards[seed % boards.Length], monsterLife: hasWeakMonsters ? 300 : 3000);
            // This changes the data in place, so each seed needs data of its own.
            foreach (FighterData monster in data.tempMonsterList)
                monster.Properties[(int)FightPropertyType.Attack] = hasDeadlyMonsters ? 1500 : 110;

            var view = new RecordingView();
            FightModelBase fight = PlayRandomly(mode, data, seed, view);
            // A fight without revivals needs one result, and a fight with two revivals needs
            // three. Fewer mean that it got stuck after its start or after the last revival.
            bool hasResult = view.Results.Count > fight.resurgenceNum;
            Assert.True(hasResult, $"Seed {seed} hangs in {fight.gridType}, round {fight.currBout}");
            // The check above finds missing results; this one also finds results that are reported
            // twice.
            Assert.Equal(fight.resurgenceNum + 1, view.Results.Count);
            // The replay gets no gates, so the log alone has to reproduce the effect of the random
            // pauses.
            Assert.Equal(Describe(fight), Describe(Replay(fight, mode, data, seed)));
        });
    }

    [Fact]
    public void Every_buff_effect_is_used_by_at_least_one_buff()
    {
        IEnumerable<Buff_Fuction> used = Fights.Config.NewBuffListConfigs.Value!.Values.Select(row => new BuffKind(row).Code);
        // Fails in both directions: for an effect that no buff uses, and for a buff whose code
        // isn't in the enum.
        Assert.Equal(Enum.GetValues<Buff_Fuction>(), used.Distinct().Order());
    }

    /// <summary>
    /// What counts is the ratio of the two powers: 0.6 gives -3, 1.3 gives 1, and 9 gives no more
    /// than 3. A suggested power of 0 allows no ratio and gives 0.
    /// </summary>
    [Theory]
    [InlineData(0, 500, 0)]
    [InlineData(1000, 600, -3)]
    [InlineData(1000, 1000, 0)]
    [InlineData(1000, 1300, 1)]
    [InlineData(1000, 9000, 3)]
    public void Board_is_easier_for_weak_teams_and_harder_for_strong_ones(int suggestedPower, int power, int difficulty) =>
        Assert.Equal(difficulty, FightEntry.GetClientDifficulty(Fights.Config, suggestedPower, power));

    [Theory]
    [MemberData(nameof(Modes))]
    public void Easy_boards_have_larger_groups(EmOperation mode)
    {
        int easy = CountGroupedItems(-FightEntry.MaxDifficulty);
        int hard = CountGroupedItems(FightEntry.MaxDifficulty);
        Assert.True(easy > 1.2 * hard);

        // Adds up the items in groups of at least three, so a group of four adds 4 and a pair adds
        // nothing. The sum over 50 seeds evens out lucky boards.
        int CountGroupedItems(int difficulty)
        {
            FightEnterData data = FightEntry.Create(Fights.Config, new(), Fights.CreateData().heroList, power: 0, difficulty);
            int count = 0;
            for (int seed = 0; seed < 50; seed++)
            {
                FightModelBase fight = Fights.Create(mode);
                fight.Enter(data, seed);
                count += fight.Board.Items.Count(item => fight.Board.GetColorGroup(item).Count >= 3);
            }
            return count;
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
        // The commands arrive while the fight is running, so a replay only matches if it applies
        // them at the same ticks.
        fight.SetAutoBattleMode(EmAutoFightWay.All);
        Fights.Run(fight, 20.5);
        fight.SelectMonster(fight.Roles.monsters[1]);
        Fights.Run(fight, 1200);

        string played = Describe(fight);
        Parallel.For(0, 4, _ => Assert.Equal(played, Describe(Replay(fight, mode, data, seed: 7))));
        // Another seed has to give another text. Otherwise, the equal texts above would prove
        // nothing.
        Assert.NotEqual(played, Describe(Fights.PlayAuto(mode, data, seed: 8)));
    }

    /// <summary>Returns all nodes of the campaign and the daily trials.</summary>
    private static IEnumerable<NewSceneNodeListConfig> GetNodes()
    {
        IEnumerable<NewSceneNodeListConfig> campaign =
            Fights.Config.NewSceneNodeListConfigs.Value!.Values.SelectMany(rows => rows.Values);
        IEnumerable<DailyRaidConfig> trials =
            Fights.Config.DailyRaidConfigs.Value!.Values.SelectMany(raid => raid.Values).SelectMany(rows => rows.Values);
        return campaign.Concat(trials.Select(FightEntry.ToNode));
    }

    /// <summary>Returns data for an arena fight of a team against itself.</summary>
    private static FightEnterData CreateArenaData()
    {
        FightEnterData data = Fights.CreateData();
        int[] allColumns = [.. Enumerable.Range(0, FightBoard.Columns)];
        // The copies made by "with" get the wider strike columns, while the heroes in heroList
        // keep theirs.
        return data with { tempMonsterList = [.. data.heroList.Select(hero => hero with { StrikeColumns = allColumns })] };
    }

    /// <summary>Sends random input for a minute, and then lets auto-battle play until there's a result.</summary>
    private static FightModelBase PlayRandomly(EmOperation mode, FightEnterData data, int seed, RecordingView view)
    {
        var random = new Random(seed);
        FightModelBase fight = Fights.Create(mode);
        var gates = new LateGates(fight, random);
        fight.Enter(data, seed, view, gates);
        // 600 steps of 6 ticks are 3600 ticks, which is a minute at 60 ticks per second.
        for (int step = 0; step < 600; step++)
        {
            SendRandomInput(fight, random);
            gates.Run(ticks: 6);
        }

        // Random input may have left the combo paused or auto-battle off, and then nobody would
        // continue the fight.
        fight.SetComboPaused(false);
        fight.SetAutoBattleMode(EmAutoFightWay.All);
        // Gives up after 20 minutes of fight time and returns the unfinished fight; the caller
        // detects this by the number of results.
        for (int second = 0; second < 1200; second++)
        {
            // Each revival is followed by another result.
            bool hasResult = view.Results.Count > fight.resurgenceNum;
            if (hasResult) break;

            // Ticking has to go through the gates, because a pause that's still closed would
            // otherwise never end.
            gates.Run(ticks: 60);
        }
        return fight;
    }

    /// <summary>
    /// Input is sent in whatever state the fight is in. Of 100 numbers, 40 tap and 30 swipe, while
    /// 94 to 98 do nothing.
    /// </summary>
    private static void SendRandomInput(FightModelBase fight, Random random)
    {
        ItemCellData item = fight.Board.Items[random.Next(fight.Board.Items.Count)];
        switch (random.Next(100))
        {
            case < 40:
                fight.ItemClick(item.key);
                break;
            case < 70:
                fight.ItemDown(item.key, random.Next(2) == 0 ? item.RightKey : item.UpKey);
                break;
            case < 80:
                // Needs a team of five heroes, because the index isn't limited to the size of the
                // list.
                fight.HeroClick(fight.Roles.heros[random.Next(5)]);
                break;
            case < 84:
                // Passes null if the index is beyond the last monster, so selecting nothing is
                // covered too.
                fight.SelectMonster(fight.Roles.monsters.ElementAtOrDefault(random.Next(3)));
                break;
            case < 88:
                fight.SetAutoBattleMode((EmAutoFightWay)random.Next(3));
                break;
            case < 92:
                fight.SetComboPaused(random.Next(4) == 0);
                break;
            case < 94:
                fight.Resurgence();
                break;
            // One in 400 steps on average, which makes one or two per run of 600 steps.
            case 99 when random.Next(4) == 0:
                fight.KillAllHero();
                break;
        }
    }

    private static FightModelBase Replay(FightModelBase fight, EmOperation mode, FightEnterData data, int seed)
    {
        FightModelBase replay = Fights.Create(mode);
        // The replay is then ticked to the same tick as the fight, because actions and board can
        // only be compared at equal times.
        replay.Replay(data, seed, fight.CommandLog);
        while (replay.Clock.Tick < fight.Clock.Tick) replay.Tick();
        return replay;
    }

    /// <summary>Returns the statistics, actions and board of a fight as text, to compare it with another one.</summary>
    private static string Describe(FightModelBase fight)
    {
        IEnumerable<string> statistics = fight.allStatisticsData.Select(row => $"{row.m_Uid} {row.hurt} {row.bear} {row.cure}");
        IEnumerable<string> actions = fight.fightBehaviorList.Select(action => action.behaviorStr);
        string board = string.Concat(fight.Board.Items.Select(item => item.key + item.currColor));
        return string.Join('\n', [.. statistics, .. actions, board]);
    }

    /// <summary>Lets the fight continue after a random delay each time it pauses.</summary>
    private sealed class LateGates(FightModelBase fight, Random random) : IFightGates
    {
        private readonly List<(double Time, Action Resume)> _closed = [];

        /// <summary>
        /// The delay is measured on the fight's own clock and not in real time, so it's the same in
        /// each run of a seed.
        /// </summary>
        public void PauseAt(FightPoint point, int wave, Action resume) =>
            _closed.Add((fight.Clock.Now + random.NextDouble() * 3, resume));

        public void Run(int ticks)
        {
            for (int i = 0; i < ticks; i++)
            {
                // Gates open between two ticks, and never in the middle of one.
                OpenDueGates();
                fight.Tick();
            }
        }

        private void OpenDueGates()
        {
            // FindAll returns a new list, so Resume can add another pause to _closed and the loop
            // can remove entries without disturbing the iteration.
            foreach (var gate in _closed.FindAll(gate => gate.Time <= fight.Clock.Now))
            {
                gate.Resume();
                _closed.Remove(gate);
            }
        }
    }
}
