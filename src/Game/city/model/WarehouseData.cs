using Common;

namespace VelkGame;

/// <summary>The warehouse. Its level determines how much of each resource the city can store.</summary>
public sealed class WarehouseData : BuildingData
{
    private static CityData City => PlayerContext.Instance.cityData;

    /// <summary>Capacity for each resource at the current level, without bonuses.</summary>
    public int m_ResourcesContainmentLimit { get; private set; }

    /// <summary>Share of the capacity that's protected from attackers: 0.1 for 10%.</summary>
    public float m_ProtectRate { get; private set; }

    public int m_PopulationContainmentLimit => City.GetPopulationLimit();

    /// <summary>Additional capacity from technologies, as a fraction.</summary>
    public float m_ResourcesContainmentIncreaseRate => City.Bonuses.StorageBonus;

    public float m_ResourcesSafeRate => City.Bonuses.ProtectedStorageBonus;

    public override void InitBuilding(int id, AreaData? plot, CityBuildingBuildConfig? row, Building record, int level)
    {
        base.InitBuilding(id, plot, row, record, level);
        EventManager.Brocast(EventNameConstant.EventOnRefreshCurrencyList);
    }

    /// <summary>
    /// Returns the maximum amount of a resource that the city can hold; 0 if the city doesn't store that resource.
    /// </summary>
    public long GetTotalLimitByType(EMResourcesType type) => type switch
    {
        EMResourcesType.Foodstuff or EMResourcesType.Wood or EMResourcesType.Mineral =>
            CityRules.GetStorageCapacity(m_ResourcesContainmentLimit, City.Bonuses),
        EMResourcesType.Population => m_PopulationContainmentLimit,
        _ => 0,
    };

    public long GetTotalLimitByType(CURRENCY_TYPE type) => GetTotalLimitByType((EMResourcesType)type);

    /// <summary>Returns how much the player has of a currency that's used in the city; 0 for any other.</summary>
    public long GetCurrAmontByType(EMResourcesType type)
    {
        bool isUsedInCity = type is EMResourcesType.Diamond or EMResourcesType.Coin or EMResourcesType.Foodstuff
            or EMResourcesType.Wood or EMResourcesType.Mineral or EMResourcesType.Population;
        return isUsedInCity ? PlayerContext.Instance.GetCurrencyNumById((int)type) : 0;
    }

    public bool GetResourcesIsFull(CURRENCY_TYPE type) =>
        (EMResourcesType)type is >= EMResourcesType.Foodstuff and <= EMResourcesType.Population
        && GetCurrAmontByType((EMResourcesType)type) >= GetTotalLimitByType(type);

    public bool GetResourcesIsFull(int itemId) => GetResourcesIsFull((CURRENCY_TYPE)itemId);

    protected override void OnLevelUpdate()
    {
        base.OnLevelUpdate();
        if (CityUtil.GetIntFloat(m_CurrLevelConfig?.Efficacy) is not [var storage, ..]) return;

        m_ResourcesContainmentLimit = storage.m_Key;
        m_ProtectRate = storage.m_Value;
    }
}
