namespace VelkGame;

/// <summary>An equipment slot of a hero and the item that belongs there, or just an item to craft.</summary>
public sealed class EquipmentData
{
    private readonly ConfigDataMgr _tables;

    /// <param name="orderId">Number of the slot, from 1; -1 for an item without a slot.</param>
    public EquipmentData(int orderId, int configId, int needNum, ConfigDataMgr config)
    {
        _tables = config;
        m_GridID = orderId;
        m_EquipmentID = configId;
        m_NeedNum = needNum;
        m_Config = config.GetEquipmentConfigByID(configId);
        m_ComposeConfig = config.GetEquipmentComposeConfigByID(configId);
        m_ItemConfig = config.GetItemConfigByID(configId);
        m_EquipmentPropList = CityUtil.GetIntIntFloat(m_Config?.Attribute);
        m_BuffList = CityUtil.GetInt(m_Config?.BUFF);
        m_ComposeList = CityUtil.GetIntInt(m_ComposeConfig?.CompoundList);
    }

    public int m_GridID { get; }
    public int m_EquipmentID { get; }

    /// <summary>Number of items that are needed.</summary>
    public int m_NeedNum { get; set; }

    public EquipListConfig? m_Config { get; }
    public EquipCompoundConfig? m_ComposeConfig { get; }
    public ItemListConfig? m_ItemConfig { get; }
    public List<IntIntFloat> m_EquipmentPropList { get; }
    public List<int> m_BuffList { get; }

    /// <summary>The ingredients needed to craft a single item, with their amounts.</summary>
    public List<IntInt> m_ComposeList { get; }

    public int m_ComposeCost => m_ComposeConfig?.Consume ?? 0;
    public int m_WearLevel => m_ItemConfig?.UseLevel ?? 0;
    public string m_Name => _tables.GetLanguageSetting(m_ItemConfig?.Name ?? "");
    public string m_Desc => _tables.GetLanguageSetting(m_ItemConfig?.Describe ?? "");
    public string m_Icon => m_ItemConfig?.Icon ?? "";
    public int m_Star => m_ItemConfig?.Star ?? 0;

    /// <summary>Whether the hero is equipped with the item.</summary>
    public bool m_Equiped { get; set; }
}
