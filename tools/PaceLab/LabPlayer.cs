/*
 * Plays the game against a dispatcher in the same process, on a clock that the player moves
 * forward. PlayVisit sets the end of the visit and runs its steps in a fixed order. The steps read
 * the save and the config directly to choose what to do, but act by sending requests. Send passes
 * a request to the dispatcher, lets the ledger record what changed, and moves the clock if the
 * request was accepted. Callers use WaitUntil between visits to let the hours pass.
 */
using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.CURRENCY_TYPE;

namespace VelkGame.PaceLab;

/// <summary>
/// Simulates a player who makes sensible decisions. The decisions are based on the server's data, but all actions are normal
/// requests and take time.
/// </summary>
sealed partial class LabPlayer
{
    /// <summary>
    /// A visit of 20 minutes has 1,200 seconds, so 600 accepted requests fill it if nothing else
    /// takes time.
    /// </summary>
    private const int SecondsPerAction = 2;

    private readonly ServerClock _clock;
    private readonly GameSession _game;
    private readonly Dispatcher _server;
    private readonly int _fightsPerTrial;
    private int _visitEnd;

    /// <param name="fightsPerTrial">Number of fights in each open daily trial per visit.</param>
    public LabPlayer(string folder, int fightsPerTrial)
    {
        _fightsPerTrial = fightsPerTrial;
        _clock = new ServerClock(TimeProvider.System);
        _game = new GameSession(new ConfigDataMgr(), _clock);
        RuleBook rules = RuleBook.CreateWithAllDomains();
        _server = new Dispatcher(rules, _game, new SaveFile(Path.Combine(folder, "player.json")));
        Diary = new Diary(_game);
        Ledger = new Ledger(_game);
        rules.OnPlayerEvent((_, data) => Diary.RecordEvent(data));
    }

    public Diary Diary { get; }
    public Ledger Ledger { get; }

    private ConfigDataMgr Config => _game.Config;
    private PlayerSave Save => _game.Save;
    private int Level => Save.User.level;
    private bool HasTime => _game.Now < _visitEnd;

    /// <summary>Waits until the clock shows this hour. For example, 8.5 is half past eight.</summary>
    public void WaitUntil(double hour)
    {
        // Both values are seconds since local midnight. At 12:00, waiting for 21.5 gives 77,400 -
        // 43,200 = 34,200 seconds. At 21:35, waiting for 12 gives 43,200 - 77,700 = -34,500, and
        // adding a day makes it 51,900. Waiting for the current time takes a full day, because 0
        // also counts as tomorrow.
        int timeOfDay = (_game.Now + GameSession.TimeZone) % GameSession.SecondsPerDay;
        int wait = (int)(hour * 3600) - timeOfDay;
        bool isTomorrow = wait <= 0;
        if (isTomorrow) wait += GameSession.SecondsPerDay;
        _clock.Advance(TimeSpan.FromSeconds(wait));
    }

    /// <summary>Plays for a number of minutes.</summary>
    /// <param name="away">Seconds until the next visit. The training camps are kept busy until then.</param>
    public void PlayVisit(int minutes, int away)
    {
        // Sending a request doesn't check this deadline. Loops have to ask HasTime themselves, and
        // a step that has begun may run past the end.
        _visitEnd = _game.Now + minutes * 60;
        Diary.StartVisit();

        ClaimDailyRewards();
        DoChores();
        if (Castle >= 4)
        {
            for (int i = 0; i < _fightsPerTrial && HasTime; i++) FightInTrials();
        }
        PlayCampaign();
        if (IsUnlocked(EMBuildingType.Arena)) FightInArena();
        // ClaimDailyRewards may have joined an alliance earlier in this visit, so a new member can
        // fight right away.
        if (Save.Alliance.Own != null) FightTitan();
        RepeatNodes();
        // The second round puts to use what the fights have brought in. Training and shopping come
        // after it, so they only get what heroes, construction and research leave over.
        DoChores();
        StartTraining(away);
        SpendSurplus();

        Diary.EndVisit(this);
    }

    /// <summary>Does everything that's useful after each fight.</summary>
    private void DoChores()
    {
        // Claiming and collecting come first, so that the steps below can spend the proceeds.
        ClaimMissions();
        CollectResources();
        ImproveHeroes();
        ManageConstruction();
        StartResearch();
    }

    private void ClaimDailyRewards()
    {
        // The server only starts a new day for the VIP rewards and missions when it receives these requests.
        Send(new SetVipInfo());
        Send(new GetDailyMissions());

        // These are sent without checking whether there's anything to claim. A refusal is ignored
        // and takes no simulated time.
        TrySend(new GetMailAll());
        TrySend(new GetActivityCheckInReward());
        TrySend(new GetActivityGodsReward { godType = ACT_GOD_TYPE.GOD_SUN });
        TrySend(new GetActivityGodsReward { godType = ACT_GOD_TYPE.GOD_MOON });
        TrySend(new GetVipDailyGift { vipLevel = _game.Vip!.VipLevel });
        TrySend(new GetFirstPayReward());

        if (_game.Now - Save.FirstDay < 7 * GameSession.SecondsPerDay) ClaimFiveDayChallengeRewards();
        if (IsUnlocked(EMBuildingType.AllianceHall)) VisitAlliance();
    }

