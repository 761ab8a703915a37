using Client;
using Common;
using Server;
using static VelkGame.EMBuildingType;

namespace VelkGame.LocalServer;

/// <summary>Trains units, collects what buildings have produced, and boosts production.</summary>
internal static class CityWorkRules
{
    public static void Register(RuleBook rules)
    {
        rules.On<SetPlayerBuildingWork, SetPlayerBuildingWorkReply>(Train);
        rules.On<CancelBuildingWork, CancelBuildingWorkReply>(CancelUnit);
        rules.On<SetUpSpeedBuildingWork, SetUpSpeedBuildingWorkReply>(SpeedUp);
        rules.On<GetPlayerBuildingReward, GetPlayerBuildingRewardReply>(Collect);
        rules.On<SetBuildingPower, SetBuildingPowerReply>(Boost);
    }

    /// <summary>Adds units to the camp's current batch, or starts a new one.</summary>
    private static SetPlayerBuildingWorkReply Train(GameSession game, SetPlayerBuildingWork request)
    {
        var city = new City(game);
        if (city.Find(request.instanceId) is not { status: BUILDING_STATUS.BUILDING_STATUS_NONE } camp
            || !CityRules.IsCamp((EMBuildingType)camp.buildingId)) return new() { result = RESULT.BUILDING_FAIL_STATUS };
        if (game.Config.GetTrainingCampConfigByTypeItemID(camp.buildingId, request.workId) is not { } unit || request.count < 1)
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        if (unit.UnlockLv > camp.level) return new() { result = RESULT.BUILDING_FAIL_LEVEL };
        if (camp.workCount > 0 && camp.workId != request.workId) return new() { result = RESULT.WORK_FAIL_REWARD };
        for (int i = 0; i < request.count; i++)
            if (!game.Pay(CityRules.GetTrainingCost(game.Config, unit, city.Bonuses)))
                return new() { result = RESULT.WORK_FAIL_RESOURCE };

        if (camp.endTime == 0) camp.startTime = camp.endTime = game.Now;
        camp.endTime += request.count * GetUnitTime(city, unit);
        camp.workId = request.workId;
        camp.workCount += request.count;
        camp.workStatus = WORK_STATUS.WORK_STATUS_PROGRESS;
        return new()
        {
            result = RESULT.RESULT_SUCCESS, instanceId = camp.id, workCount = camp.workCount,
            startTime = camp.startTime, endTime = camp.endTime,
        };
    }

    /// <summary>Cancels the last unit of a batch and refunds its cost.</summary>
    private static CancelBuildingWorkReply CancelUnit(GameSession game, CancelBuildingWork request)
    {
        var city = new City(game);
        if (city.Find(request.instanceId) is not { workStatus: WORK_STATUS.WORK_STATUS_PROGRESS } camp
            || game.Config.GetTrainingCampConfigByTypeItemID(camp.buildingId, camp.workId) is not { } unit)
            return new() { result = RESULT.WORK_FAIL_EMPTY };
        game.Give(CityRules.GetTrainingCost(game.Config, unit, city.Bonuses));
        bool wasLast = CountUnfinishedUnits(city, camp, unit) == 1;
        camp.workCount--;
        if (wasLast)
        {
            city.ClearJob(camp);
            UpdateFinishedBatch(camp);
        }
        else
        {
            camp.endTime -= GetUnitTime(city, unit);
        }
        return new() { result = RESULT.RESULT_SUCCESS };
    }

    private static SetUpSpeedBuildingWorkReply SpeedUp(GameSession game, SetUpSpeedBuildingWork request)
    {
        var city = new City(game);
        if (city.Find(request.instanceId) is not { workStatus: WORK_STATUS.WORK_STATUS_PROGRESS } camp
            || game.Config.GetTrainingCampConfigByTypeItemID(camp.buildingId, camp.workId) is not { } unit)
            return new() { result = RESULT.BUILDING_FAIL_STATUS };
        var type = (EMBuildingType)camp.buildingId;
        int price = CityRules.GetWorkFinishPrice(
            unit.MomentTrainConsume, camp.endTime - game.Now, unit.TrainTime, city.Bonuses.GetTrainingTimeReduction(type));
        RESULT result = CitySpeedUps.SpeedUp(game, city, camp, request.payType, request.itemList, price,
            type == HeroTrainingCamp ? EMPropType.HeroTrainSpeedupProp : EMPropType.SoldierTrainSpeedupProp, out int seconds);
        return new() { result = result, UpspeedTime = seconds };
    }

    /// <summary>Collects from all buildings of a type.</summary>
    private static GetPlayerBuildingRewardReply Collect(GameSession game, GetPlayerBuildingReward request)
    {
        var city = new City(game);
        var reply = new GetPlayerBuildingRewardReply();
        reply.result = (EMBuildingType)request.buildingId switch
        {
            Farmland => CollectResource(game, city, Farmland, CURRENCY_TYPE.CURRENCY_TYPE_FOOD, reply.itemList),
            Mine => CollectResource(game, city, Mine, CURRENCY_TYPE.CURRENCY_TYPE_ORE, reply.itemList),
            Citizenhouse => CollectResource(game, city, Citizenhouse, CURRENCY_TYPE.CURRENCY_TYPE_POPULACE, reply.itemList),
            HeroTrainingCamp or SoldierTrainingCamp => CollectUnits(game, city, request.buildingId, reply.itemList),
            AdvBuilding => CollectSongReward(game, city, reply.itemList),
            _ => RESULT.BUILDING_FAIL_TYPE,
        };
        return reply;
    }

