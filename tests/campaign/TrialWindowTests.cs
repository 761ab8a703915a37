/*
 * Tests the schedule of the daily trials on the server and how the client follows it.
 * TrialWindowTests checks the calculation of an opening from fixed times. DailyCopyTests builds
 * its own DailyCopyMgr, feeds it a reply as the server would send it, and moves the clock through
 * Pass to follow one trial from before its first opening through its second. The steps of that
 * test build on each other, since they share one clock and one manager.
 */
using Server;

namespace VelkGame.Tests;

public sealed class TrialWindowTests
{
    private const int Start = 1_000_000, Day = 86400;

    /// <summary>
    /// At 0 the trial is still closed with 1 second to go, so it opens just after its nominal
    /// start. At 90000 it is 90000 - 86400 = 3600 seconds into the second cycle, which leaves 7200
    /// - 3600 = 3600 until it closes.
    /// </summary>
    [Theory]
    [InlineData(-100, 0, false, 100)]
    [InlineData(0, 0, false, 1)]
    [InlineData(3600, 1, true, 3600)]
    [InlineData(7199, 1, true, 1)]
    [InlineData(10000, 1, false, 76400)]
    [InlineData(90000, 2, true, 3600)]
    public void Trial_opens_at_the_start_of_each_cycle(int elapsed, int openings, bool isOpen, int toChange)
    {
        var refresh = new DailyRaidRefreshConfig { FirstRefresh = 600, RefreshCycle = Day, ExistenceTme = 7200 };
        Assert.Equal(new TrialWindow(openings, isOpen, toChange), TrialWindow.At(refresh, Start, Start + 600 + elapsed));
    }
}

/// <summary>The daily trials in the client.</summary>
[Collection("Game")]
public sealed class DailyCopyTests : IDisposable
{
    /// <summary>
    /// Supplies the running app, the server clock and the configuration that the manager uses.
    /// Dispose ends it after the test.
    /// </summary>
    private readonly PlayerGame _game = new();
    private readonly DailyCopyMgr _copies = new();

    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Trials_open_again_with_the_next_dungeon_and_never_share_a_position()
    {
        var reply = new GetDailyDungeonReply { initTime = (int)EngineUtil.GetServerTime() };
        foreach ((int type, Dictionary<int, Dictionary<int, DailyRaidConfig>> dungeons) in Config.DailyRaidConfigs.Value!)
        {
            // Stores the same number for each trial before Init. The check for distinct positions
            // further down has to hold in spite of that.
            App.Current.Store.SetInt("DailyCopyData" + type, 4);
            reply.dungeonList.Add(new()
            {
                dungeonType = type, dungeonID = dungeons.Keys.First(), nodeId = 1, isPass = Common.PASS_STATUS.STATUS_PASS,
            });
        }
        // One entry more than there are configured types. The count below shows that Init leaves
        // this one out.
        reply.dungeonList.Add(new() { dungeonType = 99, dungeonID = 1, nodeId = 1 });
        _copies.Init(reply);
        int types = Config.DailyRaidConfigs.Value.Count;
        Assert.Equal(types, _copies.AllDatas.Count);
        Assert.All(_copies.AllDatas, copy => Assert.Equal((false, DailyCopyData2.Finished), (copy.IsOpen, copy.State)));
        int soonest = Config.DailyRaidRefreshConfigs.Value!.Values.Min(row => row.FirstRefresh);
        // Nothing is open yet, so the countdown leads to the earliest first opening. Up to two
        // seconds may have passed since the reply was made.
        Assert.InRange(_copies.SecondsToOpening, soonest - 2, soonest);

        DailyCopyData2 copy = _copies.AllDatas[0];
        DailyRaidConfig first = copy.m_Config;
        DailyRaidRefreshConfig refresh = Config.DailyRaidRefreshConfigs.Value![first.DungeonType]!;
        // The clocks of client and server may differ by a second.
        Pass(Config.DailyRaidRefreshConfigs.Value.Values.Max(row => row.FirstRefresh) + 3);
        // The reply said that the dungeon was passed, so the opening moves on to the one named by
        // NextNode and starts at its first node.
        Assert.Equal((first.NextNode, 1), (copy.m_Config.DungeonID, copy.m_Config.Node));
        Assert.InRange(copy.CloseTime - (reply.initTime + refresh.FirstRefresh + refresh.ExistenceTme), -1, 1);
        Assert.Equal(types, _copies.AllDatas.Where(open => open.IsOpen).Select(open => open.pos).Distinct().Count());

        // If the game is restarted while the trial is open, its progress is kept.
        var later = new DailyCopyMgr();
        var told = new GetDailyDungeonReply { initTime = reply.initTime };
        told.dungeonList.Add(new()
        {
            dungeonType = first.DungeonType, dungeonID = first.NextNode, nodeId = 1, isPass = Common.PASS_STATUS.STATUS_PASS,
        });
        // The start time is the same, so this manager finds the trial already open when it starts.
        // It must keep the dungeon it was told instead of moving on to the next.
        later.Init(told);
        DailyCopyData2 held = later.AllDatas[0];
        Assert.Equal((true, DailyCopyData2.Finished, first.NextNode), (held.IsOpen, held.State, held.m_Config.DungeonID));
        Assert.InRange(held.CloseTime - copy.CloseTime, -1, 1);

        int nodes = copy.GetCopyList().Count;
        for (int node = 1; node <= nodes; node++)
        {
            // Checked before each completion: with node at 3, two rows are finished. Each call
            // therefore finishes exactly one node.
            Assert.Equal(node - 1, copy.GetCopyList().Count(row => row.State == DailyCopyData2.Finished));
            _copies.OnCopyComplete(first.DungeonType);
        }
        Assert.All(copy.GetCopyList(), row => Assert.Equal(DailyCopyData2.Finished, row.State));

        Pass(refresh.ExistenceTme);
        Assert.False(copy.IsOpen);
        // Together with the previous jump this makes one full cycle, so the trial is open again,
        // with its progress back at the first node.
        Pass(refresh.RefreshCycle - refresh.ExistenceTme);
        Assert.Equal((true, DailyCopyData2.Playable, 1), (copy.IsOpen, copy.State, copy.m_Config.Node));
        Assert.Null(copy.GetLockReason(copy.m_Config.DungeonID, 1));
        Pass(refresh.ExistenceTme);
        Assert.Equal(Texts.TrialClosed, copy.GetLockReason(copy.m_Config.DungeonID, 1));
    }

    private void Pass(int seconds)
    {
        _game.Online.AdvanceTime(TimeSpan.FromSeconds(seconds));
        // The manager reacts to the new time when the app runs, so the clock jump alone wouldn't
        // open or close a trial.
        _game.Online.App.Step(1.1);
    }
}
