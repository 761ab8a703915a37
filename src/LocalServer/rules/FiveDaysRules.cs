using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>Unix time at which the Five Days event began for the player.</summary>
    public int FirstDay { get; set; }

    /// <summary>
    /// IDs of the tasks in the Five Days event whose rewards have been claimed, and of the offers that have been bought.
    /// </summary>
    public HashSet<int> FirstDaysTaken { get; set; } = [];

    /// <summary>Whether the player has received the final prize of the Five Days event.</summary>
    public bool HasFirstPrize { get; set; }

    /// <summary>Whether the Five Days event is over and all unclaimed rewards have been sent.</summary>
    public bool AreFirstDaysOver { get; set; }

    /// <summary>Number of Five Days tasks whose rewards could be claimed after the last request.</summary>
    public int FirstDaysReady { get; set; }

    /// <summary>Total playing time, in seconds.</summary>
    public int SecondsPlayed { get; set; }

    /// <summary>Time of the last request or ping.</summary>
    public int LastSeen { get; set; }
}

/// <summary>
/// Handles the Five Days event for new players: gifts, tasks and offers, and a final prize that depends on the score.
/// </summary>
internal static class FiveDaysRules
{
    private const int Group = 1, GiftContentId = 1, ClaimedStatus = 4;

    /// <summary>
    /// Maximum number of seconds between two updates that counts as playing time. After a longer break, none of it counts.
    /// </summary>
    private const int MaxIdleSeconds = 120;

    public static void Register(RuleBook rules)
    {
        rules.OnNewPlayer("first days", game => game.Save.FirstDay = game.Now);
        rules.OnTimePassed(UpdateFiveDaysEvent);
        rules.AfterRequests(PushCompletedTasks);
        rules.On<GetNewbieActivityData, GetNewbieActivityDataReply>((game, _) => GetFiveDaysInfo(game));
        rules.On<GetDaysActivityReward, GetDaysActivityRewardReply>(ClaimFiveDaysTaskReward);
        rules.On<SetDaysSale, SetDaysSaleReply>(BuyFiveDaysOffer);
        rules.On<GetNewbieActivityReward, GetNewbieActivityRewardReply>((game, _) => new() { result = ClaimFinalPrize(game) });
    }

    private static void UpdateFiveDaysEvent(GameSession game)
    {
        UpdatePlayingTime(game);
        // If the computer's clock was set back, the start of the event may be in the future.
        game.Save.FirstDay = Math.Min(game.Save.FirstDay, game.Now);
        SendUnclaimedRewardsAtEnd(game);
    }

    private static void UpdatePlayingTime(GameSession game)
    {
        int seconds = game.Now - game.Save.LastSeen;
        if (seconds is > 0 and <= MaxIdleSeconds) game.Save.SecondsPlayed += seconds;
        game.Save.LastSeen = game.Now;
    }

    /// <summary>If more tasks of the Five Days event can be claimed than before, adds the event's data to the reply.</summary>
    private static void PushCompletedTasks(GameSession game)
    {
        int claimable = game.Config.NewbieActivityContentTaskConfigs.Value!.Values.Count(CanClaimTaskReward);
        bool hasNewTask = claimable > game.Save.FirstDaysReady;
        if (hasNewTask) game.Envelope.getNewbieActivityDataReply = GetFiveDaysInfo(game);
        game.Save.FirstDaysReady = claimable;

        bool CanClaimTaskReward(NewbieActivityContentTaskConfig task) =>
            !game.Save.FirstDaysTaken.Contains(task.TaskID) && IsTaskCompleted(game, task);
    }

    private static bool IsTaskCompleted(GameSession game, NewbieActivityContentTaskConfig task) =>
        IsEventDayUnlocked(game, GetUnlockDay(task.TaskID)) && IsGoalReached(game, task);

    private static bool IsGoalReached(GameSession game, NewbieActivityContentTaskConfig task) =>
        GetTaskProgress(game, task) >= CityUtil.GetFirstIntInt(task.Value).m_Value;

