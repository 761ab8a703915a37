using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>
/// The Five Days event for new players. Claiming gifts, completing tasks and buying offers earns points, which determine the
/// final reward.
/// </summary>
public sealed class RookieActivityModel
{
    /// <summary>ID of the Five Days event in the table of unlock levels.</summary>
    public const int FunctionId = 201;

    private const int EventId = 1, ScheduleId = 1, MaxScore = 100;

    private readonly HashSet<int> _daysWithSeenOffers = [];

    /// <summary>The selected day and the selected tab, both starting at 1.</summary>
    public int currSelectDay { get; set; } = 1;
    public int currSelectActivity { get; set; } = 1;

    public int starttime { get; private set; }
    public int endTime { get; private set; }
    public bool IsOver => endTime > 0 && endTime <= EngineUtil.GetServerTime();

    /// <summary>Server time from which the final reward can be claimed.</summary>
    public int canGetTime { get; private set; }

    public int score { get; private set; }
    public int scoreMax => MaxScore;
    public bool IsRewardClaimed { get; private set; }
    public List<RookieActivityData> activitylist { get; private set; } = [];

    /// <summary>Whether an unlocked day has a reward to claim.</summary>
    public bool IsShowRed() => activitylist.Exists(day => day.IsOpen && (day.isRedByWelfare || day.isRedByActivity));

    /// <summary>Returns the time when a day is unlocked.</summary>
    private long GetUnlockTime(int day)
    {
        NewbieActivityInfoConfig? row =
            ConfigDataMgr.Instance.NewbieActivityInfoConfigs.Value?[EventId]?.GetValueOrDefault(day);
        return starttime + (row?.UnlockTime ?? 0);
    }

    /// <summary>Whether a day should be unlocked by now, although it was still locked in the server's last reply.</summary>
    public bool HasNewDay
    {
        get
        {
            long now = EngineUtil.GetServerTime();
            if (now >= endTime) return false;

            for (int i = 0; i < activitylist.Count; i++)
            {
                if (!activitylist[i].IsOpen && GetUnlockTime(day: i + 1) < now) return true;
            }
            return false;
        }
    }

    /// <summary>Returns the text that explains why a day is locked.</summary>
    public string GetLockReason(int day)
    {
        long secondsLeft = GetUnlockTime(day) - EngineUtil.GetServerTime();
        // The server may unlock a day later than planned.
        return secondsLeft > 0 ? Localize(Texts.ReadyIn, Duration.Short(secondsLeft)) : nameof(RESULT.RESULT_FAIL_LOCK);
    }

    public RookieActivityData? GetCurrData() => activitylist.ElementAtOrDefault(currSelectDay - 1);

    /// <summary>Whether a higher score could still bring a better final reward.</summary>
    public bool CanImproveFinalReward => GetRewardTier(score) != GetRewardTier(MaxScore);

    /// <summary>Returns the final reward for the current score.</summary>
    public IntInt GetItem4Score() => CityUtil.GetFirstIntInt(GetRewardTier(score)?.Award);

    /// <summary>Removes the notification badge from a day's offers after the player has seen them.</summary>
    public void SetClickShop(int day) => _daysWithSeenOffers.Add(day);

    public bool GetIsClickShop(int day) => _daysWithSeenOffers.Contains(day);

    /// <summary>Updates the Five Days event from the server's reply.</summary>
    public void SetNewbieActivityDataReply(GetNewbieActivityDataReply reply)
    {
        NewbieActivityConfig? times = ConfigDataMgr.Instance.NewbieActivityConfigs.Value?[ScheduleId];
        // Both times in the table are in seconds from the start of the event.
        starttime = reply.starttime;
        endTime = starttime + (times?.ExistTime ?? 0);
        canGetTime = starttime + (times?.GetTime ?? 0);
        score = reply.score;
        IsRewardClaimed = reply.rewardStatus == 1;
        activitylist = [.. reply.activityList.Select(day => new RookieActivityData(day))];
        RaiseEvents();
    }

    public void ClaimTask(RookieActivityListData task)
    {
        var request = new ClientMessage { getDaysActivityReward = new() { instanceId = task.instanceId } };
        Send<GetDaysActivityRewardReply>(request, reply => HandleClaim(task, reply.score));
    }

    public void ConfirmPurchase(RookieActivityListData offer)
    {
        int price = CityUtil.GetFirstIntInt(offer.shopConfig?.NewCost).m_Value;
        PopUpUtil.Confirm(Localize(Texts.AskBuyOffer, price), SendPurchase, title: Texts.BuyOffer);

        void SendPurchase()
        {
            var request = new ClientMessage { setDaysSale = new() { instanceId = offer.instanceId } };
            Send<SetDaysSaleReply>(request, reply => HandleClaim(offer, reply.score));
        }
    }

