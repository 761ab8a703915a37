using Client;
using Server;

namespace VelkGame;

/// <summary>The items in the player's bag, and the requests to use and sell them.</summary>
public sealed class BackPackData
{
    public const int columnMax = 4;

    /// <summary>The page of the bag for items that don't belong on any other page.</summary>
    public const int OtherPage = 4;

    /// <summary>An item that lets the player change how fights are controlled.</summary>
    private const int RuneOfChange = 1008;

    /// <summary>The item selected in the bag.</summary>
    public ItemBase? ItemData { get; set; }

    /// <summary>The position of the selected item in its row.</summary>
    public int selectIndex { get; set; }

    /// <summary>
    /// The item that the player hopes to find in the campaign: its ID, the number owned and the number needed. Sweeps show how
    /// many are still missing.
    /// </summary>
    public IntIntInt? TrackedItem { get; set; }

    public List<ItemBase> AllItemList => PlayerContext.Instance.GetBagItemList4Type(ItemBase.BagType.BackPack);

    /// <summary>Returns the items on a page of the bag. Page 0 shows all of them.</summary>
    public List<ItemBase> GetItemListByBagType(int index) => index switch
    {
        0 => AllItemList,
        OtherPage => GetBackPackListByTab((int)ItemBase.TableType.Other),
        _ => GetBackPackListByTab(index),
    };

    public List<ItemBase> GetBackPackListByTab(int tabIndex) => AllItemList.FindAll(i => (int)i.TabType == tabIndex);

    public List<ItemBase> GetBackPackItemsByConfigId(int configId) => AllItemList.FindAll(i => i.ConfigId == configId);

    public int GetBackPackItemsCountByConfigId(int configId) => GetBackPackItemsByConfigId(configId).Sum(i => i.Count);

    public bool CheckBackPackRedPoint() => AllItemList.Exists(i => i.IsNew);

    public void GetItemList() => NetworkManager.Instance.SendProtobufMessage(new ClientMessage { getItemList = new() });

    /// <summary>
    /// Returns how many items of a stack the player can use now. Items that give vigor or VIP points are limited, because both
    /// have a maximum.
    /// </summary>
    public static int GetUsableCount(ItemBase item)
    {
        if (item.ConfigId == RuneOfChange) return 1;

        // If an item gives vigor or VIP points, its value is the amount.
        bool givesAmount = int.TryParse(item.Config.Value, out int amountPerItem) && amountPerItem > 0;
        if (!givesAmount) return item.Count;

        bool givesVipPoints = ConfigDataMgr.Instance.GetVIPExpBuyDic().Values.Any(row => row.ItemID == item.ConfigId);
        if (givesVipPoints) return Math.Min(item.Count, PlayerContext.Instance.vipData.GetItemsToMaxLevel(amountPerItem));

        bool givesVigor = item.Config.Type == (int)EMPropType.PlayerStrengthProp;
        if (givesVigor) return Math.Clamp(GetMissingVigor() / amountPerItem, 0, item.Count);

        return item.Count;
    }

    /// <summary>Returns how much vigor the player can still gain.</summary>
    private static int GetMissingVigor()
    {
        UserBase user = PlayerContext.UserBase;
        int maxVigor = ConfigDataMgr.Instance.PlayerLevelUpConfigs.Value?[user.Level]?.StaminaSaveTop ?? int.MaxValue;
        return maxVigor - user.PVEStrength;
    }

    /// <summary>
    /// Uses items of a stack and shows what the player receives. A Rune of Change is only used up if the player changes how
    /// fights are controlled.
    /// </summary>
    public void UseItem(int instanceId, int count)
    {
        ItemBase? item = AllItemList.Find(stack => stack.InstanceId == instanceId);
        if (item?.ConfigId == RuneOfChange)
            UIManager.Instance.Open(ComDef.FightModify, push: false, ("Changed", () => SendUseRequest(instanceId, 1)));
        else
            SendUseRequest(instanceId, count);
    }

    private static void SendUseRequest(int instanceId, int count)
    {
        var request = new ClientMessage { useItem = new() { itemId = instanceId, itemNum = count } };
        NetworkManager.Instance.Send<UseItemReply>(request, reply => RewardPopups.Show(reply.item), OnFailure);

        static void OnFailure(Common.RESULT result)
        {
            if (result == Common.RESULT.ADD_FAIL_VIGOR_MAX)
                TipsUtil.OpenTips(Texts.VigorFull);
            else
                ServerMessages.ShowError(result);
        }
    }

    public void SellItem(int instanceId, int count, int configId)
    {
        var request = new ClientMessage { sellItem = new() { itemId = instanceId, itemNum = count } };
        NetworkManager.Instance.Send<SellItemReply>(request, _ => OnSold(), ServerMessages.LogError);

        void OnSold()
        {
            int itemPrice = ConfigDataMgr.Instance.GetItemListConfig(configId)?.Price ?? 0;
            TipsUtil.OpenTips(Localize(Texts.SoldForCoins, itemPrice * count));
        }
    }
}
