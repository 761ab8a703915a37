using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>
/// Daily missions, great deeds and the saga. What changes in them is told with the answer to whatever changed it.
/// </summary>
internal static class MissionRules
{
    /// <summary>The numbers of missions begin with their type.</summary>
    private const int PerType = 100_000;

    public static void Register(RuleBook rules)
    {
        rules.OnSimulateProgress(Grow, step: 3);
        rules.AfterRequests(Follow);
        rules.On<GetStoryMissions, GetStoryMissionsReply>((game, _) =>
        {
            MissionSave save = game.Save.Missions;
            var reply = new GetStoryMissionsReply
            {
                result = RESULT.RESULT_SUCCESS, configId = save.Chapter, isGetAll = save.IsSagaTold ? 1 : 0,
            };
            reply.missionList.AddRange(Tell(game, Story(game)));
            return reply;
        });
        rules.On<GetAchievementMissions, GetAchievementMissionsReply>((game, _) =>
        {
            var reply = new GetAchievementMissionsReply { result = RESULT.RESULT_SUCCESS };
            reply.missionList.AddRange(Tell(game, Deeds(game)));
            return reply;
        });
        rules.On<GetDailyMissions, GetDailyMissionsReply>((game, _) =>
        {
            BeginDay(game);
            MissionSave save = game.Save.Missions;
            var reply = new GetDailyMissionsReply { result = RESULT.RESULT_SUCCESS, score = save.Score };
            reply.missionList.AddRange(Tell(game, Daily(game)));
            reply.chestList.AddRange(save.Chests.Select(place => new Chest { configId = place }));
            return reply;
        });
        rules.On<ScoreChestExchange, ScoreChestExchangeReply>((game, request) => OpenChest(game, request.configId));
        rules.On<MissionAward, MissionAwardReply>(Claim);
        rules.On<StoryMissionAward, StoryMissionAwardReply>((game, _) => TurnPage(game));
    }

    internal static int NumberOf(MissionType type, int mission) => (int)type * PerType + mission;

    /// <summary>Notes what the client hears of missions, so that it needn't hear it twice.</summary>
    internal static List<Missions> Tell(GameSession game, IEnumerable<Missions> missions)
    {
        List<Missions> told = [.. missions];
        foreach (Missions mission in told) game.ToldMissions[mission.missionId] = mission;
        return told;
    }

    /// <summary>
    /// Half a year brings all that the great deeds ask for. Most of it was claimed, and half of today's missions are done.
    /// </summary>
    private static void Grow(GameSession game, int days)
    {
        const int daysForAll = 180;
        PlayerSave save = game.Save;
        save.Done[MissionKind.InAlliance] = 1;
        foreach (Dictionary<int, GloryTaskSubListConfig> chain in game.Config.GloryTaskSubListConfigs.Value!.Values)
        {
            List<int> goal = CityUtil.GetInt(chain.Values.Last().Value);
            int done = (int)((long)goal[1] * days / daysForAll);
            if ((MissionKind)goal[0] == MissionKind.Collected) save.Collected[(CURRENCY_TYPE)goal[2]] = done;
            else save.Done[(MissionKind)goal[0]] = done;
        }
        save.Done[MissionKind.ArenaFought] = 2 * save.Done[MissionKind.ArenaWon];
        save.Done[MissionKind.BattlesWon] = 2 * save.Done[MissionKind.NodesWon];
        foreach ((int number, Dictionary<int, GloryTaskSubListConfig> chain) in game.Config.GloryTaskSubListConfigs.Value)
        {
            if (chain.Values.LastOrDefault(step => Progress(game, step.Value) >= MissionUtil.GetGoal(step.Value)) is { } step)
                save.Missions.Steps[number] = step.TaskID;
        }
        while (TurnPage(game).result == RESULT.RESULT_SUCCESS) { }

        BeginDay(game);
        foreach ((int mission, EverydayTaskListConfig row) in game.Config.EverydayTaskListConfigs.Value!)
            if (mission % 2 == 1) save.Missions.Before[mission] -= MissionUtil.GetGoal(row.Value);
    }

    private static IEnumerable<Missions> Story(GameSession game) => Tasks(game).Select(task => Describe(
        MissionType.Story, task.TaskID, task.TaskID, Progress(game, task.Value), task.Value,
        game.Save.Missions.TasksTaken.Contains(task.TaskID)));

