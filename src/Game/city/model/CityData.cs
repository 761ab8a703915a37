using Common;

namespace VelkGame;

/// <summary>
/// The player's city: its plots, buildings, builders and technologies. It's created from the server's data at login.
/// <see cref="CityModel"/> updates it after each action.
/// </summary>
public sealed partial class CityData
{
    private List<Building>? _buildingList;
    private List<BuildingQueue>? _queueList;

    public OrderedDictionary<int, AreaData> m_AreaDataDic { get; } = [];

    /// <summary>The player's buildings, in the order in which they were added. The keys are the IDs on the server.</summary>
    public OrderedDictionary<int, BuildingData> m_BuildingDataDic { get; } = [];

    public QueueDataMgr m_QueueDataMgr { get; private set; } = new();

    // There's only one of each of these buildings. They're null until the city has been created from the server's data.
    public MainCastleData? m_MainCastleData { get; private set; }
    public WarehouseData? m_WarehouseData { get; private set; }
    public MarketData? m_MarketData { get; private set; }
    public AdvBuildingData? m_AdvBuildingData { get; private set; }
    public ArenaData? m_ArenaData { get; private set; }
    public AllianceHallData? m_AllianceHallData { get; private set; }
    public HeroTrainingCampData? m_HeroCampData { get; private set; }
    public SoldierTrainingCampData? m_SoldierCampData { get; private set; }
    public ResearchInstituteData? m_ResearchInstituteData { get; private set; }
    public WorkShopData? m_WorkShopData { get; private set; }

    /// <summary>Whether to spend diamonds in the city without asking for confirmation. Resets when the game restarts.</summary>
    public bool CityPopupPanelNeedSkip { get; set; }

    /// <summary>Whether the server has sent both buildings and builders.</summary>
    public bool IsReady => _buildingList != null && _queueList != null;

    public void SaveBuildingData(List<Building> buildings) => _buildingList = buildings;

    public void SaveQueueData(List<BuildingQueue> queues) => _queueList = queues;

    /// <summary>Creates the city from the server's data, unless it already exists.</summary>
    public void InitCityData()
    {
        if (m_BuildingDataDic.Count > 0 && m_AreaDataDic.Count > 0) return;

        InitConfigSetting();
        if (ConfigDataMgr.Instance.CityBuildingBaseConfigs.Value is not { } plots)
        {
            Debug.LogError("地皮信息配置为空");
            return;
        }

        foreach (CityBuildingBaseConfig row in plots.Values)
        {
            var area = new AreaData();
            area.InitArea(row);
            m_AreaDataDic.TryAdd(area.m_AddressNumber, area);
        }

        m_QueueDataMgr = new QueueDataMgr();
        m_QueueDataMgr.InitQueue(_queueList ?? []);

        foreach (Building record in _buildingList ?? []) AddBuilding(record);
    }

    public AreaData? GetAreaByAddress(int address) => m_AreaDataDic.GetValueOrDefault(address);

    public AreaData? GetAreaDataByAddress(int address) => GetAreaByAddress(address);

    public BuildingData? GetBuildingDataByInstanceID(int instanceId) => m_BuildingDataDic.GetValueOrDefault(instanceId);

    /// <summary>Returns the building of the given type, or the one with the highest level if there are several.</summary>
    public BuildingData? GetBuildingByType(EMBuildingType type) => type switch
    {
        EMBuildingType.MainCastle => m_MainCastleData,
        EMBuildingType.WorkShop => m_WorkShopData,
        EMBuildingType.Market => m_MarketData,
        EMBuildingType.AdvBuilding => m_AdvBuildingData,
        EMBuildingType.Arena => m_ArenaData,
        EMBuildingType.AllianceHall => m_AllianceHallData,
        EMBuildingType.HeroTrainingCamp => m_HeroCampData,
        EMBuildingType.SoldierTrainingCamp => m_SoldierCampData,
        EMBuildingType.ResearchInstitute => m_ResearchInstituteData,
        EMBuildingType.Warehouse => m_WarehouseData,
        _ => GetBuildingsByType(type).MaxBy(building => building.m_Level),
    };

    public List<BuildingData> GetBuildingsByType(EMBuildingType type) =>
        [.. m_BuildingDataDic.Values.Where(building => building.m_BuildingType == type)];

    /// <summary>Returns the highest level among the buildings of the given type; 0 if there are none.</summary>
    public int GetBuildingLevelByType(EMBuildingType type) => GetBuildingByType(type)?.m_Level ?? 0;

    public int GetBuildingLevelByType(int buildingId) => GetBuildingLevelByType((EMBuildingType)buildingId);

    public int GetBuildingNumByType(EMBuildingType type) =>
        m_BuildingDataDic.Values.Count(building => building.m_BuildingType == type);

    /// <summary>Returns how many resource buildings of the given type the castle's level allows.</summary>
    public int GetBuildingLimitByType(EMBuildingType type) => type switch
    {
        EMBuildingType.Farmland => m_MainCastleData?.m_FarmlandBuildLimit ?? 0,
        EMBuildingType.Sawmill => m_MainCastleData?.m_SawmillBuildLimit ?? 0,
        EMBuildingType.Mine => m_MainCastleData?.m_MineBuildLimit ?? 0,
        EMBuildingType.Citizenhouse => m_MainCastleData?.m_CitizenHouseBuildLimit ?? 0,
        _ => 0,
    };

