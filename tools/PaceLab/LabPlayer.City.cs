using Client;
using Common;
using static Common.CURRENCY_TYPE;
using static VelkGame.EMBuildingType;

namespace VelkGame.PaceLab;

// The city. Farms and mines have priority because they pay for everything else. The castle and its prerequisites are next, and
// then the buildings with the lowest level.
sealed partial class LabPlayer
{
    private const int SecondBuilder = 2, ByItems = 2, Free = 1;

    public int Castle => GetLevel(MainCastle);

    /// <summary>Returns how much of a resource is stored, in percent of the warehouse's capacity.</summary>
    public int GetFillLevel(CURRENCY_TYPE resource) => (int)(100L * GetAmount(resource) / StorageCapacity);

    /// <summary>Amount of each resource that the warehouse can store.</summary>
    private int StorageCapacity => (int)CityRules.GetStorageCapacity(
        (int)CityUtil.GetIntFloat(GetLevelRow(Warehouse, GetLevel(Warehouse)).Efficacy)[0].m_Key, Bonuses);

    private CityBonuses Bonuses => new(Config, technology => Save.City.Technologies.GetValueOrDefault(technology), _game.Vip);

    private IEnumerable<Building> ActiveJobs =>
        Save.City.Buildings.Where(building => building.status != BUILDING_STATUS.BUILDING_STATUS_NONE);

    private Building FindBuilding(EMBuildingType type) => Save.City.Buildings.Find(building => building.buildingId == (int)type)!;

    private int GetLevel(EMBuildingType type) =>
        Save.City.Buildings.Where(building => building.buildingId == (int)type).Max(building => (int?)building.level) ?? 0;

    private CityBuildingLevelUpConfig GetLevelRow(EMBuildingType type, int level) =>
        Config.CityBuildingLevelUpConfigs.Value![(int)type]![level];

    private bool IsUnlocked(EMBuildingType type) => Config.GetBuildingConfigByID((int)type)!.UnlockLv <= Castle;

    private bool MeetsCondition(string condition) =>
        CityUtil.GetIntInt(condition).TrueForAll(need => GetLevel((EMBuildingType)need.m_Key) >= need.m_Value);

    private static bool IsStoredResource(int currency) => (CURRENCY_TYPE)currency is CURRENCY_TYPE_FOOD or CURRENCY_TYPE_ORE;

    private void Collect()
    {
        EMBuildingType[] all = [Farmland, Mine, Citizenhouse, HeroTrainingCamp, SoldierTrainingCamp, AdvBuilding];
        foreach (EMBuildingType type in all.Where(IsUnlocked)) TrySend(new GetPlayerBuildingReward { buildingId = (int)type });
        Diary.RecordHarvest(GetFillLevel(CURRENCY_TYPE_FOOD), GetFillLevel(CURRENCY_TYPE_ORE));
    }

    private void Build()
    {
        do SpeedUp();
        while (TryStartJob());
    }

    /// <summary>
    /// Finishes all jobs that are free to finish, and uses speed-up items for the castle and its prerequisites.
    /// </summary>
    private void SpeedUp()
    {
        foreach (Building job in ActiveJobs.ToArray())
        {
            int rest = job.endTime - _game.Now;
            var request = new SetUpSpeedBuildingUpdate { instanceId = job.id, payType = Free };
            if (rest > Bonuses.FreeTime)
            {
                if (!IsNeededForCastle(job)) continue;
                request.payType = ByItems;
                request.itemList.AddRange(PickSpeedUpItems(rest - Bonuses.FreeTime, EMPropType.ConstructionSpeedupProp));
                if (request.itemList.Count == 0) continue;
            }
            TrySend(request);
            if (request.payType == ByItems && _game.Now + Bonuses.FreeTime >= job.endTime) SpeedUp();
        }
    }

    private IEnumerable<Item> PickSpeedUpItems(int seconds, EMPropType kind) => SpeedUpAdvice.Choose(
        seconds, Save.Items.Select(GetRow)
            .Where(item => item.Type == (int)kind || item.Type == (int)EMPropType.CommonSpeedupProp),
        item => CityUtil.GetInt(item.Value)[0], item => _game.ItemCount(item.ItemID))
        .Select(choice => new Item { configId = choice.Item.ItemID, count = choice.Count });

    /// <summary>Whether a building is the castle or a missing prerequisite for its next level.</summary>
    private bool IsNeededForCastle(Building building) => building.buildingId == (int)MainCastle
        || Castle < Config.GetBuildingConfigByID((int)MainCastle)!.TopLv
        && CityUtil.GetIntInt(GetLevelRow(MainCastle, Castle + 1).UpCondition)
            .Exists(need => need.m_Key == building.buildingId && building.level < need.m_Value);

