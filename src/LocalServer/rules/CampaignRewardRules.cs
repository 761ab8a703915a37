/*
 * Handles the campaign requests that pay out or cost something apart from a fight: star chests,
 * first victory rewards, sweeps and new attempts. Each handler first checks the request against
 * the player's progress, then records the claim or takes the payment, and only then gives items or
 * builds the reply. Claims are kept in the dungeon's progress, while fights and resets are daily
 * counts whose keys and arithmetic are shared with GameSession.GetAttemptsLeft. Some refusals come
 * after the state has changed and rely on a failed request being undone.
 */
using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Gives the campaign's rewards for stars and first victories, and handles sweeps and additional attempts.</summary>
internal static class CampaignRewardRules
{
    private const int ChestsPerDungeon = 3;
    private const int StarsToSweep = 3;
    private const int MaxSweeps = 100;

    public static void Register(RuleBook rules)
    {
        rules.On<GetPveStarReward, GetPveStarRewardReply>(OpenDungeonChest);
        rules.On<GetPveNodeReward, GetPveNodeRewardReply>(ClaimNodeReward);
        rules.On<GetPveFastReward, GetPveFastRewardReply>(SweepNode);
        rules.On<SetPveDungeonNodeReset, SetPveDungeonNodeResetReply>(BuyNewNodeAttempts);
    }

    /// <summary>Opens one of the chests that a dungeon has for players with enough stars.</summary>
    private static GetPveStarRewardReply OpenDungeonChest(GameSession game, GetPveStarReward request)
    {
        NewSceneDungeonListConfig? dungeon = CampaignRules.FindDungeon(game.Config, request.dungeonId);
        if (dungeon == null || request.rewardId is < 1 or > ChestsPerDungeon) return new() { result = RESULT.RESULT_FAIL_PARAM };

        // Refuses both a chest that was opened before and one for which the dungeon's stars don't
        // suffice yet.
        RESULT result = CheckRewardStatus(game.GetChestStatus(request.dungeonId, request.rewardId));
        if (result != RESULT.RESULT_SUCCESS) return new() { result = result };

        // GetChestStatus looks in this set, so a second request for the same chest is refused.
        game.GetDungeonProgress(request.dungeonId).Chests.Add(request.rewardId);
        int chestId = CampaignRules.GetStarChestId(dungeon, request.rewardId);
        IEnumerable<IntInt> contents =
            game.Config.GetChestOutputByItemID(chestId).Values.Select(row => CityUtil.GetFirstIntInt(row.ItemID));
        var reply = new GetPveStarRewardReply { result = RESULT.RESULT_SUCCESS, itemList = new() };
        reply.itemList.item.AddRange(game.Give(contents));
        return reply;
    }

    /// <summary>Gives the reward for the first victory at a node.</summary>
    private static GetPveNodeRewardReply ClaimNodeReward(GameSession game, GetPveNodeReward request)
    {
        NewSceneNodeListConfig? node = game.FindUnlockedNode(request.dungeonId, request.nodeId);
        if (node == null) return new() { result = RESULT.FAIL_NOT_UNLOCK };

        // An unlocked node isn't necessarily won. With 4 nodes won, node 5 passes the check above
        // but is refused here.
        RESULT result = CheckRewardStatus(game.GetFirstVictoryStatus(node));
        if (result != RESULT.RESULT_SUCCESS) return new() { result = result };

        game.GetDungeonProgress(node.DungeonID).Awards.Add(node.Node);
        var reply = new GetPveNodeRewardReply
        {
            result = RESULT.RESULT_SUCCESS,
            itemList = new(),
            chapterID = request.chapterId,
            dungeonID = request.dungeonId,
            nodeID = request.nodeId,
            receiveStatus = RECEIVE_STATUS.STATUS_RECEIVE,
        };
        reply.itemList.item.AddRange(game.Give(CityUtil.GetIntInt(node.FirstAward)));
        return reply;
    }

    /// <summary>Checks whether a reward with this status can be claimed.</summary>
    private static RESULT CheckRewardStatus(RECEIVE_STATUS status) => status switch
    {
        RECEIVE_STATUS.STATUS_RECEIVE => RESULT.SCENE_FAIL_REWARD_RECEIVED,
        RECEIVE_STATUS.STATUS_UNRECEIVE => RESULT.SCENE_FAIL_REWARD_CONDITION,
        _ => RESULT.RESULT_SUCCESS,
    };

