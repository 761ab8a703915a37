using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// Gives request handlers access to the player's city. Create a new instance for each request, because the constructor finishes
/// all jobs that are due.
/// </summary>
internal sealed class City
{
    /// <summary>Seconds by which the client's countdowns may be ahead of the server's clock.</summary>
    private const int Tolerance = 2;

    private readonly GameSession _game;

    public City(GameSession game)
    {
        _game = game;
        Bonuses = new CityBonuses(game.Config, technology => CityResearchRules.GetTechnologyLevel(game, technology), game.Vip);
        Buildings.ForEach(CorrectFutureStartTimes);
        FinishDueJobs();
        ResetMarketIfDue();
        UnlockFreeBuilders();
    }

    /// <summary>The current time plus the tolerance. Jobs that end by then count as finished.</summary>
    public int Now => _game.Now + Tolerance;

    public CityBonuses Bonuses { get; }

    public List<Building> Buildings => Save.Buildings;

    /// <summary>The builders that can take jobs now.</summary>
    public IEnumerable<BuildingQueue> AvailableBuilders => Save.Builders.Where(IsBuilderAvailable);

    /// <summary>All builders, including those whose rent has expired. They still finish their last job.</summary>
    public IEnumerable<BuildingQueue> AllBuilders => Save.Builders;

    public int CastleLevel => GetHighestBuildingLevel(EMBuildingType.MainCastle);

    /// <summary>Amount of each resource that attackers can't steal.</summary>
    public int ProtectedAmount
    {
        get
        {
            IntFloat? warehouse = Warehouse;
            if (warehouse == null) return 0;

            (int capacity, float protectedShare) = (warehouse.m_Key, warehouse.m_Value);
            return (int)((protectedShare + Bonuses.ProtectedStorageBonus) * capacity);
        }
    }

    /// <summary>The warehouse's capacity, and the share of it that's protected from attackers.</summary>
    private IntFloat? Warehouse
    {
        get
        {
            Building? warehouse = Find(EMBuildingType.Warehouse);
            return warehouse == null ? null : CityUtil.GetIntFloat(FindLevelConfig(warehouse, warehouse.level)!.Efficacy)[0];
        }
    }

    private CitySave Save => _game.Save.City;

    /// <summary>Returns all buildings except the workshop, which nobody can build.</summary>
    public static IEnumerable<CityBuildingBuildConfig> GetPossibleBuildings(ConfigDataMgr config) =>
        config.CityBuildingBuildConfigs.Value!.Values.Where(row => row.BuildID != (int)EMBuildingType.WorkShop);

    public Building? Find(int instanceId) => Buildings.Find(building => building.id == instanceId);

    public Building? Find(EMBuildingType type) => GetBuildingsOfType(type).FirstOrDefault();

    public IEnumerable<Building> GetBuildingsOfType(EMBuildingType type) =>
        Buildings.Where(building => building.buildingId == (int)type);

    /// <summary>Returns the highest level among the buildings of the given type, or 0 if there are none.</summary>
    public int GetHighestBuildingLevel(EMBuildingType type) =>
        GetBuildingsOfType(type).Select(building => building.level).DefaultIfEmpty().Max();

    public CityBuildingLevelUpConfig? FindLevelConfig(Building building, int level) =>
        _game.Config.CityBuildingLevelUpConfigs.Value?[building.buildingId]?.GetValueOrDefault(level);

    /// <summary>Returns how much more of a resource the city can store.</summary>
    public int GetFreeStorage(CURRENCY_TYPE resource)
    {
        long capacity = resource == CURRENCY_TYPE.CURRENCY_TYPE_POPULACE
            ? CityRules.BasePopulationLimit + GetBuildingsOfType(EMBuildingType.Citizenhouse).Sum(GetResidentLimit)
            : CityRules.GetStorageCapacity(Warehouse?.m_Key ?? 0, Bonuses);
        return (int)Math.Max(0, capacity - _game.Amount(resource));
    }

    private int GetResidentLimit(Building house)
    {
        int baseCapacity = CityUtil.GetFirstIntInt(FindLevelConfig(house, house.level)?.Efficacy).m_Value;
        return baseCapacity + CityRules.GetCapacityIncrease(baseCapacity, EMBuildingType.Citizenhouse, Bonuses);
    }

    /// <summary>Starts a construction, an upgrade or a removal. Returns false if no builder is free.</summary>
    public bool TryStartJob(Building building, BUILDING_STATUS job, int seconds)
    {
        bool needsBuilder = seconds > 0;
        if (needsBuilder)
        {
            // Use the builder that the client lists first.
            BuildingQueue? builder = AvailableBuilders.Where(idle => idle.instanceId == 0).MinBy(idle => idle.queueId);
            if (builder == null) return false;

            builder.instanceId = building.id;
        }

        building.status = job;
        building.startTime = _game.Now;
        building.endTime = _game.Now + seconds;
        return true;
    }

