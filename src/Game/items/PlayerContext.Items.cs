using Common;

namespace VelkGame;

public sealed partial class PlayerContext
{
    public BackPackData BackPackData => field ??= new();

    /// <summary>All stacks, in the order in which the server first reported them.</summary>
    public List<ItemBase> AllItems { get; } = [];

    public void InitAllItem4Server(ItemManager? manager)
    {
        if (manager is null) return;
        AllItems.Clear();
        foreach (Item item in manager.item) UpdateItem4Server(item);
        EventManager.BrocastT(EMDevelopEventType.OnCheckHeroSoldierState);
        EventManager.Brocast(EventNameConstant.EventOnRefreshItemList);
    }

    public void UpdateItems4Server(ItemManager? manager)
    {
        if (manager is null) return;
        foreach (Item item in manager.item) UpdateItem4Server(item);
        EventManager.BrocastT(EMDevelopEventType.OnCheckHeroSoldierState);
        EventManager.Brocast(EventNameConstant.EventOnRefreshBackPackRedPoint);
        EventManager.Brocast(EventNameConstant.EventOnRefreshItemList);
    }

    public void UpdateItem4Server(Item item) => UpdateItem(item.instanceId, item.configId, item.count);

    /// <summary>Updates the number of items in a stack. Adds the stack if it's new, and removes it if it's used up.</summary>
    public void UpdateItem(int instanceId, int configId, int count)
    {
        ItemBase? stack = AllItems.Find(item => item.InstanceId == instanceId);
        if (stack == null)
        {
            ItemBase? newStack = count > 0 ? ItemBase.CreateItem(instanceId, configId, count) : null;
            if (newStack != null) AllItems.Add(newStack);
        }
        else if (count < 1)
        {
            // Pop-ups may still show this stack. A count of 0 tells them that nothing is left.
            stack.Count = 0;
            AllItems.Remove(stack);
        }
        else
        {
            stack.IsNew = count > stack.Count;
            stack.Count = count;
        }
        EventManager.BrocastT(EMDevelopEventType.OnChecKFragmentNum, configId);
    }

    public ItemBase? GetItemByConfigID(int configId) => AllItems.Find(i => i.ConfigId == configId);

    /// <summary>
    /// Returns the number of items in the first stack with the given ID. To count all stacks, use <see cref="BackPackData"/>.
    /// </summary>
    public int GetItemNumByConfigID(int configId) => GetItemByConfigID(configId)?.Count ?? 0;

    public List<ItemBase> GetItemList4Type(ItemBase.ItemType type) => AllItems.FindAll(i => i.Config.Type == (int)type);

    public List<ItemBase> GetBagItemList4Type(ItemBase.BagType type) => AllItems.FindAll(i => i.Config.BagType == (int)type);

    /// <summary>Creates the list of selected items for a request. Leaves out stacks that no longer exist.</summary>
    /// <param name="counts">The instance ID of each stack, and the number of items selected from it.</param>
    public List<Item> GetSelectedItems(Dictionary<int, int> counts)
    {
        List<Item> items = [];
        foreach ((int instanceId, int count) in counts)
        {
            ItemBase? stack = AllItems.Find(item => item.InstanceId == instanceId);
            if (stack != null) items.Add(stack.ToItem(count));
        }
        return items;
    }

    /// <summary>Returns items that give heroes experience but have a different main purpose.</summary>
    public List<ItemBase> GetHeroExpItem() =>
        AllItems.FindAll(i => i.Type != ItemBase.ItemType.HeroExpItem && i.Config.HeroExp > 0);

    /// <summary>Returns items that give draugs experience but have a different main purpose.</summary>
    public List<ItemBase> GetDraugExpItem() =>
        AllItems.FindAll(i => i.Type != ItemBase.ItemType.DraugExpItem && i.Config.DraugExp > 0);

    /// <summary>Whether the player has enough of an item or a currency.</summary>
    public bool IsCanBuy(int id, int num)
    {
        ItemListConfig? item = id > 0 ? ConfigDataMgr.Instance.GetItemListConfig(id) : null;
        if (item == null) return false;

        int ownedCount = item.Type == (int)ItemBase.ItemType.Coin
            ? GetCurrencyNumById(id)
            : BackPackData.GetBackPackItemsCountByConfigId(id);
        return ownedCount >= num;
    }

    /// <summary>Returns whether the player has enough diamonds, and shows a message if not.</summary>
    public static bool CheckDiamonds(int price)
    {
        if (UserBase.Diamond >= price) return true;

        PopUpUtil.OpenPopUp_RechargeTip(fromPackage: false, (int)EMShopTagType.Diamond);
        return false;
    }

    /// <summary>Tells the player how much of a currency is missing, and shows where to get more.</summary>
    public void ShowMissingCurrency(int currency, long price)
    {
        if (currency == (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND)
        {
            PopUpUtil.OpenPopUp_RechargeTip(fromPackage: false, (int)EMShopTagType.Diamond);
            return;
        }

        LocalizationManager texts = LocalizationManager.Instance;
        ItemListConfig? item = ConfigDataMgr.Instance.GetItemListConfig(currency);
        long missingAmount = price - GetCurrencyNumById(currency);
        TipsUtil.OpenTips(texts.Format(Texts.CityLacks, missingAmount, texts.GetString(item?.Name ?? "")));

        bool hasSources = CityUtil.GetIntIntInt(item?.Output).Count > 0;
        if (hasSources) developModel.OpenGetItem(currency, (int)price);
    }
}
