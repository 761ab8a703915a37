namespace VelkGame;

public partial class ConfigDataMgr
{
    private const EMPropType DraugExpProp = (EMPropType)10215;

    public ItemListConfig? GetItemListConfig(int itemId) => Find(ItemListConfigs, itemId);

    public ItemListConfig? GetItemConfigByID(int itemId) => Find(ItemListConfigs, itemId);

    public string? GetItemIconByID(int itemId) => Find(ItemListConfigs, itemId)?.Icon;

    public string? GetItemNameByID(int itemId) =>
        Find(ItemListConfigs, itemId) is { } item ? GetLanguageSetting(item.Name) : null;

    public string? GetItemDescByID(int itemId) =>
        Find(ItemListConfigs, itemId) is { } item ? GetLanguageSetting(item.Describe) : null;

    public bool GetItemIsFragmentByID(int itemId) => Find(ItemListConfigs, itemId)?.IsFragment == 1;

    /// <summary>Returns the item's name, which may be composed of several texts.</summary>
    public string GetConfigName4ItemId(int itemId)
    {
        if (_itemNames.TryGetValue(itemId, out string? name)) return name;

        string keys = GetItemListConfig(itemId)?.Name ?? "";
        name = string.Concat(keys.Split('|').Select(Localize));
        _itemNames[itemId] = name;
        return name;
    }

    /// <summary>
    /// Returns the items that can be used in a panel, such as speed-up items for research. Speed-up items that work for anything
    /// come last.
    /// </summary>
    public List<ItemListConfig> GetItemListByType(int panelItemType)
    {
        EMPropType type = (EMPanelPropItemType)panelItemType switch
        {
            EMPanelPropItemType.HeroExpItem => EMPropType.HeroExpProp,
            EMPanelPropItemType.DraugExpItem => DraugExpProp,
            EMPanelPropItemType.BuildingSpeedUpItem => EMPropType.ConstructionSpeedupProp,
            EMPanelPropItemType.HeroTrainSpeedUpItem => EMPropType.HeroTrainSpeedupProp,
            EMPanelPropItemType.SoldierTrainSpeedUpItem => EMPropType.SoldierTrainSpeedupProp,
            EMPanelPropItemType.ResearchSpeedUpItem => EMPropType.ResearchSpeedupProp,
            _ => EMPropType.Others,
        };
        if (type == EMPropType.Others) return [];

        IEnumerable<ItemListConfig> items = GetRows(ItemListConfigs).Where(item => item.Type == (int)type);
        bool isSpeedUp = type is >= EMPropType.ConstructionSpeedupProp and <= EMPropType.ResearchSpeedupProp;
        if (isSpeedUp)
            items = items.Concat(GetRows(ItemListConfigs).Where(item => item.Type == (int)EMPropType.CommonSpeedupProp));
        return [.. items];
    }

    public Dictionary<int, CommonItemOutputConfig> GetCommonItemOutputListByID(int outputId) =>
        Find(CommonItemOutputConfigs, outputId) ?? [];

    public Dictionary<int, CommonChestOutputConfig> GetChestOutputByItemID(int itemId) =>
        Find(CommonChestOutputConfigs, itemId) ?? [];

    /// <summary>Returns the item that a chest advertises as its best content, or -1 if it doesn't advertise any.</summary>
    public int GetChestOutputSuggestByItemID(int itemId)
    {
        CommonChestOutputConfig? advertised = GetChestOutputByItemID(itemId).Values.FirstOrDefault(output => output.IsHint >= 1);
        return advertised == null ? -1 : CityUtil.GetFirstIntInt(advertised.ItemID).m_Key;
    }

    /// <summary>
    /// Returns the prices for the n-th purchase, of everything that gets more expensive with each purchase. If the table has
    /// fewer rows, its last one applies.
    /// </summary>
    public CommonTimeConsumeConfig? GetTimeConsumeConfigByTimes(int times)
    {
        IEnumerable<CommonTimeConsumeConfig> rows = GetRows(CommonTimeConsumeConfigs);
        return rows.FirstOrDefault(row => row.Time == times) ?? rows.LastOrDefault();
    }
}