    /// <summary>
    /// Gives what the buildings have produced since they were last emptied. Anything that doesn't fit in the storage stays there.
    /// </summary>
    private static RESULT CollectResource(GameSession game, City city, EMBuildingType type, CURRENCY_TYPE resource, List<Item> gained)
    {
        int room = city.GetFreeStorage(resource);
        if (room == 0) return RESULT.RESOURCE_FAIL_MAX;
        int total = 0;
        // Residents arrive all at once. If the client's countdown is a second ahead, collecting them would fail.
        int now = type == Citizenhouse ? city.Now : game.Now;
        foreach (Building building in city.OfType(type).Where(building => building.level > 0))
        {
            // The computer's clock may have been set back.
            building.startWork = Math.Min(building.startWork, now);
            int made = GetProductionSince(building.startWork);
            if (made == 0) continue;
            int taken = Math.Min(made, room - total);
            total += taken;
            building.startWork = taken == made ? game.Now : FindStartFor(made - taken, building.startWork);

            int GetProductionSince(int start) => CityRules.GetProduction(
                city.FindLevelConfig(building, building.level)!, type, city.Bonuses, now - start,
                Math.Min(now, building.endPower) - Math.Max(start, building.startPower));

            // Returns the latest start that results in this amount. A full building stopped producing at some point.
            int FindStartFor(int amount, int earliest)
            {
                for (int latest = now; latest - earliest > 1;)
                {
                    int middle = earliest + (latest - earliest) / 2;
                    if (GetProductionSince(middle) >= amount) earliest = middle;
                    else latest = middle;
                }
                return earliest;
            }
        }
        game.Give(resource, total);
        gained.Add(new Item { configId = (int)resource, count = total });
        if (total > 0) game.Report(PlayerEvent.ResourceCollected, (int)resource, total);
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>Gives the units that the camp has finished.</summary>
    private static RESULT CollectUnits(GameSession game, City city, int type, List<Item> gained)
    {
        if (city.Find((EMBuildingType)type) is not { workCount: > 0 } camp
            || game.Config.GetTrainingCampConfigByTypeItemID(type, camp.workId) is not { } unit) return RESULT.WORK_FAIL_EMPTY;
        int unfinished = CountUnfinishedUnits(city, camp, unit);
        if (camp.workCount == unfinished) return RESULT.WORK_FAIL_EMPTY;
        for (; camp.workCount > unfinished; camp.workCount--) gained.AddRange(game.GiveRandomItem(unit.OutputID));
        // A large unit takes as long as several plain ones, and counts as that many.
        int times = unit.TrainTime / game.Config.GetTrainingDicByType(type).Values.Min(plain => plain.TrainTime);
        foreach (Item trained in gained) game.Report(PlayerEvent.Trained, trained.configId, times);
        if (unfinished == 0) UpdateFinishedBatch(camp);
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>Gives the reward of the skald's stage and starts its cooldown.</summary>
    private static RESULT CollectSongReward(GameSession game, City city, List<Item> gained)
    {
        if (city.Find(AdvBuilding) is not { } stage || stage.endWork > city.Now) return RESULT.WORK_FAIL_TIMEOUT;
        IntIntInt reward = CityUtil.GetIntIntInt(city.FindLevelConfig(stage, stage.level)!.Efficacy)[0];
        for (int i = 0; i < reward.m_Value; i++) gained.AddRange(game.GiveRandomItem(reward.m_Key2));
        stage.endWork = game.Now + reward.m_Key1;
        game.Report(PlayerEvent.SongHeard);
        return RESULT.RESULT_SUCCESS;
    }

    private static SetBuildingPowerReply Boost(GameSession game, SetBuildingPower request)
    {
        var city = new City(game);
        if (city.Find(request.instanceId) is not { level: > 0 } building) return new() { result = RESULT.BUILDING_FAIL_STATUS };
        if (building.endPower > game.Now) return new() { result = RESULT.BUILDING_POWERING };
        CityBuildingLevelUpConfig row = city.FindLevelConfig(building, building.level)!;
        int seconds = CityUtil.GetFirstIntInt(row.DoubleEffect).m_Key;
        if (seconds == 0) return new() { result = RESULT.BUILDING_FAIL_TYPE };
        if (!game.Pay(CityUtil.GetIntInt(row.DoubleConsume))) return new() { result = RESULT.PAY_FAIL_COST };
        building.startPower = game.Now;
        building.endPower = game.Now + seconds;
        return new() { result = RESULT.RESULT_SUCCESS, buildingInfo = building };
    }

    private static int GetUnitTime(City city, CityBuildingTrainingCampConfig unit) =>
        Math.Max(1, CityRules.ApplyReduction(unit.TrainTime, city.Bonuses.GetTrainingTimeReduction((EMBuildingType)unit.Type)));

    /// <summary>Returns how many units still have to be trained, including the current one.</summary>
    private static int CountUnfinishedUnits(City city, Building camp, CityBuildingTrainingCampConfig unit) =>
        camp.workStatus == WORK_STATUS.WORK_STATUS_PROGRESS
            ? CityRules.GetUnfinishedCount(camp.endTime - city.Now, GetUnitTime(city, unit), camp.workCount)
            : 0;

    private static void UpdateFinishedBatch(Building camp)
    {
        camp.workStatus = camp.workCount > 0 ? WORK_STATUS.WORK_STATUS_REWARD : WORK_STATUS.WORK_STATUS_NONE;
        if (camp.workCount == 0) camp.workId = 0;
    }
}
