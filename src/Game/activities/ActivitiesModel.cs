using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>
/// The current events: daily sign-in, free vigor, monthly cards, chests for spending diamonds, the community page and a survey.
/// </summary>
public sealed class ActivitiesModel
{
    /// <summary>
    /// Types of limited events. Types 1 to 3 are the royal, dragon and divine chests, which players get for spending diamonds.
    /// </summary>
    public const int Community = 4, Survey = 5;

    /// <summary>Tabs of the permanent events. The tab of a limited event is its type plus <see cref="TabOffset"/>.</summary>
    public const int SignInTab = 0, CardsTab = 1, FreeVigorTab = 2, TabOffset = 2;

    /// <summary>Names of the community page and the survey in messages to and from the server.</summary>
    private const string CommunityUrlType = "FB", SurveyUrlType = "Survey";

    private const RECEIVE_STATUS Locked = RECEIVE_STATUS.STATUS_UNRECEIVE, Claimable = RECEIVE_STATUS.STATUS_RECEIVABLE,
        Claimed = RECEIVE_STATUS.STATUS_RECEIVE;

    /// <summary>The next scheduled request for each tab's data.</summary>
    private readonly Dictionary<int, ScheduledRequest> _scheduledRequests = [];
    private readonly Dictionary<int, long> _closingTimes = [];

    public RECEIVE_STATUS signinStatus { get; private set; }

    /// <summary>Number of days in the 15-day calendar that the player has already claimed.</summary>
    public int signinDayNum { get; private set; }

    /// <summary>Server time of the next sign-in.</summary>
    public long nextTime { get; private set; }

    /// <summary>End times of the limited events, by type.</summary>
    public Dictionary<int, int> endTimeDic { get; } = [];

    private Dictionary<int, List<ActBox>> actBoxListDic { get; } = [];

    /// <summary>
    /// <c>Recharge</c> is the number of diamonds spent toward a monthly card, and <c>SurplusDays</c> is the number of days for
    /// which the card remains active.
    /// </summary>
    public int Recharge1 { get; private set; }
    public int SurplusDays1 { get; private set; }
    public int Recharge2 { get; private set; }
    public int SurplusDays2 { get; private set; }

    /// <summary>Whether the first monthly card is active. As long as it is, sweeps cost no tickets.</summary>
    public bool CardStatus1 => SurplusDays1 > 0;
    public bool CardStatus2 => SurplusDays2 > 0;

    public RECEIVE_STATUS sunStatus { get; private set; }
    public int sunTime { get; private set; }
    public RECEIVE_STATUS moonStatus { get; private set; }
    public int moonTime { get; private set; }

    /// <summary>
    /// Status of the rewards for visiting the community page (<c>fb</c>) and for taking part in the survey (<c>qa</c>).
    /// </summary>
    public RECEIVE_STATUS fbStatus { get; private set; }
    public RECEIVE_STATUS qaStatus { get; private set; }

    public RECEIVE_STATUS GetLinkStatus(int type) => type == Community ? fbStatus : qaStatus;

    public bool GetActIsOpen(int type) => _closingTimes.GetValueOrDefault(type) > EngineUtil.GetServerTime();

    /// <summary>Returns the chests of the given type: claimable ones first, then locked ones, then claimed ones.</summary>
    public IEnumerable<ActBox> GetBoxListByType(int type)
    {
        List<ActBox> chests = actBoxListDic.GetValueOrDefault(type, []);
        return chests.OrderBy(GetOrder).ThenBy(chest => chest.boxId);

        static int GetOrder(ActBox chest) => chest.isReward switch
        {
            Claimable => 0,
            Locked => 1,
            _ => 2,
        };
    }

    public static BuiltInActivityContentConfig? getRechargeActConfig(int type, int boxId)
    {
        BuiltInActivityContentConfig? row =
            ConfigDataMgr.Instance.BuiltInActivityContentConfigs.Value?[type]?.GetValueOrDefault(boxId);
        if (row == null) Debug.LogError($"type = {type}  ========id={boxId}的配置文件没有找到");
        return row;
    }

    /// <summary>Whether a tab needs a notification badge, usually because there's something to claim.</summary>
    public bool HasBadge(int tab)
    {
        if (tab == CardsTab) return false;
        if (tab == SignInTab) return !HasSignedIn;
        if (tab == FreeVigorTab) return IsClaimable(sunStatus) || IsClaimable(moonStatus);

        int type = tab - TabOffset;
        // When an event has ended, its tab is hidden, so players couldn't claim anything.
        if (!GetActIsOpen(type)) return false;
        if (type is Community or Survey)
        {
            // The badge also invites players to open the link, so it stays until the reward has been claimed.
            bool isClaimed = GetLinkStatus(type) == Claimed;
            return !isClaimed;
        }

        List<ActBox> chests = actBoxListDic.GetValueOrDefault(type, []);
        return chests.Exists(chest => IsClaimable(chest.isReward));
    }

    private bool HasSignedIn => signinStatus != RECEIVE_STATUS.STATUS_UNRECEIVE;

    private static bool IsClaimable(RECEIVE_STATUS status) => status == Claimable;