    private static IEnumerable<Missions> Deeds(GameSession game) =>
        game.Config.GloryTaskSubListConfigs.Value!.Keys.Select(chain =>
    {
        GloryTaskSubListConfig step = StepOf(game, chain);
        return Describe(MissionType.Achievement, chain, step.TaskID, Progress(game, step.Value), step.Value, IsOver(game, chain));
    });

    private static IEnumerable<Missions> Daily(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        return game.Config.EverydayTaskListConfigs.Value!.Values.Select(row => Describe(
            MissionType.Daily, row.TaskID, row.TaskID,
            save.DailyDone.Contains(row.TaskID)
                ? MissionUtil.GetGoal(row.Value)
                : Progress(game, row.Value) - save.Before.GetValueOrDefault(row.TaskID),
            row.Value, isTaken: false));
    }

    private static Missions Describe(MissionType type, int mission, int row, int progress, string value, bool isTaken)
    {
        int goal = MissionUtil.GetGoal(value);
        MissionStatus status = isTaken ? MissionStatus.Claimed
            : progress >= goal ? MissionStatus.Completed : MissionStatus.InProgress;
        return new Missions
        {
            missionId = NumberOf(type, mission), configId = row, type = (int)type, status = (int)status,
            progress = Math.Clamp(progress, 0, goal),
        };
    }

    private static int Progress(GameSession game, string value)
    {
        List<int> parts = CityUtil.GetInt(value);
        return MissionCounts.GetCount(game, (MissionKind)parts[0], parts.ElementAtOrDefault(2));
    }

    /// <summary>Finishes what is done, and tells what has changed.</summary>
    private static void Follow(GameSession game)
    {
        if (game.ToldMissions.Count == 0) return;
        BeginDay(game);
        MissionSave save = game.Save.Missions;
        int score = save.Score;
        Missions[] done = [.. Daily(game).Where(mission => mission.status == (int)MissionStatus.Completed)];
        foreach (Missions mission in done.Where(mission => save.DailyDone.Add(mission.configId)))
        {
            save.Score += game.Config.EverydayTaskListConfigs.Value![mission.configId]!.Integral;
            game.Report(PlayerEvent.MissionCompleted, (int)MissionType.Daily);
        }
        Missions[] changed = [.. Daily(game).Concat(Deeds(game)).Concat(Story(game)).Where(mission =>
            game.ToldMissions.TryGetValue(mission.missionId, out Missions? told)
            && (told.configId, told.progress, told.status) != (mission.configId, mission.progress, mission.status))];
        if (changed.Length == 0) return;
        game.Envelope.updateMissionReply =
            new() { result = RESULT.RESULT_SUCCESS, dailyScore = save.Score > score ? save.Score : 0 };
        game.Envelope.updateMissionReply.missionList.AddRange(Tell(game, changed));
    }

    /// <summary>Begins the missions of a new day. Chests that were earned and left come by letter.</summary>
    private static void BeginDay(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        if (save.Day == game.Today) return;
        game.SendUnclaimedRewards("chests-left", Chests(game)
            .Where((chest, place) => chest.Integral <= save.Score && !save.Chests.Contains(place)).Select(chest => chest.Award));
        save.Day = game.Today;
        save.Score = 0;
        save.DailyDone.Clear();
        save.Chests.Clear();
        foreach (EverydayTaskListConfig row in game.Config.EverydayTaskListConfigs.Value!.Values)
            save.Before[row.TaskID] = Progress(game, row.Value);
    }

    private static ScoreChestExchangeReply OpenChest(GameSession game, int place)
    {
        BeginDay(game);
        MissionSave save = game.Save.Missions;
        if (Chests(game).ElementAtOrDefault(place) is not { } chest || chest.Integral > save.Score)
            return new() { result = RESULT.MISSION_FAIL_NO_FINISH };
        if (!save.Chests.Add(place)) return new() { result = RESULT.MISSION_FAIL_REWARD_GET };
        game.Give(CityUtil.GetIntInt(chest.Award));
        return new() { result = RESULT.RESULT_SUCCESS, configId = place };
    }