    private static GetNewbieActivityDataReply GetFiveDaysInfo(GameSession game)
    {
        var reply = new GetNewbieActivityDataReply
        {
            result = RESULT.RESULT_SUCCESS,
            starttime = game.Save.FirstDay,
            score = GetFiveDaysScore(game),
            rewardStatus = game.Save.HasFirstPrize ? 1 : 0,
        };
        foreach (NewbieActivityInfoConfig day in game.Config.NewbieActivityInfoConfigs.Value![Group]!.Values)
            reply.activityList.Add(GetEventDayInfo(game, day.Sort));
        return reply;
    }

    private static NewbieActivity GetEventDayInfo(GameSession game, int day)
    {
        var info = new NewbieActivity { configId = day, unLock = IsEventDayUnlocked(game, day) ? 1 : 0 };
        foreach (NewbieActivityContentTaskConfig task in game.Config.NewbieActivityContentTaskConfigs.Value!.Values)
        {
            if (GetUnlockDay(task.TaskID) != day) continue;

            bool isGift = task.ContentID == GiftContentId;
            List<Welfare> list = isGift ? info.welfareList : info.activityList;
            list.Add(CreateTaskOrOfferEntry(game, task.TaskID, GetTaskProgress(game, task)));
        }
        foreach (int offerId in game.Config.NewbieActivityContentCommodityConfigs.Value!.Keys)
        {
            if (GetUnlockDay(offerId) == day) info.saleList.Add(CreateTaskOrOfferEntry(game, offerId, progress: 0));
        }
        return info;
    }

    private static GetDaysActivityRewardReply ClaimFiveDaysTaskReward(GameSession game, GetDaysActivityReward request)
    {
        if (IsEventOver(game)) return new() { result = RESULT.NEWBIE_ACTIVITY_FAIL_TIMEOUT };

        NewbieActivityContentTaskConfig? task = game.Config.NewbieActivityContentTaskConfigs.Value?[request.instanceId];
        if (task == null || !IsTaskCompleted(game, task)) return new() { result = RESULT.NEWBIE_ACTIVITY_FAIL_NO_FINISH };

        bool isUnclaimed = game.Save.FirstDaysTaken.Add(task.TaskID);
        if (!isUnclaimed) return new() { result = RESULT.NEWBIE_ACTIVITY_FAIL_GET_REWARD };

        game.Give(CityUtil.GetIntInt(task.Award));
        return new() { result = RESULT.RESULT_SUCCESS, instanceId = task.TaskID, score = GetFiveDaysScore(game) };
    }

    private static SetDaysSaleReply BuyFiveDaysOffer(GameSession game, SetDaysSale request)
    {
        NewbieActivityContentCommodityConfig? offer =
            game.Config.NewbieActivityContentCommodityConfigs.Value?[request.instanceId];
        if (offer == null || !IsEventDayUnlocked(game, GetUnlockDay(offer.GoodsId)))
            return new() { result = RESULT.NEWBIE_ACTIVITY_FAIL_TIMEOUT };

        bool isBought = game.Save.FirstDaysTaken.Contains(offer.GoodsId);
        if (isBought) return new() { result = RESULT.NEWBIE_ACTIVITY_FAIL_BOUGHT };

        bool isPaid = game.Pay(CityUtil.GetIntInt(offer.NewCost));
        if (!isPaid) return new() { result = RESULT.PAY_FAIL_COST };

        game.Save.FirstDaysTaken.Add(offer.GoodsId);
        game.Give(CityUtil.GetIntInt(offer.ItemNum));
        return new() { result = RESULT.RESULT_SUCCESS, instanceId = offer.GoodsId, score = GetFiveDaysScore(game) };
    }

