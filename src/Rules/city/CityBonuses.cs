namespace VelkGame;

/// <summary>Bonuses for the city from research and the VIP level, as fractions: 0.1 is 10%.</summary>
/// <param name="technologyLevel">Returns the level of a technology by its ID.</param>
/// <param name="vip">The table row of the player's VIP level.</param>
public sealed class CityBonuses(ConfigDataMgr config, Func<int, int> technologyLevel, VipPrivilegeConfig? vip)
{
    private const float VipUnit = 10000;

    /// <summary>Number of seconds before the end from which finishing a construction job is free.</summary>
    public int FreeTime => vip?.CityBuildingFreeTime ?? 0;

    public float BuildingTimeReduction => GetReduction(11);
    public float BuildingCostReduction => GetReduction(12);
    public float ResearchTimeReduction => GetReduction(19) + (vip?.TechStudySpeedAdd ?? 0) / VipUnit;
    public float ResearchCostReduction => GetReduction(20);

    /// <summary>Increases the capacity of the warehouse.</summary>
    public float StorageBonus => GetEffect(9);

    /// <summary>Increases the part of the stock that the warehouse protects.</summary>
    public float ProtectedStorageBonus => GetEffect(10);

    public float GetTrainingTimeReduction(EMBuildingType camp) => camp switch
    {
        EMBuildingType.HeroTrainingCamp => GetReduction(15) + (vip?.HeroDrillSpeedAdd ?? 0) / VipUnit,
        EMBuildingType.SoldierTrainingCamp => GetReduction(17) + (vip?.SoldierDrillSpeedAdd ?? 0) / VipUnit,
        _ => 0,
    };

    public float GetTrainingCostReduction(EMBuildingType camp) => camp switch
    {
        EMBuildingType.HeroTrainingCamp => GetReduction(16),
        EMBuildingType.SoldierTrainingCamp => GetReduction(18),
        _ => 0,
    };

    /// <summary>Returns by how much a building's production increases.</summary>
    public float GetOutputBonus(EMBuildingType type) => type switch
    {
        EMBuildingType.Farmland => GetEffect(1) + (vip?.CroplandOutputAdd ?? 0) / VipUnit,
        EMBuildingType.Mine => GetEffect(3) + (vip?.MineOutputAdd ?? 0) / VipUnit,
        _ => 0,
    };

    /// <summary>Returns by how much a building's capacity increases.</summary>
    public float GetCapacityBonus(EMBuildingType type) => type switch
    {
        EMBuildingType.Farmland => GetEffect(5),
        EMBuildingType.Mine => GetEffect(7),
        EMBuildingType.Citizenhouse => GetEffect(8),
        _ => 0,
    };

    private float GetReduction(int property) => MathF.Abs(GetEffect(property));

    /// <summary>Returns the effect of the first technology with this property.</summary>
    private float GetEffect(int property)
    {
        foreach (CityBuildingAcademyConfig technology in config.CityBuildingAcademyConfigs.Value?.Values ?? [])
        {
            if (technology.Type != (int)EMResearchType.Development) continue;
            CityBuildingAcademyScienceLevelUpConfig? level = config.CityBuildingAcademyScienceLevelUpConfigs
                .Value?[technology.ScienceID]?.GetValueOrDefault(technologyLevel(technology.ScienceID));
            if (CityUtil.GetEffectID(level) == property) return CityUtil.GetEffectValueFloat(level);
        }
        return 0;
    }
}