    private void ClaimMissions()
    {
        ClaimCompletedMissions(Send<GetAchievementMissionsReply>(new GetAchievementMissions()).missionList);

        List<Missions> story = Send<GetStoryMissionsReply>(new GetStoryMissions()).missionList;
        // TrueForAll is true for an empty list, so the count has to be checked too. Statuses above
        // Completed also count as done here, while ClaimCompletedMissions only claims missions
        // that are exactly Completed.
        bool isChapterComplete = story.Count > 0 && story.TrueForAll(task => task.status >= (int)MissionStatus.Completed);
        if (isChapterComplete) TrySend(new StoryMissionAward());

        List<EverydayTaskBoxListConfig> chests = MissionUtil.GetDailyChests(Config, Castle);
        for (int i = 0; i < chests.Count; i++)
        {
            bool isUnlocked = chests[i].Integral <= Save.Missions.Score;
            // A chest is identified by its position in the list, starting at 0, both in the save
            // and in the request.
            if (isUnlocked && !Save.Missions.Chests.Contains(i)) TrySend(new ScoreChestExchange { configId = i });
        }
    }

    private void ClaimCompletedMissions(List<Missions> missions)
    {
        // The loop uses a copy, because a claim that changed the list would otherwise end the
        // enumeration with an exception.
        foreach (Missions mission in missions.ToArray())
        {
            if (mission.status == (int)MissionStatus.Completed) TrySend(new MissionAward { instanceId = mission.missionId });
        }
    }

    private void ClaimFiveDayChallengeRewards()
    {
        foreach (NewbieActivity day in Send<GetNewbieActivityDataReply>(new GetNewbieActivityData()).activityList)
        {
            bool isUnlocked = day.unLock == 1;
            if (!isUnlocked) continue;

            IEnumerable<Welfare> unclaimedGoals = day.welfareList.Concat(day.activityList).Where(goal => goal.status == 0);
            foreach (Welfare goal in unclaimedGoals)
            {
                NewbieActivityContentTaskConfig row = Config.NewbieActivityContentTaskConfigs.Value![goal.configId]!;
                // A status of 0 doesn't tell whether the goal has been reached, so the progress is
                // compared with the configured goal.
                bool isReached = goal.progress >= MissionUtil.GetGoal(row.Value);
                if (isReached) TrySend(new GetDaysActivityReward { instanceId = goal.instanceId });
            }
        }
        TrySend(new GetNewbieActivityReward());
    }

    /// <summary>
    /// Joins an alliance if the player isn't in one yet. Then claims gifts, helps other members and starts the longest mission.
    /// </summary>
    private void VisitAlliance()
    {
        if (Save.Alliance.Own == null) JoinAlliance();
        // Joining fails silently if no public alliance is found or the server refuses, so the save
        // is checked again.
        if (Save.Alliance.Own == null) return;

        TrySend(new GetAllianceGift());
        TrySend(new SetAllianceHelp());
        TrySend(new GetAllianceTitanReward());

        List<Missions> missions = Send<GetAllianceMissionsReply>(new GetAllianceMissions()).missionList;
        ClaimCompletedMissions(missions);
        // MaxBy returns null if no mission is available, and then nothing is started.
        Missions? longest = missions.Where(mission => mission.status == (int)MissionStatus.Available)
            .MaxBy(mission => Config.AllianceTaskListConfigs.Value![mission.configId]!.FinishTime);
        if (longest != null) TrySend(new StartAllianceMission { instanceId = longest.missionId });
    }

    private void JoinAlliance()
    {
        List<Alliance> alliances = Send<GetAllianceListReply>(new GetAllianceList { canJoin = 1 }).allianceList;
        Alliance? openAlliance = alliances.Find(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN);
        if (openAlliance != null) TrySend(new SetAllianceJoin { allianceId = openAlliance.allianceId });
    }

