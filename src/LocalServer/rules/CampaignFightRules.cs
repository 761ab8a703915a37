using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Starts campaign fights and gives their rewards.</summary>
internal static class CampaignFightRules
{
    private const int MaxStars = 3;

    public static void Register(RuleBook rules)
    {
        rules.On<GetBattleSeed, GetBattleSeedReply>(StartFight);
        rules.On<GetPveBattleReward, GetPveBattleRewardReply>(ApplyResult);
        rules.On<GetPveBattleRewardforNew, GetPveBattleRewardforNewReply>(RewardTutorialFight);
    }

    /// <summary>Lets the player start a fight if they can pay for it. Only a victory actually costs something.</summary>
    private static GetBattleSeedReply StartFight(GameSession game, GetBattleSeed request)
    {
        if (game.FindUnlockedNode(request.dungeonId, request.nodeId) is not { } node)
            return new() { result = RESULT.FAIL_NOT_UNLOCK };
        if (node.Time > 0 && game.GetAttemptsLeft(node) == 0) return new() { result = RESULT.RESULT_FAIL_TIMES };
        if (game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR) < CampaignRules.GetVigorCost(node))
            return new() { result = RESULT.PAY_FAIL_RESOURCE };
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            seed = game.Random.Next(1, int.MaxValue),
            warId = game.NewId(),
            chapterId = request.chapterId,
            dungeonId = request.dungeonId,
            nodeId = request.nodeId,
        };
    }

    private static GetPveBattleRewardReply ApplyResult(GameSession game, GetPveBattleReward request)
    {
        if (game.FindUnlockedNode(request.dungeonId, request.nodeId) is not { } node)
            return new() { result = RESULT.FAIL_NOT_UNLOCK };
        var reply = new GetPveBattleRewardReply
        {
            result = RESULT.RESULT_SUCCESS, star = Math.Clamp(request.star, 0, MaxStars), dayTimes = game.GetAttemptsLeft(node),
        };
        if (reply.star == 0) return reply;
        if (game.PayForFights(node, 1) is not RESULT.RESULT_SUCCESS and var refusal) return new() { result = refusal };

        reply.dayTimes = game.GetAttemptsLeft(node);
        reply.itemList = new();
        reply.itemList.item.AddRange(game.GiveDrops(node));
        List<int> stars = game.GetDungeonProgress(node.DungeonID).Stars;
        if (node.Node <= stars.Count)
        {
            stars[node.Node - 1] = Math.Max(stars[node.Node - 1], reply.star);
        }
        else
        {
            List<NewSceneDungeonListConfig> before = game.GetUnlockedDungeons();
            stars.Add(reply.star);
            AddUnlocked(game, node, before, reply);
        }
        game.Report(PlayerEvent.NodeWon, node.DungeonID, node.Node);
        return reply;
    }

    /// <summary>Adds what has been unlocked by the first victory at a node to the reply.</summary>
    private static void AddUnlocked(
        GameSession game, NewSceneNodeListConfig node, List<NewSceneDungeonListConfig> before, GetPveBattleRewardReply reply)
    {
        if (CampaignRules.GetNodes(game.Config, node.DungeonID).ContainsKey(node.Node + 1)) reply.unlockNodeID = node.Node + 1;
        List<NewSceneDungeonListConfig> open = game.GetUnlockedDungeons();
        if (open.Count == before.Count) return;
        reply.unlockDungeonID = open[^1].DungeonID;
        reply.unlockNodeID = 1;
        if (open[^1].ChapterID != before[^1].ChapterID) reply.unlockChapterID = open[^1].ChapterID;
    }

    /// <summary>Gives the reward of a tutorial fight, which costs and unlocks nothing.</summary>
    private static GetPveBattleRewardforNewReply RewardTutorialFight(GameSession game, GetPveBattleRewardforNew request)
    {
        if (CampaignRules.GetNodes(game.Config, request.dungeonId).GetValueOrDefault(request.nodeId) is not { } node)
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        var reply = new GetPveBattleRewardforNewReply
        {
            result = RESULT.RESULT_SUCCESS, star = Math.Clamp(request.star, 0, MaxStars), itemList = new(),
        };
        if (reply.star > 0) reply.itemList.item.AddRange(game.GiveDrops(node));
        return reply;
    }
}
