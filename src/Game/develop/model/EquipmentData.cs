namespace VelkGame;

/// <summary>
/// One equipment slot of a hero with the item that belongs into it, or an item to be composed, seen on its own.
/// </summary>
public sealed class EquipmentData
{
    /// <param name="orderId">The slot, counted from 1; -1 for an item seen on its own.</param>
    /// <param name="config">The tables, if they aren't the client's.</param>
    public EquipmentData(int orderId, int configId, int needNum, ConfigDataMgr? config = null)
    {
        config ??= ConfigDataMgr.Instance;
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

    /// <summary>How many of the item are wanted.</summary>
    public int m_NeedNum { get; set; }

    public EquipListConfig? m_Config { get; }
    public EquipCompoundConfig? m_ComposeConfig { get; }
    public ItemListConfig? m_ItemConfig { get; }
    public List<IntIntFloat> m_EquipmentPropList { get; }
    public List<int> m_BuffList { get; }

    /// <summary>The items, with their counts, that make one of this.</summary>
    public List<IntInt> m_ComposeList { get; }

    public int m_ComposeCost => m_ComposeConfig?.Consume ?? 0;
    public int m_WearLevel => m_ItemConfig?.UseLevel ?? 0;
    public string m_Name => ConfigDataMgr.Instance.GetLanguageSetting(m_ItemConfig?.Name ?? "");
    public string m_Desc => ConfigDataMgr.Instance.GetLanguageSetting(m_ItemConfig?.Describe ?? "");
    public string m_Icon => m_ItemConfig?.Icon ?? "";
    public int m_Star => m_ItemConfig?.Star ?? 0;

    /// <summary>The hero wears it.</summary>
    public bool m_Equiped { get; set; }

    public int m_CurrNum => PlayerContext.Instance.GetItemNumByConfigID(m_EquipmentID);

    /// <summary>Whether the player has the item or could make it; it says nothing about wearing.</summary>
    public EMEquipmentState m_State =>
        m_CurrNum >= m_NeedNum ? EMEquipmentState.HasEquipment
        : CanQuickCompose ? EMEquipmentState.HasCompose
        : EMEquipmentState.NoCompose;

    /// <summary>Whether the player holds what one step of composing takes.</summary>
    public bool CanCompose =>
        m_ComposeList.Count > 0
        && m_ComposeList.TrueForAll(part => PlayerContext.Instance.GetItemNumByConfigID(part.m_Key) >= part.m_Value);

    /// <summary>Whether the player can make the item in as many steps as it takes.</summary>
    public bool CanQuickCompose => PlayerContext.Instance.m_DevelopData.CanQuickCompose(m_EquipmentID, m_NeedNum);
}
