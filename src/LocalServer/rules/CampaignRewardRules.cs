using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Rewards for stars and for first victories, sweeps, and additional attempts.</summary>
internal static class CampaignRewardRules
{
    private const int StarsToSweep = 3, MaxSweeps = 100;

    public static void Register(RuleBook rules)
    {
        rules.On<GetPveStarReward, GetPveStarRewardReply>(OpenChest);
        rules.On<GetPveNodeReward, GetPveNodeRewardReply>(ClaimNodeReward);
        rules.On<GetPveFastReward, GetPveFastRewardReply>(Sweep);
        rules.On<SetPveDungeonNodeReset, SetPveDungeonNodeResetReply>(ResetAttempts);
    }

    private static GetPveStarRewardReply OpenChest(GameSession game, GetPveStarReward request)
    {
        if (CampaignRules.FindDungeon(game.Config, request.dungeonId) is not { } dungeon || request.rewardId is < 1 or > 3)
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        switch (game.GetChestStatus(request.dungeonId, request.rewardId))
        {
            case RECEIVE_STATUS.STATUS_RECEIVE: return new() { result = RESULT.SCENE_FAIL_REWARD_RECEIVED };
            case RECEIVE_STATUS.STATUS_UNRECEIVE: return new() { result = RESULT.SCENE_FAIL_REWARD_CONDITION };
        }
        game.GetDungeonProgress(request.dungeonId).Chests.Add(request.rewardId);
        var reply = new GetPveStarRewardReply { result = RESULT.RESULT_SUCCESS, itemList = new() };
        int content = CampaignRules.GetStarChestId(dungeon, request.rewardId);
        reply.itemList.item.AddRange(
            game.Give(game.Config.GetChestOutputByItemID(content).Values.Select(row => CityUtil.GetFirstIntInt(row.ItemID))));
        return reply;
    }

    private static GetPveNodeRewardReply ClaimNodeReward(GameSession game, GetPveNodeReward request)
    {
        if (game.FindUnlockedNode(request.dungeonId, request.nodeId) is not { } node)
            return new() { result = RESULT.FAIL_NOT_UNLOCK };
        switch (game.GetFirstVictoryStatus(node))
        {
            case RECEIVE_STATUS.STATUS_RECEIVE: return new() { result = RESULT.SCENE_FAIL_REWARD_RECEIVED };
            case RECEIVE_STATUS.STATUS_UNRECEIVE: return new() { result = RESULT.SCENE_FAIL_REWARD_CONDITION };
        }
        game.GetDungeonProgress(node.DungeonID).Awards.Add(node.Node);
        var reply = new GetPveNodeRewardReply
        {
            result = RESULT.RESULT_SUCCESS, itemList = new(), chapterID = request.chapterId, dungeonID = request.dungeonId,
            nodeID = request.nodeId, receiveStatus = RECEIVE_STATUS.STATUS_RECEIVE,
        };
        reply.itemList.item.AddRange(game.Give(CityUtil.GetIntInt(node.FirstAward)));
        return reply;
    }

    /// <summary>Wins a node several times without a fight. This requires an earlier victory with all stars.</summary>
    private static GetPveFastRewardReply Sweep(GameSession game, GetPveFastReward request)
    {
        if (game.FindUnlockedNode(request.dungeonId, request.nodeId) is not { } node
            || game.GetNodeStars(node.DungeonID, node.Node) < StarsToSweep) return new() { result = RESULT.FAIL_NOT_UNLOCK };
        if (request.times is < 1 or > MaxSweeps) return new() { result = RESULT.RESULT_FAIL_PARAM };
        if (game.PayForFights(node, request.times) is not RESULT.RESULT_SUCCESS and var refusal)
            return new() { result = refusal };
        if (game.Save.SweepCardUntil <= game.Now && !game.RemoveItem(CampaignRules.SweepTicket, request.times))
            return new() { result = RESULT.PAY_FAIL_ITEM };

        var reply = new GetPveFastRewardReply { result = RESULT.RESULT_SUCCESS, dayTimes = game.GetAttemptsLeft(node) };
        for (int i = 0; i < request.times; i++)
        {
            ILookup<bool, Item> drops = game.GiveDrops(node).ToLookup(item => game.IsCurrency(item.configId));
            var (items, currencies) = (new ItemManager(), new CurrencyManager());
            items.item.AddRange(drops[false]);
            currencies.currency.AddRange(
                drops[true].Select(item => new Currency { type = (CURRENCY_TYPE)item.configId, num = item.count }));
            reply.allItemList.Add(items);
            reply.allCurrencyList.Add(currencies);
        }
        game.Report(PlayerEvent.Swept, node.DungeonID, request.times);
        return reply;
    }

    private static SetPveDungeonNodeResetReply ResetAttempts(GameSession game, SetPveDungeonNodeReset request)
    {
        if (game.FindUnlockedNode(request.dungeonId, request.nodeId) is not { Time: > 0 } node)
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        if (game.GetAttemptsLeft(node) > 0) return new() { result = RESULT.SCENE_FAIL_RESET_UNEMPTY };
        int times = game.GetDailyCount(GameSession.GetResetsKey(node));
        if (times >= (game.Vip?.DungeonResetTime ?? 0)) return new() { result = RESULT.SCENE_FAIL_RESET_TOPS };
        if (!game.Pay([CampaignRules.GetResetPrice(game.Config)])) return new() { result = RESULT.PAY_FAIL_COST };
        game.AddToDailyCount(GameSession.GetResetsKey(node));
        return new()
        {
            result = RESULT.RESULT_SUCCESS, chapterId = request.chapterId, dungeonId = request.dungeonId, nodeId = request.nodeId,
            dayTimes = game.GetAttemptsLeft(node),
        };
    }
}