    private static MissionAwardReply Claim(GameSession game, MissionAward request)
    {
        var type = (MissionType)(request.instanceId / PerType);
        int number = request.instanceId % PerType;
        return type switch
        {
            MissionType.Achievement => ClaimDeed(game, number),
            MissionType.Story => ClaimTask(game, number),
            MissionType.Alliance => AllianceJobRules.Claim(game, number),
            _ => new() { result = RESULT.MISSION_FAIL_STATUS },
        };
    }

    private static MissionAwardReply ClaimDeed(GameSession game, int chain)
    {
        if (game.Config.GloryTaskSubListConfigs.Value?[chain] == null || IsOver(game, chain))
            return new() { result = RESULT.MISSION_FAIL_REWARD_GET };
        GloryTaskSubListConfig step = StepOf(game, chain);
        if (Progress(game, step.Value) < MissionUtil.GetGoal(step.Value)) return new() { result = RESULT.MISSION_FAIL_NO_FINISH };
        game.Save.Missions.Steps[chain] = step.NextTaskID;
        return Award(game, MissionType.Achievement, chain, step.TaskID, step.Award);
    }

    private static MissionAwardReply ClaimTask(GameSession game, int id)
    {
        if (Tasks(game).FirstOrDefault(task => task.TaskID == id) is not { } task
            || Progress(game, task.Value) < MissionUtil.GetGoal(task.Value))
            return new() { result = RESULT.MISSION_FAIL_NO_FINISH };
        return game.Save.Missions.TasksTaken.Add(id)
            ? Award(game, MissionType.Story, id, id, task.Award)
            : new() { result = RESULT.MISSION_FAIL_REWARD_GET };
    }

    internal static MissionAwardReply Award(GameSession game, MissionType type, int mission, int row, string award)
    {
        game.Give(CityUtil.GetIntInt(award));
        game.Report(PlayerEvent.MissionCompleted, (int)type);
        return new()
        {
            result = RESULT.RESULT_SUCCESS, type = (int)type, instanceId = NumberOf(type, mission), configId = row,
            score = game.Save.Missions.Score,
        };
    }

    /// <summary>Gives the reward of a finished chapter, with what was left in it, and begins the next one.</summary>
    private static StoryMissionAwardReply TurnPage(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        if (save.IsSagaTold) return new() { result = RESULT.MISSION_FAIL_REWARD_GET };
        if (Tasks(game).Any(task => Progress(game, task.Value) < MissionUtil.GetGoal(task.Value)))
            return new() { result = RESULT.MISSION_FAIL_NO_FINISH };
        foreach (StageTaskSubListConfig task in Tasks(game).Where(task => !save.TasksTaken.Contains(task.TaskID)).ToArray())
            ClaimTask(game, task.TaskID);

        StageTaskGroupListConfig chapter = game.Config.StageTaskGroupListConfigs.Value![save.Chapter]!;
        game.Give(CityUtil.GetIntInt(chapter.Award));
        save.IsSagaTold = chapter.NextGroupID == chapter.ID;
        if (!save.IsSagaTold) save.TasksTaken.Clear();
        save.Chapter = chapter.NextGroupID;
        var reply = new StoryMissionAwardReply { result = RESULT.RESULT_SUCCESS, configId = chapter.ID };
        reply.missionList.AddRange(Tell(game, Story(game)));
        return reply;
    }

    private static IEnumerable<StageTaskSubListConfig> Tasks(GameSession game) =>
        game.Config.StageTaskSubListConfigs.Value?[game.Save.Missions.Chapter]?.Values.AsEnumerable() ?? [];

    private static bool IsOver(GameSession game, int chain) => game.Save.Missions.Steps.GetValueOrDefault(chain, -1) == 0;

    /// <summary>The step of a great deed that the player is at; after the last one, that.</summary>
    private static GloryTaskSubListConfig StepOf(GameSession game, int chain)
    {
        Dictionary<int, GloryTaskSubListConfig> steps = game.Config.GloryTaskSubListConfigs.Value![chain]!;
        return IsOver(game, chain)
            ? steps.Values.Last()
            : steps.GetValueOrDefault(game.Save.Missions.Steps.GetValueOrDefault(chain)) ?? steps.Values.First();
    }

    private static List<EverydayTaskBoxListConfig> Chests(GameSession game) =>
        MissionUtil.GetDailyChests(
            game.Config, MissionCounts.GetCount(game, MissionKind.BuildingLevel, (int)EMBuildingType.MainCastle));
}