    private static RESULT ClaimFinalPrize(GameSession game)
    {
        if (game.Now < game.Save.FirstDay + GetFiveDaysSchedule(game).GetTime) return RESULT.NEWBIE_ACTIVITY_FAIL_NO_GETTIME;
        if (game.Save.HasFirstPrize) return RESULT.NEWBIE_ACTIVITY_FAIL_GET_REWARD;

        game.Save.HasFirstPrize = true;
        game.Give(GetFinalPrize(game, GetFiveDaysScore(game)));
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>
    /// Sends unclaimed rewards by mail when the event is over. Completed tasks count toward the final prize even if their rewards
    /// weren't claimed.
    /// </summary>
    private static void SendUnclaimedRewardsAtEnd(GameSession game)
    {
        if (game.Save.AreFirstDaysOver || !IsEventOver(game)) return;

        game.Save.AreFirstDaysOver = true;
        game.SendUnclaimedRewards("challenge-gifts", ClaimCompletedTasks(game));

        int score = GetFiveDaysScore(game);
        if (game.Save.HasFirstPrize || score <= 0) return;

        game.Save.HasFirstPrize = true;
        game.SendMail("challenge-prize", GetFinalPrize(game, score), $"{score}");
    }

    /// <summary>Marks all completed tasks as claimed, and returns the table cells that contain their rewards.</summary>
    private static List<string> ClaimCompletedTasks(GameSession game)
    {
        List<string> rewards = [];
        foreach (NewbieActivityContentTaskConfig task in game.Config.NewbieActivityContentTaskConfigs.Value!.Values)
        {
            if (!IsGoalReached(game, task)) continue;

            bool isUnclaimed = game.Save.FirstDaysTaken.Add(task.TaskID);
            if (isUnclaimed) rewards.Add(task.Award);
        }
        return rewards;
    }

    private static List<IntInt> GetFinalPrize(GameSession game, int score)
    {
        ICollection<NewbieActivityIntegralConfig> tiers = game.Config.NewbieActivityIntegralConfigs.Value![Group]!.Values;
        NewbieActivityIntegralConfig tier = tiers.FirstOrDefault(tier => tier.Integral >= score) ?? tiers.Last();
        return CityUtil.GetIntInt(tier.Award);
    }

    private static NewbieActivityConfig GetFiveDaysSchedule(GameSession game) => game.Config.NewbieActivityConfigs.Value![1]!;

    /// <summary>
    /// Returns the day on which a task or an offer is unlocked. Its ID begins with that day: 34 is unlocked on day 3.
    /// </summary>
    private static int GetUnlockDay(int id) => id / 10;

    private static bool IsEventDayUnlocked(GameSession game, int day)
    {
        int unlockTime = game.Config.NewbieActivityInfoConfigs.Value![Group]![day].UnlockTime;
        return game.Now >= game.Save.FirstDay + unlockTime && !IsEventOver(game);
    }

    private static bool IsEventOver(GameSession game) => game.Now >= game.Save.FirstDay + GetFiveDaysSchedule(game).ExistTime;

    private static int GetFiveDaysScore(GameSession game) =>
        game.Save.FirstDaysTaken.Sum(id => GetPointsForTaskOrOffer(game.Config, id));

    /// <summary>Returns the points that the player gets for claiming a task's reward or buying an offer.</summary>
    private static int GetPointsForTaskOrOffer(ConfigDataMgr config, int id)
    {
        NewbieActivityContentTaskConfig? task = config.NewbieActivityContentTaskConfigs.Value?[id];
        if (task != null) return task.Integral;

        return config.NewbieActivityContentCommodityConfigs.Value?[id]?.Integral ?? 0;
    }

    private static int GetTaskProgress(GameSession game, NewbieActivityContentTaskConfig task) =>
        MissionCounts.GetMissionCount(game, (MissionKind)CityUtil.GetFirstIntInt(task.Value).m_Key, subject: 0);

    private static Welfare CreateTaskOrOfferEntry(GameSession game, int id, int progress) => new()
    {
        instanceId = id,
        configId = id,
        progress = progress,
        status = game.Save.FirstDaysTaken.Contains(id) ? ClaimedStatus : 0,
    };
}
