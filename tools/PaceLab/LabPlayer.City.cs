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

    public int Castle => LevelOf(MainCastle);

    /// <summary>Returns how much of a resource is stored, in percent of the warehouse's capacity.</summary>
    public int Full(CURRENCY_TYPE resource) => (int)(100L * Has(resource) / Storage);

    /// <summary>Amount of each resource that the warehouse can store.</summary>
    private int Storage => (int)CityRules.GetStorageCapacity(
        (int)CityUtil.GetIntFloat(LevelRow(Warehouse, LevelOf(Warehouse)).Efficacy)[0].m_Key, Bonuses);

    private CityBonuses Bonuses => new(Config, technology => Save.City.Technologies.GetValueOrDefault(technology), _game.Vip);

    private IEnumerable<Building> Jobs =>
        Save.City.Buildings.Where(building => building.status != BUILDING_STATUS.BUILDING_STATUS_NONE);

    private Building Find(EMBuildingType type) => Save.City.Buildings.Find(building => building.buildingId == (int)type)!;

    private int LevelOf(EMBuildingType type) =>
        Save.City.Buildings.Where(building => building.buildingId == (int)type).Max(building => (int?)building.level) ?? 0;

    private CityBuildingLevelUpConfig LevelRow(EMBuildingType type, int level) =>
        Config.CityBuildingLevelUpConfigs.Value![(int)type]![level];

    private bool IsOpen(EMBuildingType type) => Config.GetBuildingConfigByID((int)type)!.UnlockLv <= Castle;

    private bool Meets(string condition) =>
        CityUtil.GetIntInt(condition).TrueForAll(need => LevelOf((EMBuildingType)need.m_Key) >= need.m_Value);

    private static bool IsStore(int currency) => (CURRENCY_TYPE)currency is CURRENCY_TYPE_FOOD or CURRENCY_TYPE_ORE;

    private void Collect()
    {
        EMBuildingType[] all = [Farmland, Mine, Citizenhouse, HeroTrainingCamp, SoldierTrainingCamp, AdvBuilding];
        foreach (EMBuildingType type in all.Where(IsOpen)) Do(new GetPlayerBuildingReward { buildingId = (int)type });
        Diary.Harvest(Full(CURRENCY_TYPE_FOOD), Full(CURRENCY_TYPE_ORE));
    }

    private void Build()
    {
        do SpeedUp();
        while (StartJob());
    }

    /// <summary>
    /// Finishes all jobs that are free to finish, and uses speed-up items for the castle and its prerequisites.
    /// </summary>
    private void SpeedUp()
    {
        foreach (Building job in Jobs.ToArray())
        {
            int rest = job.endTime - _game.Now;
            var request = new SetUpSpeedBuildingUpdate { instanceId = job.id, payType = Free };
            if (rest > Bonuses.FreeTime)
            {
                if (!LeadsOn(job)) continue;
                request.payType = ByItems;
                request.itemList.AddRange(Hourglasses(rest - Bonuses.FreeTime, EMPropType.ConstructionSpeedupProp));
                if (request.itemList.Count == 0) continue;
            }
            Do(request);
            if (request.payType == ByItems && _game.Now + Bonuses.FreeTime >= job.endTime) SpeedUp();
        }
    }

    private IEnumerable<Item> Hourglasses(int seconds, EMPropType kind) => SpeedUpAdvice.Choose(
        seconds, Save.Items.Select(RowOf)
            .Where(item => item.Type == (int)kind || item.Type == (int)EMPropType.CommonSpeedupProp),
        item => CityUtil.GetInt(item.Value)[0], item => _game.ItemCount(item.ItemID))
        .Select(choice => new Item { configId = choice.Item.ItemID, count = choice.Count });

    /// <summary>Whether a building is the castle or a missing prerequisite for its next level.</summary>
    private bool LeadsOn(Building building) => building.buildingId == (int)MainCastle
        || Castle < Config.GetBuildingConfigByID((int)MainCastle)!.TopLv
        && CityUtil.GetIntInt(LevelRow(MainCastle, Castle + 1).UpCondition)
            .Exists(need => need.m_Key == building.buildingId && building.level < need.m_Value);

    private bool StartJob()
    {
        if (Save.City.Builders.Count(IsHere) < 2 && Jobs.Any()) Do(new SetUnLockBuildingQueue { queueId = SecondBuilder });
        if (!Save.City.Builders.Exists(builder => IsHere(builder) && builder.instanceId == 0))
        {
            Diary.Miss("castle", Jobs.Any(LeadsOn) ? "its time" : "builders");
            return false;
        }
        var saved = new Dictionary<int, int>();
        foreach (Building building in Choices())
        {
            CityBuildingLevelUpConfig next = LevelRow((EMBuildingType)building.buildingId, building.level + 1);
            List<IntInt> price = CityRules.ApplyReduction(next.UpConsume, Bonuses.BuildingCostReduction);
            if (price.Find(part => Has(part.m_Key) - saved.GetValueOrDefault(part.m_Key) < part.m_Value) is { } lacking)
            {
                if (!LeadsOn(building) || saved.Count > 0) continue;
                foreach (IntInt part in price) saved[part.m_Key] = part.m_Value;
                if (Trade(price)) return true;
                Diary.Miss("castle", lacking.m_Key == (int)CURRENCY_TYPE_FOOD ? "food" : "ore");
            }
            else if (Do(building.id == 0
                ? new SetPlayerBuildingCreate { buildingId = building.buildingId, baseId = building.baseId }
                : new SetPlayerBuildingUpdate { instanceId = building.id }))
            {
                return true;
            }
        }
        return false;

        bool IsHere(BuildingQueue builder) => builder.validityTime == 0 || builder.validityTime > _game.Now;
    }

    /// <summary>
    /// Returns everything that can be built or upgraded next, most important first. A new building doesn't have an ID yet.
    /// </summary>
    private Building[] Choices()
    {
        int castle = Castle;
        CityBuildingBaseConfig? plot = Config.CityBuildingBaseConfigs.Value!.Values.FirstOrDefault(plot => plot.DefaultBuild == 0
            && plot.UnlockLv <= castle && !Save.City.Buildings.Exists(building => building.baseId == plot.BaseID));
        IEnumerable<Building> fields = plot == null ? [] : Config.GetLimitBuildingNum(castle)
            .Where(limit => Save.City.Buildings.Count(building => building.buildingId == limit.Key) < limit.Value)
            .Select(limit => new Building { buildingId = limit.Key, baseId = plot.BaseID });
        IEnumerable<Building> upgrades = Save.City.Buildings
            .Where(building => building.endTime == 0 && IsOpen((EMBuildingType)building.buildingId)
                && building.level < Config.GetBuildingConfigByID(building.buildingId)!.TopLv
                && Meets(LevelRow((EMBuildingType)building.buildingId, building.level + 1).UpCondition))
            .OrderByDescending(building => (EMBuildingType)building.buildingId is Farmland or Mine)
            .ThenByDescending(LeadsOn).ThenBy(building => building.level);
        return [.. fields, .. upgrades];
    }

    /// <summary>Exchanges food for ore, or ore for food, if that makes a price affordable.</summary>
    private bool Trade(List<IntInt> price)
    {
        if (Castle < 4) return false;
        int Left(IntInt part) => Has(part.m_Key) - part.m_Value;
        IntInt wanted = price.MinBy(Left)!, other = price.MaxBy(Left)!;
        int unit = CityRules.GetExchangeUnit(Config), count = (unit - 1 - Left(wanted)) / unit * unit;
        if (Left(other) < CityRules.GetExchangePrice(Config, count)) return false;
        var request = new SetBuildingMarket();
        request.orderList.Add(new MarketOrder { consumeId = other.m_Key, demandId = wanted.m_Key, count = count });
        return Do(request);
    }

    private void Study()
    {
        if (Castle < 3) return;
        Building academy = Find(ResearchInstitute);
        if (academy.endTime > _game.Now) return;
        CityBuildingAcademyConfig? next = Config.CityBuildingAcademyConfigs.Value!.Values
            .Where(row => row.UnlockLv <= academy.level && Known(row.ScienceID) < row.TopLevel
                && CityUtil.GetIntInt(row.PreconditionNode).TrueForAll(need => Known(need.m_Key) >= need.m_Value))
            .MinBy(row => Config.GetAcademyLevelupConfigByIdLv(row.ScienceID, Known(row.ScienceID))!.ResearchTime);
        if (next != null) Do(new SetBuildingAcademy { scienceId = next.ScienceID });

        int Known(int technology) => Save.City.Technologies.GetValueOrDefault(technology);
    }

    /// <summary>Starts enough training to keep the camps busy until the next visit, for a part of the food.</summary>
    private void Train(int away)
    {
        const int partOfFood = 6;
        Collect();
        int[] elements = [.. Team.Select(hero => RoleOf(hero).Element)];
        foreach (EMBuildingType type in new[] { SoldierTrainingCamp, HeroTrainingCamp }.Where(IsOpen))
        {
            Building camp = Find(type);
            CityBuildingTrainingCampConfig[] units =
            [
                .. Config.CityBuildingTrainingCampConfigs.Value!.Values
                    .Where(unit => unit.Type == (int)type && unit.UnlockLv <= camp.level && elements.Contains(unit.Element)),
            ];
            if (camp.endTime > _game.Now || units.Length == 0) continue;
            CityBuildingTrainingCampConfig unit = units[_game.Today % units.Length];
            // The two camps share the population.
            int count = CityRules.GetTrainingCost(Config, unit, Bonuses).Min(need => Has(need.m_Key) / need.m_Value
                / (need.m_Key == (int)CURRENCY_TYPE_FOOD ? partOfFood : type == SoldierTrainingCamp ? 2 : 1));
            count = Math.Min(count, Math.Max(away / unit.TrainTime, 1));
            if (count > 0) Do(new SetPlayerBuildingWork { instanceId = camp.id, workId = unit.TrainingItem, count = count });
        }
    }
}
