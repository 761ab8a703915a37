namespace VelkGame;

/// <summary>The backpack: which of the player's items lie in it, and the requests to use and sell them.</summary>
public sealed class BackPackData
{
    public const int columnMax = 4;

    /// <summary>The item selected on the backpack screen.</summary>
    public ItemBase? ItemData { get; set; }

    /// <summary>Where the selected item stands in its row.</summary>
    public int selectIndex { get; set; }

    public List<ItemBase> AllItemList => PlayerContext.Instance.GetBagItemList4Type(ItemBase.BagType.BackPack);

    /// <summary>The items on a page of the backpack's tab bar; page 0 shows all.</summary>
    public List<ItemBase> GetItemListByBagType(int index) => index == 0 ? AllItemList : GetBackPackListByTab(index);

    public List<ItemBase> GetBackPackListByTab(int tabIndex) => AllItemList.FindAll(i => (int)i.TabType == tabIndex);

    public List<ItemBase> GetBackPackItemsByConfigId(int configId) => AllItemList.FindAll(i => i.ConfigId == configId);

    public int GetBackPackItemsCountByConfigId(int configId) => GetBackPackItemsByConfigId(configId).Sum(i => i.Count);

    public bool CheckBackPackRedPoint() => AllItemList.Exists(i => i.IsNew);
}
