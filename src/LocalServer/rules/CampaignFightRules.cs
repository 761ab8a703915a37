using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Starts campaign fights and gives the rewards for them.</summary>
internal static class CampaignFightRules
{
    private const int MaxStars = 3;

    public static void Register(RuleBook rules)
    {
        rules.On<GetBattleSeed, GetBattleSeedReply>(StartCampaignFight);
        rules.On<GetPveBattleReward, GetPveBattleRewardReply>(ApplyCampaignFightResult);
        rules.On<GetPveBattleRewardforNew, GetPveBattleRewardforNewReply>(RewardTutorialFight);
    }

    /// <summary>Starts a fight if the player has enough vigor for it. The vigor is only spent after a victory.</summary>
    private static GetBattleSeedReply StartCampaignFight(GameSession game, GetBattleSeed request)
    {
        NewSceneNodeListConfig? node = game.FindUnlockedNode(request.dungeonId, request.nodeId);
        if (node == null) return new() { result = RESULT.FAIL_NOT_UNLOCK };

        bool isLimited = node.Time > 0;
        if (isLimited && game.GetAttemptsLeft(node) == 0) return new() { result = RESULT.RESULT_FAIL_TIMES };

        int vigor = game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR);
        if (vigor < CampaignRules.GetVigorCost(node)) return new() { result = RESULT.PAY_FAIL_RESOURCE };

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

    /// <summary>Gives the rewards for a fight and unlocks what comes next. A result without stars is a defeat.</summary>
    private static GetPveBattleRewardReply ApplyCampaignFightResult(GameSession game, GetPveBattleReward request)
    {
        NewSceneNodeListConfig? node = game.FindUnlockedNode(request.dungeonId, request.nodeId);
        if (node == null) return new() { result = RESULT.FAIL_NOT_UNLOCK };

        int stars = Math.Clamp(request.star, 0, MaxStars);
        bool isDefeat = stars == 0;
        if (isDefeat) return new() { result = RESULT.RESULT_SUCCESS, star = stars, dayTimes = game.GetAttemptsLeft(node) };

        RESULT payment = game.PayForFights(node, times: 1);
        if (payment != RESULT.RESULT_SUCCESS) return new() { result = payment };

        var reply = new GetPveBattleRewardReply
        {
            result = RESULT.RESULT_SUCCESS,
            star = stars,
            dayTimes = game.GetAttemptsLeft(node),
            itemList = new(),
        };
        reply.itemList.item.AddRange(game.GiveDrops(node));
        SaveVictory(game, node, reply);
        game.Report(PlayerEvent.NodeWon, node.DungeonID, node.Node);
        return reply;
    }

    /// <summary>
    /// Saves the stars of a victory if there are more than before. If it's the first victory at the node, adds to the reply what
    /// it has unlocked.
    /// </summary>
    private static void SaveVictory(GameSession game, NewSceneNodeListConfig node, GetPveBattleRewardReply reply)
    {
        List<int> bestStars = game.GetDungeonProgress(node.DungeonID).Stars;
        bool isFirstVictory = node.Node > bestStars.Count;
        if (isFirstVictory)
        {
            List<NewSceneDungeonListConfig> oldDungeons = game.GetUnlockedDungeons();
            bestStars.Add(reply.star);
            AddUnlockedContent(game, node, oldDungeons, reply);
        }
        else
        {
            int index = node.Node - 1;
            bestStars[index] = Math.Max(bestStars[index], reply.star);
        }
    }

    /// <summary>Adds to the reply what the first victory at a node has unlocked.</summary>
    /// <param name="oldDungeons">The dungeons that were unlocked before.</param>
    private static void AddUnlockedContent(
        GameSession game,
        NewSceneNodeListConfig node,
        List<NewSceneDungeonListConfig> oldDungeons,
        GetPveBattleRewardReply reply)
    {
        bool hasNextNode = CampaignRules.GetNodes(game.Config, node.DungeonID).ContainsKey(node.Node + 1);
        if (hasNextNode) reply.unlockNodeID = node.Node + 1;

        List<NewSceneDungeonListConfig> dungeons = game.GetUnlockedDungeons();
        if (dungeons.Count == oldDungeons.Count) return;

        NewSceneDungeonListConfig newDungeon = dungeons[^1];
        reply.unlockDungeonID = newDungeon.DungeonID;
        reply.unlockNodeID = 1;
        bool isNewChapter = newDungeon.ChapterID != oldDungeons[^1].ChapterID;
        if (isNewChapter) reply.unlockChapterID = newDungeon.ChapterID;
    }

    /// <summary>Gives the reward for a tutorial fight, which costs and unlocks nothing.</summary>
    private static GetPveBattleRewardforNewReply RewardTutorialFight(GameSession game, GetPveBattleRewardforNew request)
    {
        NewSceneNodeListConfig? node =
            CampaignRules.GetNodes(game.Config, request.dungeonId).GetValueOrDefault(request.nodeId);
        if (node == null) return new() { result = RESULT.RESULT_FAIL_PARAM };

        var reply = new GetPveBattleRewardforNewReply
        {
            result = RESULT.RESULT_SUCCESS,
            star = Math.Clamp(request.star, 0, MaxStars),
            itemList = new(),
        };
        if (reply.star > 0) reply.itemList.item.AddRange(game.GiveDrops(node));
        return reply;
    }
}
