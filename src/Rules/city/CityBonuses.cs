namespace VelkGame;

/// <summary>
/// What a player's technologies and VIP level give the city, as fractions: 0.1 is 10 %.
/// </summary>
/// <param name="technologyLevel">The level of a technology by its id.</param>
/// <param name="vip">The row of the player's VIP level.</param>
public sealed class CityBonuses(ConfigDataMgr config, Func<int, int> technologyLevel, VipPrivilegeConfig? vip)
{
    private const float VipUnit = 10000;

    /// <summary>A building job may be ended for free in its last seconds; so many of them.</summary>
    public int FreeTime => vip?.CityBuildingFreeTime ?? 0;

    public float BuildingTimeReduction => GetReduction(11);
    public float BuildingCostReduction => GetReduction(12);
    public float ResearchTimeReduction => GetReduction(19) + (vip?.TechStudySpeedAdd ?? 0) / VipUnit;
    public float ResearchCostReduction => GetReduction(20);

    /// <summary>The share by which the warehouse holds more.</summary>
    public float StorageBonus => GetEffect(9);

    /// <summary>The share of the stock that the warehouse protects on top of its own.</summary>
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

    /// <summary>What a resource building makes more than its level says.</summary>
    public float GetOutputBonus(EMBuildingType type) => type switch
    {
        EMBuildingType.Farmland => GetEffect(1) + (vip?.CroplandOutputAdd ?? 0) / VipUnit,
        EMBuildingType.Mine => GetEffect(3) + (vip?.MineOutputAdd ?? 0) / VipUnit,
        _ => 0,
    };

    /// <summary>What a resource building holds more than its level says.</summary>
    public float GetCapacityBonus(EMBuildingType type) => type switch
    {
        EMBuildingType.Farmland => GetEffect(5),
        EMBuildingType.Mine => GetEffect(7),
        EMBuildingType.Citizenhouse => GetEffect(8),
        _ => 0,
    };

    private float GetReduction(int property) => MathF.Abs(GetEffect(property));

    /// <summary>The effect of the first city technology that has the property at its current level.</summary>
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
