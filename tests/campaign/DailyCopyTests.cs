/*
 * Feeds hand-made server replies to the client's trial manager and moves the clock to check when
 * trials open, which dungeon they offer and how victories count. The constructor reports one won
 * dungeon per configured trial and passes the reply to Init, with the start time from which
 * openings are measured. Tests then advance time through the helpers at the end, which move the
 * online clock before stepping the app.
 */
using Common;
using Server;

namespace VelkGame.Tests;

/// <summary>The client's model of the Daily Trials.</summary>
[Collection("Game")]
public sealed class DailyCopyTests : IDisposable
{
    /// <summary>
    /// Field initializers run from top to bottom, so the game exists before the manager is created
    /// and the server time is read.
    /// </summary>
    private readonly PlayerGame _game = new();
    private readonly DailyCopyMgr _trials = new();
    private readonly int _startTime = (int)EngineUtil.GetServerTime();

    /// <summary>Loads the first dungeon of each trial, which has already been won.</summary>
    public DailyCopyTests()
    {
        var reply = new GetDailyDungeonReply { initTime = _startTime };
        foreach ((int type, Dictionary<int, Dictionary<int, DailyRaidConfig>> dungeons) in Config.DailyRaidConfigs.Value!)
        {
            // Save the same map position for all trials, although only one of them can have it.
            App.Current.Store.SetInt("DailyCopyData" + type, 4);
            reply.dungeonList.Add(CreateWonTrial(type, dungeons.Keys.First()));
        }
        // Type 99 isn't in the tables, and the manager has to skip it.
        reply.dungeonList.Add(CreateWonTrial(type: 99, dungeon: 1));
        _trials.Init(reply);
    }

    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    /// <summary>
    /// Looked up again at each use, because the trial's m_Config changes when it opens with another
    /// dungeon.
    /// </summary>
    private DailyCopyData2 Trial => _trials.AllDatas[0];
    private DailyRaidRefreshConfig Schedule => Config.DailyRaidRefreshConfigs.Value![Trial.m_Config.DungeonType]!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Trials_missing_from_the_tables_are_ignored()
    {
        Assert.Equal(Config.DailyRaidConfigs.Value!.Count, _trials.AllDatas.Count);
        Assert.DoesNotContain(_trials.AllDatas, trial => trial.m_Config.DungeonType == 99);
    }

    [Fact]
    public void Trials_are_closed_until_the_first_opening()
    {
        // A closed trial also counts as finished.
        Assert.All(_trials.AllDatas, trial => Assert.Equal((false, DailyCopyData2.Finished), (trial.IsOpen, trial.State)));
        int firstOpening = Config.DailyRaidRefreshConfigs.Value!.Values.Min(row => row.FirstRefresh);
        // Up to two seconds may have passed since the start time was read.
        Assert.InRange(_trials.SecondsToOpening, firstOpening - 2, firstOpening);
    }

    [Fact]
    public void Trials_open_in_different_places_and_offer_their_next_dungeon()
    {
        // Must be read before the opening, which moves the trial on to this dungeon.
        int nextDungeon = Trial.m_Config.NextNode;
        OpenAllTrials();
        Assert.Equal((nextDungeon, 1), (Trial.m_Config.DungeonID, Trial.m_Config.Node));
        // For example, a start at 1000, a first opening after 60 and a duration of 600 give a
        // closing time of 1660, give or take a second.
        Assert.InRange(Trial.CloseTime - (_startTime + Schedule.FirstRefresh + Schedule.ExistenceTme), -1, 1);
        Assert.All(_trials.AllDatas, trial => Assert.True(trial.IsOpen));
        // The constructor saved position 4 for all trials, so the manager has to resolve the
        // conflict.
        Assert.Distinct(_trials.AllDatas.Select(trial => trial.pos));
    }

    [Fact]
    public void Finished_trial_stays_finished_after_a_restart()
    {
        OpenAllTrials();
        int dungeon = Trial.m_Config.DungeonID;
        // The same start time gives the restarted manager the same schedule.
        var reply = new GetDailyDungeonReply { initTime = _startTime };
        reply.dungeonList.Add(CreateWonTrial(Trial.m_Config.DungeonType, dungeon));
        var restarted = new DailyCopyMgr();
        restarted.Init(reply);

        DailyCopyData2 trial = restarted.AllDatas[0];
        Assert.True(trial.IsOpen);
        Assert.Equal(DailyCopyData2.Finished, trial.State);
        // The won dungeon stays in place while the trial is open, instead of giving way to the
        // next one.
        Assert.Equal(dungeon, trial.m_Config.DungeonID);
        Assert.InRange(trial.CloseTime - Trial.CloseTime, -1, 1);
    }

    [Fact]
    public void Each_victory_in_a_trial_completes_one_node()
    {
        OpenAllTrials();
        int nodeCount = Trial.GetCopyList().Count;
        for (int victories = 0; victories < nodeCount; victories++)
        {
            // Checked before each victory: with three nodes the loop sees 0, 1 and 2 finished, and
            // the check after it sees all three.
            Assert.Equal(victories, Trial.GetCopyList().Count(node => node.State == DailyCopyData2.Finished));
            _trials.OnCopyComplete(Trial.m_Config.DungeonType);
        }
        Assert.All(Trial.GetCopyList(), node => Assert.Equal(DailyCopyData2.Finished, node.State));
    }

    [Fact]
    public void Finished_trial_can_be_played_again_after_it_reopens()
    {
        OpenAllTrials();
        int nodeCount = Trial.GetCopyList().Count;
        for (int victories = 0; victories < nodeCount; victories++) _trials.OnCopyComplete(Trial.m_Config.DungeonType);

        AdvanceTime(Schedule.ExistenceTme);
        Assert.False(Trial.IsOpen);
        // Together with the step above this adds up to one full cycle, so the trial is again at a
        // moment when it is open.
        AdvanceTime(Schedule.RefreshCycle - Schedule.ExistenceTme);
        Assert.Equal((true, DailyCopyData2.Playable, 1), (Trial.IsOpen, Trial.State, Trial.m_Config.Node));
        Assert.Null(Trial.GetLockReason(Trial.m_Config.DungeonID, 1));
        AdvanceTime(Schedule.ExistenceTme);
        // The same node had no lock reason while the trial was open, so only the closing can have
        // locked it.
        Assert.Equal(Texts.TrialClosed, Trial.GetLockReason(Trial.m_Config.DungeonID, 1));
    }

    private static DailyDungeon CreateWonTrial(int type, int dungeon) =>
        new() { dungeonType = type, dungeonID = dungeon, nodeId = 1, isPass = PASS_STATUS.STATUS_PASS };

    private void OpenAllTrials()
    {
        // Waiting for the latest first opening covers all trials, provided that the earliest ones
        // haven't closed again by then.
        int lastOpening = Config.DailyRaidRefreshConfigs.Value!.Values.Max(row => row.FirstRefresh);
        // Wait a bit longer than necessary, because the clocks of client and server may differ by a second.
        AdvanceTime(lastOpening + 3);
    }

    private void AdvanceTime(int seconds)
    {
        _game.Online.AdvanceTime(TimeSpan.FromSeconds(seconds));
        // Stepping the app lets the client react to the new time, which moving the clock alone
        // doesn't ensure.
        _game.Online.App.Step(1.1);
    }
}
