using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>
/// Manages daily missions, deeds and the story. If a request changes the progress of a mission, the reply contains the new
/// progress.
/// </summary>
internal static class MissionRules
{
    /// <summary>Number of mission IDs reserved for each type. For example, 300012 is mission 12 of type 3.</summary>
    private const int IdsPerType = 100_000;

    /// <summary>Saved in place of a deed's current step once the deed is completed.</summary>
    private const int NoStepLeft = 0;

    public static void Register(RuleBook rules)
    {
        rules.OnSimulateProgress(SimulateMissionProgress, step: 3);
        rules.AfterRequests(PushChangedMissions);
        rules.On<GetStoryMissions, GetStoryMissionsReply>((game, _) => CreateStoryMissionsReply(game));
        rules.On<GetAchievementMissions, GetAchievementMissionsReply>((game, _) => CreateDeedsReply(game));
        rules.On<GetDailyMissions, GetDailyMissionsReply>((game, _) => CreateDailyMissionsReply(game));
        rules.On<ScoreChestExchange, ScoreChestExchangeReply>((game, request) => OpenDailyMissionChest(game, request.configId));
        rules.On<MissionAward, MissionAwardReply>(ClaimMissionReward);
        rules.On<StoryMissionAward, StoryMissionAwardReply>((game, _) => CompleteChapter(game));
    }

    private static GetStoryMissionsReply CreateStoryMissionsReply(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        var reply = new GetStoryMissionsReply
        {
            result = RESULT.RESULT_SUCCESS,
            configId = save.Chapter,
            isGetAll = save.IsSagaTold ? 1 : 0,
        };
        reply.missionList.AddRange(RememberSentMissions(game, ListStoryMissions(game)));
        return reply;
    }

    private static GetAchievementMissionsReply CreateDeedsReply(GameSession game)
    {
        var reply = new GetAchievementMissionsReply { result = RESULT.RESULT_SUCCESS };
        reply.missionList.AddRange(RememberSentMissions(game, ListDeeds(game)));
        return reply;
    }

    private static GetDailyMissionsReply CreateDailyMissionsReply(GameSession game)
    {
        ResetDailyMissionsOnNewDay(game);
        MissionSave save = game.Save.Missions;
        var reply = new GetDailyMissionsReply { result = RESULT.RESULT_SUCCESS, score = save.Score };
        reply.missionList.AddRange(RememberSentMissions(game, ListDailyMissions(game)));
        reply.chestList.AddRange(save.Chests.Select(index => new Chest { configId = index }));
        return reply;
    }

    internal static int GetMissionId(MissionType type, int number) => (int)type * IdsPerType + number;

    /// <summary>
    /// Remembers which missions are sent to the client, so that only changes are sent later. Returns the same missions.
    /// </summary>
    internal static List<Missions> RememberSentMissions(GameSession game, IEnumerable<Missions> missions)
    {
        List<Missions> sent = [.. missions];
        foreach (Missions mission in sent) game.SentMissions[mission.missionId] = mission;
        return sent;
    }

    /// <summary>
    /// Completes some of the deeds, all story chapters whose goals have been reached, and half of today's missions. After half a
    /// year, all deeds are completed.
    /// </summary>
    private static void SimulateMissionProgress(GameSession game, int days)
    {
        PlayerSave save = game.Save;
        save.Done[MissionKind.InAlliance] = 1;
        SimulateDeeds(game, days);

        // Complete the chapters in order, up to the first one whose goals haven't been reached.
        bool isChapterCompleted;
        do
        {
            isChapterCompleted = CompleteChapter(game).result == RESULT.RESULT_SUCCESS;
        }
        while (isChapterCompleted);

        ResetDailyMissionsOnNewDay(game);
        foreach ((int mission, EverydayTaskListConfig row) in game.Config.EverydayTaskListConfigs.Value!)
        {
            // Missions only count what the player has done since the start of the day. To complete a mission, pretend that the
            // count was lower when the day began.
            bool mustComplete = mission % 2 == 1;
            if (mustComplete) save.Missions.Before[mission] -= MissionUtil.GetGoal(row.Value);
        }
    }

