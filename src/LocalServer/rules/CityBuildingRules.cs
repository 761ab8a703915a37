using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Constructs, upgrades, removes and moves buildings, and rents builders.</summary>
internal static class CityBuildingRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnNewPlayer("city", CreateCity);
        rules.OnSimulateProgress(SimulateCityProgress);
        // Creating a city finishes all jobs that are due. Don't wait until the player visits the city, because missions count
        // finished jobs.
        rules.OnTimePassed(game => _ = new City(game));
        rules.On<GetPlayerBuildings, GetPlayerBuildingsReply>((game, _) => ListBuildings(game));
        rules.On<GetPlayerBuildingInfo, GetPlayerBuildingInfoReply>(GetBuilding);
        rules.On<GetBuildingQueue, GetBuildingQueueReply>(ListBuilders);
        rules.On<SetUnLockBuildingQueue, SetUnLockBuildingQueueReply>(RentBuilder);
        rules.On<SetPlayerBuildingCreate, SetPlayerBuildingCreateReply>(ConstructBuilding);
        rules.On<SetPlayerBuildingUpdate, SetPlayerBuildingUpdateReply>(UpgradeBuilding);
        rules.On<SetPlayerBuildingRemove, SetPlayerBuildingRemoveReply>(StartBuildingRemoval);
        rules.On<CancelBuildingUpdate, CancelBuildingUpdateReply>(CancelUpgrade);
        rules.On<CancelBuildingRemove, CancelBuildingRemoveReply>(CancelBuildingRemoval);
        rules.On<SetUpSpeedBuildingUpdate, SetUpSpeedBuildingUpdateReply>(SpeedUpJob);
        rules.On<MoveBuildingBase, MoveBuildingBaseReply>(MoveBuilding);
    }

    /// <summary>Builds all function buildings of a new city.</summary>
    private static void CreateCity(GameSession game)
    {
        foreach (CityBuildingBaseConfig plot in game.Config.CityBuildingBaseConfigs.Value!.Values)
        {
            if (plot.DefaultBuild == 0) continue;

            game.Save.City.Buildings.Add(
                new Building { id = game.NewId(), buildingId = plot.DefaultBuild, baseId = plot.BaseID, level = 1 });
        }
    }

    /// <summary>
    /// Adds as many buildings as the castle allows, upgrades them nearly to the castle's level, and fills half of the free room
    /// for residents.
    /// </summary>
    private static void SimulateCityProgress(GameSession game, int days)
    {
        int castleLevel = TypicalProgress.GetCastleLevel(days);
        List<Building> buildings = game.Save.City.Buildings;
        foreach (CityBuildingBaseConfig plot in game.Config.CityBuildingBaseConfigs.Value!.Values)
        {
            if (plot.UnlockLv > castleLevel) continue;

            Building? building =
                buildings.Find(other => other.baseId == plot.BaseID) ?? AddMissingBuilding(game, plot, castleLevel);
            if (building == null) continue;

            bool isCastle = building.buildingId == (int)EMBuildingType.MainCastle;
            // Other buildings are up to two levels behind the castle.
            int levelsBehind = isCastle ? 0 : plot.BaseID % 3;
            building.level = Math.Max(castleLevel - levelsBehind, 1);
        }

        const CURRENCY_TYPE people = CURRENCY_TYPE.CURRENCY_TYPE_POPULACE;
        game.Give(people, new City(game).GetFreeStorage(people) / 2);
    }

    /// <summary>
    /// Adds a building to an empty plot, choosing the type that the city lacks most. Returns null if the castle's level doesn't
    /// allow any more buildings of the types that fit there.
    /// </summary>
    private static Building? AddMissingBuilding(GameSession game, CityBuildingBaseConfig plot, int castleLevel)
    {
        List<Building> buildings = game.Save.City.Buildings;
        Dictionary<int, int> limits = game.Config.GetLimitBuildingNum(castleLevel);
        int type = CityUtil.GetInt(plot.AllowBuildType).MaxBy(CountMissingBuildings);
        if (CountMissingBuildings(type) < 1) return null;

        var building = new Building { id = game.NewId(), buildingId = type, baseId = plot.BaseID };
        buildings.Add(building);
        return building;

        int CountMissingBuildings(int allowedType) =>
            limits.GetValueOrDefault(allowedType) - buildings.Count(other => other.buildingId == allowedType);
    }

    private static GetPlayerBuildingsReply ListBuildings(GameSession game)
    {
        var reply = new GetPlayerBuildingsReply { result = RESULT.RESULT_SUCCESS };
        reply.buildingList.AddRange(new City(game).Buildings);
        return reply;
    }

    private static GetPlayerBuildingInfoReply GetBuilding(GameSession game, GetPlayerBuildingInfo request)
    {
        Building? building = new City(game).Find(request.instanceId);
        if (building == null) return new() { result = RESULT.BUILDING_FAIL };

        return new() { result = RESULT.RESULT_SUCCESS, buildingInfo = building };
    }

    private static GetBuildingQueueReply ListBuilders(GameSession game, GetBuildingQueue request)
    {
        var city = new City(game);
        var reply = new GetBuildingQueueReply { result = RESULT.RESULT_SUCCESS };
        foreach (BuildingQueue builder in city.AllBuilders)
        {
            // The building that the builder is working on; null if the builder is idle.
            Building? building = city.Find(builder.instanceId);
            reply.buildingQueue.Add(new BuildingQueue
            {
                queueId = builder.queueId,
                instanceId = builder.instanceId,
                validityTime = builder.validityTime,
                queueType = building?.status ?? BUILDING_STATUS.BUILDING_STATUS_NONE,
                startTime = building?.startTime ?? 0,
                endTime = building?.endTime ?? 0,
            });
        }
        return reply;
    }

    /// <summary>Rents a builder, or returns the data of the VIP builder, who is free.</summary>
    private static SetUnLockBuildingQueueReply RentBuilder(GameSession game, SetUnLockBuildingQueue request)
    {
        var city = new City(game);
        CityBuildingQueueConfig? row = game.Config.CityBuildingQueueConfigs.Value?[request.queueId];
        if (row == null) return new() { result = RESULT.RESULT_FAIL_PARAM };

        // The VIP builder is unlocked by the VIP level and can't be rented. All others can only be rented if they aren't
        // available yet.
        bool isVipBuilder = row.Type == CityRules.VipBuilder;
        bool isAvailable = city.AvailableBuilders.Any(builder => builder.queueId == row.ID);
        bool isPossible = isVipBuilder ? isAvailable : !isAvailable;
        if (!isPossible) return new() { result = RESULT.BUILDING_FAIL_STATUS };

        // An end time of 0 means that the builder stays permanently.
        int endTime = row.UnlockTime > 0 ? game.Now + row.UnlockTime : 0;
        if (!isVipBuilder)
        {
            int price = CityUtil.GetFirstIntInt(row.UnlockCost).m_Value;
            bool isPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, price);
            if (!isPaid) return new() { result = RESULT.PAY_FAIL_COST };

            city.UnlockBuilder(row.ID, endTime);
        }
        return new() { result = RESULT.RESULT_SUCCESS, startTime = game.Now, endTime = endTime, validityTime = endTime };
    }

    private static SetPlayerBuildingCreateReply ConstructBuilding(GameSession game, SetPlayerBuildingCreate request)
    {
        var city = new City(game);
        var type = (EMBuildingType)request.buildingId;
        if (!CityRules.IsResourceBuilding(type)) return new() { result = RESULT.BUILDING_FAIL_TYPE };

        bool isOccupied = city.Buildings.Exists(other => other.baseId == request.baseId);
        if (isOccupied || !IsUnlockedResourcePlot(game, city, request.baseId))
            return new() { result = RESULT.BUILDING_FAIL_BASE };

        int limit = game.Config.GetLimitBuildingNum(city.CastleLevel).GetValueOrDefault(request.buildingId);
        if (city.GetBuildingsOfType(type).Count() >= limit) return new() { result = RESULT.BUILDING_FAIL_TOP };

        // If the building can't be constructed, refusing the request also removes it from the city.
        var building = new Building { id = game.NewId(), buildingId = request.buildingId, baseId = request.baseId };
        city.Buildings.Add(building);
        RESULT result =
            BuildNextLevel(game, city, building, BUILDING_STATUS.BUILDING_STATUS_CREATE, instantly: request.isSkip == 1);
        return new()
        {
            result = result,
            buildingInfo = building,
            startTime = building.startTime,
            endTime = building.endTime,
        };
    }

    private static SetPlayerBuildingUpdateReply UpgradeBuilding(GameSession game, SetPlayerBuildingUpdate request)
    {
        var city = new City(game);
        Building? building = city.Find(request.instanceId);
        if (building == null || building.endTime != 0) return new() { result = RESULT.BUILDING_FAIL_STATUS };

        // Other buildings can't have a higher level than the castle.
        bool isCastle = building.buildingId == (int)EMBuildingType.MainCastle;
        bool isAtCastleLevel = !isCastle && building.level >= city.CastleLevel;
        bool isLocked = game.Config.GetBuildingConfigByID(building.buildingId)!.UnlockLv > city.CastleLevel;
        if (isAtCastleLevel || isLocked) return new() { result = RESULT.BUILDING_FAIL_LEVEL };

        // An instant upgrade changes the building's level immediately, so calculate the new level first.
        int newLevel = building.level + 1;
        RESULT result =
            BuildNextLevel(game, city, building, BUILDING_STATUS.BUILDING_STATUS_UPDATE, instantly: request.isSkip == 1);
        return new()
        {
            result = result,
            instanceId = building.id,
            Level = newLevel,
            startTime = building.startTime,
            endTime = building.endTime,
        };
    }

    /// <summary>Constructs or upgrades a building, or returns the reason why that's not possible.</summary>
    private static RESULT BuildNextLevel(GameSession game, City city, Building building, BUILDING_STATUS job, bool instantly)
    {
        CityBuildingLevelUpConfig? row = city.FindLevelConfig(building, building.level + 1);
        if (row == null) return RESULT.BUILDING_FAIL_CONFIG_TOP;
        if (!HasPrerequisiteBuildings(city, row)) return RESULT.BUILDING_FAIL_LEVEL;

        // If any of the following steps fails, refusing the request also refunds what has already been paid.
        bool areResourcesPaid = game.Pay(CityRules.ApplyReduction(row.UpConsume, city.Bonuses.BuildingCostReduction));
        if (!areResourcesPaid) return RESULT.BUILDING_FAIL_RESOURCE;

        if (instantly)
        {
            int diamonds = CityRules.GetInstantUpgradePrice(row, city.Bonuses);
            bool areDiamondsPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, diamonds);
            if (!areDiamondsPaid) return RESULT.PAY_FAIL_COST;

            // A job that takes no time doesn't need a builder.
            city.TryStartJob(building, job, seconds: 0);
            city.FinishJob(building);
            return RESULT.RESULT_SUCCESS;
        }

        int seconds = CityRules.ApplyReduction(row.UpTime, city.Bonuses.BuildingTimeReduction);
        bool isStarted = city.TryStartJob(building, job, seconds);
        return isStarted ? RESULT.RESULT_SUCCESS : RESULT.BUILDING_FAIL_QUEUE;
    }

    /// <summary>Whether the city has all the buildings that the next level of a building requires.</summary>
    private static bool HasPrerequisiteBuildings(City city, CityBuildingLevelUpConfig row)
    {
        foreach (IntInt prerequisite in CityUtil.GetIntInt(row.UpCondition))
        {
            (int type, int minLevel) = (prerequisite.m_Key, prerequisite.m_Value);
            if (city.GetHighestBuildingLevel((EMBuildingType)type) < minLevel) return false;
        }
        return true;
    }

    private static SetPlayerBuildingRemoveReply StartBuildingRemoval(GameSession game, SetPlayerBuildingRemove request)
    {
        var city = new City(game);
        Building? building = city.Find(request.instanceId);
        if (building == null || building.endTime != 0) return new() { result = RESULT.BUILDING_FAIL_STATUS };
        if (!CityRules.IsResourceBuilding((EMBuildingType)building.buildingId))
            return new() { result = RESULT.BUILDING_FAIL_TYPE };

        int seconds = city.FindLevelConfig(building, building.level)!.DismantleTime;
        bool isStarted = city.TryStartJob(building, BUILDING_STATUS.BUILDING_STATUS_REMOVE, seconds);
        if (!isStarted) return new() { result = RESULT.BUILDING_FAIL_QUEUE };

        return new() { result = RESULT.RESULT_SUCCESS, startTime = building.startTime, endTime = building.endTime };
    }

    /// <summary>Cancels an upgrade and refunds half of its cost.</summary>
    private static CancelBuildingUpdateReply CancelUpgrade(GameSession game, CancelBuildingUpdate request)
    {
        var city = new City(game);
        Building? building = city.Find(request.instanceId);
        if (building == null || building.status != BUILDING_STATUS.BUILDING_STATUS_UPDATE)
            return new() { result = RESULT.BUILDING_FAIL_STATUS };

        city.ClearJob(building);
        string cost = city.FindLevelConfig(building, building.level + 1)!.UpConsume;
        IEnumerable<IntInt> paid = CityRules.ApplyReduction(cost, city.Bonuses.BuildingCostReduction);
        game.Give(paid.Select(part => new IntInt(part.m_Key, part.m_Value / 2)));
        return new() { result = RESULT.RESULT_SUCCESS, buildingInfo = building };
    }

    private static CancelBuildingRemoveReply CancelBuildingRemoval(GameSession game, CancelBuildingRemove request)
    {
        var city = new City(game);
        Building? building = city.Find(request.instanceId);
        if (building == null || building.status != BUILDING_STATUS.BUILDING_STATUS_REMOVE)
            return new() { result = RESULT.BUILDING_FAIL_STATUS };

        city.ClearJob(building);
        return new() { result = RESULT.RESULT_SUCCESS, buildingInfo = building };
    }

    private static SetUpSpeedBuildingUpdateReply SpeedUpJob(GameSession game, SetUpSpeedBuildingUpdate request)
    {
        var city = new City(game);
        Building? building = city.Find(request.instanceId);
        if (building == null || building.status == BUILDING_STATUS.BUILDING_STATUS_NONE)
            return new() { result = RESULT.BUILDING_FAIL_STATUS };

        int fullPrice = building.status == BUILDING_STATUS.BUILDING_STATUS_REMOVE
            ? city.FindLevelConfig(building, building.level)!.PayDismantle
            : city.FindLevelConfig(building, building.level + 1)!.PayFinish;
        // Use the city's time, which is slightly ahead. This way, the player can finish a job for free as soon as the client
        // offers it.
        int secondsLeft = building.endTime - city.Now;
        int totalSeconds = building.endTime - building.startTime;
        int price = CityRules.GetFinishPrice(fullPrice, secondsLeft, totalSeconds, city.Bonuses.FreeTime);

        var payment = new SpeedUpPayment(request.payType, price, request.itemList, EMPropType.ConstructionSpeedupProp);
        RESULT result = CitySpeedUps.SpeedUp(game, city, building, payment, out int seconds);
        return new() { result = result, buildingInfo = building, UpspeedTime = seconds };
    }

    /// <summary>Moves a resource building to a free plot, or swaps it with the building there.</summary>
    private static MoveBuildingBaseReply MoveBuilding(GameSession game, MoveBuildingBase request)
    {
        var city = new City(game);
        Building? building = city.Find(request.instanceId);
        if (building == null || !CityRules.IsResourceBuilding((EMBuildingType)building.buildingId))
            return new() { result = RESULT.BUILDING_FAIL_BASE };
        if (!IsUnlockedResourcePlot(game, city, request.baseId)) return new() { result = RESULT.BUILDING_FAIL_BASE };

        Building? buildingThere = city.Buildings.Find(other => other.baseId == request.baseId);
        if (buildingThere != null) buildingThere.baseId = building.baseId;
        building.baseId = request.baseId;
        return new() { result = RESULT.RESULT_SUCCESS, buildingInfo = building };
    }

    /// <summary>Whether a plot is meant for resource buildings and has been unlocked by the castle's level.</summary>
    private static bool IsUnlockedResourcePlot(GameSession game, City city, int plotId)
    {
        CityBuildingBaseConfig? plot = game.Config.CityBuildingBaseConfigs.Value?[plotId];
        if (plot == null) return false;

        bool isForResourceBuildings = plot.BaseType == (int)EMAreaType.ResourcesBuildingArea;
        return isForResourceBuildings && plot.UnlockLv <= city.CastleLevel;
    }
}
