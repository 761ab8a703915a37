using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Daily missions, deeds and the story. Changes are added to the reply to the request that caused them.</summary>
internal static class MissionRules
{
    /// <summary>The ID of a mission is its type times this value, plus its number.</summary>
    private const int IdsPerType = 100_000;

    public static void Register(RuleBook rules)
    {
        rules.OnSimulateProgress(SimulateProgress, step: 3);
        rules.AfterRequests(PushChanges);
        rules.On<GetStoryMissions, GetStoryMissionsReply>((game, _) =>
        {
            MissionSave save = game.Save.Missions;
            var reply = new GetStoryMissionsReply
            {
                result = RESULT.RESULT_SUCCESS, configId = save.Chapter, isGetAll = save.IsSagaTold ? 1 : 0,
            };
            reply.missionList.AddRange(RememberSent(game, ListStoryMissions(game)));
            return reply;
        });
        rules.On<GetAchievementMissions, GetAchievementMissionsReply>((game, _) =>
        {
            var reply = new GetAchievementMissionsReply { result = RESULT.RESULT_SUCCESS };
            reply.missionList.AddRange(RememberSent(game, ListDeeds(game)));
            return reply;
        });
        rules.On<GetDailyMissions, GetDailyMissionsReply>((game, _) =>
        {
            StartDayIfNew(game);
            MissionSave save = game.Save.Missions;
            var reply = new GetDailyMissionsReply { result = RESULT.RESULT_SUCCESS, score = save.Score };
            reply.missionList.AddRange(RememberSent(game, ListDailyMissions(game)));
            reply.chestList.AddRange(save.Chests.Select(place => new Chest { configId = place }));
            return reply;
        });
        rules.On<ScoreChestExchange, ScoreChestExchangeReply>((game, request) => OpenChest(game, request.configId));
        rules.On<MissionAward, MissionAwardReply>(Claim);
        rules.On<StoryMissionAward, StoryMissionAwardReply>((game, _) => CompleteChapter(game));
    }

    internal static int GetMissionId(MissionType type, int mission) => (int)type * IdsPerType + mission;

    /// <summary>Remembers what the client knows about missions, so that only changes are sent later.</summary>
    internal static List<Missions> RememberSent(GameSession game, IEnumerable<Missions> missions)
    {
        List<Missions> told = [.. missions];
        foreach (Missions mission in told) game.SentMissions[mission.missionId] = mission;
        return told;
    }