    /// <summary>Uses free lucky draws and draw tokens, opens packs, and buys from the shops.</summary>
    private void SpendSurplus()
    {
        foreach (int pool in Config.LuckyDrawConfigs.Value!.Keys) DrawFromPool(pool);

        // Opening packs changes the player's items, so the loop uses a copy. Items that are newly
        // added meanwhile aren't in it, so a new pack among them waits for the next visit.
        foreach (Item item in Save.Items.ToArray())
        {
            bool isPack = GetItemRow(item).Type is (int)ItemBase.ItemType.ResBox or (int)ItemBase.ItemType.Box;
            if (isPack) TrySend(new UseItem { itemId = item.instanceId, itemNum = item.count });
        }

        // In the main tab, only spend food and ore that the warehouse would soon have no room for.
        BuyFromShop(EMShopTagType.General, offer => IsAlmostFull(offer.PayId));
        BuyFromShop(EMShopTagType.Arena, offer => offer.itemId != CampaignRules.SweepTicket);
        BuyFromShop(EMShopTagType.Alliance, offer => offer.itemId != CampaignRules.SweepTicket);

        // With a capacity of 1,000, buying goes on while there are more than 750. The amount is
        // read again before each purchase, so buying stops once it has dropped to 750 or less.
        bool IsAlmostFull(int currency) => IsStoredResource(currency) && GetAmount(currency) > StorageCapacity * 3 / 4;
    }

    private void DrawFromPool(int pool)
    {
        const int diamondReserve = 300;
        TrySend(new Client.LuckyDraw { type = pool, num = 1, is_free = LUCKY_DRAW_IS_FREE.FREE });
        RepeatUntilFailure(TryPaidDraw);

        bool TryPaidDraw()
        {
            LuckyDrawConfig row = Config.LuckyDrawConfigs.Value![pool]!.Values.First();
            // The price depends on the number of items owned, so it's determined again before each
            // draw.
            IntInt price = LuckyPool.GetPrice(row, draws: 1, _game.GetItemCount);
            return IsWorthwhile(price) && TrySend(new Client.LuckyDraw { type = pool, num = 1 });
        }

        bool IsWorthwhile(IntInt price)
        {
            // Tokens are used without a reserve, until the server refuses a draw.
            bool isToken = !_game.IsCurrency(price.m_Key);
            if (isToken) return true;
            // Diamonds are only spent on heroes.
            return pool == LuckyPool.Heroes && GetAmount(CURRENCY_TYPE_DIAMOND) >= diamondReserve + price.m_Value;
        }
    }

    private void BuyFromShop(EMShopTagType tab, Func<ShopItemList, bool> isWanted)
    {
        ShopGroupList shelf = Send<GetShopGroupInfoReply>(new GetShopGroupInfo { groupId = (int)tab }).shopGroupList[0];
        foreach (ShopItemList offer in shelf.ShopItemList)
        {
            // Buys one at a time until the offer is no longer wanted or the server refuses. Any
            // refusal ends the loop, whether for lack of money or another reason.
            RepeatUntilFailure(() => isWanted(offer)
                && TrySend(new BuyItem { shopId = shelf.shopId, itemSort = offer.itemSort, itemNum = 1 }));
        }
    }

    private int GetAmount(CURRENCY_TYPE currency) => _game.Amount(currency);

    private int GetAmount(int currency) => GetAmount((CURRENCY_TYPE)currency);

    private ItemListConfig GetItemRow(Item item) => Config.GetItemListConfig(item.configId)!;

    private bool IsUnlocked(int function) => Config.FunctionUnlockListConfigs.Value![function]!.PlayerLevel <= Level;

    /// <summary>
    /// Runs the action at least once and has no limit of its own, not even the end of the visit.
    /// The action must return false at some point, which here comes from a refused request or a
    /// condition that spending changes.
    /// </summary>
    private static void RepeatUntilFailure(Func<bool> action)
    {
        bool isSuccessful;
        do isSuccessful = action();
        while (isSuccessful);
    }

    /// <summary>Sends a request and returns whether the server accepted it.</summary>
    private bool TrySend(Record request) => Send(request) is IReply { result: RESULT.RESULT_SUCCESS };

    /// <summary>
    /// For replies whose content is needed. It doesn't check the result, and the cast throws if T
    /// isn't the reply type that belongs to the request.
    /// </summary>
    private T Send<T>(Record request) where T : Record => (T)Send(request);

    private Record Send(Record request)
    {
        // The runtime type of the request selects its field in the envelope, and that field's
        // number leads to the matching reply field. First throws if a request type has no such
        // field.
        IRecordField requestField = Envelopes.Requests.First(field => field.Type == request.GetType());
        IRecordField replyField = Envelopes.Replies.First(field => Envelopes.GetRequestNumber(field) == requestField.Number);

        var message = new ClientMessage();
        requestField.Set(message, request);
        Record reply = replyField.Get(_server.HandleMessage(message))!;

        // This precedes the clock change, so that effects of the passing time aren't attributed to
        // this request. The ledger starts out empty, so the very first request is credited with
        // everything the player starts with.
        Ledger.RecordChanges(requestField.Type.Name);
        // Refused requests take no time, which is why other methods can simply try things.
        if (reply is IReply { result: RESULT.RESULT_SUCCESS }) AdvanceTime(SecondsPerAction);
        return reply;
    }

    private void AdvanceTime(double seconds) => _clock.Advance(TimeSpan.FromSeconds(seconds));
}
