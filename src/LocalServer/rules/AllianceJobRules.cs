/*
 * Runs the timed jobs that alliance members start, speed up and claim. The state is a saved
 * dictionary from job ID to end time, and a job's status is worked out from that time and the
 * server's clock. Register connects the request handlers and a check that corrects the end times
 * as time passes. Listing the jobs on a new day or paying for a refresh replaces those that
 * haven't been started, while claiming removes a job and passes its reward to MissionRules.
 */
using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>
/// Manages the jobs that an alliance offers to its members. Only one can run at a time, and there are new ones each day.
/// </summary>
internal static class AllianceJobRules
{
    /// <summary>
    /// Key for <see cref="GameSession.GetDailyCount"/>, which returns how often the player has paid for new jobs today.
    /// </summary>
    private const string RefreshKey = "alliance jobs";

    /// <summary>End time of a job that hasn't been started.</summary>
    private const int NotStarted = 0;

    /// <summary>Seconds by which the client's countdowns may be ahead of the server's clock.</summary>
    private const int Tolerance = 1;

    public static void Register(RuleBook rules)
    {
        rules.OnTimePassed(LimitAllianceJobEndTimes);
        rules.On<GetAllianceMissions, GetAllianceMissionsReply>((game, _) => GetAllianceJobs(game));
        rules.On<RefreshAllianceMission, RefreshAllianceMissionReply>((game, _) => BuyNewAllianceJobs(game));
        rules.On<StartAllianceMission, StartAllianceMissionReply>(StartAllianceJob);
        rules.On<SpeedAllianceMission, SpeedAllianceMissionReply>(FinishAllianceJobInstantly);
    }

    private static void LimitAllianceJobEndTimes(GameSession game)
    {
        // If the computer's clock was set back, jobs would end too late. Don't let any job take longer than its normal duration.
        Dictionary<int, int> jobs = game.Save.Missions.Jobs;
        // Loops over a copy because the body writes to the dictionary. With the clock at 1000 and
        // a duration of 600, an end time of 5000 becomes 1600. Jobs that haven't been started keep
        // their 0, since a minimum can't raise it.
        foreach ((int job, int endTime) in jobs.ToArray())
            jobs[job] = Math.Min(endTime, game.Now + GetAllianceJobConfig(game, job).FinishTime);
    }

    private static GetAllianceMissionsReply GetAllianceJobs(GameSession game)
    {
        if (game.Save.Alliance.Own == null) return new() { result = RESULT.RESULT_SUCCESS };

        // Any difference in the day counts, so the offer is also renewed if the clock was set back
        // to an earlier day.
        if (game.Save.Missions.JobsDay != game.Today) OfferNewAllianceJobs(game);
        var reply = new GetAllianceMissionsReply
        {
            result = RESULT.RESULT_SUCCESS,
            useFreeNum = game.GetDailyCount(RefreshKey),
        };
        reply.missionList.AddRange(ListAllianceJobs(game));
        return reply;
    }

    private static RefreshAllianceMissionReply BuyNewAllianceJobs(GameSession game)
    {
        if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };

        // This is the number that the new purchase would have. With a limit of 3 and 3 purchases
        // made, it's 4 and refused.
        int refreshesToday = game.GetDailyCount(RefreshKey) + 1;
        if (refreshesToday > game.Config.GetCoefficient("AllianceTaskRefreshCount"))
            return new() { result = RESULT.MISSION_FAIL_REFRESH_NO_ENOUGH };

        // The price depends on how often the player has already paid for new jobs today.
        string? price = game.Config.GetTimeConsumeConfigByTimes(refreshesToday)?.AllianceTaskRefresh;
        bool isPaid = game.Pay(CityUtil.GetIntInt(price));
        if (!isPaid) return new() { result = RESULT.PAY_FAIL_COST };