    /// <summary>Finishes a building's construction, upgrade, removal or work.</summary>
    public void FinishJob(Building building)
    {
        // Clearing the job resets these values, but they're still needed.
        BUILDING_STATUS job = building.status;
        int endTime = building.endTime;
        ClearJob(building);
        switch (job)
        {
            case BUILDING_STATUS.BUILDING_STATUS_CREATE:
                building.level = 1;
                // Resource buildings start to produce as soon as they're built.
                building.startWork = endTime;
                _game.Report(PlayerEvent.BuildingCompleted, building.buildingId, building.level);
                break;
            case BUILDING_STATUS.BUILDING_STATUS_UPDATE:
                building.level++;
                _game.Report(PlayerEvent.BuildingCompleted, building.buildingId, building.level);
                break;
            case BUILDING_STATUS.BUILDING_STATUS_REMOVE:
                Buildings.Remove(building);
                break;
            default:
                FinishTrainingOrResearch(building);
                break;
        }
    }

    /// <summary>
    /// Makes a job end earlier. Its total duration stays the same, because the price of the remaining time depends on it.
    /// </summary>
    public static void ShortenJob(Building building, int seconds)
    {
        building.startTime -= seconds;
        building.endTime -= seconds;
    }

    /// <summary>Removes a building's job and frees its builder.</summary>
    public void ClearJob(Building building)
    {
        building.status = BUILDING_STATUS.BUILDING_STATUS_NONE;
        building.startTime = 0;
        building.endTime = 0;
        building.helpStatus = HELP_STATUS.HELP_STATUS_NONE;
        foreach (BuildingQueue builder in Save.Builders)
        {
            if (builder.instanceId == building.id) builder.instanceId = 0;
        }
    }

    /// <summary>Lets a builder take jobs until the given time, or permanently if the time is 0.</summary>
    public void UnlockBuilder(int id, int until)
    {
        BuildingQueue? builder = Save.Builders.Find(known => known.queueId == id);
        if (builder == null)
        {
            builder = new BuildingQueue { queueId = id };
            Save.Builders.Add(builder);
        }
        builder.validityTime = until;
    }

    private bool IsBuilderAvailable(BuildingQueue builder) => builder.validityTime == 0 || builder.validityTime > _game.Now;

    /// <summary>
    /// Moves jobs and boosts that start in the future to the current time. Their start can only be in the future if the
    /// computer's clock was set back.
    /// </summary>
    private void CorrectFutureStartTimes(Building building)
    {
        int jobDelay = Math.Max(building.startTime - _game.Now, 0);
        building.startTime -= jobDelay;
        building.endTime -= jobDelay;

        int boostDelay = Math.Max(building.startPower - _game.Now, 0);
        building.startPower -= boostDelay;
        building.endPower -= boostDelay;

        // The market's limit is reset and the skald's cooldown ends within a day. A later time means that the computer's clock
        // was set back.
        if (building.endWork > Now + GameSession.SecondsPerDay) building.endWork = 0;
    }

    private void FinishDueJobs()
    {
        List<Building> dueBuildings = Buildings.FindAll(building => building.endTime > 0 && building.endTime <= Now);
        dueBuildings.ForEach(FinishJob);
    }

    private void ResetMarketIfDue()
    {
        Building? market = Find(EMBuildingType.Market);
        if (market == null || market.endWork > Now) return;

        market.workCount = 0;
        market.endWork = Now + CityRules.GetSecondsToMarketReset(TimeUtils.GetDateTimeBySeconds(Now));
    }

    /// <summary>Unlocks the builders that the player doesn't have to rent.</summary>
    private void UnlockFreeBuilders()
    {
        bool hasVipBuilder = _game.Vip is { PrivilegeCityBuildingSwitch: > 0 };
        foreach (CityBuildingQueueConfig row in _game.Config.CityBuildingQueueConfigs.Value!.Values)
        {
            bool isFree = row.Type == CityRules.PermanentBuilder || (row.Type == CityRules.VipBuilder && hasVipBuilder);
            if (isFree) UnlockBuilder(row.ID, until: 0);
        }
    }

    private void FinishTrainingOrResearch(Building building)
    {
        bool isResearch = building.buildingId == (int)EMBuildingType.ResearchInstitute;
        if (!isResearch)
        {
            // The player has to collect the trained units.
            building.workStatus = WORK_STATUS.WORK_STATUS_REWARD;
            return;
        }

        int technology = building.workId;
        int level = CityResearchRules.GetTechnologyLevel(_game, technology) + 1;
        Save.Technologies[technology] = level;
        _game.Report(PlayerEvent.Researched, technology, level);
        building.workId = 0;
        building.workStatus = WORK_STATUS.WORK_STATUS_NONE;
    }
}
