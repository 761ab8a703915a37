using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class CampaignRulesTests : IDisposable
{
    private const CURRENCY_TYPE Vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;

    private readonly ServerGame _player = new();
    private readonly ConfigDataMgr _config = new();

    private int FirstDungeon => CampaignRules.GetDungeons(_config).First().DungeonID;

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Victory_costs_vigor_and_unlocks_the_next_node()
    {
        int vigor = GetAmount(Vigor), price = CampaignRules.GetVigorCost(CampaignRules.GetNodes(_config, FirstDungeon)[1]);
        Assert.Equal(RESULT.FAIL_NOT_UNLOCK, StartFight(FirstDungeon, 2));
        Assert.Equal(RESULT.RESULT_SUCCESS, StartFight(FirstDungeon, 1));

        GetPveBattleRewardReply lost = ReportResult(FirstDungeon, 1, star: -1);
        Assert.Equal((RESULT.RESULT_SUCCESS, 0, vigor), (lost.result, lost.star, GetAmount(Vigor)));
        Assert.Equal(RESULT.FAIL_NOT_UNLOCK, StartFight(FirstDungeon, 2));

        GetPveBattleRewardReply won = ReportResult(FirstDungeon, 1, star: 99);
        Assert.Equal((3, vigor - price), (won.star, GetAmount(Vigor)));
        Assert.Equal((-1, -1, 2), (won.unlockChapterID, won.unlockDungeonID, won.unlockNodeID));
        Assert.Equal(RESULT.RESULT_SUCCESS, StartFight(FirstDungeon, 2));
        Assert.Equal(-1, ReportResult(FirstDungeon, 1, star: 1).unlockNodeID);
    }

    [Fact]
    public void Last_node_of_a_dungeon_unlocks_the_next_dungeon_and_chapter()
    {
        _player.Edit(game => game.Give(Vigor, 100_000));
        List<NewSceneDungeonListConfig> path = [.. CampaignRules.GetDungeons(_config)];
        int dungeons = path.FindIndex(dungeon => dungeon.ChapterID != path[0].ChapterID);
        for (int i = 0; i < dungeons; i++)
        {
            int nodes = CampaignRules.GetNodes(_config, path[i].DungeonID).Count;
            for (int node = 1; node < nodes; node++) Assert.Equal(-1, ReportResult(path[i].DungeonID, node, star: 2).unlockDungeonID);
            GetPveBattleRewardReply last = ReportResult(path[i].DungeonID, nodes, star: 1);
            Assert.Equal(path[i + 1].DungeonID, last.unlockDungeonID);
            Assert.Equal(i == dungeons - 1 ? path[i + 1].ChapterID : -1, last.unlockChapterID);
        }
    }

    [Fact]
    public void Fights_require_vigor()
    {
        _player.Edit(game => game.Pay(Vigor, game.Amount(Vigor)));
        Assert.Equal(RESULT.PAY_FAIL_RESOURCE, StartFight(FirstDungeon, 1));
        Assert.Equal(RESULT.PAY_FAIL_RESOURCE, ReportResult(FirstDungeon, 1, star: 3).result);
        Assert.Equal(RESULT.FAIL_NOT_UNLOCK, StartFight(FirstDungeon, 2));

        int price = CampaignRules.GetVigorCost(CampaignRules.GetNodes(_config, FirstDungeon)[1]);
        _player.Edit(game => game.Give(Vigor, price - 1));
        Assert.Equal(RESULT.PAY_FAIL_RESOURCE, StartFight(FirstDungeon, 1));
        _player.Edit(game => game.Give(Vigor, 1));
        Assert.Equal(RESULT.RESULT_SUCCESS, StartFight(FirstDungeon, 1));
    }

    [Fact]
    public void Last_node_of_a_dungeon_has_daily_attempts_that_can_be_reset_once()
    {
        int last = CampaignRules.GetNodes(_config, FirstDungeon).Count;
        _player.Edit(game =>
        {
            game.Give(Vigor, 100_000);
            game.GetDungeonProgress(FirstDungeon).Stars = [.. Enumerable.Repeat(3, last)];
        });
        Assert.Equal([2, 1, 0], FightOn());
        Assert.Equal((RESULT.RESULT_SUCCESS, 3), Reset());
        Assert.Equal((RESULT.SCENE_FAIL_RESET_UNEMPTY, 0), Reset());
        Assert.Equal([2, 1, 0], FightOn());
        Assert.Equal((RESULT.SCENE_FAIL_RESET_TOPS, 0), Reset());
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal([2, 1, 0], FightOn());

        int[] FightOn()
        {
            int[] left = [.. Enumerable.Range(0, 3).Select(_ => ReportResult(FirstDungeon, last, star: 3).dayTimes)];
            Assert.Equal(RESULT.RESULT_FAIL_TIMES, StartFight(FirstDungeon, last));
            Assert.Equal(RESULT.RESULT_FAIL_TIMES, ReportResult(FirstDungeon, last, star: 3).result);
            return left;
        }

        (RESULT, int) Reset()
        {
            var again = new SetPveDungeonNodeReset { dungeonId = FirstDungeon, nodeId = last };
            SetPveDungeonNodeResetReply reply = Send(new() { setPveDungeonNodeReset = again }).setPveDungeonNodeResetReply!;
            return (reply.result, reply.dayTimes);
        }
    }

    [Fact]
    public void Completed_campaign_still_has_a_last_node_and_trials()
    {
        NewSceneDungeonListConfig end = CampaignRules.GetDungeons(_config).Last();
        int nodes = CampaignRules.GetNodes(_config, end.DungeonID).Count;
        _player.Edit(game =>
        {
            foreach (int dungeon in CampaignRules.GetDungeons(_config).Select(dungeon => dungeon.DungeonID))
                game.GetDungeonProgress(dungeon).Stars = [.. CampaignRules.GetNodes(_config, dungeon).Select(_ => 3)];
        });
        GetPveLastLogReply last = Send(new() { getPveLastLog = new() }).getPveLastLogReply!;
        Assert.Equal((end.ChapterID, end.DungeonID, nodes), (last.chapterId, last.dungeonId, last.nodeId));
        Assert.Equal(
            CampaignRules.GetChapters(_config).Count(),
            Send(new() { getPveChapter = new() }).getPveChapterReply!.chapterList.Count);
        Assert.NotEmpty(GetTrials());
        GetPveBattleRewardReply won = ReportResult(end.DungeonID, nodes, star: 3);
        Assert.Equal((RESULT.RESULT_SUCCESS, -1), (won.result, won.unlockDungeonID));
    }

    [Fact]
    public void Daily_trial_advances_node_by_node_and_restarts_when_it_opens_again()
    {
        _player.Edit(game => game.Give(Vigor, 100_000));
        DailyDungeon copy = GetTrials()[0];
        int nodes = _config.DailyRaidConfigs.Value![copy.dungeonType]![copy.dungeonID].Count;
        Assert.Equal(0, ReportTrialResult(copy.dungeonType, star: -1).star);
        for (int node = 1; node <= nodes; node++)
        {
            Assert.Equal((node, PASS_STATUS.STATUS_UNPASS), (GetTrials()[0].nodeId, GetTrials()[0].isPass));
            Assert.Equal(3, ReportTrialResult(copy.dungeonType, star: 3).star);
        }
        Assert.Equal(PASS_STATUS.STATUS_PASS, GetTrials()[0].isPass);
        Assert.Equal(RESULT.SCENE_FAIL_ISPASSED, ReportTrialResult(copy.dungeonType, star: 3).result);

        // Players who have made progress get a stronger trial the next time.
        _player.Edit(game =>
        {
            foreach (int dungeon in CampaignRules.GetDungeons(_config).Take(20).Select(dungeon => dungeon.DungeonID))
                game.GetDungeonProgress(dungeon).Stars = [.. CampaignRules.GetNodes(_config, dungeon).Select(_ => 3)];
        });
        Assert.Equal(copy.dungeonID, GetTrials()[0].dungeonID);
        _player.Clock.Advance(TimeSpan.FromSeconds(_config.DailyRaidRefreshConfigs.Value![copy.dungeonType]!.RefreshCycle));
        DailyDungeon next = GetTrials()[0];
        Assert.Equal((1, PASS_STATUS.STATUS_UNPASS), (next.nodeId, next.isPass));
        Assert.True(PowerOf(next) > 2 * PowerOf(copy));

        int PowerOf(DailyDungeon dungeon) =>
            _config.DailyRaidConfigs.Value![dungeon.dungeonType]![dungeon.dungeonID][1].SuggestFighting;
    }

    [Fact]
    public void Lists_show_unlocked_nodes_and_claimable_rewards()
    {
        _player.Edit(game => game.Give(Vigor, 100_000));
        int nodes = CampaignRules.GetNodes(_config, FirstDungeon).Count;
        int[] marks = [.. Enumerable.Range(1, 3).Select(chest => CampaignRules.GetStarsForChest(nodes, chest))];
        for (int node = 1, stars = 0; node <= nodes; node++)
        {
            GetPveLastLogReply last = Send(new() { getPveLastLog = new() }).getPveLastLogReply!;
            Assert.Equal((FirstDungeon, node), (last.dungeonId, last.nodeId));
            Assert.Equal(node, Nodes().Count);
            PveDungeon dungeon = Dungeon();
            Assert.Equal(stars, dungeon.star);
            RECEIVE_STATUS[] chests = [dungeon.rewardFirst, dungeon.rewardSecond, dungeon.rewardLast];
            Assert.Equal(marks.Select(mark => stars >= mark), chests.Select(chest => chest == RECEIVE_STATUS.STATUS_RECEIVABLE));
            stars += ReportResult(FirstDungeon, node, star: 3).star;
            Assert.Equal(RECEIVE_STATUS.STATUS_RECEIVABLE, Nodes()[node - 1].isReward);
        }

        Assert.Equal(RESULT.RESULT_SUCCESS, Chest(3));
        Assert.Equal(RESULT.SCENE_FAIL_REWARD_RECEIVED, Chest(3));
        Assert.Equal(RECEIVE_STATUS.STATUS_RECEIVE, Dungeon().rewardLast);

        Assert.Equal(RECEIVE_STATUS.STATUS_RECEIVABLE, Nodes()[0].isReward);
        Assert.NotEmpty(ClaimNodeReward(FirstDungeon, 1).itemList!.item);
        Assert.Equal(RESULT.SCENE_FAIL_REWARD_RECEIVED, ClaimNodeReward(FirstDungeon, 1).result);
        Assert.Equal(RECEIVE_STATUS.STATUS_RECEIVE, Nodes()[0].isReward);

        RESULT Chest(int chest) => Send(new()
        {
            getPveStarReward = new() { dungeonId = FirstDungeon, rewardId = chest },
        }).getPveStarRewardReply!.result;

        PveDungeon Dungeon() => Send(new()
        {
            getPveDungeon = new() { chapterId = CampaignRules.GetDungeons(_config).First().ChapterID },
        }).getPveDungeonReply!.dungeonList[0];

        List<PveNode> Nodes() =>
            Send(new() { getPveDungeonNode = new() { dungeonId = FirstDungeon } }).getPveDungeonNodeReply!.nodeList;
    }

    [Fact]
    public void Sweeping_requires_three_stars_and_a_ticket_for_each_fight()
    {
        _player.Edit(game =>
        {
            // Leveling up would regenerate vigor.
            game.Save.User.level = 50;
            game.Give(Vigor, 100_000);
            game.GiveItem(CampaignRules.SweepTicket, 5);
        });
        ReportResult(FirstDungeon, 1, star: 2);
        Assert.Equal(RESULT.FAIL_NOT_UNLOCK, Sweep(FirstDungeon, 1, 1).result);
        ReportResult(FirstDungeon, 1, star: 3);
        // A worse result doesn't replace the best one.
        ReportResult(FirstDungeon, 1, star: 1);
        int vigor = GetAmount(Vigor), price = CampaignRules.GetVigorCost(CampaignRules.GetNodes(_config, FirstDungeon)[1]);
        Assert.Equal(RESULT.PAY_FAIL_ITEM, Sweep(FirstDungeon, 1, 50).result);
        Assert.Equal(vigor, GetAmount(Vigor));

        int tickets = Tickets();
        List<ItemManager> spoils = Sweep(FirstDungeon, 1, 4).allItemList;
        Assert.Equal((4, vigor - 4 * price), (spoils.Count, GetAmount(Vigor)));
        IEnumerable<Item> found = spoils.SelectMany(each => each.item).Where(item => item.configId == CampaignRules.SweepTicket);
        Assert.Equal(tickets - 4 + found.Sum(item => item.count), Tickets());

        int Tickets() => _player.Get(game => game.ItemCount(CampaignRules.SweepTicket));
    }

    private ServerMessage Send(ClientMessage request) => _player.Send(request);

    private GetPveNodeRewardReply ClaimNodeReward(int dungeon, int node) =>
        Send(new() { getPveNodeReward = new() { dungeonId = dungeon, nodeId = node } }).getPveNodeRewardReply!;

    private GetPveFastRewardReply Sweep(int dungeon, int node, int times) => Send(new()
    {
        getPveFastReward = new() { dungeonId = dungeon, nodeId = node, times = times },
    }).getPveFastRewardReply!;

    private int GetAmount(CURRENCY_TYPE currency) => _player.Get(game => game.Amount(currency));

    private RESULT StartFight(int dungeon, int node) =>
        Send(new() { getBattleSeed = new() { dungeonId = dungeon, nodeId = node } }).getBattleSeedReply!.result;

    private GetPveBattleRewardReply ReportResult(int dungeon, int node, int star) => Send(new()
    {
        getPveBattleReward = new() { dungeonId = dungeon, nodeId = node, star = star },
    }).getPveBattleRewardReply!;

    private List<DailyDungeon> GetTrials() =>
        _player.Send(new ClientMessage { getDailyDungeon = new() }).getDailyDungeonReply!.dungeonList;

    private GetDailyBattleRewardReply ReportTrialResult(int type, int star) => _player.Send(
        new ClientMessage { getDailyBattleReward = new() { dungeonType = type, star = star } }).getDailyBattleRewardReply!;
}