        // Count the purchase only after payment, so that a failed one uses up neither an attempt
        // nor the current offer.
        game.AddToDailyCount(RefreshKey);
        OfferNewAllianceJobs(game);
        var reply = new RefreshAllianceMissionReply { result = RESULT.RESULT_SUCCESS, useFreeNum = refreshesToday };
        reply.missionList.AddRange(ListAllianceJobs(game));
        return reply;
    }

    private static StartAllianceMissionReply StartAllianceJob(GameSession game, StartAllianceMission request)
    {
        if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };

        Dictionary<int, int> jobs = game.Save.Missions.Jobs;
        int job = GetAllianceJobId(request.instanceId);
        // TryGetValue sets endTime to 0 for an unknown job, which equals NotStarted, so its return
        // value has to be checked too.
        bool isAvailable = jobs.TryGetValue(job, out int endTime) && endTime == NotStarted;
        // Completed jobs that haven't been claimed don't block a start.
        bool isOtherRunning = jobs.Values.Any(otherEnd => GetAllianceJobStatus(game, otherEnd) == MissionStatus.InProgress);
        if (!isAvailable || isOtherRunning) return new() { result = RESULT.MISSION_FAIL_STATUS };

        jobs[job] = game.Now + GetAllianceJobConfig(game, job).FinishTime;
        return new() { result = RESULT.RESULT_SUCCESS, instanceId = request.instanceId, configId = job };
    }

    private static SpeedAllianceMissionReply FinishAllianceJobInstantly(GameSession game, SpeedAllianceMission request)
    {
        if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };

        int job = GetAllianceJobId(request.instanceId);
        // A job that's missing or not started counts as 0 here, so the difference is negative and
        // the request is refused below.
        int secondsLeft = game.Save.Missions.Jobs.GetValueOrDefault(job) - game.Now;
        if (secondsLeft <= 0) return new() { result = RESULT.MISSION_FAIL_STATUS };

        int price = MissionUtil.GetFinishPrice(GetAllianceJobConfig(game, job), secondsLeft);
        bool isPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, price);
        if (!isPaid) return new() { result = RESULT.PAY_FAIL_COST };

        // An end time of now counts as completed, so the reward can be claimed right away.
        game.Save.Missions.Jobs[job] = game.Now;
        return new() { result = RESULT.RESULT_SUCCESS, instanceId = request.instanceId, configId = job };
    }

    /// <summary>Gives the reward for a completed job. At high VIP levels, the job doesn't have to be completed first.</summary>
    public static MissionAwardReply ClaimAllianceJobReward(GameSession game, int job)
    {
        if (game.Save.Alliance.Own == null) return new() { result = RESULT.ALLIANCE_FAIL_NOTJOIN };

        Dictionary<int, int> jobs = game.Save.Missions.Jobs;
        if (!jobs.TryGetValue(job, out int endTime)) return new() { result = RESULT.MISSION_FAIL_REWARD_GET };

        bool isCompleted = GetAllianceJobStatus(game, endTime) == MissionStatus.Completed;
        // An early claim skips the status check, so it also works for a job that was never
        // started.
        bool canClaimEarly = game.Vip?.AllianceTaskAutoFinishSwitch == 1;
        if (!isCompleted && !canClaimEarly) return new() { result = RESULT.MISSION_FAIL_NO_FINISH };

        // The job is removed before the reward is given, so a second claim finds nothing. Its
        // place stays empty until the next new offer.
        jobs.Remove(job);
        string reward = GetAllianceJobConfig(game, job).Award;
        return MissionRules.GiveMissionReward(game, MissionType.Alliance, number: job, configId: job, reward);
    }

    /// <summary>Replaces the jobs that haven't been started.</summary>
    private static void OfferNewAllianceJobs(GameSession game)
    {
        MissionSave save = game.Save.Missions;
        save.JobsDay = game.Today;
        foreach ((int job, int endTime) in save.Jobs.ToArray())
        {
            if (endTime == NotStarted) save.Jobs.Remove(job);
        }

        List<AllianceTaskListConfig> candidates =
            [.. game.Config.AllianceTaskListConfigs.Value!.Values.Where(row => !save.Jobs.ContainsKey(row.TaskID))];
        // Without VIP data the limit is 0 and nothing is added. Running and unclaimed jobs take up
        // places: with a limit of 5 and 2 jobs kept, the loop adds up to 3.
        int maxJobs = game.Vip?.AllianceTaskShowNumber ?? 0;
        while (save.Jobs.Count < maxJobs)
        {
            AllianceTaskListConfig? picked = game.PickByWeight(candidates, row => row.Weight);
            if (picked == null) break;

            // Without this, the same job could be picked again, which wouldn't raise the count.
            candidates.Remove(picked);
            save.Jobs[picked.TaskID] = NotStarted;
        }
    }

    private static IEnumerable<Missions> ListAllianceJobs(GameSession game)
    {
        foreach ((int job, int endTime) in game.Save.Missions.Jobs)
        {
            yield return new Missions
            {
                missionId = MissionRules.GetMissionId(MissionType.Alliance, job),
                configId = job,
                type = (int)MissionType.Alliance,
                // For alliance jobs, the client expects the end time here.
                progress = endTime,
                status = (int)GetAllianceJobStatus(game, endTime),
            };
        }
    }

    private static MissionStatus GetAllianceJobStatus(GameSession game, int endTime)
    {
        if (endTime == NotStarted) return MissionStatus.Available;
        // With a tolerance of 1, a job that ends at 1000 is in progress at 998 and completed from
        // 999 on.
        return endTime > game.Now + Tolerance ? MissionStatus.InProgress : MissionStatus.Completed;
    }

    /// <summary>
    /// Reverses MissionRules.GetMissionId by subtracting the mission ID of job 0. The result isn't
    /// checked here, so callers must look it up in the saved jobs.
    /// </summary>
    private static int GetAllianceJobId(int missionId) => missionId - MissionRules.GetMissionId(MissionType.Alliance, 0);

    private static AllianceTaskListConfig GetAllianceJobConfig(GameSession game, int job) =>
        game.Config.AllianceTaskListConfigs.Value![job]!;
}
