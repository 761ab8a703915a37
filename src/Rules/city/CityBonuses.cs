namespace VelkGame;

/// <summary>Bonuses for the city from research and the VIP level, as fractions: 0.1 is 10%.</summary>
/// <param name="technologyLevel">Returns the level of a technology by its ID.</param>
/// <param name="vip">The table row of the player's VIP level.</param>
public sealed class CityBonuses(ConfigDataMgr config, Func<int, int> technologyLevel, VipPrivilegeConfig? vip)
{
    /// <summary>The number that stands for 100% in the table of VIP levels.</summary>
    private const float VipUnit = 10000;

    /// <summary>What a technology can improve. The tables contain these numbers.</summary>
    private enum Property
    {
        FarmOutput = 1,
        MineOutput = 3,
        FarmCapacity = 5,
        MineCapacity = 7,
        HouseCapacity = 8,
        Storage = 9,
        ProtectedStorage = 10,
        BuildingTime = 11,
        BuildingCost = 12,
        HeroTrainingTime = 15,
        HeroTrainingCost = 16,
        SoldierTrainingTime = 17,
        SoldierTrainingCost = 18,
        ResearchTime = 19,
        ResearchCost = 20,
    }

    /// <summary>How many seconds before its end a construction job becomes free to finish.</summary>
    public int FreeTime => vip?.CityBuildingFreeTime ?? 0;

    public float BuildingTimeReduction => GetReduction(Property.BuildingTime);
    public float BuildingCostReduction => GetReduction(Property.BuildingCost);
    public float ResearchTimeReduction => GetReduction(Property.ResearchTime) + (vip?.TechStudySpeedAdd ?? 0) / VipUnit;
    public float ResearchCostReduction => GetReduction(Property.ResearchCost);

    /// <summary>Bonus to the warehouse's capacity: 0.1 for 10%.</summary>
    public float StorageBonus => GetEffect(Property.Storage);

    /// <summary>Additional share of the warehouse's capacity that's protected from attackers: 0.1 for 10%.</summary>
    public float ProtectedStorageBonus => GetEffect(Property.ProtectedStorage);

    public float GetTrainingTimeReduction(EMBuildingType camp) => camp switch
    {
        EMBuildingType.HeroTrainingCamp =>
            GetReduction(Property.HeroTrainingTime) + (vip?.HeroDrillSpeedAdd ?? 0) / VipUnit,
        EMBuildingType.SoldierTrainingCamp =>
            GetReduction(Property.SoldierTrainingTime) + (vip?.SoldierDrillSpeedAdd ?? 0) / VipUnit,
        _ => 0,
    };

    public float GetTrainingCostReduction(EMBuildingType camp) => camp switch
    {
        EMBuildingType.HeroTrainingCamp => GetReduction(Property.HeroTrainingCost),
        EMBuildingType.SoldierTrainingCamp => GetReduction(Property.SoldierTrainingCost),
        _ => 0,
    };

    /// <summary>Returns the output bonus of a type of building: 0.1 for 10%.</summary>
    public float GetOutputBonus(EMBuildingType type) => type switch
    {
        EMBuildingType.Farmland => GetEffect(Property.FarmOutput) + (vip?.CroplandOutputAdd ?? 0) / VipUnit,
        EMBuildingType.Mine => GetEffect(Property.MineOutput) + (vip?.MineOutputAdd ?? 0) / VipUnit,
        _ => 0,
    };

    /// <summary>Returns the capacity bonus of a type of building: 0.1 for 10%.</summary>
    public float GetCapacityBonus(EMBuildingType type) => type switch
    {
        EMBuildingType.Farmland => GetEffect(Property.FarmCapacity),
        EMBuildingType.Mine => GetEffect(Property.MineCapacity),
        EMBuildingType.Citizenhouse => GetEffect(Property.HouseCapacity),
        _ => 0,
    };

    private float GetReduction(Property property) => MathF.Abs(GetEffect(property));

    /// <summary>Returns the current effect of the technology that improves a property.</summary>
    private float GetEffect(Property property)
    {
        foreach (CityBuildingAcademyConfig technology in config.CityBuildingAcademyConfigs.Value?.Values ?? [])
        {
            if (technology.Type != (int)EMResearchType.Development) continue;

            int id = technology.ScienceID, level = technologyLevel(id);
            CityBuildingAcademyScienceLevelUpConfig? row =
                config.CityBuildingAcademyScienceLevelUpConfigs.Value?[id]?.GetValueOrDefault(level);
            if (CityUtil.GetEffectID(row) == (int)property) return CityUtil.GetEffectValueFloat(row);
        }
        return 0;
    }
}
