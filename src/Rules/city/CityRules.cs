namespace VelkGame;

/// <summary>Costs, durations and limits in the city, for both client and server.</summary>
public static class CityRules
{
    /// <summary>Price of something that isn't in the tables. No player can pay it.</summary>
    public const int Unpayable = int.MaxValue;

    /// <summary>Seconds that players have to wait before they can collect people from a house again.</summary>
    public const float CitizenHouseCollectTime = 3900.0f;

    /// <summary>Types of builders. Builders of any other type can be hired.</summary>
    public const int PermanentBuilder = 1, VipBuilder = 2;

    /// <summary>The number that stands for a boost of 100% in the tables.</summary>
    public const int BoostUnit = 10000;

    /// <summary>Number of people that the city can hold without houses.</summary>
    public const int BasePopulationLimit = 30;

    public static bool IsResourceBuilding(EMBuildingType type) =>
        type is >= EMBuildingType.Farmland and <= EMBuildingType.Citizenhouse;

    public static bool IsCamp(EMBuildingType type) =>
        type is EMBuildingType.HeroTrainingCamp or EMBuildingType.SoldierTrainingCamp;

    /// <summary>Reduces a duration or an amount, and rounds the result up.</summary>
    /// <param name="rate">The reduction: 0.1 for 10%.</param>
    public static int ApplyReduction(int value, float rate) => (int)MathF.Ceiling((1 - rate) * value);

    /// <summary>Reduces the amounts in a cost from the tables, such as "5;100|7;50".</summary>
    public static List<IntInt> ApplyReduction(string? cost, float rate)
    {
        List<IntInt> needs = CityUtil.GetIntInt(cost);
        foreach (IntInt need in needs) need.m_Value = ApplyReduction(need.m_Value, rate);
        return needs;
    }

    /// <summary>Returns the cost of training one unit. Research only reduces currencies, not items.</summary>
    public static List<IntInt> GetTrainingCost(ConfigDataMgr config, CityBuildingTrainingCampConfig unit, CityBonuses bonuses)
    {
        var needs = new List<IntInt>();
        foreach (IntInt need in CityUtil.GetIntInt(unit.TrainConsume))
        {
            if (config.GetItemConfigByID(need.m_Key) is not { } item) continue;
            bool isCurrency = item.Type == (int)ItemBase.ItemType.Coin;
            if (isCurrency)
                need.m_Value = ApplyReduction(need.m_Value, bonuses.GetTrainingCostReduction((EMBuildingType)unit.Type));
            needs.Add(need);
        }
        return needs;
    }

    /// <summary>
    /// Returns the price in diamonds for finishing construction, an upgrade or a removal instantly. The price falls as time
    /// passes, and the last <paramref name="freeTime"/> seconds are free.
    /// </summary>
    public static int GetFinishPrice(int fullPrice, long restTime, long totalTime, int freeTime)
    {
        float payableTime = Math.Max(totalTime - freeTime, 0);
        if (payableTime == 0) return 0;

        // The full price is for the total time. The free seconds at the end don't cost anything, so leave out their share.
        float priceAtStart = payableTime / totalTime * fullPrice;
        float remainingShare = Math.Max(restTime - freeTime, 0) / payableTime;
        return (int)MathF.Ceiling(remainingShare * priceAtStart);
    }

    /// <summary>Returns the price in diamonds for finishing training or research instantly.</summary>
    public static int GetWorkFinishPrice(int fullPrice, long restTime, int unitTime, float timeReduction) =>
        unitTime <= 0 ? 0 : (int)MathF.Ceiling((float)restTime / unitTime * ((1 - timeReduction) * fullPrice));

    /// <summary>Returns the price in diamonds for an instant upgrade. The player also has to pay the resources.</summary>
    public static int GetInstantUpgradePrice(CityBuildingLevelUpConfig? level, CityBonuses bonuses)
    {
        if (level is null) return Unpayable;

        int time = ApplyReduction(level.UpTime, bonuses.BuildingTimeReduction);
        return GetFinishPrice(level.PayFinish, time, time, bonuses.FreeTime);
    }

