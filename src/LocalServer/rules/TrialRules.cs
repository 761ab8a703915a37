using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>The midnight at which the schedule of the daily trials begins.</summary>
    public int DailyCopiesFrom { get; set; }

    /// <summary>Progress in the daily trials, by type.</summary>
    public Dictionary<int, TrialProgress> DailyCopies { get; set; } = [];
}

/// <summary>Progress in a daily trial: its current dungeon and the next node.</summary>
public sealed class TrialProgress
{
    public int DungeonId { get; set; }
    public int NodeId { get; set; } = 1;
    public bool IsPassed { get; set; }

    /// <summary>Number of times that the trial has opened so far.</summary>
    public int Opening { get; set; }
}

/// <summary>The daily trials. Each time a trial opens, it continues with the next dungeon.</summary>
internal static class TrialRules
{
    private const int MaxStars = 3;

    public static void Register(RuleBook rules)
    {
        // Begin yesterday, so that no trial is missing on the first day.
        rules.OnNewPlayer("daily copies", game => game.Save.DailyCopiesFrom = GetStartOfYesterday(game));
        rules.On<GetDailyDungeon, GetDailyDungeonReply>(GetTrials);
        rules.On<GetDailyBattleReward, GetDailyBattleRewardReply>(ApplyResult);
    }

    private static int GetStartOfYesterday(GameSession game) => (game.Today - 1) * GameSession.SecondsPerDay - GameSession.TimeZone;

    private static GetDailyDungeonReply GetTrials(GameSession game, GetDailyDungeon request)
    {
        // The start may be in the future if the computer's clock was set back.
        game.Save.DailyCopiesFrom = Math.Min(game.Save.DailyCopiesFrom, GetStartOfYesterday(game));
        var reply = new GetDailyDungeonReply { result = RESULT.RESULT_SUCCESS, initTime = game.Save.DailyCopiesFrom };
        foreach (DailyRaidRefreshConfig type in game.Config.DailyRaidRefreshConfigs.Value?.Values ?? [])
        {
            TrialProgress copy = UpdateTrial(game, type);
            MatchPlayerPower(game, type, copy);
            reply.dungeonList.Add(new DailyDungeon
            {
                sort = reply.dungeonList.Count + 1, dungeonType = type.DungeonType,
                dungeonID = copy.DungeonId, nodeId = copy.NodeId,
                isPass = copy.IsPassed ? PASS_STATUS.STATUS_PASS : PASS_STATUS.STATUS_UNPASS,
            });
        }
        return reply;
    }

    /// <summary>
    /// Selects the dungeon that matches the player's progress in the campaign. This is only possible when the player opens the
    /// list and hasn't won a node yet. Otherwise, client and server would disagree about the current dungeon.
    /// </summary>
    private static void MatchPlayerPower(GameSession game, DailyRaidRefreshConfig type, TrialProgress copy)
    {
        if (copy.NodeId > 1 || copy.IsPassed) return;
        const int middle = 3, stage = 10;
        int power = game.GetFarthestNode().SuggestFighting;
        int suited = game.Config.DailyRaidConfigs.Value![type.DungeonType]!.LastOrDefault(dungeon =>
            dungeon.Key % stage == copy.DungeonId % stage && dungeon.Value[middle].SuggestFighting <= power).Key;
        if (suited != 0) copy.DungeonId = suited;
    }

    private static GetDailyBattleRewardReply ApplyResult(GameSession game, GetDailyBattleReward request)
    {
        if (game.Config.DailyRaidRefreshConfigs.Value?[request.dungeonType] is not { } type)
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        TrialProgress copy = UpdateTrial(game, type);
        if (copy.IsPassed) return new() { result = RESULT.SCENE_FAIL_ISPASSED };
        if (request.star <= 0) return new() { result = RESULT.RESULT_SUCCESS };

        Dictionary<int, DailyRaidConfig> nodes = game.Config.DailyRaidConfigs.Value![type.DungeonType]![copy.DungeonId];
        NewSceneNodeListConfig node = FightEntry.ToNode(nodes[copy.NodeId]);
        if (game.PayForFights(node, 1) is not RESULT.RESULT_SUCCESS and var refusal) return new() { result = refusal };
        var reply = new GetDailyBattleRewardReply { result = RESULT.RESULT_SUCCESS, star = MaxStars, itemList = new() };
        reply.itemList.item.AddRange(game.GiveDrops(node));
        if (nodes.ContainsKey(copy.NodeId + 1)) copy.NodeId++;
        else copy.IsPassed = true;
        game.Report(PlayerEvent.TrialWon, type.DungeonType);
        return reply;
    }

    /// <summary>
    /// Returns the progress in a trial. For each time that the trial has opened since the last call, it moves to the next
    /// dungeon.
    /// </summary>
    private static TrialProgress UpdateTrial(GameSession game, DailyRaidRefreshConfig type)
    {
        Dictionary<int, Dictionary<int, DailyRaidConfig>> dungeons = game.Config.DailyRaidConfigs.Value![type.DungeonType]!;
        int openings = TrialWindow.At(type, game.Save.DailyCopiesFrom, game.Now).Openings;
        TrialProgress? copy = game.Save.DailyCopies.GetValueOrDefault(type.DungeonType);
        if (copy == null || !dungeons.ContainsKey(copy.DungeonId))
            game.Save.DailyCopies[type.DungeonType] = copy = new() { DungeonId = dungeons.Keys.First(), Opening = openings };
        copy.Opening = Math.Min(copy.Opening, openings);
        for (; copy.Opening < openings; copy.Opening++)
        {
            copy.DungeonId = dungeons[copy.DungeonId][1].NextNode;
            copy.NodeId = 1;
            copy.IsPassed = false;
        }
        return copy;
    }
}