    private static void SimulateDeeds(GameSession game, int days)
    {
        PlayerSave save = game.Save;
        foreach (Dictionary<int, GloryTaskSubListConfig> steps in game.Config.GloryTaskSubListConfigs.Value!.Values)
            SimulateDeedCount(save, finalGoalCell: steps.Values.Last().Value, days);

        // Pretend that the player has lost every other arena fight, and won each battle of the campaign twice.
        save.Done[MissionKind.ArenaFought] = 2 * save.Done[MissionKind.ArenaWon];
        save.Done[MissionKind.BattlesWon] = 2 * save.Done[MissionKind.NodesWon];

        foreach ((int deed, Dictionary<int, GloryTaskSubListConfig> steps) in game.Config.GloryTaskSubListConfigs.Value)
        {
            GloryTaskSubListConfig? lastCompleted = steps.Values.LastOrDefault(step => IsGoalReached(game, step.Value));
            // This is the deed's current step until the player claims its reward.
            if (lastCompleted != null) save.Missions.Steps[deed] = lastCompleted.TaskID;
        }
    }

    /// <summary>Sets the count for a deed, so that its last goal is reached after half a year.</summary>
    private static void SimulateDeedCount(PlayerSave save, string finalGoalCell, int days)
    {
        const int daysForAll = 180;

        // Goals have the format "kind;count", or "kind;count;resource" for collecting a resource.
        List<int> goal = CityUtil.GetInt(finalGoalCell);
        var kind = (MissionKind)goal[0];
        long finalCount = goal[1];
        int count = (int)(finalCount * days / daysForAll);
        if (kind == MissionKind.Collected) save.Collected[(CURRENCY_TYPE)goal[2]] = count;
        else save.Done[kind] = count;
    }

    private static IEnumerable<Missions> ListStoryMissions(GameSession game)
    {
        foreach (StageTaskSubListConfig task in GetChapterTasks(game))
        {
            bool isClaimed = game.Save.Missions.TasksTaken.Contains(task.TaskID);
            // The player may have removed a building or changed the team since claiming the reward.
            int progress = isClaimed ? MissionUtil.GetGoal(task.Value) : GetMissionProgress(game, task.Value);
            yield return CreateMission(
                MissionType.Story, number: task.TaskID, configId: task.TaskID, task.Value, progress, isClaimed);
        }
    }

    private static IEnumerable<Missions> ListDeeds(GameSession game)
    {
        foreach (int deed in game.Config.GloryTaskSubListConfigs.Value!.Keys)
        {
            GloryTaskSubListConfig step = GetCurrentDeedStep(game, deed);
            int progress = GetMissionProgress(game, step.Value);
            yield return CreateMission(
                MissionType.Achievement, number: deed, configId: step.TaskID, step.Value, progress,
                isClaimed: IsDeedCompleted(game, deed));
        }
    }

    private static IEnumerable<Missions> ListDailyMissions(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        foreach (EverydayTaskListConfig row in game.Config.EverydayTaskListConfigs.Value!.Values)
        {
            bool isDone = save.DailyDone.Contains(row.TaskID);
            int progress = isDone
                ? MissionUtil.GetGoal(row.Value)
                : GetMissionProgress(game, row.Value) - save.Before.GetValueOrDefault(row.TaskID);
            yield return CreateMission(
                MissionType.Daily, number: row.TaskID, configId: row.TaskID, row.Value, progress, isClaimed: false);
        }
    }

    /// <param name="configId">ID of the mission's table row.</param>
    /// <param name="goalCell">Table cell that contains the goal.</param>
    private static Missions CreateMission(
        MissionType type, int number, int configId, string goalCell, int progress, bool isClaimed)
    {
        int goal = MissionUtil.GetGoal(goalCell);
        MissionStatus status = progress >= goal ? MissionStatus.Completed : MissionStatus.InProgress;
        if (isClaimed) status = MissionStatus.Claimed;
        return new Missions
        {
            missionId = GetMissionId(type, number),
            configId = configId,
            type = (int)type,
            status = (int)status,
            progress = Math.Clamp(progress, 0, goal),
        };
    }

    private static int GetMissionProgress(GameSession game, string goalCell)
    {
        List<int> goal = CityUtil.GetInt(goalCell);
        var kind = (MissionKind)goal[0];
        int subject = goal.ElementAtOrDefault(2);
        return MissionCounts.GetMissionCount(game, kind, subject);
    }

    private static bool IsGoalReached(GameSession game, string goalCell) =>
        GetMissionProgress(game, goalCell) >= MissionUtil.GetGoal(goalCell);

