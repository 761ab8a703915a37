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
        rules.OnSimulateProgress(SimulateProgress);
        // Finish jobs even if the player isn't in the city, because missions count them.
        rules.OnTimePassed(game => _ = new City(game));
        rules.On<GetPlayerBuildings, GetPlayerBuildingsReply>((game, _) =>
        {
            var reply = new GetPlayerBuildingsReply { result = RESULT.RESULT_SUCCESS };
            reply.buildingList.AddRange(new City(game).Buildings);
            return reply;
        });
        rules.On<GetPlayerBuildingInfo, GetPlayerBuildingInfoReply>((game, request) =>
            new City(game).Find(request.instanceId) is { } building
                ? new() { result = RESULT.RESULT_SUCCESS, buildingInfo = building }
                : new() { result = RESULT.BUILDING_FAIL });
        rules.On<GetBuildingQueue, GetBuildingQueueReply>(ListBuilders);
        rules.On<SetUnLockBuildingQueue, SetUnLockBuildingQueueReply>(RentBuilder);
        rules.On<SetPlayerBuildingCreate, SetPlayerBuildingCreateReply>(Create);
        rules.On<SetPlayerBuildingUpdate, SetPlayerBuildingUpdateReply>(Upgrade);
        rules.On<SetPlayerBuildingRemove, SetPlayerBuildingRemoveReply>(Remove);
        rules.On<CancelBuildingUpdate, CancelBuildingUpdateReply>(CancelUpgrade);
        rules.On<CancelBuildingRemove, CancelBuildingRemoveReply>(CancelRemove);
        rules.On<SetUpSpeedBuildingUpdate, SetUpSpeedBuildingUpdateReply>(SpeedUp);
        rules.On<MoveBuildingBase, MoveBuildingBaseReply>(Move);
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
    /// Adds as many buildings as the castle allows, levels them up to nearly the castle's level, and fills the houses halfway.
    /// </summary>
    private static void SimulateProgress(GameSession game, int days)
    {
        int castle = TypicalProgress.CastleLevel(days);
        List<Building> buildings = game.Save.City.Buildings;
        Dictionary<int, int> limits = game.Config.GetLimitBuildingNum(castle);
        foreach (CityBuildingBaseConfig plot in game.Config.CityBuildingBaseConfigs.Value!.Values)
        {
            if (plot.UnlockLv > castle) continue;
            Building? building = buildings.Find(known => known.baseId == plot.BaseID);
            if (building == null)
            {
                int kind = CityUtil.GetInt(plot.AllowBuildType).MaxBy(CountMissing);
                if (CountMissing(kind) < 1) continue;
                buildings.Add(building = new Building { id = game.NewId(), buildingId = kind, baseId = plot.BaseID });
            }
            bool isCastle = building.buildingId == (int)EMBuildingType.MainCastle;
            building.level = isCastle ? castle : Math.Max(castle - plot.BaseID % 3, 1);
        }
        const CURRENCY_TYPE people = CURRENCY_TYPE.CURRENCY_TYPE_POPULACE;
        game.Give(people, new City(game).GetFreeStorage(people) / 2);

        int CountMissing(int type) => limits.GetValueOrDefault(type) - buildings.Count(building => building.buildingId == type);
    }

    private static GetBuildingQueueReply ListBuilders(GameSession game, GetBuildingQueue request)
    {
        var city = new City(game);
        var reply = new GetBuildingQueueReply { result = RESULT.RESULT_SUCCESS };
        foreach (BuildingQueue builder in city.AllBuilders)
        {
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

    private static SetUnLockBuildingQueueReply RentBuilder(GameSession game, SetUnLockBuildingQueue request)
    {
        var city = new City(game);
        if (game.Config.CityBuildingQueueConfigs.Value?[request.queueId] is not { } row)
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        bool isOpen = city.AvailableBuilders.Any(builder => builder.queueId == row.ID);
        if (row.Type == CityRules.VipBuilder ? !isOpen : isOpen) return new() { result = RESULT.BUILDING_FAIL_STATUS };
        int until = row.UnlockTime > 0 ? game.Now + row.UnlockTime : 0;
        if (!isOpen)
        {
            if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, CityUtil.GetFirstIntInt(row.UnlockCost).m_Value))
                return new() { result = RESULT.PAY_FAIL_COST };
            city.UnlockBuilder(row.ID, until);
        }
        return new() { result = RESULT.RESULT_SUCCESS, startTime = game.Now, endTime = until, validityTime = until };
    }

    private static SetPlayerBuildingCreateReply Create(GameSession game, SetPlayerBuildingCreate request)
    {
        var city = new City(game);
        var type = (EMBuildingType)request.buildingId;
        if (!CityRules.IsResourceBuilding(type)) return new() { result = RESULT.BUILDING_FAIL_TYPE };
        if (!IsUnlockedField(game, city, request.baseId) || city.Buildings.Exists(other => other.baseId == request.baseId))
            return new() { result = RESULT.BUILDING_FAIL_BASE };
        if (city.OfType(type).Count() >= game.Config.GetLimitBuildingNum(city.CastleLevel).GetValueOrDefault(request.buildingId))
            return new() { result = RESULT.BUILDING_FAIL_TOP };

        var building = new Building { id = game.NewId(), buildingId = request.buildingId, baseId = request.baseId };
        city.Buildings.Add(building);
        RESULT result = BuildNextLevel(game, city, building, BUILDING_STATUS.BUILDING_STATUS_CREATE, request.isSkip == 1);
        return new() { result = result, buildingInfo = building, startTime = building.startTime, endTime = building.endTime };
    }

    private static SetPlayerBuildingUpdateReply Upgrade(GameSession game, SetPlayerBuildingUpdate request)
    {
        var city = new City(game);
        if (city.Find(request.instanceId) is not { endTime: 0 } building) return new() { result = RESULT.BUILDING_FAIL_STATUS };
        if (building.buildingId != (int)EMBuildingType.MainCastle && building.level >= city.CastleLevel
            || game.Config.GetBuildingConfigByID(building.buildingId)!.UnlockLv > city.CastleLevel)
            return new() { result = RESULT.BUILDING_FAIL_LEVEL };
        int level = building.level + 1;
        RESULT result = BuildNextLevel(game, city, building, BUILDING_STATUS.BUILDING_STATUS_UPDATE, request.isSkip == 1);
        return new()
        {
            result = result, instanceId = building.id, Level = level, startTime = building.startTime, endTime = building.endTime,
        };
    }

    /// <summary>Constructs or upgrades a building, or returns the reason why that's not possible.</summary>
    private static RESULT BuildNextLevel(GameSession game, City city, Building building, BUILDING_STATUS job, bool instantly)
    {
        if (city.FindLevelConfig(building, building.level + 1) is not { } row) return RESULT.BUILDING_FAIL_CONFIG_TOP;
        if (!CityUtil.GetIntInt(row.UpCondition).All(need => city.GetBestLevel((EMBuildingType)need.m_Key) >= need.m_Value))
            return RESULT.BUILDING_FAIL_LEVEL;
        if (!game.Pay(CityRules.ApplyReduction(row.UpConsume, city.Bonuses.BuildingCostReduction)))
            return RESULT.BUILDING_FAIL_RESOURCE;
        if (instantly)
        {
            if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, CityRules.GetInstantUpgradePrice(row, city.Bonuses)))
                return RESULT.PAY_FAIL_COST;
            city.TryStartJob(building, job, 0);
            city.FinishJob(building);
            return RESULT.RESULT_SUCCESS;
        }
        return city.TryStartJob(building, job, CityRules.ApplyReduction(row.UpTime, city.Bonuses.BuildingTimeReduction))
            ? RESULT.RESULT_SUCCESS
            : RESULT.BUILDING_FAIL_QUEUE;
    }

    private static SetPlayerBuildingRemoveReply Remove(GameSession game, SetPlayerBuildingRemove request)
    {
        var city = new City(game);
        if (city.Find(request.instanceId) is not { endTime: 0 } building) return new() { result = RESULT.BUILDING_FAIL_STATUS };
        if (!CityRules.IsResourceBuilding((EMBuildingType)building.buildingId))
            return new() { result = RESULT.BUILDING_FAIL_TYPE };
        if (!city.TryStartJob(building, BUILDING_STATUS.BUILDING_STATUS_REMOVE, city.FindLevelConfig(building, building.level)!.DismantleTime))
            return new() { result = RESULT.BUILDING_FAIL_QUEUE };
        return new() { result = RESULT.RESULT_SUCCESS, startTime = building.startTime, endTime = building.endTime };
    }

    /// <summary>Cancels an upgrade and refunds half of its cost.</summary>
    private static CancelBuildingUpdateReply CancelUpgrade(GameSession game, CancelBuildingUpdate request)
    {
        var city = new City(game);
        if (city.Find(request.instanceId) is not { status: BUILDING_STATUS.BUILDING_STATUS_UPDATE } building)
            return new() { result = RESULT.BUILDING_FAIL_STATUS };
        city.ClearJob(building);
        game.Give(CityRules.ApplyReduction(city.FindLevelConfig(building, building.level + 1)!.UpConsume, city.Bonuses.BuildingCostReduction)
            .Select(cost => new IntInt(cost.m_Key, cost.m_Value / 2)));
        return new() { result = RESULT.RESULT_SUCCESS, buildingInfo = building };
    }

    private static CancelBuildingRemoveReply CancelRemove(GameSession game, CancelBuildingRemove request)
    {
        var city = new City(game);
        if (city.Find(request.instanceId) is not { status: BUILDING_STATUS.BUILDING_STATUS_REMOVE } building)
            return new() { result = RESULT.BUILDING_FAIL_STATUS };
        city.ClearJob(building);
        return new() { result = RESULT.RESULT_SUCCESS, buildingInfo = building };
    }

    private static SetUpSpeedBuildingUpdateReply SpeedUp(GameSession game, SetUpSpeedBuildingUpdate request)
    {
        var city = new City(game);
        if (city.Find(request.instanceId) is not { status: not BUILDING_STATUS.BUILDING_STATUS_NONE } building)
            return new() { result = RESULT.BUILDING_FAIL_STATUS };
        int fullPrice = building.status == BUILDING_STATUS.BUILDING_STATUS_REMOVE
            ? city.FindLevelConfig(building, building.level)!.PayDismantle
            : city.FindLevelConfig(building, building.level + 1)!.PayFinish;
        // A job that looks free to the player has to be free, even if the client's countdown is ahead.
        int price = CityRules.GetFinishPrice(
            fullPrice, building.endTime - city.Now, building.endTime - building.startTime, city.Bonuses.FreeTime);
        RESULT result = CitySpeedUps.SpeedUp(game, city, building, request.payType, request.itemList, price,
            EMPropType.ConstructionSpeedupProp, out int seconds);
        return new() { result = result, buildingInfo = building, UpspeedTime = seconds };
    }

    /// <summary>Moves a resource building to a free plot, or swaps it with the building there.</summary>
    private static MoveBuildingBaseReply Move(GameSession game, MoveBuildingBase request)
    {
        var city = new City(game);
        if (city.Find(request.instanceId) is not { } building
            || !CityRules.IsResourceBuilding((EMBuildingType)building.buildingId) || !IsUnlockedField(game, city, request.baseId))
            return new() { result = RESULT.BUILDING_FAIL_BASE };
        if (city.Buildings.Find(other => other.baseId == request.baseId) is { } other) other.baseId = building.baseId;
        building.baseId = request.baseId;
        return new() { result = RESULT.RESULT_SUCCESS, buildingInfo = building };
    }

    private static bool IsUnlockedField(GameSession game, City city, int address) =>
        game.Config.CityBuildingBaseConfigs.Value?[address] is { BaseType: (int)EMAreaType.ResourcesBuildingArea } plot
        && plot.UnlockLv <= city.CastleLevel;
}