    /// <summary>
    /// Whether the events button on the main screen has a notification badge. The badges of the community page and the survey
    /// don't count.
    /// </summary>
    public bool GetActivitiesRedPoint()
    {
        const int communityTab = TabOffset + Community;
        return Enumerable.Range(0, communityTab).Any(HasBadge);
    }

    public void Register()
    {
        App.Current.Every(1, SendScheduledRequests, PlayerContext.Instance.Session);
        ServerMessages.On<GetActivityCheckInStatusReply>(UpdateFrom);
        ServerMessages.On<GetActivityGodsStatusReply>(UpdateFrom);
        ServerMessages.On<GetActivityContractStatusReply>(UpdateFrom);
        ServerMessages.On<GetActivityDiamondStatusReply>(UpdateFrom);
        ServerMessages.On<GetUrlRewardReply>(UpdateFrom, result => Debug.Log(result));
    }

    public void GetActivityCheckInStatus() => Send(new() { getActivityCheckInStatus = new() });

    public void GetActivityGodsStatus() => Send(new() { getActivityGodsStatus = new() });

    public void GetActivityContractStatus() => Send(new() { getActivityContractStatus = new() });

    public void LoadChests(int type) => Send(new() { getActivityDiamondStatus = new() { boxType = (ACT_BOX_TYPE)type } });

    /// <summary>
    /// Tells the server that the player has opened the community page or the survey, or claims the reward for doing so.
    /// </summary>
    public void SendLinkAction(int type, URL_ACT act)
    {
        string urlType = type == Community ? CommunityUrlType : SurveyUrlType;
        Send(new() { getUrlReward = new() { urlType = urlType, urlAct = act } });
    }

    /// <summary>Claims today's sign-in reward.</summary>
    /// <param name="onSignedIn">Called when the server has confirmed the sign-in.</param>
    public void SignIn(Action onSignedIn)
    {
        var request = new ClientMessage { getActivityCheckInReward = new() };
        NetworkManager.Instance.Send<GetActivityCheckInRewardReply>(request, reply =>
        {
            UpdateSignIn(Claimed, reply.dayNum, reply.nextTime);
            RaiseEvents(EventNameConstant.EventOnSigninSuc, SignInTab);
            ShowSignInReward();
            onSignedIn();
        });
    }

    private void ShowSignInReward()
    {
        BuiltInSignConfig? today =
            ConfigDataMgr.Instance.BuiltInSignConfigs.Value?.Values.FirstOrDefault(day => day.Time == signinDayNum);
        if (today != null) RewardPopups.Show(CityUtil.GetItems(today.Award));
    }

    public void ClaimFreeVigor(ACT_GOD_TYPE type)
    {
        var request = new ClientMessage { getActivityGodsReward = new() { godType = type } };
        NetworkManager.Instance.Send<GetActivityGodsRewardReply>(request, reply =>
        {
            SetVigorClaimed(type, reply.nextTime);
            ScheduleFreeVigorRequest();
            RaiseEvents(EventNameConstant.EventOnGodsStatus, FreeVigorTab);
            RewardPopups.Show(GetRewards(reply));
        });
    }

    private static List<Item> GetRewards(GetActivityGodsRewardReply reply)
    {
        List<Item> rewards = [.. reply.itemList?.item ?? []];
        foreach (Currency currency in reply.currencyList?.currency ?? [])
            rewards.Add(new Item { configId = (int)currency.type, count = currency.num });
        return rewards;
    }

    private void SetVigorClaimed(ACT_GOD_TYPE type, int nextClaimTime)
    {
        if (type == ACT_GOD_TYPE.GOD_SUN)
        {
            sunStatus = Claimed;
            sunTime = nextClaimTime;
        }
        else
        {
            moonStatus = Claimed;
            moonTime = nextClaimTime;
        }
    }

    /// <summary>Claims one of the chests that players get for spending diamonds.</summary>
    public void OpenChest(int type, int boxId)
    {
        var openedChest = new GetActivityDiamondReward { boxType = (ACT_BOX_TYPE)type, boxId = boxId };
        var request = new ClientMessage { getActivityDiamondReward = openedChest };
        NetworkManager.Instance.Send<GetActivityDiamondRewardReply>(request, _ =>
        {
            ActBox? chest = actBoxListDic.GetValueOrDefault(type, []).Find(box => box.boxId == boxId);
            if (chest != null)
                chest.isReward = Claimed;
            else
                Debug.LogError("没有找到宝箱 id=" + boxId);

            RaiseEvents(EventNameConstant.EventOnRefreshRechargeAct, type + TabOffset);
            RewardPopups.Show(CityUtil.GetItems(getRechargeActConfig(type, boxId)?.Award));
        });
    }

    private void UpdateFrom(GetActivityCheckInStatusReply reply)
    {
        UpdateSignIn(reply.receiveStatus, reply.dayNum, reply.nextTime);
        RaiseEvents(EventNameConstant.EventOnRefreshSignin, SignInTab);
    }