    /// <summary>Completes daily missions, and adds all changed missions to the reply.</summary>
    private static void PushChangedMissions(GameSession game)
    {
        // Until the client has requested its missions, it doesn't need updates.
        if (game.SentMissions.Count == 0) return;

        ResetDailyMissionsOnNewDay(game);
        int oldScore = game.Save.Missions.Score;
        CompleteDailyMissions(game);

        IEnumerable<Missions> all = ListDailyMissions(game).Concat(ListDeeds(game)).Concat(ListStoryMissions(game));
        Missions[] changed = [.. all.Where(mission => HasMissionChanged(game, mission))];
        if (changed.Length == 0) return;

        int score = game.Save.Missions.Score;
        // The client ignores a score of 0.
        var reply = new UpdateMissionReply { result = RESULT.RESULT_SUCCESS, dailyScore = score > oldScore ? score : 0 };
        reply.missionList.AddRange(RememberSentMissions(game, changed));
        game.Envelope.updateMissionReply = reply;
    }

    private static void CompleteDailyMissions(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        Missions[] completed =
            [.. ListDailyMissions(game).Where(mission => mission.status == (int)MissionStatus.Completed)];
        foreach (Missions mission in completed)
        {
            bool isNew = save.DailyDone.Add(mission.configId);
            if (!isNew) continue;

            save.Score += game.Config.EverydayTaskListConfigs.Value![mission.configId]!.Integral;
            game.Report(PlayerEvent.MissionCompleted, (int)MissionType.Daily);
        }
    }

    /// <summary>Whether a mission has changed since it was sent to the client.</summary>
    private static bool HasMissionChanged(GameSession game, Missions mission)
    {
        Missions? sent = game.SentMissions.GetValueOrDefault(mission.missionId);
        if (sent == null) return false;

        return sent.configId != mission.configId || sent.progress != mission.progress || sent.status != mission.status;
    }

    /// <summary>
    /// Resets the daily missions if a new day has begun. Chests that the player has earned but not opened are sent by mail.
    /// </summary>
    internal static void ResetDailyMissionsOnNewDay(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        if (save.Day == game.Today) return;

        IEnumerable<EverydayTaskBoxListConfig> unopenedChests = GetDailyMissionChests(game)
            .Where((chest, index) => chest.Integral <= save.Score && !save.Chests.Contains(index));
        game.SendUnclaimedRewards("chests-left", unopenedChests.Select(chest => chest.Award));

        save.Day = game.Today;
        save.Score = 0;
        save.DailyDone.Clear();
        save.Chests.Clear();
        // After a year or two, the totals of collected resources can't increase any further. Lower them, so that they can count
        // today's amounts. No mission requires as much as this.
        foreach ((CURRENCY_TYPE resource, int total) in game.Save.Collected.ToArray())
            game.Save.Collected[resource] = Math.Min(total, int.MaxValue / 2);
        // Today's missions only count what the player does from now on.
        foreach (EverydayTaskListConfig row in game.Config.EverydayTaskListConfigs.Value!.Values)
            save.Before[row.TaskID] = GetMissionProgress(game, row.Value);
    }

    private static ScoreChestExchangeReply OpenDailyMissionChest(GameSession game, int index)
    {
        ResetDailyMissionsOnNewDay(game);
        MissionSave save = game.Save.Missions;
        EverydayTaskBoxListConfig? chest = GetDailyMissionChests(game).ElementAtOrDefault(index);
        if (chest == null || chest.Integral > save.Score) return new() { result = RESULT.MISSION_FAIL_NO_FINISH };

        bool isUnopened = save.Chests.Add(index);
        if (!isUnopened) return new() { result = RESULT.MISSION_FAIL_REWARD_GET };

        game.Give(CityUtil.GetIntInt(chest.Award));
        return new() { result = RESULT.RESULT_SUCCESS, configId = index };
    }

    private static MissionAwardReply ClaimMissionReward(GameSession game, MissionAward request)
    {
        // The ID consists of the mission's type and its number.
        var type = (MissionType)(request.instanceId / IdsPerType);
        int number = request.instanceId % IdsPerType;
        return type switch
        {
            MissionType.Achievement => ClaimDeedReward(game, number),
            MissionType.Story => ClaimStoryTaskReward(game, number),
            MissionType.Alliance => AllianceJobRules.ClaimAllianceJobReward(game, number),
            _ => new() { result = RESULT.MISSION_FAIL_STATUS },
        };
    }

    private static MissionAwardReply ClaimDeedReward(GameSession game, int deed)
    {
        bool exists = game.Config.GloryTaskSubListConfigs.Value?[deed] != null;
        if (!exists || IsDeedCompleted(game, deed)) return new() { result = RESULT.MISSION_FAIL_REWARD_GET };

        GloryTaskSubListConfig step = GetCurrentDeedStep(game, deed);
        if (!IsGoalReached(game, step.Value)) return new() { result = RESULT.MISSION_FAIL_NO_FINISH };

        game.Save.Missions.Steps[deed] = step.NextTaskID;
        return GiveMissionReward(game, MissionType.Achievement, number: deed, configId: step.TaskID, step.Award);
    }

