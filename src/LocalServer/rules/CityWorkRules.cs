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
        rules.On<SetPlayerBuildingWork, SetPlayerBuildingWorkReply>(TrainUnits);
        rules.On<CancelBuildingWork, CancelBuildingWorkReply>(CancelUnitTraining);
        rules.On<SetUpSpeedBuildingWork, SetUpSpeedBuildingWorkReply>(SpeedUpTraining);
        rules.On<GetPlayerBuildingReward, GetPlayerBuildingRewardReply>(CollectFromBuildings);
        rules.On<SetBuildingPower, SetBuildingPowerReply>(BoostProduction);
    }

    /// <summary>Adds units to the camp's current batch, or starts a new one.</summary>
    private static SetPlayerBuildingWorkReply TrainUnits(GameSession game, SetPlayerBuildingWork request)
    {
        var city = new City(game);
        Building? camp = city.Find(request.instanceId);
        if (camp == null || !CityRules.IsCamp((EMBuildingType)camp.buildingId))
            return new() { result = RESULT.BUILDING_FAIL_STATUS };

        bool isBeingUpgraded = camp.status != BUILDING_STATUS.BUILDING_STATUS_NONE;
        if (isBeingUpgraded) return new() { result = RESULT.BUILDING_FAIL_STATUS };

        CityBuildingTrainingCampConfig? unit =
            game.Config.GetTrainingCampConfigByTypeItemID(camp.buildingId, request.workId);
        if (unit == null || request.count < 1) return new() { result = RESULT.RESULT_FAIL_PARAM };
        if (unit.UnlockLv > camp.level) return new() { result = RESULT.BUILDING_FAIL_LEVEL };

        bool hasOtherUnits = camp.workCount > 0 && camp.workId != request.workId;
        if (hasOtherUnits) return new() { result = RESULT.WORK_FAIL_REWARD };

        // If the player can't pay for all units, refusing the request also undoes the payments for the others.
        for (int i = 0; i < request.count; i++)
        {
            bool isPaid = game.Pay(CityRules.GetTrainingCost(game.Config, unit, city.Bonuses));
            if (!isPaid) return new() { result = RESULT.WORK_FAIL_RESOURCE };
        }

        AddUnitsToBatch(game, camp, request.workId, request.count, GetUnitTrainingTime(city, unit));
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            instanceId = camp.id,
            workCount = camp.workCount,
            startTime = camp.startTime,
            endTime = camp.endTime,
        };
    }

    private static void AddUnitsToBatch(GameSession game, Building camp, int unitId, int count, int secondsPerUnit)
    {
        bool isNewBatch = camp.endTime == 0;
        if (isNewBatch)
        {
            camp.startTime = game.Now;
            camp.endTime = game.Now;
        }
        camp.endTime += count * secondsPerUnit;
        camp.workId = unitId;
        camp.workCount += count;
        camp.workStatus = WORK_STATUS.WORK_STATUS_PROGRESS;
    }

    /// <summary>Cancels the last unit of a batch and refunds its cost.</summary>
    private static CancelBuildingWorkReply CancelUnitTraining(GameSession game, CancelBuildingWork request)
    {
        var city = new City(game);
        Building? camp = city.Find(request.instanceId);
        CityBuildingTrainingCampConfig? unit = FindUnitInTraining(game, camp);
        if (camp == null || unit == null) return new() { result = RESULT.WORK_FAIL_EMPTY };

        game.Give(CityRules.GetTrainingCost(game.Config, unit, city.Bonuses));
        bool isOnlyUnfinishedUnit = CountUnfinishedUnits(city, camp, unit) == 1;
        camp.workCount--;
        if (isOnlyUnfinishedUnit)
        {
            city.ClearJob(camp);
            UpdateFinishedBatch(camp);
        }
        else
        {
            camp.endTime -= GetUnitTrainingTime(city, unit);
        }
        return new() { result = RESULT.RESULT_SUCCESS };
    }

    private static SetUpSpeedBuildingWorkReply SpeedUpTraining(GameSession game, SetUpSpeedBuildingWork request)
    {
        var city = new City(game);
        Building? camp = city.Find(request.instanceId);
        CityBuildingTrainingCampConfig? unit = FindUnitInTraining(game, camp);
        if (camp == null || unit == null) return new() { result = RESULT.BUILDING_FAIL_STATUS };

        var type = (EMBuildingType)camp.buildingId;
        // Use the city's time, which is slightly ahead. Otherwise, the price could be higher than the one that the client shows.
        int secondsLeft = camp.endTime - city.Now;
        int price = CityRules.GetWorkFinishPrice(
            unit.MomentTrainConsume, secondsLeft, unit.TrainTime, city.Bonuses.GetTrainingTimeReduction(type));
        EMPropType itemKind =
            type == HeroTrainingCamp ? EMPropType.HeroTrainSpeedupProp : EMPropType.SoldierTrainSpeedupProp;
        var payment = new SpeedUpPayment(request.payType, price, request.itemList, itemKind);
        RESULT result = CitySpeedUps.SpeedUp(game, city, camp, payment, out int seconds);
        return new() { result = result, UpspeedTime = seconds };
    }

    /// <summary>Returns the kind of units that a camp is training, or null if it's idle.</summary>
    private static CityBuildingTrainingCampConfig? FindUnitInTraining(GameSession game, Building? camp) =>
        camp is { workStatus: WORK_STATUS.WORK_STATUS_PROGRESS }
            ? game.Config.GetTrainingCampConfigByTypeItemID(camp.buildingId, camp.workId)
            : null;

    /// <summary>Collects from all buildings of the given type.</summary>
    private static GetPlayerBuildingRewardReply CollectFromBuildings(GameSession game, GetPlayerBuildingReward request)
    {
        var city = new City(game);
        var reply = new GetPlayerBuildingRewardReply();
        List<Item> gained = reply.itemList;
        reply.result = (EMBuildingType)request.buildingId switch
        {
            Farmland => CollectResource(game, city, Farmland, CURRENCY_TYPE.CURRENCY_TYPE_FOOD, gained),
            Mine => CollectResource(game, city, Mine, CURRENCY_TYPE.CURRENCY_TYPE_ORE, gained),
            Citizenhouse => CollectResource(game, city, Citizenhouse, CURRENCY_TYPE.CURRENCY_TYPE_POPULACE, gained),
            HeroTrainingCamp or SoldierTrainingCamp => CollectUnits(game, city, request.buildingId, gained),
            AdvBuilding => CollectSongReward(game, city, gained),
            _ => RESULT.BUILDING_FAIL_TYPE,
        };
        return reply;
    }

    /// <summary>
    /// Gives the player what the buildings have produced since they were last emptied. Anything that the city has no room for
    /// stays in the buildings.
    /// </summary>
    private static RESULT CollectResource(
        GameSession game, City city, EMBuildingType type, CURRENCY_TYPE resource, List<Item> gained)
    {
        int freeStorage = city.GetFreeStorage(resource);
        if (freeStorage == 0) return RESULT.RESOURCE_FAIL_MAX;

        int total = 0;
        foreach (Building building in city.GetBuildingsOfType(type))
        {
            if (building.level > 0) total += CollectProduction(game, city, building, maxAmount: freeStorage - total);
        }

        game.Give(resource, total);
        gained.Add(new Item { configId = (int)resource, count = total });
        if (total > 0) game.Report(PlayerEvent.ResourceCollected, (int)resource, total);
        return RESULT.RESULT_SUCCESS;
    }

    /// <summary>Takes what a building has produced, up to a maximum amount. Returns the amount taken.</summary>
    private static int CollectProduction(GameSession game, City city, Building building, int maxAmount)
    {
        // The new residents of a house all arrive at once when the client's countdown ends. Because the countdown may end
        // slightly early, use the city's time, which is also a little ahead of the server's.
        var type = (EMBuildingType)building.buildingId;
        int now = type == Citizenhouse ? city.Now : game.Now;

        // If the computer's clock was set back, the time at which the building was last emptied can be in the future.
        building.startWork = Math.Min(building.startWork, now);

        var production = new Production(city, building, type, now);
        int produced = production.GetAmountProducedSince(building.startWork);
        if (produced == 0) return 0;

        int taken = Math.Min(produced, maxAmount);
        int left = produced - taken;
        // Set the start of production to a time that leaves the remaining amount in the building.
        building.startWork = left == 0 ? game.Now : production.FindProductionStart(left);
        return taken;
    }

    /// <summary>
    /// Gives the player the units that a camp has finished training, and adds them to the list of gained items.
    /// </summary>
    private static RESULT CollectUnits(GameSession game, City city, int type, List<Item> gained)
    {
        Building? camp = city.Find((EMBuildingType)type);
        if (camp is not { workCount: > 0 }) return RESULT.WORK_FAIL_EMPTY;

        CityBuildingTrainingCampConfig? unit = game.Config.GetTrainingCampConfigByTypeItemID(type, camp.workId);
        if (unit == null) return RESULT.WORK_FAIL_EMPTY;

        int unfinishedCount = CountUnfinishedUnits(city, camp, unit);
        int finishedCount = camp.workCount - unfinishedCount;
        if (finishedCount == 0) return RESULT.WORK_FAIL_EMPTY;

        var finishedUnits = new List<Item>();
        for (int i = 0; i < finishedCount; i++) finishedUnits.AddRange(game.GiveRandomItem(unit.OutputID));
        gained.AddRange(finishedUnits);
        camp.workCount = unfinishedCount;
        ReportTrainedUnits(game, type, unit, finishedUnits);

        // All units of the batch have been collected, so this makes the camp idle.
        if (unfinishedCount == 0) UpdateFinishedBatch(camp);
        return RESULT.RESULT_SUCCESS;
    }

    private static void ReportTrainedUnits(
        GameSession game, int campType, CityBuildingTrainingCampConfig unit, List<Item> trained)
    {
        // Missions count a large unit as several plain ones, because training it takes as long.
        int plainUnitTime = game.Config.GetTrainingDicByType(campType).Values.Min(other => other.TrainTime);
        int countedUnits = unit.TrainTime / plainUnitTime;
        foreach (Item item in trained) game.Report(PlayerEvent.Trained, item.configId, countedUnits);
    }

    /// <summary>Gives the reward for a song on the Skald Stage, and starts the stage's cooldown.</summary>
    private static RESULT CollectSongReward(GameSession game, City city, List<Item> gained)
    {
        Building? stage = city.Find(AdvBuilding);
        if (stage == null || stage.endWork > city.Now) return RESULT.WORK_FAIL_TIMEOUT;

        IntIntInt reward = CityUtil.GetIntIntInt(city.FindLevelConfig(stage, stage.level)!.Efficacy)[0];
        (int cooldown, int outputId, int itemCount) = (reward.m_Key1, reward.m_Key2, reward.m_Value);
        for (int i = 0; i < itemCount; i++) gained.AddRange(game.GiveRandomItem(outputId));
        stage.endWork = game.Now + cooldown;
        game.Report(PlayerEvent.SongHeard);
        return RESULT.RESULT_SUCCESS;
    }

    private static SetBuildingPowerReply BoostProduction(GameSession game, SetBuildingPower request)
    {
        var city = new City(game);
        Building? building = city.Find(request.instanceId);
        if (building == null || building.level < 1) return new() { result = RESULT.BUILDING_FAIL_STATUS };
        if (building.endPower > game.Now) return new() { result = RESULT.BUILDING_POWERING };

        CityBuildingLevelUpConfig row = city.FindLevelConfig(building, building.level)!;
        int seconds = CityUtil.GetFirstIntInt(row.DoubleEffect).m_Key;
        if (seconds == 0) return new() { result = RESULT.BUILDING_FAIL_TYPE };

        bool isPaid = game.Pay(CityUtil.GetIntInt(row.DoubleConsume));
        if (!isPaid) return new() { result = RESULT.PAY_FAIL_COST };

        building.startPower = game.Now;
        building.endPower = game.Now + seconds;
        return new() { result = RESULT.RESULT_SUCCESS, buildingInfo = building };
    }

    /// <summary>Returns how long it takes to train a unit, in seconds.</summary>
    private static int GetUnitTrainingTime(City city, CityBuildingTrainingCampConfig unit)
    {
        float reduction = city.Bonuses.GetTrainingTimeReduction((EMBuildingType)unit.Type);
        return Math.Max(1, CityRules.ApplyReduction(unit.TrainTime, reduction));
    }

    /// <summary>Returns how many units still have to be trained, including the current one.</summary>
    private static int CountUnfinishedUnits(City city, Building camp, CityBuildingTrainingCampConfig unit)
    {
        if (camp.workStatus != WORK_STATUS.WORK_STATUS_PROGRESS) return 0;

        int secondsLeft = camp.endTime - city.Now;
        return CityRules.GetUnfinishedCount(secondsLeft, GetUnitTrainingTime(city, unit), camp.workCount);
    }

    /// <summary>Marks the finished units of a batch for collection, or ends the batch if there are none.</summary>
    private static void UpdateFinishedBatch(Building camp)
    {
        if (camp.workCount > 0)
        {
            camp.workStatus = WORK_STATUS.WORK_STATUS_REWARD;
        }
        else
        {
            camp.workStatus = WORK_STATUS.WORK_STATUS_NONE;
            camp.workId = 0;
        }
    }

    /// <summary>Calculates what a building has produced by now.</summary>
    private readonly record struct Production(City City, Building Building, EMBuildingType Type, int Now)
    {
        public int GetAmountProducedSince(int start)
        {
            int boostedSeconds = Math.Min(Now, Building.endPower) - Math.Max(start, Building.startPower);
            CityBuildingLevelUpConfig row = City.FindLevelConfig(Building, Building.level)!;
            return CityRules.GetProduction(row, Type, City.Bonuses, Now - start, boostedSeconds);
        }

        /// <summary>
        /// Returns the latest time at which a building could have started and still have produced the given amount by now. This
        /// requires a search, because a full building stops producing.
        /// </summary>
        public int FindProductionStart(int amount)
        {
            int earliest = Building.startWork;
            int latest = Now;
            while (latest - earliest > 1)
            {
                int middle = earliest + (latest - earliest) / 2;
                if (GetAmountProducedSince(middle) >= amount) earliest = middle;
                else latest = middle;
            }
            return earliest;
        }
    }
}