    private void UpdateFrom(GetActivityGodsStatusReply reply)
    {
        sunStatus = reply.sunStatus;
        sunTime = reply.sunTime;
        moonStatus = reply.moonStatus;
        moonTime = reply.moonTime;
        ScheduleFreeVigorRequest();
        RaiseEvents(EventNameConstant.EventOnGodsStatus, FreeVigorTab);
    }

    private void UpdateFrom(GetActivityContractStatusReply reply)
    {
        Recharge1 = reply.elfMoney;
        SurplusDays1 = reply.elfDay;
        Recharge2 = reply.angleMoney;
        SurplusDays2 = reply.angleDay;
        RaiseEvents(EventNameConstant.EventOnRefreshActivityTab, CardsTab);
    }

    private void UpdateFrom(GetActivityDiamondStatusReply reply)
    {
        int type = (int)reply.boxType;
        actBoxListDic[type] = reply.boxList?.ActBox ?? [];
        UpdatePeriod(type, reply.startTime, reply.endTime, () => LoadChests(type));
        RaiseEvents(EventNameConstant.EventOnRefreshRechargeAct, type + TabOffset);
    }

    private void UpdateFrom(GetUrlRewardReply reply)
    {
        int type = reply.urlType == CommunityUrlType ? Community : Survey;
        if (type == Community)
            fbStatus = reply.status;
        else
            qaStatus = reply.status;

        // STATUS_LOGIN only asks for the current data. The server doesn't count it as a visit.
        UpdatePeriod(type, reply.startTime, reply.endTime, sendRequest: () => SendLinkAction(type, URL_ACT.STATUS_LOGIN));
        if (reply.urlAct == URL_ACT.STATUS_REWARD) RewardPopups.Show(reply.itemList?.item ?? []);
        RaiseEvents(EventNameConstant.EventOnRefreshFBAndQAReward, type + TabOffset);
    }

    private void UpdateSignIn(RECEIVE_STATUS status, int dayCount, long nextSignIn)
    {
        signinStatus = status;
        signinDayNum = dayCount;
        nextTime = nextSignIn;
        ScheduleRequest(SignInTab, nextSignIn, GetActivityCheckInStatus);
    }

    /// <summary>Schedules a request that's sent as soon as the next gift of free vigor is available.</summary>
    private void ScheduleFreeVigorRequest()
    {
        const int never = int.MaxValue;
        long now = EngineUtil.GetServerTime();
        int nextSun = sunTime >= now ? sunTime : never;
        int nextMoon = moonTime >= now ? moonTime : never;
        ScheduleRequest(FreeVigorTab, Math.Min(nextSun, nextMoon), GetActivityGodsStatus);
    }

    /// <summary>Updates the end time of a limited event, and schedules the next request for the event's data.</summary>
    private void UpdatePeriod(int type, int start, int end, Action sendRequest)
    {
        long now = EngineUtil.GetServerTime();
        UpdateEndTime(type, end, now);

        // Send the request again when the event starts or ends, because the next event may follow immediately.
        bool hasStarted = now >= start;
        int nextChange = hasStarted ? end : start;
        ScheduleRequest(type + TabOffset, nextChange, sendRequest);
    }

    /// <summary>
    /// Updates the time when a limited event closes. If an end time is already in the past when the server first sends it, the
    /// event stays open.
    /// </summary>
    private void UpdateEndTime(int type, int end, long now)
    {
        const int unknown = -1;
        const long never = long.MaxValue;
        bool isNewEnd = end != endTimeDic.GetValueOrDefault(type, unknown);
        endTimeDic[type] = end;

        // If the server repeats the same end time after the event has ended, the event stays closed.
        if (isNewEnd) _closingTimes[type] = end > now ? end : never;
    }

    /// <summary>
    /// Schedules the next request for a tab's data, which replaces the previous one. If the given time has already passed, only
    /// cancels the previous request.
    /// </summary>
    private void ScheduleRequest(int tab, long time, Action sendRequest)
    {
        long now = EngineUtil.GetServerTime();
        // Don't replace a request that's about to be sent.
        bool isPreviousDue = _scheduledRequests.GetValueOrDefault(tab)?.Time < now;
        if (isPreviousDue) return;

        if (time >= now)
            _scheduledRequests[tab] = new(time, sendRequest);
        else
            _scheduledRequests.Remove(tab);
    }

    /// <summary>Sends the scheduled requests that are due.</summary>
    private void SendScheduledRequests()
    {
        long now = EngineUtil.GetServerTime();
        KeyValuePair<int, ScheduledRequest>[] dueRequests = [.. _scheduledRequests.Where(entry => entry.Value.Time < now)];
        foreach ((int tab, ScheduledRequest request) in dueRequests)
        {
            _scheduledRequests.Remove(tab);
            request.Send();
        }
    }

    private sealed record ScheduledRequest(long Time, Action Send);

    private static void RaiseEvents(string change, int tab)
    {
        EventManager.Brocast(change, tab - TabOffset);
        EventManager.Brocast(EventNameConstant.EventOnRefreshActRedPoint, tab);
    }

    private static void Send(ClientMessage request) => NetworkManager.Instance.SendProtobufMessage(request);
}
