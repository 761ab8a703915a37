using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.CURRENCY_TYPE;

namespace VelkGame.PaceLab;

/// <summary>
/// Simulates a player who makes sensible decisions. They're based on the server's data, but all actions are normal requests and
/// take time.
/// </summary>
sealed partial class LabPlayer
{
    private const int SecondsPerAction = 2;

    private readonly ServerClock _clock;
    private readonly GameSession _game;
    private readonly Dispatcher _server;
    private int _visitEnd;

    public LabPlayer(string folder)
    {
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

    /// <summary>Waits until a time of day, in hours.</summary>
    public void WaitUntil(double hour)
    {
        int wait = (int)(hour * 3600) - (_game.Now + GameSession.TimeZone) % GameSession.SecondsPerDay;
        _clock.Advance(TimeSpan.FromSeconds(wait > 0 ? wait : wait + GameSession.SecondsPerDay));
    }

    /// <summary>Plays for some minutes.</summary>
    /// <param name="away">Seconds until the next visit. The camps are kept busy until then.</param>
    public void Visit(int minutes, int away)
    {
        _visitEnd = _game.Now + minutes * 60;
        Diary.StartVisit();
        ClaimDailyRewards();
        DoChores();
        if (Castle >= 4) FightInTrials();
        PlayCampaign();
        if (Castle >= 5) FightInArena();
        if (Save.Alliance.Own != null) FightTitan();
        RepeatNodes();
        DoChores();
        StartTraining(away);
        SpendSurplus();
        Diary.EndVisit(this);
    }

    /// <summary>Does everything that's useful after each fight.</summary>
    private void DoChores()
    {
        ClaimMissions();
        Collect();
        ImproveHeroes();
        Build();
        StartResearch();
    }

    private void ClaimDailyRewards()
    {
        Send(new SetVipInfo());
        Send(new GetDailyMissions());
        TrySend(new GetMailAll());
        TrySend(new GetActivityCheckInReward());
        TrySend(new GetActivityGodsReward { godType = ACT_GOD_TYPE.GOD_SUN });
        TrySend(new GetActivityGodsReward { godType = ACT_GOD_TYPE.GOD_MOON });
        TrySend(new GetVipDailyGift { vipLevel = _game.Vip!.VipLevel });
        TrySend(new GetFirstPayReward());
        if (_game.Now - Save.FirstDay < 7 * GameSession.SecondsPerDay) ClaimFiveDayChallenge();
        if (Castle >= 6) VisitAlliance();
    }

    private void ClaimMissions()
    {
        foreach (Missions mission in Send<GetAchievementMissionsReply>(new GetAchievementMissions()).missionList.ToArray())
            if (mission.status == (int)MissionStatus.Completed) TrySend(new MissionAward { instanceId = mission.missionId });
        List<Missions> saga = Send<GetStoryMissionsReply>(new GetStoryMissions()).missionList;
        if (saga.Count > 0 && saga.TrueForAll(task => task.status >= (int)MissionStatus.Completed)) TrySend(new StoryMissionAward());
        List<EverydayTaskBoxListConfig> chests = MissionUtil.GetDailyChests(Config, Castle);
        for (int place = 0; place < chests.Count; place++)
            if (chests[place].Integral <= Save.Missions.Score && !Save.Missions.Chests.Contains(place))
                TrySend(new ScoreChestExchange { configId = place });
    }

    private void ClaimFiveDayChallenge()
    {
        foreach (NewbieActivity day in Send<GetNewbieActivityDataReply>(new GetNewbieActivityData()).activityList)
        {
            foreach (Welfare task in day.welfareList.Concat(day.activityList).Where(task => day.unLock == 1 && task.status == 0))
            {
                string goal = Config.NewbieActivityContentTaskConfigs.Value![task.configId]!.Value;
                if (task.progress >= MissionUtil.GetGoal(goal)) TrySend(new GetDaysActivityReward { instanceId = task.instanceId });
            }
        }
        TrySend(new GetNewbieActivityReward());
    }

    /// <summary>
    /// Claims gifts, helps other members and starts the longest mission. If the player isn't in an alliance yet, joins one.
    /// </summary>
    private void VisitAlliance()
    {
        if (Save.Alliance.Own == null)
        {
            List<Alliance> open = Send<GetAllianceListReply>(new GetAllianceList { canJoin = 1 }).allianceList;
            if (open.Find(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN) is { } home)
                TrySend(new SetAllianceJoin { allianceId = home.allianceId });
            if (Save.Alliance.Own == null) return;
        }
        TrySend(new GetAllianceGift());
        TrySend(new SetAllianceHelp());
        TrySend(new GetAllianceTitanReward());
        List<Missions> jobs = Send<GetAllianceMissionsReply>(new GetAllianceMissions()).missionList;
        foreach (Missions job in jobs.Where(job => job.status == (int)MissionStatus.Completed))
            TrySend(new MissionAward { instanceId = job.missionId });
        Missions? longest = jobs.Where(job => job.status == (int)MissionStatus.Available)
            .MaxBy(job => Config.AllianceTaskListConfigs.Value![job.configId]!.FinishTime);
        if (longest != null) TrySend(new StartAllianceMission { instanceId = longest.missionId });
    }

    /// <summary>Uses free draws and tokens, opens packs, and spends what the player has too much of.</summary>
    private void SpendSurplus()
    {
        const int reserve = 300;
        foreach (int pool in Config.LuckyDrawConfigs.Value!.Keys)
        {
            TrySend(new Client.LuckyDraw { type = pool, num = 1, is_free = LUCKY_DRAW_IS_FREE.FREE });
            LuckyDrawConfig row = Config.LuckyDrawConfigs.Value[pool]!.Values.First();
            while (IsWorthIt(pool, LuckyPool.GetPrice(row, 1, _game.ItemCount))
                && TrySend(new Client.LuckyDraw { type = pool, num = 1 })) { }
        }
        foreach (Item item in Save.Items.ToArray())
            if (GetRow(item).Type is (int)ItemBase.ItemType.ResBox or (int)ItemBase.ItemType.Box)
                TrySend(new UseItem { itemId = item.instanceId, itemNum = item.count });
        BuyFromShop(EMShopTagType.General, offer => IsStoredResource(offer.PayId) && GetAmount(offer.PayId) > StorageCapacity * 3 / 4);
        BuyFromShop(EMShopTagType.Arena, offer => offer.itemId != CampaignRules.SweepTicket);
        BuyFromShop(EMShopTagType.Alliance, offer => offer.itemId != CampaignRules.SweepTicket);

        bool IsWorthIt(int pool, IntInt price) => !_game.IsCurrency(price.m_Key)
            || pool == LuckyPool.Heroes && GetAmount(CURRENCY_TYPE_DIAMOND) >= reserve + price.m_Value;
    }

    private void BuyFromShop(EMShopTagType tab, Func<ShopItemList, bool> wants)
    {
        ShopGroupList shelf = Send<GetShopGroupInfoReply>(new GetShopGroupInfo { groupId = (int)tab }).shopGroupList[0];
        foreach (ShopItemList offer in shelf.ShopItemList)
            while (wants(offer) && TrySend(new BuyItem { shopId = shelf.shopId, itemSort = offer.itemSort, itemNum = 1 })) { }
    }

    private int GetAmount(CURRENCY_TYPE currency) => _game.Amount(currency);

    private int GetAmount(int currency) => GetAmount((CURRENCY_TYPE)currency);

    private ItemListConfig GetRow(Item item) => Config.GetItemListConfig(item.configId)!;

    private bool IsUnlocked(int function) => Config.FunctionUnlockListConfigs.Value![function]!.PlayerLevel <= Level;

    private bool TrySend(Record request) => Send(request) is IReply { result: RESULT.RESULT_SUCCESS };

    private T Send<T>(Record request) where T : Record => (T)Send(request);

    private Record Send(Record request)
    {
        var message = new ClientMessage();
        IRecordField field = Envelopes.Requests.First(field => field.Type == request.GetType());
        field.Set(message, request);
        Record reply = Envelopes.Replies.First(
            reply => Envelopes.GetRequestNumber(reply) == field.Number).Get(_server.Handle(message))!;
        Ledger.RecordChanges(field.Type.Name);
        if (reply is IReply { result: RESULT.RESULT_SUCCESS }) AdvanceTime(SecondsPerAction);
        return reply;
    }

    private void AdvanceTime(double seconds) => _clock.Advance(TimeSpan.FromSeconds(seconds));
}
