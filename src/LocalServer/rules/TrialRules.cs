using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>Unix time of the midnight at which the schedule of the daily trials begins.</summary>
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

/// <summary>Runs the daily trials. Each time a trial opens, it continues with the next dungeon.</summary>
internal static class TrialRules
{
    private const int MaxStars = 3;

    public static void Register(RuleBook rules)
    {
        // Trials can stay open past midnight, so begin the schedule yesterday. Otherwise, those that opened last night would be
        // closed for new players.
        rules.OnNewPlayer("daily copies", game => game.Save.DailyCopiesFrom = GetStartOfYesterday(game));
        rules.On<GetDailyDungeon, GetDailyDungeonReply>(GetDailyTrials);
        rules.On<GetDailyBattleReward, GetDailyBattleRewardReply>(ApplyTrialFightResult);
    }

    private static int GetStartOfYesterday(GameSession game) =>
        (game.Today - 1) * GameSession.SecondsPerDay - GameSession.TimeZone;

    private static GetDailyDungeonReply GetDailyTrials(GameSession game, GetDailyDungeon request)
    {
        // If the computer's clock was set back, the start of the schedule may be in the future.
        game.Save.DailyCopiesFrom = Math.Min(game.Save.DailyCopiesFrom, GetStartOfYesterday(game));
        var reply = new GetDailyDungeonReply { result = RESULT.RESULT_SUCCESS, initTime = game.Save.DailyCopiesFrom };
        foreach (DailyRaidRefreshConfig config in game.Config.DailyRaidRefreshConfigs.Value?.Values ?? [])
        {
            TrialProgress trial = UpdateTrial(game, config);
            SelectSuitableDungeon(game, config, trial);
            reply.dungeonList.Add(new DailyDungeon
            {
                sort = reply.dungeonList.Count + 1,
                dungeonType = config.DungeonType,
                dungeonID = trial.DungeonId,
                nodeId = trial.NodeId,
                isPass = trial.IsPassed ? PASS_STATUS.STATUS_PASS : PASS_STATUS.STATUS_UNPASS,
            });
        }
        return reply;
    }

    /// <summary>
    /// Selects the dungeon that matches the player's progress in the campaign. This is only possible when the player opens the
    /// list and hasn't won a node yet. Otherwise, client and server would disagree about the current dungeon.
    /// </summary>
    private static void SelectSuitableDungeon(GameSession game, DailyRaidRefreshConfig config, TrialProgress trial)
    {
        bool hasStarted = trial.NodeId > 1 || trial.IsPassed;
        if (hasStarted) return;

        // The last digit of a dungeon's ID is its number within the stage. The digits before it are the number of the stage.
        const int idsPerStage = 10;
        // The middle node's recommended power represents the whole dungeon.
        const int middleNode = 3;
        int dungeonNumber = trial.DungeonId % idsPerStage;
        int campaignPower = game.GetFarthestNode().SuggestFighting;
        foreach ((int id, Dictionary<int, DailyRaidConfig> nodes) in game.Config.DailyRaidConfigs.Value![config.DungeonType]!)
        {
            // The stages are listed from easy to hard, so this selects the hardest suitable one.
            bool isSuitable = id % idsPerStage == dungeonNumber && nodes[middleNode].SuggestFighting <= campaignPower;
            if (isSuitable) trial.DungeonId = id;
        }
    }

    private static GetDailyBattleRewardReply ApplyTrialFightResult(GameSession game, GetDailyBattleReward request)
    {
        DailyRaidRefreshConfig? config = game.Config.DailyRaidRefreshConfigs.Value?[request.dungeonType];
        if (config == null) return new() { result = RESULT.RESULT_FAIL_PARAM };

        TrialProgress trial = UpdateTrial(game, config);
        if (trial.IsPassed) return new() { result = RESULT.SCENE_FAIL_ISPASSED };

        bool isDefeat = request.star <= 0;
        // A defeat costs no vigor, and the player can try again.
        if (isDefeat) return new() { result = RESULT.RESULT_SUCCESS };

        Dictionary<int, DailyRaidConfig> nodes = game.Config.DailyRaidConfigs.Value![config.DungeonType]![trial.DungeonId];
        NewSceneNodeListConfig node = FightEntry.ToNode(nodes[trial.NodeId]);
        RESULT payment = game.PayForFights(node, times: 1);
        if (payment != RESULT.RESULT_SUCCESS) return new() { result = payment };

        var reply = new GetDailyBattleRewardReply { result = RESULT.RESULT_SUCCESS, star = MaxStars, itemList = new() };
        reply.itemList.item.AddRange(game.GiveDrops(node));

        int nextNodeId = trial.NodeId + 1;
        if (nodes.ContainsKey(nextNodeId)) trial.NodeId = nextNodeId;
        else trial.IsPassed = true;
        game.Report(PlayerEvent.TrialWon, config.DungeonType);
        return reply;
    }

    /// <summary>
    /// Returns the progress in a trial. If the trial has opened again since the last call, this first moves it to the next
    /// dungeon, once for each opening.
    /// </summary>
    private static TrialProgress UpdateTrial(GameSession game, DailyRaidRefreshConfig config)
    {
        Dictionary<int, Dictionary<int, DailyRaidConfig>> dungeons = game.Config.DailyRaidConfigs.Value![config.DungeonType]!;
        int openings = TrialStatus.At(config, game.Save.DailyCopiesFrom, game.Now).Openings;
        TrialProgress? trial = game.Save.DailyCopies.GetValueOrDefault(config.DungeonType);
        if (trial == null || !dungeons.ContainsKey(trial.DungeonId))
        {
            trial = new() { DungeonId = dungeons.Keys.First(), Opening = openings };
            game.Save.DailyCopies[config.DungeonType] = trial;
        }

        // The number of openings can be lower than before if the computer's clock was set back.
        trial.Opening = Math.Min(trial.Opening, openings);
        while (trial.Opening < openings)
        {
            // The table row of a dungeon's first node contains the ID of the next dungeon.
            const int firstNode = 1;
            trial.DungeonId = dungeons[trial.DungeonId][firstNode].NextNode;
            trial.NodeId = firstNode;
            trial.IsPassed = false;
            trial.Opening++;
        }
        return trial;
    }
}
