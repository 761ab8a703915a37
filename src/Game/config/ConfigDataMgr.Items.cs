namespace VelkGame;

public partial class ConfigDataMgr
{
    public ItemListConfig? GetItemListConfig(int itemId) => Find(ItemListConfigs, itemId, "GetItemListConfig" + NotFound);

    public ItemListConfig? GetItemConfigByID(int itemId) => Find(ItemListConfigs, itemId, $"GetItemConfigByID{NotFound} : {itemId}");

    public string? GetItemIconByID(int itemId) => Find(ItemListConfigs, itemId, "GetItemIconByID" + NotFound)?.Icon;

    public string? GetItemNameByID(int itemId) =>
        Find(ItemListConfigs, itemId, "GetItemNameByID" + NotFound) is { } item ? GetLanguageSetting(item.Name) : null;

    public string? GetItemDescByID(int itemId) =>
        Find(ItemListConfigs, itemId, "GetItemDescByID" + NotFound) is { } item ? GetLanguageSetting(item.Describe) : null;

    public bool GetItemIsFragmentByID(int itemId) =>
        Find(ItemListConfigs, itemId, $"GetItemIsFragmentByID{NotFound} : {itemId}")?.IsFragment == 1;

    /// <summary>The item's name, which may be composed of several texts.</summary>
    public string GetConfigName4ItemId(int itemId)
    {
        if (!_itemNames.TryGetValue(itemId, out string? name))
            _itemNames[itemId] = name = StringUtil.Concate(GetItemListConfig(itemId)?.Name, '|');
        return name;
    }

    /// <summary>The items that a use panel offers; the hurry items for everything come after those for its own purpose.</summary>
    public List<ItemListConfig> GetItemListByType(int panelItemType)
    {
        const int anySpeedUp = 10206;
        int type = panelItemType switch { 1 => 10203, 2 => 10215, 4 => 10207, 5 => 10208, 6 => 10209, 8 => 10211, _ => 0 };
        if (ItemListConfigs.Value == null) Debug.LogError("GetItemListByType" + NotFound);
        if (type == 0) return [];
        List<ItemListConfig> items = [.. Rows(ItemListConfigs).Where(item => item.Type == type)];
        if (panelItemType >= 4) items.AddRange(Rows(ItemListConfigs).Where(item => item.Type == anySpeedUp));
        return items;
    }

    public Dictionary<int, CommonItemOutputConfig> GetCommonItemOutputListByID(int outputId) =>
        Find(CommonItemOutputConfigs, outputId, "GetCommonItemOutputListByID" + NotFound) ?? [];

    public Dictionary<int, CommonChestOutputConfig> GetChestOutputByItemID(int itemId) =>
        Find(CommonChestOutputConfigs, itemId, $"GetChestOutputByItemID{NotFound} : {itemId}") ?? [];

    /// <summary>The item that a chest shows as its best content; -1 if it shows none.</summary>
    public int GetChestOutputSuggestByItemID(int itemId) =>
        GetChestOutputByItemID(itemId).Values.FirstOrDefault(output => output.IsHint >= 1) is { } hint
            ? CityUtil.GetFirstIntInt(hint.ItemID).m_Key
            : -1;

    /// <summary>The costs of doing something for the n-th time; beyond the table's end, those of its last row.</summary>
    public CommonTimeConsumeConfig? GetTimeConsumeConfigByTimes(int times)
    {
        if (CommonTimeConsumeConfigs.Value == null) Debug.LogError($"GetTimeConsumeConfigByKeyTimes{NotFound} : {times}");
        CommonTimeConsumeConfig? last = null;
        foreach (CommonTimeConsumeConfig row in Rows(CommonTimeConsumeConfigs))
        {
            last = row;
            if (row.Time == times) break;
        }
        return last;
    }
}