    private bool TryStartJob()
    {
        if (Save.City.Builders.Count(IsAvailable) < 2 && ActiveJobs.Any()) TrySend(new SetUnLockBuildingQueue { queueId = SecondBuilder });
        if (!Save.City.Builders.Exists(builder => IsAvailable(builder) && builder.instanceId == 0))
        {
            Diary.RecordObstacle("castle", ActiveJobs.Any(IsNeededForCastle) ? "its time" : "builders");
            return false;
        }
        var saved = new Dictionary<int, int>();
        foreach (Building building in GetNextBuildings())
        {
            CityBuildingLevelUpConfig next = GetLevelRow((EMBuildingType)building.buildingId, building.level + 1);
            List<IntInt> price = CityRules.ApplyReduction(next.UpConsume, Bonuses.BuildingCostReduction);
            if (price.Find(part => GetAmount(part.m_Key) - saved.GetValueOrDefault(part.m_Key) < part.m_Value) is { } lacking)
            {
                if (!IsNeededForCastle(building) || saved.Count > 0) continue;
                foreach (IntInt part in price) saved[part.m_Key] = part.m_Value;
                if (TryTrade(price)) return true;
                Diary.RecordObstacle("castle", lacking.m_Key == (int)CURRENCY_TYPE_FOOD ? "food" : "ore");
            }
            else if (TrySend(building.id == 0
                ? new SetPlayerBuildingCreate { buildingId = building.buildingId, baseId = building.baseId }
                : new SetPlayerBuildingUpdate { instanceId = building.id }))
            {
                return true;
            }
        }
        return false;

        bool IsAvailable(BuildingQueue builder) => builder.validityTime == 0 || builder.validityTime > _game.Now;
    }

    /// <summary>
    /// Returns everything that can be built or upgraded next, most important first. A new building doesn't have an ID yet.
    /// </summary>
    private Building[] GetNextBuildings()
    {
        int castle = Castle;
        CityBuildingBaseConfig? plot = Config.CityBuildingBaseConfigs.Value!.Values.FirstOrDefault(plot => plot.DefaultBuild == 0
            && plot.UnlockLv <= castle && !Save.City.Buildings.Exists(building => building.baseId == plot.BaseID));
        IEnumerable<Building> fields = plot == null ? [] : Config.GetLimitBuildingNum(castle)
            .Where(limit => Save.City.Buildings.Count(building => building.buildingId == limit.Key) < limit.Value)
            .Select(limit => new Building { buildingId = limit.Key, baseId = plot.BaseID });
        IEnumerable<Building> upgrades = Save.City.Buildings
            .Where(building => building.endTime == 0 && IsUnlocked((EMBuildingType)building.buildingId)
                && building.level < Config.GetBuildingConfigByID(building.buildingId)!.TopLv
                && MeetsCondition(GetLevelRow((EMBuildingType)building.buildingId, building.level + 1).UpCondition))
            .OrderByDescending(building => (EMBuildingType)building.buildingId is Farmland or Mine)
            .ThenByDescending(IsNeededForCastle).ThenBy(building => building.level);
        return [.. fields, .. upgrades];
    }

    /// <summary>Exchanges food for ore, or ore for food, if that makes a price affordable.</summary>
    private bool TryTrade(List<IntInt> price)
    {
        if (Castle < 4) return false;
        int GetRemainder(IntInt part) => GetAmount(part.m_Key) - part.m_Value;
        IntInt wanted = price.MinBy(GetRemainder)!, other = price.MaxBy(GetRemainder)!;
        int unit = CityRules.GetExchangeUnit(Config), count = (unit - 1 - GetRemainder(wanted)) / unit * unit;
        if (GetRemainder(other) < CityRules.GetExchangePrice(Config, count)) return false;
        var request = new SetBuildingMarket();
        request.orderList.Add(new MarketOrder { consumeId = other.m_Key, demandId = wanted.m_Key, count = count });
        return TrySend(request);
    }

    private void StartResearch()
    {
        if (Castle < 3) return;
        Building academy = FindBuilding(ResearchInstitute);
        if (academy.endTime > _game.Now) return;
        CityBuildingAcademyConfig? next = Config.CityBuildingAcademyConfigs.Value!.Values
            .Where(row => row.UnlockLv <= academy.level && GetTechnologyLevel(row.ScienceID) < row.TopLevel
                && CityUtil.GetIntInt(row.PreconditionNode).TrueForAll(need => GetTechnologyLevel(need.m_Key) >= need.m_Value))
            .MinBy(row => Config.GetAcademyLevelupConfigByIdLv(row.ScienceID, GetTechnologyLevel(row.ScienceID))!.ResearchTime);
        if (next != null) TrySend(new SetBuildingAcademy { scienceId = next.ScienceID });

        int GetTechnologyLevel(int technology) => Save.City.Technologies.GetValueOrDefault(technology);
    }

    /// <summary>Starts enough training to keep the camps busy until the next visit, for a part of the food.</summary>
    private void StartTraining(int away)
    {
        const int partOfFood = 6;
        Collect();
        int[] elements = [.. Team.Select(hero => GetRole(hero).Element)];
        foreach (EMBuildingType type in new[] { SoldierTrainingCamp, HeroTrainingCamp }.Where(IsUnlocked))
        {
            Building camp = FindBuilding(type);
            CityBuildingTrainingCampConfig[] units =
            [
                .. Config.CityBuildingTrainingCampConfigs.Value!.Values
                    .Where(unit => unit.Type == (int)type && unit.UnlockLv <= camp.level && elements.Contains(unit.Element)),
            ];
            if (camp.endTime > _game.Now || units.Length == 0) continue;
            CityBuildingTrainingCampConfig unit = units[_game.Today % units.Length];
            // The two camps share the population.
            int count = CityRules.GetTrainingCost(Config, unit, Bonuses).Min(need => GetAmount(need.m_Key) / need.m_Value
                / (need.m_Key == (int)CURRENCY_TYPE_FOOD ? partOfFood : type == SoldierTrainingCamp ? 2 : 1));
            count = Math.Min(count, Math.Max(away / unit.TrainTime, 1));
            if (count > 0) TrySend(new SetPlayerBuildingWork { instanceId = camp.id, workId = unit.TrainingItem, count = count });
        }
    }
}