    /// <summary>Wins a node several times without a fight. This requires an earlier victory with all stars.</summary>
    private static GetPveFastRewardReply SweepNode(GameSession game, GetPveFastReward request)
    {
        NewSceneNodeListConfig? node = game.FindUnlockedNode(request.dungeonId, request.nodeId);
        // A node that is unlocked but not won yet has 0 stars, so it is refused here as well.
        if (node == null || game.GetNodeStars(node.DungeonID, node.Node) < StarsToSweep)
            return new() { result = RESULT.FAIL_NOT_UNLOCK };
        // PayForFights multiplies the price by this number, so it must be positive. The upper
        // limit also bounds the loop that gives the drops.
        if (request.times is < 1 or > MaxSweeps) return new() { result = RESULT.RESULT_FAIL_PARAM };

        // The sweep is paid as a whole: with 3 attempts left, a request for 5 is refused instead
        // of being cut to 3.
        RESULT payment = game.PayForFights(node, request.times);
        if (payment != RESULT.RESULT_SUCCESS) return new() { result = payment };

        // The card no longer counts in the very second at which it ends.
        bool needsTickets = game.Save.SweepCardUntil <= game.Now;
        if (needsTickets)
        {
            // If there aren't enough tickets, refusing the request also refunds the price of the fights.
            bool isPaid = game.RemoveItem(CampaignRules.SweepTicket, request.times);
            if (!isPaid) return new() { result = RESULT.PAY_FAIL_ITEM };
        }

        var reply = new GetPveFastRewardReply { result = RESULT.RESULT_SUCCESS, dayTimes = game.GetAttemptsLeft(node) };
        // Drops are rolled separately for each fight, and each fight gets its own entry in the
        // reply.
        for (int i = 0; i < request.times; i++) AddDropsToReply(game, game.GiveDrops(node), reply);
        game.Report(PlayerEvent.Swept, node.DungeonID, request.times);
        return reply;
    }

    /// <summary>Adds the drops of one fight to the reply, which lists currencies and other items separately.</summary>
    private static void AddDropsToReply(GameSession game, List<Item> drops, GetPveFastRewardReply reply)
    {
        var items = new ItemManager();
        var currencies = new CurrencyManager();
        foreach (Item drop in drops)
        {
            // A currency's item ID is also its CURRENCY_TYPE value, which is why the cast works.
            if (game.IsCurrency(drop.configId))
                currencies.currency.Add(new Currency { type = (CURRENCY_TYPE)drop.configId, num = drop.count });
            else
                items.item.Add(drop);
        }
        // Both lists get an entry even if it's empty, so the same index refers to the same fight
        // in both.
        reply.allItemList.Add(items);
        reply.allCurrencyList.Add(currencies);
    }

    /// <summary>Buys new attempts at a campaign node after the player has used up those for today.</summary>
    private static SetPveDungeonNodeResetReply BuyNewNodeAttempts(GameSession game, SetPveDungeonNodeReset request)
    {
        NewSceneNodeListConfig? node = game.FindUnlockedNode(request.dungeonId, request.nodeId);
        if (node == null) return new() { result = RESULT.RESULT_FAIL_PARAM };

        bool isLimited = node.Time > 0;
        // GetAttemptsLeft returns 0 for unlimited nodes too, so without this check they would look
        // used up and the player could pay for nothing.
        if (!isLimited) return new() { result = RESULT.RESULT_FAIL_PARAM };
        if (game.GetAttemptsLeft(node) > 0) return new() { result = RESULT.SCENE_FAIL_RESET_UNEMPTY };

        string resetsKey = GameSession.GetResetsKey(node);
        // Without a VIP row the limit is 0, so no reset can be bought.
        int maxResets = game.Vip?.DungeonResetTime ?? 0;
        if (game.GetDailyCount(resetsKey) >= maxResets) return new() { result = RESULT.SCENE_FAIL_RESET_TOPS };

        bool isPaid = game.Pay([CampaignRules.GetResetPrice(game.Config)]);
        if (!isPaid) return new() { result = RESULT.PAY_FAIL_COST };

        // A reset raises the day's total instead of clearing the fights. With a limit of 3 and 3
        // fights done, the first reset leaves 3 * 2 - 3 = 3 attempts. It must be counted before
        // the reply reads the attempts left.
        game.AddToDailyCount(resetsKey);
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            chapterId = request.chapterId,
            dungeonId = request.dungeonId,
            nodeId = request.nodeId,
            dayTimes = game.GetAttemptsLeft(node),
        };
    }
}
