using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Jobs that an alliance offers to its members. Only one can run at a time, and there are new ones each day.</summary>
internal static class AllianceJobRules
{
    private const string RefreshKey = "alliance jobs";

    public static void Register(RuleBook rules)
    {
        rules.OnTimePassed(game =>
        {
            // A job can't take longer than its duration, even if it was started before the computer's clock was set back.
            foreach ((int job, int end) in game.Save.Missions.Jobs.ToArray())
                game.Save.Missions.Jobs[job] = Math.Min(end, game.Now + GetConfig(game, job).FinishTime);
        });
        rules.On<GetAllianceMissions, GetAllianceMissionsReply>((game, _) =>
        {
            if (game.Save.Alliance.Own == null) return new() { result = RESULT.RESULT_SUCCESS };
            if (game.Save.Missions.JobsDay != game.Today) OfferNewJobs(game);
            var reply = new GetAllianceMissionsReply
            {
                result = RESULT.RESULT_SUCCESS,
                useFreeNum = game.GetDailyCount(RefreshKey),
            };
            reply.missionList.AddRange(ListJobs(game));
            return reply;
        });
        rules.On<RefreshAllianceMission, RefreshAllianceMissionReply>((game, _) =>
        {
            if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };
            int used = game.GetDailyCount(RefreshKey);
            if (used >= game.Config.GetCoefficient("AllianceTaskRefreshCount"))
                return new() { result = RESULT.MISSION_FAIL_REFRESH_NO_ENOUGH };
            if (!game.Pay(CityUtil.GetIntInt(game.Config.GetTimeConsumeConfigByTimes(used + 1)?.AllianceTaskRefresh)))
                return new() { result = RESULT.PAY_FAIL_COST };
            game.AddToDailyCount(RefreshKey);
            OfferNewJobs(game);
            var reply = new RefreshAllianceMissionReply { result = RESULT.RESULT_SUCCESS, useFreeNum = used + 1 };
            reply.missionList.AddRange(ListJobs(game));
            return reply;
        });
        rules.On<StartAllianceMission, StartAllianceMissionReply>((game, request) =>
        {
            if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };
            Dictionary<int, int> jobs = game.Save.Missions.Jobs;
            int job = request.instanceId - MissionRules.GetMissionId(MissionType.Alliance, 0);
            if (jobs.GetValueOrDefault(job, -1) != 0 || jobs.Values.Any(end => end > game.Now))
                return new() { result = RESULT.MISSION_FAIL_STATUS };
            jobs[job] = game.Now + GetConfig(game, job).FinishTime;
            return new() { result = RESULT.RESULT_SUCCESS, instanceId = request.instanceId, configId = job };
        });
        rules.On<SpeedAllianceMission, SpeedAllianceMissionReply>((game, request) =>
        {
            if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };
            int job = request.instanceId - MissionRules.GetMissionId(MissionType.Alliance, 0);
            int left = game.Save.Missions.Jobs.GetValueOrDefault(job) - game.Now;
            if (left <= 0) return new() { result = RESULT.MISSION_FAIL_STATUS };
            if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, MissionUtil.GetFinishPrice(GetConfig(game, job), left)))
                return new() { result = RESULT.PAY_FAIL_COST };
            game.Save.Missions.Jobs[job] = game.Now;
            return new() { result = RESULT.RESULT_SUCCESS, instanceId = request.instanceId, configId = job };
        });
    }

    /// <summary>Gives the reward of a completed job. Some VIP levels don't have to complete it first.</summary>
    public static MissionAwardReply Claim(GameSession game, int job)
    {
        if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };
        Dictionary<int, int> jobs = game.Save.Missions.Jobs;
        if (!jobs.TryGetValue(job, out int end)) return new() { result = RESULT.MISSION_FAIL_REWARD_GET };
        if ((end == 0 || end > game.Now) && game.Vip?.AllianceTaskAutoFinishSwitch != 1)
            return new() { result = RESULT.MISSION_FAIL_NO_FINISH };
        jobs.Remove(job);
        return MissionRules.GiveReward(game, MissionType.Alliance, job, job, GetConfig(game, job).Award);
    }

    /// <summary>Replaces the jobs that haven't been started.</summary>
    private static void OfferNewJobs(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        save.JobsDay = game.Today;
        foreach (int job in save.Jobs.Where(job => job.Value == 0).Select(job => job.Key).ToArray()) save.Jobs.Remove(job);
        List<AllianceTaskListConfig> others =
            [.. game.Config.AllianceTaskListConfigs.Value!.Values.Where(row => !save.Jobs.ContainsKey(row.TaskID))];
        while (save.Jobs.Count < (game.Vip?.AllianceTaskShowNumber ?? 0)
            && game.PickByWeight(others, row => row.Weight) is { } drawn)
        {
            others.Remove(drawn);
            save.Jobs[drawn.TaskID] = 0;
        }
    }

    private static IEnumerable<Missions> ListJobs(GameSession game) => game.Save.Missions.Jobs.Select(job => new Missions
    {
        missionId = MissionRules.GetMissionId(MissionType.Alliance, job.Key), configId = job.Key, type = (int)MissionType.Alliance,
        progress = job.Value,
        status = (int)(job.Value == 0 ? MissionStatus.Available
            : job.Value > game.Now ? MissionStatus.InProgress : MissionStatus.Completed),
    });

    private static AllianceTaskListConfig GetConfig(GameSession game, int job) => game.Config.AllianceTaskListConfigs.Value![job]!;
}
