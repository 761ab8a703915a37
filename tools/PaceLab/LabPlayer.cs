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
    private const int SecondsOfTap = 2;

    private readonly ServerClock _clock;
    private readonly GameSession _game;
    private readonly Dispatcher _server;
    private int _leaves;

    public LabPlayer(string folder)
    {
        _clock = new ServerClock(TimeProvider.System);
        _game = new GameSession(new ConfigDataMgr(), _clock);
        RuleBook rules = RuleBook.CreateWithAllDomains();
        _server = new Dispatcher(rules, _game, new SaveFile(Path.Combine(folder, "player.json")));
        Diary = new Diary(_game);
        Ledger = new Ledger(_game);
        rules.OnPlayerEvent((_, data) => Diary.Hear(data));
    }

    public Diary Diary { get; }
    public Ledger Ledger { get; }

    private ConfigDataMgr Config => _game.Config;
    private PlayerSave Save => _game.Save;
    private int Level => Save.User.level;
    private bool HasTime => _game.Now < _leaves;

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
        _leaves = _game.Now + minutes * 60;
        Diary.Arrive();
        Arrive();
        Care();
        if (Castle >= 4) FightCopies();
        Campaign();
        if (Castle >= 5) FightInArena();
        if (Save.Alliance.Own != null) FightTitan();
        RepeatNodes();
        Care();
        Train(away);
        Spend();
        Diary.Leave(this);
    }

    /// <summary>Does everything that's useful after each fight.</summary>
    private void Care()
    {
        ClaimMissions();
        Collect();
        Grow();
        Build();
        Study();
    }

    private void Arrive()
    {
        Send(new SetVipInfo());
        Send(new GetDailyMissions());
        Do(new GetMailAll());
        Do(new GetActivityCheckInReward());
        Do(new GetActivityGodsReward { godType = ACT_GOD_TYPE.GOD_SUN });
        Do(new GetActivityGodsReward { godType = ACT_GOD_TYPE.GOD_MOON });
        Do(new GetVipDailyGift { vipLevel = _game.Vip!.VipLevel });
        Do(new GetFirstPayReward());
        if (_game.Now - Save.FirstDay < 7 * GameSession.SecondsPerDay) ClaimFirstDays();
        if (Castle >= 6) VisitAlliance();
    }

    private void ClaimMissions()
    {
        foreach (Missions mission in Send<GetAchievementMissionsReply>(new GetAchievementMissions()).missionList.ToArray())
            if (mission.status == (int)MissionStatus.Completed) Do(new MissionAward { instanceId = mission.missionId });
        List<Missions> saga = Send<GetStoryMissionsReply>(new GetStoryMissions()).missionList;
        if (saga.Count > 0 && saga.TrueForAll(task => task.status >= (int)MissionStatus.Completed)) Do(new StoryMissionAward());
        List<EverydayTaskBoxListConfig> chests = MissionUtil.GetDailyChests(Config, Castle);
        for (int place = 0; place < chests.Count; place++)
            if (chests[place].Integral <= Save.Missions.Score && !Save.Missions.Chests.Contains(place))
                Do(new ScoreChestExchange { configId = place });
    }

    private void ClaimFirstDays()
    {
        foreach (NewbieActivity day in Send<GetNewbieActivityDataReply>(new GetNewbieActivityData()).activityList)
        {
            foreach (Welfare task in day.welfareList.Concat(day.activityList).Where(task => day.unLock == 1 && task.status == 0))
            {
                string goal = Config.NewbieActivityContentTaskConfigs.Value![task.configId]!.Value;
                if (task.progress >= MissionUtil.GetGoal(goal)) Do(new GetDaysActivityReward { instanceId = task.instanceId });
            }
        }
        Do(new GetNewbieActivityReward());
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
                Do(new SetAllianceJoin { allianceId = home.allianceId });
            if (Save.Alliance.Own == null) return;
        }
        Do(new GetAllianceGift());
        Do(new SetAllianceHelp());
        Do(new GetAllianceTitanReward());
        List<Missions> jobs = Send<GetAllianceMissionsReply>(new GetAllianceMissions()).missionList;
        foreach (Missions job in jobs.Where(job => job.status == (int)MissionStatus.Completed))
            Do(new MissionAward { instanceId = job.missionId });
        Missions? longest = jobs.Where(job => job.status == (int)MissionStatus.Available)
            .MaxBy(job => Config.AllianceTaskListConfigs.Value![job.configId]!.FinishTime);
        if (longest != null) Do(new StartAllianceMission { instanceId = longest.missionId });
    }

    /// <summary>Uses free draws and tokens, opens packs, and spends what the player has too much of.</summary>
    private void Spend()
    {
        const int reserve = 300;
        foreach (int pool in Config.LuckyDrawConfigs.Value!.Keys)
        {
            Do(new Client.LuckyDraw { type = pool, num = 1, is_free = LUCKY_DRAW_IS_FREE.FREE });
            LuckyDrawConfig row = Config.LuckyDrawConfigs.Value[pool]!.Values.First();
            while (IsWorthIt(pool, LuckyPool.GetPrice(row, 1, _game.ItemCount))
                && Do(new Client.LuckyDraw { type = pool, num = 1 })) { }
        }
        foreach (Item item in Save.Items.ToArray())
            if (RowOf(item).Type is (int)ItemBase.ItemType.ResBox or (int)ItemBase.ItemType.Box)
                Do(new UseItem { itemId = item.instanceId, itemNum = item.count });
        Shop(EMShopTagType.General, offer => IsStore(offer.PayId) && Has(offer.PayId) > Storage * 3 / 4);
        Shop(EMShopTagType.Arena, offer => offer.itemId != CampaignRules.SweepTicket);
        Shop(EMShopTagType.Alliance, offer => offer.itemId != CampaignRules.SweepTicket);

        bool IsWorthIt(int pool, IntInt price) => !_game.IsCurrency(price.m_Key)
            || pool == LuckyPool.Heroes && Has(CURRENCY_TYPE_DIAMOND) >= reserve + price.m_Value;
    }

    private void Shop(EMShopTagType tab, Func<ShopItemList, bool> wants)
    {
        ShopGroupList shelf = Send<GetShopGroupInfoReply>(new GetShopGroupInfo { groupId = (int)tab }).shopGroupList[0];
        foreach (ShopItemList offer in shelf.ShopItemList)
            while (wants(offer) && Do(new BuyItem { shopId = shelf.shopId, itemSort = offer.itemSort, itemNum = 1 })) { }
    }

    private int Has(CURRENCY_TYPE currency) => _game.Amount(currency);

    private int Has(int currency) => Has((CURRENCY_TYPE)currency);

    private ItemListConfig RowOf(Item item) => Config.GetItemListConfig(item.configId)!;

    private bool IsOpen(int function) => Config.FunctionUnlockListConfigs.Value![function]!.PlayerLevel <= Level;

    private bool Do(Record request) => Send(request) is IReply { result: RESULT.RESULT_SUCCESS };

    private T Send<T>(Record request) where T : Record => (T)Send(request);

    private Record Send(Record request)
    {
        var message = new ClientMessage();
        IRecordField field = Envelopes.Requests.First(field => field.Type == request.GetType());
        field.Set(message, request);
        Record reply = Envelopes.Replies.First(
            reply => Envelopes.GetRequestNumber(reply) == field.Number).Get(_server.Handle(message))!;
        Ledger.Enter(field.Type.Name);
        if (reply is IReply { result: RESULT.RESULT_SUCCESS }) Pass(SecondsOfTap);
        return reply;
    }

    private void Pass(double seconds) => _clock.Advance(TimeSpan.FromSeconds(seconds));
}
