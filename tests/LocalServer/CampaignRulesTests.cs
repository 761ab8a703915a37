/*
 * Checks the rules for campaign fights, daily trials, reward chests and sweeping by sending client
 * messages to a ServerGame and comparing the replies. Tests set up a state through _player.Edit or
 * CompleteDungeons, act through small helpers such as StartFight, ReportResult and Sweep, and move
 * time with _player.Clock. Expected IDs, node counts and prices come from the loaded config
 * through CampaignRules, so the tests hold few literal game values. Nodes are numbered from 1, and
 * a negative star count reports a defeat.
 */
using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class CampaignRulesTests : IDisposable
{
    private const CURRENCY_TYPE Vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;

    /// <summary>The ID that a reply contains if a victory has unlocked nothing.</summary>
    private const int Nothing = -1;

    /// <summary>
    /// xUnit creates a new instance of the class for each test, so vigor, progress and clock
    /// changes made by one test don't reach the next.
    /// </summary>
    private readonly ServerGame _player = new();
    private readonly ConfigDataMgr _config = new();

    private NewSceneDungeonListConfig FirstDungeonConfig => CampaignRules.GetDungeons(_config).First();
    private int FirstDungeon => FirstDungeonConfig.DungeonID;
    /// <summary>
    /// The index 1 is the number of the first node, so this is the amount that a victory at node 1
    /// is expected to cost.
    /// </summary>
    private int FirstNodePrice => CampaignRules.GetVigorCost(CampaignRules.GetNodes(_config, FirstDungeon)[1]);

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Victory_costs_vigor_and_unlocks_the_next_node()
    {
        int vigor = GetAmount(Vigor);
        // Node 2 is still locked because node 1 hasn't been won.
        Assert.Equal(RESULT.FAIL_NOT_UNLOCK, StartFight(FirstDungeon, 2));
        Assert.Equal(RESULT.RESULT_SUCCESS, StartFight(FirstDungeon, 1));

        // A defeat is accepted as a valid report, but it gives 0 stars, costs no vigor and leaves
        // node 2 locked.
        GetPveBattleRewardReply lost = ReportResult(FirstDungeon, 1, stars: -1);
        Assert.Equal((RESULT.RESULT_SUCCESS, 0), (lost.result, lost.star));
        Assert.Equal(vigor, GetAmount(Vigor));
        Assert.Equal(RESULT.FAIL_NOT_UNLOCK, StartFight(FirstDungeon, 2));

        // Stars above the maximum are cut to 3, so a client can't report more than a perfect
        // result.
        GetPveBattleRewardReply won = ReportResult(FirstDungeon, 1, stars: 99);
        Assert.Equal(3, won.star);
        Assert.Equal(vigor - FirstNodePrice, GetAmount(Vigor));
        // A victory inside a dungeon unlocks only the next node, so the chapter and dungeon IDs
        // stay at -1.
        Assert.Equal((Nothing, Nothing, 2), (won.unlockChapterID, won.unlockDungeonID, won.unlockNodeID));
        Assert.Equal(RESULT.RESULT_SUCCESS, StartFight(FirstDungeon, 2));
        // Node 2 is already unlocked, so winning node 1 again reports nothing new.
        Assert.Equal(Nothing, ReportResult(FirstDungeon, 1, stars: 1).unlockNodeID);
    }

    [Fact]
    public void Last_node_of_a_dungeon_unlocks_the_next_dungeon_and_chapter()
    {
        // This test wins every node of a chapter, so the vigor must last for all those fights.
        _player.Edit(game => game.Give(Vigor, 100_000));
        List<NewSceneDungeonListConfig> dungeons = [.. CampaignRules.GetDungeons(_config)];
        // The index of the first dungeon from another chapter equals the size of the first
        // chapter: chapter IDs 1, 1, 1, 2 give 3. This relies on dungeons being listed chapter by
        // chapter and on a second chapter existing.
        int dungeonsInChapter = dungeons.FindIndex(dungeon => dungeon.ChapterID != dungeons[0].ChapterID);
        for (int i = 0; i < dungeonsInChapter; i++)
        {
            int dungeon = dungeons[i].DungeonID;
            int lastNode = CampaignRules.GetNodes(_config, dungeon).Count;
            // The nodes are won in order because each victory unlocks the following one. None of
            // these may unlock a dungeon, as only the last node does that.
            for (int node = 1; node < lastNode; node++)
                Assert.Equal(Nothing, ReportResult(dungeon, node, stars: 2).unlockDungeonID);

            GetPveBattleRewardReply won = ReportResult(dungeon, lastNode, stars: 1);
            // The index i + 1 is valid even for the chapter's last dungeon, where it points to the
            // first dungeon of the next chapter.
            Assert.Equal(dungeons[i + 1].DungeonID, won.unlockDungeonID);
            bool isLastOfChapter = i == dungeonsInChapter - 1;
            // With three dungeons in the chapter, i = 0 and i = 1 expect -1, and i = 2 expects the
            // chapter of dungeons[3].
            Assert.Equal(isLastOfChapter ? dungeons[i + 1].ChapterID : Nothing, won.unlockChapterID);
        }
    }

    [Fact]
    public void Campaign_fights_require_vigor()
    {
        // Paying the whole balance leaves exactly 0 vigor.
        _player.Edit(game => game.Pay(Vigor, game.Amount(Vigor)));
        Assert.Equal(RESULT.PAY_FAIL_RESOURCE, StartFight(FirstDungeon, 1));
        Assert.Equal(RESULT.PAY_FAIL_RESOURCE, ReportResult(FirstDungeon, 1, stars: 3).result);
        // The refused victory must not have been recorded, or node 2 would be open now.
        Assert.Equal(RESULT.FAIL_NOT_UNLOCK, StartFight(FirstDungeon, 2));

        // Checks the boundary: one vigor less than the price is refused, and the exact price is
        // enough.
        _player.Edit(game => game.Give(Vigor, FirstNodePrice - 1));
        Assert.Equal(RESULT.PAY_FAIL_RESOURCE, StartFight(FirstDungeon, 1));
        _player.Edit(game => game.Give(Vigor, 1));
        Assert.Equal(RESULT.RESULT_SUCCESS, StartFight(FirstDungeon, 1));
    }

    [Fact]
    public void Daily_attempts_at_the_last_node_of_a_dungeon_can_be_reset_once()
    {
        int lastNode = CampaignRules.GetNodes(_config, FirstDungeon).Count;
        _player.Edit(game => game.Give(Vigor, 100_000));
        // The stars are written directly, which opens the last node without using up one of its
        // daily attempts.
        CompleteDungeons(1);

        UseAllAttempts();
        SetPveDungeonNodeResetReply reset = ResetAttempts();
        Assert.Equal((RESULT.RESULT_SUCCESS, 3), (reset.result, reset.dayTimes));
        // A reset is refused while attempts are left, here the 3 that were just restored.
        Assert.Equal(RESULT.SCENE_FAIL_RESET_UNEMPTY, ResetAttempts().result);

        UseAllAttempts();
        // The attempts are used up again, so this refusal comes from the daily limit on resets.
        Assert.Equal(RESULT.SCENE_FAIL_RESET_TOPS, ResetAttempts().result);

        // A new day restores the attempts without a reset, so the full countdown works again.
        _player.Clock.Advance(TimeSpan.FromDays(1));
        UseAllAttempts();

        // Needs exactly 3 attempts at the start. The replies count down 2, 1, 0, and after that
        // both starting a fight and reporting a victory are refused.
        void UseAllAttempts()
        {
            for (int attemptsLeft = 2; attemptsLeft >= 0; attemptsLeft--)
                Assert.Equal(attemptsLeft, ReportResult(FirstDungeon, lastNode, stars: 3).dayTimes);
            Assert.Equal(RESULT.RESULT_FAIL_TIMES, StartFight(FirstDungeon, lastNode));
            Assert.Equal(RESULT.RESULT_FAIL_TIMES, ReportResult(FirstDungeon, lastNode, stars: 3).result);
        }

        SetPveDungeonNodeResetReply ResetAttempts()
        {
            var request = new SetPveDungeonNodeReset { dungeonId = FirstDungeon, nodeId = lastNode };
            return Send(new() { setPveDungeonNodeReset = request }).setPveDungeonNodeResetReply!;
        }
    }

    [Fact]
    public void Last_node_and_trials_are_still_available_after_completing_the_campaign()
    {
        NewSceneDungeonListConfig lastDungeon = CampaignRules.GetDungeons(_config).Last();
        int lastNode = CampaignRules.GetNodes(_config, lastDungeon.DungeonID).Count;
        // Take stops at the end of the list, so int.MaxValue completes all dungeons.
        CompleteDungeons(int.MaxValue);

        // With nothing left to unlock, the farthest node stays at the last existing one instead of
        // pointing past it.
        GetPveLastLogReply farthest = GetFarthestNode();
        Assert.Equal(
            (lastDungeon.ChapterID, lastDungeon.DungeonID, lastNode), (farthest.chapterId, farthest.dungeonId, farthest.nodeId));
        Assert.Equal(
            CampaignRules.GetChapters(_config).Count(),
            Send(new() { getPveChapter = new() }).getPveChapterReply!.chapterList.Count);
        Assert.NotEmpty(GetTrials());

        GetPveBattleRewardReply won = ReportResult(lastDungeon.DungeonID, lastNode, stars: 3);
        Assert.Equal((RESULT.RESULT_SUCCESS, Nothing), (won.result, won.unlockDungeonID));
    }

    [Fact]
    public void Daily_trial_advances_node_by_node()
    {
        _player.Edit(game => game.Give(Vigor, 100_000));
        DailyDungeon trial = GetTrials()[0];
        int nodeCount = _config.DailyRaidConfigs.Value![trial.dungeonType]![trial.dungeonID].Count;
        // A defeat gives 0 stars and doesn't advance the trial, so the loop below still begins at
        // node 1.
        Assert.Equal(0, ReportTrialResult(trial.dungeonType, stars: -1).star);
        // The report names no node, because the server tracks the current one. The list is
        // therefore requested again in each round to see how far the trial has moved.
        for (int node = 1; node <= nodeCount; node++)
        {
            Assert.Equal((node, PASS_STATUS.STATUS_UNPASS), (GetTrials()[0].nodeId, GetTrials()[0].isPass));
            Assert.Equal(3, ReportTrialResult(trial.dungeonType, stars: 3).star);
        }
        Assert.Equal(PASS_STATUS.STATUS_PASS, GetTrials()[0].isPass);
        Assert.Equal(RESULT.SCENE_FAIL_ISPASSED, ReportTrialResult(trial.dungeonType, stars: 3).result);

        // After one full cycle the trial opens again from node 1, even though it was passed.
        _player.Clock.Advance(GetTrialCycle(trial));
        Assert.Equal((1, PASS_STATUS.STATUS_UNPASS), (GetTrials()[0].nodeId, GetTrials()[0].isPass));
    }

    [Fact]
    public void Reopened_trial_is_harder_if_the_player_has_made_progress()
    {
        DailyDungeon trial = GetTrials()[0];
        ReportTrialResult(trial.dungeonType, stars: 3);
        CompleteDungeons(20);
        // Progress alone doesn't replace a trial that is already open; the harder one appears only
        // after the cycle has ended.
        Assert.Equal(trial.dungeonID, GetTrials()[0].dungeonID);

        _player.Clock.Advance(GetTrialCycle(trial));
        int oldPower = GetPower(trial);
        // The lower bound means strictly more than double: an old power of 100 requires at least
        // 201.
        Assert.InRange(GetPower(GetTrials()[0]), 2 * oldPower + 1, int.MaxValue);

        int GetPower(DailyDungeon dungeon) =>
            _config.DailyRaidConfigs.Value![dungeon.dungeonType]![dungeon.dungeonID][1].SuggestFighting;
    }

    [Fact]
    public void Campaign_lists_show_unlocked_nodes_and_stars()
    {
        _player.Edit(game => game.Give(Vigor, 100_000));
        int nodeCount = CampaignRules.GetNodes(_config, FirstDungeon).Count;
        // Holds the number of stars needed for chests 1 to 3, in the same order as the chests
        // array below.
        int[] starsForChests = [.. Enumerable.Range(1, 3).Select(chest => CampaignRules.GetStarsForChest(nodeCount, chest))];
        int stars = 0;
        for (int node = 1; node <= nodeCount; node++)
        {
            // In round n, n - 1 nodes have been won, so node n is the farthest and n nodes are
            // listed.
            Assert.Equal((FirstDungeon, node), (GetFarthestNode().dungeonId, GetFarthestNode().nodeId));
            Assert.Equal(node, GetNodes().Count);

            PveDungeon dungeon = GetFirstDungeon();
            Assert.Equal(stars, dungeon.star);
            RECEIVE_STATUS[] chests = [dungeon.rewardFirst, dungeon.rewardSecond, dungeon.rewardLast];
            // A chest is receivable as soon as the stars reach its threshold. No chest is opened
            // in this test, so none can have the status of a received one.
            Assert.Equal(
                starsForChests.Select(needed => stars >= needed),
                chests.Select(status => status == RECEIVE_STATUS.STATUS_RECEIVABLE));

            stars += ReportResult(FirstDungeon, node, stars: 3).star;
            Assert.Equal(RECEIVE_STATUS.STATUS_RECEIVABLE, GetNodes()[node - 1].isReward);
        }
    }

    [Fact]
    public void Star_chest_can_be_opened_once()
    {
        // Three stars at every node are enough for the last chest, which has the highest reward
        // ID, 3.
        CompleteDungeons(1);
        Assert.Equal(RESULT.RESULT_SUCCESS, OpenLastChest());
        Assert.Equal(RESULT.SCENE_FAIL_REWARD_RECEIVED, OpenLastChest());
        Assert.Equal(RECEIVE_STATUS.STATUS_RECEIVE, GetFirstDungeon().rewardLast);

        RESULT OpenLastChest()
        {
            var request = new GetPveStarReward { dungeonId = FirstDungeon, rewardId = 3 };
            return Send(new() { getPveStarReward = request }).getPveStarRewardReply!.result;
        }
    }

    [Fact]
    public void Reward_for_the_first_victory_at_a_node_can_be_claimed_once()
    {
        CompleteDungeons(1);
        Assert.Equal(RECEIVE_STATUS.STATUS_RECEIVABLE, GetNodes()[0].isReward);
        Assert.NotEmpty(ClaimReward().itemList!.item);
        Assert.Equal(RESULT.SCENE_FAIL_REWARD_RECEIVED, ClaimReward().result);
        Assert.Equal(RECEIVE_STATUS.STATUS_RECEIVE, GetNodes()[0].isReward);

        GetPveNodeRewardReply ClaimReward() =>
            Send(new() { getPveNodeReward = new() { dungeonId = FirstDungeon, nodeId = 1 } }).getPveNodeRewardReply!;
    }

    [Fact]
    public void Sweeping_requires_an_earlier_victory_with_three_stars()
    {
        _player.Edit(game => game.GiveItem(CampaignRules.SweepTicket, 5));
        // Two stars win the node but aren't enough for sweeping it.
        ReportResult(FirstDungeon, 1, stars: 2);
        Assert.Equal(RESULT.FAIL_NOT_UNLOCK, Sweep(1).result);

        // A worse result doesn't replace the best one.
        ReportResult(FirstDungeon, 1, stars: 3);
        ReportResult(FirstDungeon, 1, stars: 1);
        Assert.Equal(RESULT.RESULT_SUCCESS, Sweep(1).result);
    }

    [Fact]
    public void Sweeping_costs_vigor_and_a_ticket_for_each_fight()
    {
        _player.Edit(game =>
        {
            // Start at a high level, because leveling up would regenerate vigor.
            game.Save.User.level = 50;
            game.Give(Vigor, 100_000);
            game.GiveItem(CampaignRules.SweepTicket, 5);
            // Records node 1 as won with three stars, which sweeping requires, without fighting.
            game.GetDungeonProgress(FirstDungeon).Stars = [3];
        });
        int vigor = GetAmount(Vigor);
        // There are fewer than 50 tickets, so the whole sweep is refused and no vigor is taken.
        Assert.Equal(RESULT.PAY_FAIL_ITEM, Sweep(50).result);
        Assert.Equal(vigor, GetAmount(Vigor));

        int tickets = CountTickets();
        List<ItemManager> drops = Sweep(4).allItemList;
        Assert.Equal(4, drops.Count);
        Assert.Equal(vigor - 4 * FirstNodePrice, GetAmount(Vigor));
        // The fights can drop sweep tickets themselves, so these must be added to the expected
        // count: 5 tickets, 4 used and 1 found leave 2.
        int foundTickets = drops.SelectMany(fight => fight.item)
            .Where(item => item.configId == CampaignRules.SweepTicket)
            .Sum(item => item.count);
        Assert.Equal(tickets - 4 + foundTickets, CountTickets());

        int CountTickets() => _player.Get(game => game.GetItemCount(CampaignRules.SweepTicket));
    }

    private ServerMessage Send(ClientMessage request) => _player.Send(request);

    private int GetAmount(CURRENCY_TYPE currency) => _player.Get(game => game.Amount(currency));

    /// <summary>Completes the first dungeons with all stars.</summary>
    private void CompleteDungeons(int count) => _player.Edit(game =>
    {
        // Writes the stars straight into the saved progress. No fight is reported, so this costs
        // no vigor and leaves the rewards unclaimed.
        foreach (NewSceneDungeonListConfig dungeon in CampaignRules.GetDungeons(_config).Take(count))
        {
            int nodeCount = CampaignRules.GetNodes(_config, dungeon.DungeonID).Count;
            game.GetDungeonProgress(dungeon.DungeonID).Stars = [.. Enumerable.Repeat(3, nodeCount)];
        }
    });

    /// <summary>
    /// Asks for a battle seed, which checks whether the fight may begin. Vigor is only taken when a
    /// victory is reported.
    /// </summary>
    private RESULT StartFight(int dungeon, int node) =>
        Send(new() { getBattleSeed = new() { dungeonId = dungeon, nodeId = node } }).getBattleSeedReply!.result;

    private GetPveBattleRewardReply ReportResult(int dungeon, int node, int stars)
    {
        var request = new GetPveBattleReward { dungeonId = dungeon, nodeId = node, star = stars };
        return Send(new() { getPveBattleReward = request }).getPveBattleRewardReply!;
    }

    private GetPveFastRewardReply Sweep(int times)
    {
        var request = new GetPveFastReward { dungeonId = FirstDungeon, nodeId = 1, times = times };
        return Send(new() { getPveFastReward = request }).getPveFastRewardReply!;
    }

    private GetPveLastLogReply GetFarthestNode() => Send(new() { getPveLastLog = new() }).getPveLastLogReply!;

    private PveDungeon GetFirstDungeon()
    {
        // Relies on the first dungeon being the first entry in the list of its own chapter.
        var request = new GetPveDungeon { chapterId = FirstDungeonConfig.ChapterID };
        return Send(new() { getPveDungeon = request }).getPveDungeonReply!.dungeonList[0];
    }

    /// <summary>Returns the unlocked nodes of the first dungeon.</summary>
    private List<PveNode> GetNodes() =>
        Send(new() { getPveDungeonNode = new() { dungeonId = FirstDungeon } }).getPveDungeonNodeReply!.nodeList;

    private List<DailyDungeon> GetTrials() => Send(new() { getDailyDungeon = new() }).getDailyDungeonReply!.dungeonList;

    private GetDailyBattleRewardReply ReportTrialResult(int type, int stars) =>
        Send(new() { getDailyBattleReward = new() { dungeonType = type, star = stars } }).getDailyBattleRewardReply!;

    /// <summary>Returns the time between two openings of a trial.</summary>
    private TimeSpan GetTrialCycle(DailyDungeon trial) =>
        TimeSpan.FromSeconds(_config.DailyRaidRefreshConfigs.Value![trial.dungeonType]!.RefreshCycle);
}
