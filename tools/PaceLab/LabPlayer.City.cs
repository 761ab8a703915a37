using Client;
using Common;
using static Common.CURRENCY_TYPE;
using static VelkGame.EMBuildingType;

namespace VelkGame.PaceLab;

// The simulated player's decisions about the city. New buildings have priority, followed by farms and mines, which pay for
// everything else. Next are the castle and its prerequisites, and finally the buildings with the lowest level.
sealed partial class LabPlayer
{
    private const int SecondBuilder = 2, ByItems = 2, Free = 1;

    public int Castle => GetLevel(MainCastle);

    /// <summary>Returns how much of a resource is stored, as a percentage of the warehouse's capacity.</summary>
    public int GetFillLevel(CURRENCY_TYPE resource) => (int)(100L * GetAmount(resource) / StorageCapacity);

    /// <summary>Amount of each resource that the warehouse can store.</summary>
    private int StorageCapacity
    {
        get
        {
            CityBuildingLevelUpConfig warehouse = GetLevelRow(Warehouse, GetLevel(Warehouse));
            int baseCapacity = (int)CityUtil.GetIntFloat(warehouse.Efficacy)[0].m_Key;
            return (int)CityRules.GetStorageCapacity(baseCapacity, Bonuses);
        }
    }

    private CityBonuses Bonuses => new(Config, GetTechnologyLevel, _game.Vip);

    private IEnumerable<Building> ActiveJobs =>
        Save.City.Buildings.Where(building => building.status != BUILDING_STATUS.BUILDING_STATUS_NONE);

    private Building FindBuilding(EMBuildingType type) => Save.City.Buildings.Find(building => building.buildingId == (int)type)!;

    private int GetLevel(EMBuildingType type) =>
        Save.City.Buildings.Where(building => building.buildingId == (int)type).Max(building => (int?)building.level) ?? 0;

    private CityBuildingLevelUpConfig GetLevelRow(EMBuildingType type, int level) =>
        Config.CityBuildingLevelUpConfigs.Value![(int)type]![level];

    private bool IsUnlocked(EMBuildingType type) => Config.GetBuildingConfigByID((int)type)!.UnlockLv <= Castle;

    private bool HasRequiredBuildings(string condition) =>
        CityUtil.GetIntInt(condition).TrueForAll(need => GetLevel((EMBuildingType)need.m_Key) >= need.m_Value);

    private static bool IsStoredResource(int currency) => (CURRENCY_TYPE)currency is CURRENCY_TYPE_FOOD or CURRENCY_TYPE_ORE;

    private void CollectResources()
    {
        EMBuildingType[] productive = [Farmland, Mine, Citizenhouse, HeroTrainingCamp, SoldierTrainingCamp, AdvBuilding];
        foreach (EMBuildingType type in productive.Where(IsUnlocked))
            TrySend(new GetPlayerBuildingReward { buildingId = (int)type });
        Diary.RecordFillLevels(GetFillLevel(CURRENCY_TYPE_FOOD), GetFillLevel(CURRENCY_TYPE_ORE));
    }

    private void ManageConstruction() => RepeatUntilFailure(() =>
    {
        SpeedUpJobs();
        return TryStartConstruction();
    });

    /// <summary>
    /// Finishes all construction jobs that can be finished for free, and uses speed-up items for the castle and its
    /// prerequisites.
    /// </summary>
    private void SpeedUpJobs()
    {
        foreach (Building job in ActiveJobs.ToArray())
        {
            // Jobs can be finished for free shortly before they end.
            int secondsToSave = job.endTime - _game.Now - Bonuses.FreeTime;
            if (secondsToSave <= 0)
                TrySend(new SetUpSpeedBuildingUpdate { instanceId = job.id, payType = Free });
            else if (IsNeededForCastle(job))
                UseSpeedUpItems(job, secondsToSave);
        }
    }

    private void UseSpeedUpItems(Building job, int seconds)
    {
        var request = new SetUpSpeedBuildingUpdate { instanceId = job.id, payType = ByItems };
        request.itemList.AddRange(PickSpeedUpItems(seconds));
        if (request.itemList.Count == 0) return;

        TrySend(request);
        // The items may have shortened the job so much that the rest is free.
        bool isFreeToFinish = _game.Now + Bonuses.FreeTime >= job.endTime;
        if (isFreeToFinish) SpeedUpJobs();
    }

    private IEnumerable<Item> PickSpeedUpItems(int seconds)
    {
        IEnumerable<ItemListConfig> suitableItems = Save.Items.Select(GetItemRow).Where(item =>
            item.Type is (int)EMPropType.ConstructionSpeedupProp or (int)EMPropType.CommonSpeedupProp);
        return SpeedUpAdvice
            .ChooseItems(seconds, suitableItems, item => CityUtil.GetInt(item.Value)[0], item => _game.GetItemCount(item.ItemID))
            .Select(choice => new Item { configId = choice.Item.ItemID, count = choice.Count });
    }