    public void ClaimFinalReward() => Send<GetNewbieActivityRewardReply>(new() { getNewbieActivityReward = new() }, _ =>
    {
        IsRewardClaimed = true;
        // Use the current score, because it may have increased since the request was sent.
        IntInt reward = GetItem4Score();
        RewardPopups.Show([new Item { configId = reward.m_Key, count = reward.m_Value }]);
    });

    /// <summary>
    /// Updates the score, marks the task as claimed or the offer as bought, and shows what the player received.
    /// </summary>
    private void HandleClaim(RookieActivityListData entry, int newScore)
    {
        score = newScore;
        // Look for the entry by ID, because the list may have been replaced while the request was pending. A task and an offer
        // can have the same ID.
        foreach (RookieActivityListData current in activitylist.SelectMany(day => day.All))
        {
            bool isSameEntry = current.instanceId == entry.instanceId && current.IsOffer == entry.IsOffer;
            if (isSameEntry) current.isGet = true;
        }
        RewardPopups.Show(entry.items);
    }

    private static NewbieActivityIntegralConfig? GetRewardTier(int score)
    {
        List<NewbieActivityIntegralConfig> tiers =
            ConfigDataMgr.Instance.NewbieActivityIntegralConfigs.Value?[EventId]?.Values.ToList() ?? [];
        return tiers.Find(tier => tier.Integral >= score) ?? tiers.LastOrDefault();
    }

    private static void RaiseEvents()
    {
        EventManager.Brocast(EventNameConstant.EventOnRefreshRookieActivity);
        EventManager.Brocast(EventNameConstant.EventOnRefreshRookieActivityRedPoint);
    }

    private static void Send<TReply>(ClientMessage request, Action<TReply> onReply) where TReply : Record, IReply =>
        NetworkManager.Instance.Send<TReply>(request, reply =>
        {
            onReply(reply);
            RaiseEvents();
        });
}

/// <summary>A day of the Five Days event, with its gifts, tasks and offers.</summary>
public sealed class RookieActivityData(NewbieActivity day)
{
    public bool IsOpen => day.unLock == 1;

    public List<RookieActivityListData> welfareList { get; } =
        [.. day.welfareList.Select(entry => new RookieActivityListData(entry, isShop: false))];
    public List<RookieActivityListData> activityList { get; } =
        [.. day.activityList.Select(entry => new RookieActivityListData(entry, isShop: false))];

    public List<RookieActivityListData> shopList { get; } =
        [.. day.saleList.Select(entry => new RookieActivityListData(entry, isShop: true))];

    public IEnumerable<RookieActivityListData> All => [.. welfareList, .. activityList, .. shopList];

    public bool isRedByWelfare => welfareList.Exists(task => task.isCanGet);
    public bool isRedByActivity => activityList.Exists(task => task.isCanGet);
    public bool isRedByShop => shopList.Exists(offer => offer.isCanGet);
}

/// <summary>A task or an offer of the Five Days event.</summary>
public sealed class RookieActivityListData
{
    private const int ClaimedStatus = (int)MissionStatus.Claimed, PlayingTimeKind = (int)MissionKind.SecondsPlayed;

    private readonly Welfare _state;
    private readonly double _loadTime = App.Current.Clock.FrameTime;

    public RookieActivityListData(Welfare state, bool isShop)
    {
        _state = state;
        IsOffer = isShop;
        if (isShop)
            shopConfig = ConfigDataMgr.Instance.NewbieActivityContentCommodityConfigs.Value?[state.configId];
        else
            config = ConfigDataMgr.Instance.NewbieActivityContentTaskConfigs.Value?[state.configId];

        IntInt goal = CityUtil.GetFirstIntInt(config?.Value);
        bool countsPlayingTime = goal.m_Key == PlayingTimeKind;
        configValue = goal.m_Value;
        currType = countsPlayingTime ? EmActivityType.Time : EmActivityType.Progress;
        items = CityUtil.GetItems(config?.Award ?? shopConfig?.ItemNum);
        isGet = state.status == ClaimedStatus;
    }

    public int instanceId => _state.instanceId;

    /// <summary>Whether this is an offer and not a task.</summary>
    public bool IsOffer { get; }

    public NewbieActivityContentTaskConfig? config { get; }
    public NewbieActivityContentCommodityConfig? shopConfig { get; }
    public List<Item> items { get; }
    public int configValue { get; }
    public EmActivityType currType { get; }

    /// <summary>
    /// Current progress. If the task counts playing time, the time since the server's last reply is included, except for the time
    /// during which the computer was asleep.
    /// </summary>
    public int Progress
    {
        get
        {
            if (currType != EmActivityType.Time) return _state.progress;

            int secondsSinceReply = (int)(App.Current.Clock.FrameTime - _loadTime);
            return _state.progress + secondsSinceReply;
        }
    }

    /// <summary>Whether the reward was claimed or the offer was bought.</summary>
    public bool isGet { get; set; }

    public bool isCanGet => !isGet && (shopConfig != null || Progress >= configValue);
}