    public AreaData? GetFreeArea() => m_AreaDataDic.Values.FirstOrDefault(area => area.m_AreaState == EMAreaState.Empty);

    /// <summary>Returns the plots that are unlocked at exactly the castle's current level.</summary>
    public List<AreaData> GetNeedUnlockArea() =>
        [.. m_AreaDataDic.Values.Where(area => area.m_UnlockLevel == m_MainCastleData?.m_Level)];

    /// <summary>Returns the special buildings that are unlocked at exactly the castle's current level.</summary>
    public List<BuildingData> GetNeedUnlockBuilding()
    {
        BuildingData?[] buildings =
        [
            m_WarehouseData, m_MarketData, m_AdvBuildingData, m_ArenaData, m_AllianceHallData, m_HeroCampData, m_SoldierCampData,
            m_ResearchInstituteData, m_WorkShopData,
        ];
        return [.. buildings.OfType<BuildingData>().Where(building => building.m_UnlockLevel == m_MainCastleData?.m_Level)];
    }

    public int GetPopulationLimit()
    {
        List<BuildingData> houses = GetBuildingsByType(EMBuildingType.Citizenhouse);
        return CityRules.BasePopulationLimit + houses.Sum(house => house.m_CurrContainment + house.m_CurrContainmentIncrease);
    }

    /// <summary>
    /// Returns the building to upgrade next, or null if nothing can be upgraded. Upgrades without any benefit are only suggested
    /// if there are no others.
    /// </summary>
    public BuildingData? GetSuggestUpgradeBuilding()
    {
        IEnumerable<BuildingData> upgradable = m_BuildingDataDic.Values.Where(CanSuggestUpgrade);
        // Pointless upgrades come last, because true is greater than false.
        return upgradable.MinBy(building => (IsUpgradePointless(building), building.m_UpgradePriority));
    }

    private static bool CanSuggestUpgrade(BuildingData building)
    {
        if (building.m_BuildingType is EMBuildingType.WorkShop or EMBuildingType.AdvBuilding) return false;

        return building.CurrentJob == null && building.m_BuildingLockState != EMBuildingLockState.Locked
            && building.BuildingCanUpgrade;
    }

    /// <summary>
    /// Returns whether an upgrade has no benefit: the building wouldn't unlock anything new, and the castle has no further
    /// upgrades that could require it.
    /// </summary>
    private bool IsUpgradePointless(BuildingData building)
    {
        bool isCastleAtMaxLevel = m_MainCastleData is { m_NextLevelConfig: null };
        if (!isCastleAtMaxLevel) return false;

        return building switch
        {
            TrainingCampData camp => camp.GetNearestUnlockTrain(out _).Count == 0,
            ResearchInstituteData academy => academy.GetNearestUnlockResearch(out _).Count == 0,
            _ => false,
        };
    }

    public void SaveBuilding(BuildingData building)
    {
        if (!m_BuildingDataDic.TryAdd(building.m_InstanceID, building)) Debug.LogError("已有建筑");
    }

    public void RemoveBuildingData(BuildingData building) => m_BuildingDataDic.Remove(building.m_InstanceID);

    /// <summary>Returns how much the player has of an item or a currency.</summary>
    public int GetItemCurrCount(int itemId)
    {
        if (ConfigDataMgr.Instance.GetItemConfigByID(itemId) is not { } row) return 0;

        return row.Type == (int)ItemBase.ItemType.Coin
            ? PlayerContext.Instance.GetCurrencyNumById(row.ItemID)
            : PlayerContext.Instance.GetItemNumByConfigID(itemId);
    }

    private void AddBuilding(Building record)
    {
        if (GetAreaByAddress(record.baseId) is not { } area)
        {
            Debug.LogError("未找到对应地址的地皮 : " + record.baseId);
            return;
        }
        if (ConfigDataMgr.Instance.GetBuildingConfigByID(record.buildingId) is not { } row)
        {
            Debug.LogError("未找到对应建筑的配置信息 : " + record.buildingId);
            return;
        }

        BuildingData building = TryGetFunctionBuilding(row);
        building.InitBuilding(record.id, area, row, record, record.level);
        m_BuildingDataDic.TryAdd(building.m_InstanceID, building);
    }

    private BuildingData TryGetFunctionBuilding(CityBuildingBuildConfig row) => (EMBuildingType)row.BuildID switch
    {
        EMBuildingType.MainCastle => m_MainCastleData = new(),
        EMBuildingType.WorkShop => m_WorkShopData = new(),
        EMBuildingType.Market => m_MarketData = new(),
        EMBuildingType.AdvBuilding => m_AdvBuildingData = new(),
        EMBuildingType.Arena => m_ArenaData = new(),
        EMBuildingType.AllianceHall => m_AllianceHallData = new(),
        EMBuildingType.HeroTrainingCamp => m_HeroCampData = new(),
        EMBuildingType.SoldierTrainingCamp => m_SoldierCampData = new(),
        EMBuildingType.ResearchInstitute => m_ResearchInstituteData = new(),
        EMBuildingType.Warehouse => m_WarehouseData = new(),
        _ => new BuildingData(),
    };
}