    /// <summary>
    /// Returns whether a building is the castle, or must be upgraded before the castle can reach its next level.
    /// </summary>
    private bool IsNeededForCastle(Building building)
    {
        if (building.buildingId == (int)MainCastle) return true;
        if (Castle >= Config.GetBuildingConfigByID((int)MainCastle)!.TopLv) return false;

        List<IntInt> prerequisites = CityUtil.GetIntInt(GetLevelRow(MainCastle, Castle + 1).UpCondition);
        return prerequisites.Exists(need => need.m_Key == building.buildingId && building.level < need.m_Value);
    }

    private bool TryStartConstruction()
    {
        bool needsSecondBuilder = Save.City.Builders.Count(IsHired) < 2 && ActiveJobs.Any();
        if (needsSecondBuilder) TrySend(new SetUnLockBuildingQueue { queueId = SecondBuilder });

        bool isBuilderFree = Save.City.Builders.Exists(builder => IsHired(builder) && builder.instanceId == 0);
        if (isBuilderFree) return TryStartNextBuilding();

        bool isCastleInProgress = ActiveJobs.Any(IsNeededForCastle);
        Diary.RecordObstacle("castle", isCastleInProgress ? "construction time" : "builders");
        return false;

        bool IsHired(BuildingQueue builder) => builder.validityTime == 0 || builder.validityTime > _game.Now;
    }

    /// <summary>
    /// Builds or upgrades the most important building that the player can afford. If the castle or one of its prerequisites is
    /// too expensive, the player saves for it, and only spends what's left on other buildings.
    /// </summary>
    private bool TryStartNextBuilding()
    {
        var reserved = new Dictionary<int, int>();
        foreach (Building building in GetNextBuildings())
        {
            List<IntInt> price = GetBuildingPrice(building);
            IntInt? missing = price.Find(part => part.m_Value > GetUnreservedAmount(part.m_Key));
            if (missing == null)
            {
                bool isStarted = TryBuildOrUpgrade(building);
                if (isStarted) return true;
                continue;
            }

            bool isAlreadySaving = reserved.Count > 0;
            if (isAlreadySaving || !IsNeededForCastle(building)) continue;

            // The trade has made the building affordable, so it can be started at the next attempt.
            bool isTraded = TryTrade(price);
            if (isTraded) return true;

            Diary.RecordObstacle("castle", missing.m_Key == (int)CURRENCY_TYPE_FOOD ? "food" : "ore");
            foreach (IntInt part in price) reserved[part.m_Key] = part.m_Value;
        }
        return false;

        int GetUnreservedAmount(int currency) => GetAmount(currency) - reserved.GetValueOrDefault(currency);
    }

    private List<IntInt> GetBuildingPrice(Building building)
    {
        CityBuildingLevelUpConfig next = GetLevelRow((EMBuildingType)building.buildingId, building.level + 1);
        return CityRules.ApplyReduction(next.UpConsume, Bonuses.BuildingCostReduction);
    }

    private bool TryBuildOrUpgrade(Building building)
    {
        bool isNew = building.id == 0;
        return isNew
            ? TrySend(new SetPlayerBuildingCreate { buildingId = building.buildingId, baseId = building.baseId })
            : TrySend(new SetPlayerBuildingUpdate { instanceId = building.id });
    }

    /// <summary>
    /// Returns everything that can be built or upgraded next, most important first. Buildings that don't exist yet have the ID 0.
    /// </summary>
    private Building[] GetNextBuildings()
    {
        IEnumerable<Building> upgrades = Save.City.Buildings.Where(CanUpgrade)
            .OrderByDescending(building => (EMBuildingType)building.buildingId is Farmland or Mine)
            .ThenByDescending(IsNeededForCastle)
            .ThenBy(building => building.level);
        return [.. GetNewBuildings(), .. upgrades];
    }

    /// <summary>
    /// Returns the buildings that the player could add on a free plot. All buildings with a plot of their own exist from the
    /// start.
    /// </summary>
    private IEnumerable<Building> GetNewBuildings()
    {
        int castle = Castle;
        CityBuildingBaseConfig? freePlot = Config.CityBuildingBaseConfigs.Value!.Values.FirstOrDefault(IsFree);
        if (freePlot == null) return [];

        return Config.GetLimitBuildingNum(castle)
            .Where(limit => Save.City.Buildings.Count(building => building.buildingId == limit.Key) < limit.Value)
            .Select(limit => new Building { buildingId = limit.Key, baseId = freePlot.BaseID });

        bool IsFree(CityBuildingBaseConfig plot)
        {
            bool hasOwnBuilding = plot.DefaultBuild != 0;
            return !hasOwnBuilding && plot.UnlockLv <= castle
                && !Save.City.Buildings.Exists(building => building.baseId == plot.BaseID);
        }
    }