    /// <summary>
    /// Completes a share of all deeds. After half a year, all of them are completed. Most rewards have been claimed, and half of
    /// today's missions are done.
    /// </summary>
    private static void SimulateProgress(GameSession game, int days)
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
            if (chain.Values.LastOrDefault(step => GetProgress(game, step.Value) >= MissionUtil.GetGoal(step.Value)) is { } step)
                save.Missions.Steps[number] = step.TaskID;
        }
        while (CompleteChapter(game).result == RESULT.RESULT_SUCCESS) { }

        StartDayIfNew(game);
        foreach ((int mission, EverydayTaskListConfig row) in game.Config.EverydayTaskListConfigs.Value!)
            if (mission % 2 == 1) save.Missions.Before[mission] -= MissionUtil.GetGoal(row.Value);
    }

    private static IEnumerable<Missions> ListStoryMissions(GameSession game) => GetChapterTasks(game).Select(task => CreateMission(
        MissionType.Story, task.TaskID, task.TaskID, GetProgress(game, task.Value), task.Value,
        game.Save.Missions.TasksTaken.Contains(task.TaskID)));

    private static IEnumerable<Missions> ListDeeds(GameSession game) =>
        game.Config.GloryTaskSubListConfigs.Value!.Keys.Select(chain =>
    {
        GloryTaskSubListConfig step = GetCurrentStep(game, chain);
        return CreateMission(MissionType.Achievement, chain, step.TaskID, GetProgress(game, step.Value), step.Value, IsDeedOver(game, chain));
    });

    private static IEnumerable<Missions> ListDailyMissions(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        return game.Config.EverydayTaskListConfigs.Value!.Values.Select(row => CreateMission(
            MissionType.Daily, row.TaskID, row.TaskID,
            save.DailyDone.Contains(row.TaskID)
                ? MissionUtil.GetGoal(row.Value)
                : GetProgress(game, row.Value) - save.Before.GetValueOrDefault(row.TaskID),
            row.Value, isTaken: false));
    }

    private static Missions CreateMission(MissionType type, int mission, int row, int progress, string value, bool isTaken)
    {
        int goal = MissionUtil.GetGoal(value);
        MissionStatus status = isTaken ? MissionStatus.Claimed
            : progress >= goal ? MissionStatus.Completed : MissionStatus.InProgress;
        return new Missions
        {
            missionId = GetMissionId(type, mission), configId = row, type = (int)type, status = (int)status,
            progress = Math.Clamp(progress, 0, goal),
        };
    }

    private static int GetProgress(GameSession game, string value)
    {
        List<int> parts = CityUtil.GetInt(value);
        return MissionCounts.GetCount(game, (MissionKind)parts[0], parts.ElementAtOrDefault(2));
    }

    /// <summary>Completes daily missions, and adds all changed missions to the reply.</summary>
    private static void PushChanges(GameSession game)
    {
        if (game.SentMissions.Count == 0) return;
        StartDayIfNew(game);
        MissionSave save = game.Save.Missions;
        int score = save.Score;
        Missions[] done = [.. ListDailyMissions(game).Where(mission => mission.status == (int)MissionStatus.Completed)];
        foreach (Missions mission in done.Where(mission => save.DailyDone.Add(mission.configId)))
        {
            save.Score += game.Config.EverydayTaskListConfigs.Value![mission.configId]!.Integral;
            game.Report(PlayerEvent.MissionCompleted, (int)MissionType.Daily);
        }
        Missions[] changed = [.. ListDailyMissions(game).Concat(ListDeeds(game)).Concat(ListStoryMissions(game)).Where(mission =>
            game.SentMissions.TryGetValue(mission.missionId, out Missions? told)
            && (told.configId, told.progress, told.status) != (mission.configId, mission.progress, mission.status))];
        if (changed.Length == 0) return;
        game.Envelope.updateMissionReply =
            new() { result = RESULT.RESULT_SUCCESS, dailyScore = save.Score > score ? save.Score : 0 };
        game.Envelope.updateMissionReply.missionList.AddRange(RememberSent(game, changed));
    }

    /// <summary>
    /// Resets the daily missions if a new day has begun. Chests that the player has earned but not opened are sent by mail.
    /// </summary>
    private static void StartDayIfNew(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        if (save.Day == game.Today) return;
        game.SendUnclaimedRewards("chests-left", GetChests(game)
            .Where((chest, place) => chest.Integral <= save.Score && !save.Chests.Contains(place)).Select(chest => chest.Award));
        save.Day = game.Today;
        save.Score = 0;
        save.DailyDone.Clear();
        save.Chests.Clear();
        foreach (EverydayTaskListConfig row in game.Config.EverydayTaskListConfigs.Value!.Values)
            save.Before[row.TaskID] = GetProgress(game, row.Value);
    }

    private static ScoreChestExchangeReply OpenChest(GameSession game, int place)
    {
        StartDayIfNew(game);
        MissionSave save = game.Save.Missions;
        if (GetChests(game).ElementAtOrDefault(place) is not { } chest || chest.Integral > save.Score)
            return new() { result = RESULT.MISSION_FAIL_NO_FINISH };
        if (!save.Chests.Add(place)) return new() { result = RESULT.MISSION_FAIL_REWARD_GET };
        game.Give(CityUtil.GetIntInt(chest.Award));
        return new() { result = RESULT.RESULT_SUCCESS, configId = place };
    }

    private static MissionAwardReply Claim(GameSession game, MissionAward request)
    {
        var type = (MissionType)(request.instanceId / IdsPerType);
        int number = request.instanceId % IdsPerType;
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
        if (game.Config.GloryTaskSubListConfigs.Value?[chain] == null || IsDeedOver(game, chain))
            return new() { result = RESULT.MISSION_FAIL_REWARD_GET };
        GloryTaskSubListConfig step = GetCurrentStep(game, chain);
        if (GetProgress(game, step.Value) < MissionUtil.GetGoal(step.Value)) return new() { result = RESULT.MISSION_FAIL_NO_FINISH };
        game.Save.Missions.Steps[chain] = step.NextTaskID;
        return GiveReward(game, MissionType.Achievement, chain, step.TaskID, step.Award);
    }

    private static MissionAwardReply ClaimTask(GameSession game, int id)
    {
        if (GetChapterTasks(game).FirstOrDefault(task => task.TaskID == id) is not { } task
            || GetProgress(game, task.Value) < MissionUtil.GetGoal(task.Value))
            return new() { result = RESULT.MISSION_FAIL_NO_FINISH };
        return game.Save.Missions.TasksTaken.Add(id)
            ? GiveReward(game, MissionType.Story, id, id, task.Award)
            : new() { result = RESULT.MISSION_FAIL_REWARD_GET };
    }

    internal static MissionAwardReply GiveReward(GameSession game, MissionType type, int mission, int row, string award)
    {
        game.Give(CityUtil.GetIntInt(award));
        game.Report(PlayerEvent.MissionCompleted, (int)type);
        return new()
        {
            result = RESULT.RESULT_SUCCESS, type = (int)type, instanceId = GetMissionId(type, mission), configId = row,
            score = game.Save.Missions.Score,
        };
    }

    /// <summary>
    /// Gives the reward of a completed chapter and the unclaimed rewards of its tasks, and begins the next chapter.
    /// </summary>
    private static StoryMissionAwardReply CompleteChapter(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        if (save.IsSagaTold) return new() { result = RESULT.MISSION_FAIL_REWARD_GET };
        if (GetChapterTasks(game).Any(task => GetProgress(game, task.Value) < MissionUtil.GetGoal(task.Value)))
            return new() { result = RESULT.MISSION_FAIL_NO_FINISH };
        foreach (StageTaskSubListConfig task in GetChapterTasks(game).Where(task => !save.TasksTaken.Contains(task.TaskID)).ToArray())
            ClaimTask(game, task.TaskID);

        StageTaskGroupListConfig chapter = game.Config.StageTaskGroupListConfigs.Value![save.Chapter]!;
        game.Give(CityUtil.GetIntInt(chapter.Award));
        save.IsSagaTold = chapter.NextGroupID == chapter.ID;
        if (!save.IsSagaTold) save.TasksTaken.Clear();
        save.Chapter = chapter.NextGroupID;
        var reply = new StoryMissionAwardReply { result = RESULT.RESULT_SUCCESS, configId = chapter.ID };
        reply.missionList.AddRange(RememberSent(game, ListStoryMissions(game)));
        return reply;
    }

    private static IEnumerable<StageTaskSubListConfig> GetChapterTasks(GameSession game) =>
        game.Config.StageTaskSubListConfigs.Value?[game.Save.Missions.Chapter]?.Values.AsEnumerable() ?? [];

    private static bool IsDeedOver(GameSession game, int chain) => game.Save.Missions.Steps.GetValueOrDefault(chain, -1) == 0;

    /// <summary>Returns the current step of a deed, or the last one if the deed is completed.</summary>
    private static GloryTaskSubListConfig GetCurrentStep(GameSession game, int chain)
    {
        Dictionary<int, GloryTaskSubListConfig> steps = game.Config.GloryTaskSubListConfigs.Value![chain]!;
        return IsDeedOver(game, chain)
            ? steps.Values.Last()
            : steps.GetValueOrDefault(game.Save.Missions.Steps.GetValueOrDefault(chain)) ?? steps.Values.First();
    }

    private static List<EverydayTaskBoxListConfig> GetChests(GameSession game) =>
        MissionUtil.GetDailyChests(
            game.Config, MissionCounts.GetCount(game, MissionKind.BuildingLevel, (int)EMBuildingType.MainCastle));
}
