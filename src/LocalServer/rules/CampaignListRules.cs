/*
 * Answers the client's requests for the campaign map: the farthest node, the unlocked chapters,
 * the unlocked dungeons of a chapter and the unlocked nodes of a dungeon. The handlers take the
 * progress from GameSession, which derives what is unlocked from the number of star entries saved
 * for each dungeon. SimulateCampaignProgress writes those same entries, so simulated progress
 * appears in the lists without any separate unlock data.
 */
using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Lists the unlocked parts of the campaign and the player's progress.</summary>
internal static class CampaignListRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnSimulateProgress(SimulateCampaignProgress);
        rules.On<GetPveLastLog, GetPveLastLogReply>((game, _) => GetFarthestNode(game));
        rules.On<GetPveChapter, GetPveChapterReply>(ListChapters);
        rules.On<GetPveDungeon, GetPveDungeonReply>(ListDungeons);
        rules.On<GetPveDungeonNode, GetPveDungeonNodeReply>(ListNodes);
    }

    /// <summary>
    /// Gives the player the progress that's typical after a number of days. The last dungeon is only half completed.
    /// </summary>
    private static void SimulateCampaignProgress(GameSession game, int days)
    {
        int dungeonCount = TypicalProgress.GetFarthestDungeon(days);
        NewSceneDungeonListConfig[] dungeons = [.. CampaignRules.GetDungeons(game.Config).Take(dungeonCount)];
        for (int i = 0; i < dungeons.Length; i++)
        {
            int dungeonId = dungeons[i].DungeonID;
            int nodeCount = CampaignRules.GetNodes(game.Config, dungeonId).Count;
            // Compares with the requested count, not the array's length. If the campaign has fewer
            // dungeons than that, such as 3 when 5 are requested, all of them are completed.
            bool isCompleted = i < dungeonCount - 1;
            // Integer division rounds down, so 3 of 7 nodes are won in the last dungeon.
            int nodesWon = isCompleted ? nodeCount : nodeCount / 2;

            // Give the player only two of three stars at every fourth node.
            IEnumerable<int> stars = Enumerable.Range(1, nodesWon).Select(node => node % 4 == 0 ? 2 : 3);
            // The length of this list is also the number of nodes won. Awards and Chests stay as
            // they are, so the simulated victories don't claim any rewards.
            game.GetDungeonProgress(dungeonId).Stars = [.. stars];
        }
    }

    private static GetPveLastLogReply GetFarthestNode(GameSession game)
    {
        NewSceneNodeListConfig node = game.GetFarthestNode();
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            chapterId = CampaignRules.FindDungeon(game.Config, node.DungeonID)!.ChapterID,
            dungeonId = node.DungeonID,
            nodeId = node.Node,
        };
    }

    private static GetPveChapterReply ListChapters(GameSession game, GetPveChapter request)
    {
        var reply = new GetPveChapterReply { result = RESULT.RESULT_SUCCESS };
        // Several dungeons can share a chapter, so duplicates are removed. The count is read
        // before the chapter is added, which numbers the chapters from 1.
        foreach (int chapter in game.GetUnlockedDungeons().Select(dungeon => dungeon.ChapterID).Distinct())
            reply.chapterList.Add(new PveChapter { sort = reply.chapterList.Count + 1, chapterID = chapter });
        return reply;
    }

    private static GetPveDungeonReply ListDungeons(GameSession game, GetPveDungeon request)
    {
        var reply = new GetPveDungeonReply { result = RESULT.RESULT_SUCCESS, chapterID = request.chapterId };
        foreach (NewSceneDungeonListConfig dungeon in game.GetUnlockedDungeons())
        {
            // A chapter that is unknown or still locked matches nothing and gets a successful
            // reply with an empty list.
            if (dungeon.ChapterID != request.chapterId) continue;

            reply.dungeonList.Add(new PveDungeon
            {
                sort = dungeon.Sort,
                dungeonID = dungeon.DungeonID,
                star = game.GetDungeonStars(dungeon.DungeonID),
                rewardFirst = game.GetChestStatus(dungeon.DungeonID, 1),
                rewardSecond = game.GetChestStatus(dungeon.DungeonID, 2),
                rewardLast = game.GetChestStatus(dungeon.DungeonID, 3),
            });
        }
        return reply;
    }

    private static GetPveDungeonNodeReply ListNodes(GameSession game, GetPveDungeonNode request)
    {
        var reply = new GetPveDungeonNodeReply
        {
            result = RESULT.RESULT_SUCCESS,
            chapterID = request.chapterId,
            dungeonID = request.dungeonId,
        };
        foreach (NewSceneNodeListConfig node in CampaignRules.GetNodes(game.Config, request.dungeonId).Values)
        {
            bool isUnlocked = game.FindUnlockedNode(request.dungeonId, node.Node) != null;
            // Nodes unlock in order, so the first locked one ends the list. With 4 nodes won,
            // nodes 1 to 5 are listed and the fifth is marked as not passed. In a locked dungeon,
            // the loop ends at once.
            if (!isUnlocked) break;

            bool isWon = node.Node <= game.GetNodesWon(request.dungeonId);
            reply.nodeList.Add(new PveNode
            {
                nodeId = node.Node,
                star = game.GetNodeStars(request.dungeonId, node.Node),
                isPass = isWon ? PASS_STATUS.STATUS_PASS : PASS_STATUS.STATUS_UNPASS,
                isReward = game.GetFirstVictoryStatus(node),
                dayTimes = game.GetAttemptsLeft(node),
            });
        }
        return reply;
    }
}