    private bool CanUpgrade(Building building)
    {
        var type = (EMBuildingType)building.buildingId;
        if (building.endTime != 0 || !IsUnlocked(type)) return false;
        if (building.level >= Config.GetBuildingConfigByID(building.buildingId)!.TopLv) return false;

        return HasRequiredBuildings(GetLevelRow(type, building.level + 1).UpCondition);
    }

    /// <summary>Exchanges food for ore, or ore for food, if that makes a price affordable.</summary>
    private bool TryTrade(List<IntInt> price)
    {
        if (!IsUnlocked(Market)) return false;

        IntInt wanted = price.MinBy(GetSurplus)!;
        IntInt offered = price.MaxBy(GetSurplus)!;
        int missingAmount = -GetSurplus(wanted);

        // Round up, because the market only exchanges whole units.
        int unit = CityRules.GetExchangeUnit(Config);
        int amount = (missingAmount + unit - 1) / unit * unit;
        if (GetSurplus(offered) < CityRules.GetExchangePrice(Config, amount)) return false;

        var request = new SetBuildingMarket();
        request.orderList.Add(new MarketOrder { consumeId = offered.m_Key, demandId = wanted.m_Key, count = amount });
        return TrySend(request);

        int GetSurplus(IntInt part) => GetAmount(part.m_Key) - part.m_Value;
    }

    /// <summary>Researches the technology that takes the least time.</summary>
    private void StartResearch()
    {
        if (!IsUnlocked(ResearchInstitute)) return;

        Building academy = FindBuilding(ResearchInstitute);
        if (academy.endTime > _game.Now) return;

        CityBuildingAcademyConfig? next = Config.CityBuildingAcademyConfigs.Value!.Values
            .Where(row => row.UnlockLv <= academy.level && CanResearch(row))
            .MinBy(row => Config.GetAcademyLevelupConfigByIdLv(row.ScienceID, GetTechnologyLevel(row.ScienceID))!.ResearchTime);
        if (next != null) TrySend(new SetBuildingAcademy { scienceId = next.ScienceID });
    }

    private bool CanResearch(CityBuildingAcademyConfig technology)
    {
        if (GetTechnologyLevel(technology.ScienceID) >= technology.TopLevel) return false;

        List<IntInt> prerequisites = CityUtil.GetIntInt(technology.PreconditionNode);
        return prerequisites.TrueForAll(need => GetTechnologyLevel(need.m_Key) >= need.m_Value);
    }

    private int GetTechnologyLevel(int technology) => Save.City.Technologies.GetValueOrDefault(technology);

    /// <summary>
    /// Trains enough units to keep the camps busy until the next visit, but only spends part of the food on them.
    /// </summary>
    private void StartTraining(int away)
    {
        // A camp can't train another kind of unit until the finished units have been collected.
        CollectResources();
        EMBuildingType[] camps = [SoldierTrainingCamp, HeroTrainingCamp];
        foreach (EMBuildingType camp in camps.Where(IsUnlocked)) StartTraining(camp, away);
    }

    private void StartTraining(EMBuildingType campType, int away)
    {
        Building camp = FindBuilding(campType);
        if (camp.endTime > _game.Now) return;

        int[] elements = [.. Team.Select(hero => GetRole(hero).Element)];
        CityBuildingTrainingCampConfig[] units =
        [
            .. Config.CityBuildingTrainingCampConfigs.Value!.Values.Where(unit =>
                unit.Type == (int)campType && unit.UnlockLv <= camp.level && elements.Contains(unit.Element)),
        ];
        if (units.Length == 0) return;

        // Train a different kind of unit every day.
        CityBuildingTrainingCampConfig unit = units[_game.Today % units.Length];
        int affordableCount = CityRules.GetTrainingCost(Config, unit, Bonuses).Min(cost => GetBudget(cost.m_Key) / cost.m_Value);
        int countUntilNextVisit = Math.Max(away / unit.TrainTime, 1);
        int count = Math.Min(affordableCount, countUntilNextVisit);
        if (count > 0) TrySend(new SetPlayerBuildingWork { instanceId = camp.id, workId = unit.TrainingItem, count = count });

        int GetBudget(int currency)
        {
            // Most of the food is kept for buildings.
            if (currency == (int)CURRENCY_TYPE_FOOD) return GetAmount(currency) / 6;
            // The soldiers' camp comes first, and leaves half of the population to the heroes' camp.
            return campType == SoldierTrainingCamp ? GetAmount(currency) / 2 : GetAmount(currency);
        }
    }
}