    /// <summary>Returns how many units of a batch still have to be trained, including the current one.</summary>
    public static int GetUnfinishedCount(int restTime, int unitTime, int count) =>
        Math.Clamp((restTime + unitTime - 1) / Math.Max(unitTime, 1), 1, Math.Max(count, 1));

    /// <summary>
    /// Returns how much a building has produced. Most buildings fill gradually, but a house stays empty for a fixed time and is
    /// then full.
    /// </summary>
    /// <param name="seconds">Number of seconds since the building was empty.</param>
    /// <param name="boostedSeconds">Number of seconds during which the building was boosted.</param>
    public static int GetProduction(
        CityBuildingLevelUpConfig level, EMBuildingType type, CityBonuses bonuses, int seconds, int boostedSeconds)
    {
        IntInt output = CityUtil.GetFirstIntInt(level.Efficacy);
        (int outputPerSecond, int baseCapacity) = (output.m_Key, output.m_Value);
        int capacity = baseCapacity + GetCapacityIncrease(baseCapacity, type, bonuses);
        if (type == EMBuildingType.Citizenhouse) return seconds >= CitizenHouseCollectTime ? capacity : 0;

        double produced = outputPerSecond * GetProductiveSeconds(level, bonuses.GetOutputBonus(type), seconds, boostedSeconds);
        return (int)Math.Min(produced, capacity);
    }

    /// <summary>
    /// Returns how long the building would need without a bonus or boost to produce as much as it did in the given time.
    /// </summary>
    /// <param name="bonus">The permanent bonus: 0.1 for 10%.</param>
    private static double GetProductiveSeconds(CityBuildingLevelUpConfig level, float bonus, int seconds, int boostedSeconds)
    {
        double secondsWithBonus = (1 + bonus) * (double)seconds;
        float boost = CityUtil.GetFirstIntInt(level.DoubleEffect).m_Value / (float)BoostUnit;
        return secondsWithBonus + boost * Math.Max(boostedSeconds, 0);
    }

    /// <summary>Returns how much research adds to a building's capacity.</summary>
    public static int GetCapacityIncrease(int baseCapacity, EMBuildingType type, CityBonuses bonuses) =>
        (int)MathF.Floor(bonuses.GetCapacityBonus(type) * baseCapacity);

    /// <summary>Returns how much of each resource the warehouse can hold.</summary>
    public static long GetStorageCapacity(int limit, CityBonuses bonuses) => (long)((bonuses.StorageBonus + 1) * limit);

    /// <summary>Returns how much of one resource the player pays at the market for one unit of the other.</summary>
    public static float GetExchangeRate(ConfigDataMgr config) =>
        config.GetCoefficientFunctionConfig4ID("BazaarExchangeRate")?.Value ?? 2;

    /// <summary>Returns how much of one resource the player pays at the market for an amount of the other.</summary>
    public static int GetExchangePrice(ConfigDataMgr config, int amount) => (int)MathF.Round(GetExchangeRate(config) * amount);

    /// <summary>Returns the smallest amount that the market sells. Larger amounts have to be multiples of it.</summary>
    public static int GetExchangeUnit(ConfigDataMgr config) => config.GetCoefficient("BazaarExchangeUnit", 100);

    /// <summary>Returns the seconds until the market's daily reset at 02:00 server time.</summary>
    public static int GetSecondsToMarketReset(DateTime serverTime)
    {
        const int resetHour = 2;
        // The market's day begins at 02:00 instead of midnight.
        DateTime marketDay = serverTime.AddHours(-resetHour).Date;
        DateTime nextReset = marketDay.AddDays(1).AddHours(resetHour);
        return (int)(nextReset - serverTime).TotalSeconds;
    }
}