    private static MissionAwardReply ClaimStoryTaskReward(GameSession game, int id)
    {
        StageTaskSubListConfig? task = GetChapterTasks(game).FirstOrDefault(row => row.TaskID == id);
        if (task == null || !IsGoalReached(game, task.Value)) return new() { result = RESULT.MISSION_FAIL_NO_FINISH };

        bool isUnclaimed = game.Save.Missions.TasksTaken.Add(id);
        if (!isUnclaimed) return new() { result = RESULT.MISSION_FAIL_REWARD_GET };

        return GiveMissionReward(game, MissionType.Story, number: id, configId: id, task.Award);
    }

    /// <summary>Gives the reward for a mission and creates the reply.</summary>
    /// <param name="configId">ID of the mission's table row.</param>
    /// <param name="reward">Table cell that contains the reward.</param>
    internal static MissionAwardReply GiveMissionReward(
        GameSession game, MissionType type, int number, int configId, string reward)
    {
        game.Give(CityUtil.GetIntInt(reward));
        game.Report(PlayerEvent.MissionCompleted, (int)type);
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            type = (int)type,
            instanceId = GetMissionId(type, number),
            configId = configId,
            score = game.Save.Missions.Score,
        };
    }

    /// <summary>
    /// Gives the reward for a completed chapter and the unclaimed rewards for its tasks, and begins the next chapter.
    /// </summary>
    private static StoryMissionAwardReply CompleteChapter(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        bool isStoryCompleted = save.IsSagaTold;
        if (isStoryCompleted) return new() { result = RESULT.MISSION_FAIL_REWARD_GET };

        StageTaskSubListConfig[] tasks = [.. GetChapterTasks(game)];
        if (!tasks.All(IsTaskCompleted)) return new() { result = RESULT.MISSION_FAIL_NO_FINISH };

        foreach (StageTaskSubListConfig task in tasks)
        {
            if (!save.TasksTaken.Contains(task.TaskID)) ClaimStoryTaskReward(game, task.TaskID);
        }
        StageTaskGroupListConfig chapter = game.Config.StageTaskGroupListConfigs.Value![save.Chapter]!;
        game.Give(CityUtil.GetIntInt(chapter.Award));

        // In the table, the last chapter is its own successor. Its tasks stay claimed.
        bool isLastChapter = chapter.NextGroupID == chapter.ID;
        save.IsSagaTold = isLastChapter;
        if (!isLastChapter) save.TasksTaken.Clear();
        save.Chapter = chapter.NextGroupID;

        var reply = new StoryMissionAwardReply { result = RESULT.RESULT_SUCCESS, configId = chapter.ID };
        reply.missionList.AddRange(RememberSentMissions(game, ListStoryMissions(game)));
        return reply;

        // Claimed tasks stay completed, even if the player has since removed a building or changed the team.
        bool IsTaskCompleted(StageTaskSubListConfig task) =>
            save.TasksTaken.Contains(task.TaskID) || IsGoalReached(game, task.Value);
    }

    private static IEnumerable<StageTaskSubListConfig> GetChapterTasks(GameSession game) =>
        game.Config.StageTaskSubListConfigs.Value?[game.Save.Missions.Chapter]?.Values.AsEnumerable() ?? [];

    private static bool IsDeedCompleted(GameSession game, int deed) =>
        game.Save.Missions.Steps.TryGetValue(deed, out int step) && step == NoStepLeft;

    /// <summary>Returns the current step of a deed, or the last one if the deed is completed.</summary>
    private static GloryTaskSubListConfig GetCurrentDeedStep(GameSession game, int deed)
    {
        Dictionary<int, GloryTaskSubListConfig> steps = game.Config.GloryTaskSubListConfigs.Value![deed]!;
        if (IsDeedCompleted(game, deed)) return steps.Values.Last();

        int stepId = game.Save.Missions.Steps.GetValueOrDefault(deed);
        return steps.GetValueOrDefault(stepId) ?? steps.Values.First();
    }

    private static List<EverydayTaskBoxListConfig> GetDailyMissionChests(GameSession game)
    {
        int castleLevel = MissionCounts.GetMissionCount(game, MissionKind.BuildingLevel, subject: (int)EMBuildingType.MainCastle);
        return MissionUtil.GetDailyChests(game.Config, castleLevel);
    }
}
