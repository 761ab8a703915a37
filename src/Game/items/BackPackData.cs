using Client;
using Server;

namespace VelkGame;

/// <summary>The backpack: which of the player's items lie in it, and the requests to use and sell them.</summary>
public sealed class BackPackData
{
    public const int columnMax = 4;

    /// <summary>The page of the items that belong to no other tab.</summary>
    public const int OtherPage = 4;

    /// <summary>The item that lets the player choose anew how to play the board.</summary>
    private const int ChangeOfPlay = 1008;

    /// <summary>The item selected on the backpack screen.</summary>
    public ItemBase? ItemData { get; set; }

    /// <summary>Where the selected item stands in its row.</summary>
    public int selectIndex { get; set; }

    /// <summary>
    /// The item that the player wants to get, with the number owned at the start and the number needed. Sweeps show the progress.
    /// </summary>
    public IntIntInt? TrackedItem { get; set; }

    public List<ItemBase> AllItemList => PlayerContext.Instance.GetBagItemList4Type(ItemBase.BagType.BackPack);

    /// <summary>The items on a page of the backpack's tab bar; page 0 shows all.</summary>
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

    /// <summary>How many pieces of a stack are of use now: vigor has its limit, and VIP levels have their top.</summary>
    public static int UsefulCount(ItemBase item)
    {
        if (item.ConfigId == ChangeOfPlay) return 1;
        if (!int.TryParse(item.Config.Value, out int worth) || worth < 1) return item.Count;
        if (ConfigDataMgr.Instance.GetVIPExpBuyDic().Values.Any(row => row.ItemID == item.ConfigId))
            return Math.Min(item.Count, PlayerContext.Instance.vipData.GetItemsToMaxLevel(worth));
        if (item.Config.Type != (int)EMPropType.PlayerStrengthProp) return item.Count;
        UserBase user = PlayerContext.UserBase;
        int top = ConfigDataMgr.Instance.PlayerLevelUpConfigs.Value?[user.Level]?.StaminaSaveTop ?? int.MaxValue;
        return Math.Clamp((top - user.PVEStrength) / worth, 0, item.Count);
    }

    /// <summary>
    /// Uses pieces of a stack and shows what they gave. A rune of change is spent when the player has changed something.
    /// </summary>
    public void UseItem(int instanceId, int count)
    {
        if (AllItemList.Find(item => item.InstanceId == instanceId)?.ConfigId == ChangeOfPlay)
            UIManager.Instance.Open(ComDef.FightModify, push: false, ("Changed", () => Spend(instanceId, 1)));
        else Spend(instanceId, count);
    }

    private static void Spend(int instanceId, int count) => NetworkManager.Instance.Send<UseItemReply>(
        new ClientMessage { useItem = new() { itemId = instanceId, itemNum = count } },
        reply => RewardPopups.Show(reply.item),
        result =>
        {
            if (result == Common.RESULT.ADD_FAIL_VIGOR_MAX) TipsUtil.OpenTips(Texts.VigorFull);
            else ServerMessages.ShowError(result);
        });

    public void SellItem(int instanceId, int count, int configId) => NetworkManager.Instance.Send<SellItemReply>(
        new ClientMessage { sellItem = new() { itemId = instanceId, itemNum = count } },
        _ =>
        {
            int price = (ConfigDataMgr.Instance.GetItemListConfig(configId)?.Price ?? 0) * count;
            TipsUtil.OpenTips(Localize(Texts.SoldForCoins, price));
        },
        ServerMessages.LogError);
}
