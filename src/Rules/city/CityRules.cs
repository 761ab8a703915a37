namespace VelkGame;

/// <summary>
/// What the city's jobs cost and how long they take. Screens show, gates test and the server charges what these functions say.
/// </summary>
public static class CityRules
{
    /// <summary>The price of something that has none in the tables; no player can pay it.</summary>
    public const int Unpayable = int.MaxValue;

    /// <summary>The seconds after which the people of a citizen house can be fetched.</summary>
    public const float CitizenHouseCollectTime = 3900.0f;

    /// <summary>How a builder comes to the city, by the type of its row; one of any other type can be rented.</summary>
    public const int PermanentBuilder = 1, VipBuilder = 2;

    /// <summary>The people that a city without citizen houses can hold.</summary>
    public const int BasePopulationLimit = 30;

    public static bool IsResourceBuilding(EMBuildingType type) =>
        type is >= EMBuildingType.Farmland and <= EMBuildingType.Citizenhouse;

    public static bool IsCamp(EMBuildingType type) =>
        type is EMBuildingType.HeroTrainingCamp or EMBuildingType.SoldierTrainingCamp;

    /// <summary>A time or an amount after a reduction by <paramref name="rate"/>, rounded up.</summary>
    public static int ApplyReduction(int value, float rate) => (int)MathF.Ceiling((1 - rate) * value);

    /// <summary>The currencies and amounts of a cost cell after a reduction.</summary>
    public static List<IntInt> ApplyReduction(string? cost, float rate)
    {
        List<IntInt> needs = CityUtil.GetIntInt(cost);
        foreach (IntInt need in needs) need.m_Value = ApplyReduction(need.m_Value, rate);
        return needs;
    }

    /// <summary>What one unit of a camp costs. Technologies make currencies cheaper, not items.</summary>
    public static List<IntInt> GetTrainingCost(ConfigDataMgr config, CityBuildingTrainingCampConfig unit, CityBonuses bonuses)
    {
        var needs = new List<IntInt>();
        foreach (IntInt need in CityUtil.GetIntInt(unit.TrainConsume))
        {
            if (config.GetItemConfigByID(need.m_Key) is not { } item) continue;
            if (item.Type == (int)ItemBase.ItemType.Coin)
                need.m_Value = ApplyReduction(need.m_Value, bonuses.GetTrainingCostReduction((EMBuildingType)unit.Type));
            needs.Add(need);
        }
        return needs;
    }

    /// <summary>
    /// The diamonds that end a construction, upgrade or removal now. The price falls in line with the time left, and the last
    /// <paramref name="freeTime"/> seconds cost nothing.
    /// </summary>
    public static int GetFinishPrice(int fullPrice, long restTime, long totalTime, int freeTime)
    {
        float payable = Math.Max(totalTime - freeTime, 0);
        if (payable == 0) return 0;
        return (int)MathF.Ceiling(Math.Max(restTime - freeTime, 0) / payable * (payable / totalTime * fullPrice));
    }

    /// <summary>The diamonds that end a training or a research now.</summary>
    public static int GetWorkFinishPrice(int fullPrice, long restTime, int unitTime, float timeReduction) =>
        unitTime <= 0 ? 0 : (int)MathF.Ceiling((float)restTime / unitTime * ((1 - timeReduction) * fullPrice));

    /// <summary>The diamonds that build or upgrade to a level at once, on top of its resources.</summary>
    public static int GetInstantUpgradePrice(CityBuildingLevelUpConfig? level, CityBonuses bonuses)
    {
        if (level is null) return Unpayable;
        int time = ApplyReduction(level.UpTime, bonuses.BuildingTimeReduction);
        return GetFinishPrice(level.PayFinish, time, time, bonuses.FreeTime);
    }

    /// <summary>The units of a batch that are still to train, the one in progress included.</summary>
    public static int GetUnfinishedCount(int restTime, int unitTime, int count) =>
        Math.Clamp((restTime + unitTime - 1) / Math.Max(unitTime, 1), 1, Math.Max(count, 1));

    /// <summary>What a resource building made in so many seconds, in some of which it was boosted.</summary>
    public static int GetProduction(
        CityBuildingLevelUpConfig level, EMBuildingType type, CityBonuses bonuses, int seconds, int boostedSeconds)
    {
        IntInt output = CityUtil.GetFirstIntInt(level.Efficacy);
        int capacity = output.m_Value + (int)MathF.Floor(bonuses.GetCapacityBonus(type) * output.m_Value);
        if (type == EMBuildingType.Citizenhouse) return seconds >= CitizenHouseCollectTime ? capacity : 0;
        float boost = CityUtil.GetFirstIntInt(level.DoubleEffect).m_Value / 10000f;
        double made = output.m_Key * ((1 + bonuses.GetOutputBonus(type)) * (double)seconds + boost * Math.Max(boostedSeconds, 0));
        return (int)Math.Min(made, capacity);
    }

    /// <summary>How much the warehouse holds of each resource.</summary>
    public static long GetStorageCapacity(int limit, CityBonuses bonuses) => (long)((bonuses.StorageBonus + 1) * limit);

    /// <summary>How much the market takes for one that it gives.</summary>
    public static float GetExchangeRate(ConfigDataMgr config) =>
        config.GetCoefficientFunctionConfig4ID("BazaarExchangeRate")?.Value ?? 2;

    /// <summary>What the market takes for an amount that it gives.</summary>
    public static int GetExchangePrice(ConfigDataMgr config, int amount) => (int)MathF.Round(GetExchangeRate(config) * amount);

    /// <summary>The market gives multiples of this amount.</summary>
    public static int GetExchangeUnit(ConfigDataMgr config) => config.Coefficient("BazaarExchangeUnit", 100);

    /// <summary>The seconds until the market's day starts anew, at 02:00 of the server's clock.</summary>
    public static int GetSecondsToMarketReset(DateTime serverTime) =>
        (int)(serverTime.AddHours(-2).Date.AddHours(26) - serverTime).TotalSeconds;
}
