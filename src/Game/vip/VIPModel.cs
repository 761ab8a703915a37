using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>Handles VIP points, the chests of each VIP level, and the daily greeting.</summary>
public sealed class VIPModel
{
    /// <summary>New players aren't greeted until they reach this level.</summary>
    private const int MinGreetingLevel = 3;
    private const int Diamond = (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;

    private static PlayerContext Player => PlayerContext.Instance;
    private static VIPDataMgr Vip => Player.vipData;

    /// <summary>Uses items to gain VIP points.</summary>
    /// <param name="count">Number of items; 0 to buy one and use it right away.</param>
    public void UseExpItem(int itemId, int count) => NetworkManager.Instance.Send<SetVipExpReply>(
        new ClientMessage { setVipExp = new() { configId = itemId, count = count } },
        // Nothing to do here, because the subscription below shows the new points. But sending the request with a callback
        // prevents a double tap from buying two items.
        _ => { }, ServerMessages.LogError);

    /// <summary>Asks the player to confirm the price of an item, which is used right away.</summary>
    public void ConfirmExpItemPurchase(int itemId, IntInt price) => PopUpUtil.Confirm(
        Localize(Texts.BuyThisFor, price.m_Value, ConfigDataMgr.Instance.GetItemIconByID(price.m_Key)),
        () => UseExpItem(itemId, 0), ok: Texts.Confirm, dependsOn: () => Vip.GetItemsToMaxLevel(pointsPerItem: 1) > 0);

    /// <summary>Asks the player to confirm the price of a VIP level's premium chest, and buys it.</summary>
    public void GetBuyChest(int level, int price) => PopUpUtil.Confirm(
        Localize(Texts.BuyThisFor, price, ConfigDataMgr.Instance.GetItemIconByID(Diamond)),
        () => NetworkManager.Instance.Send<GetVipLevelGiftReply>(
            new ClientMessage { getVipLevelGift = new() { vipLevel = level } },
            _ => OnChestClaimed(level, isFree: false)),
        Texts.BuyChest, Texts.Confirm, Texts.RemovalCancel);

    public void GetFreeChest(int level) => NetworkManager.Instance.Send<GetVipDailyGiftReply>(
        new ClientMessage { getVipDailyGift = new() { vipLevel = level } },
        _ => OnChestClaimed(level, isFree: true));

    /// <summary>Returns the content of a chest.</summary>
    public static List<Item> GetChestItems(int chestId) =>
        [.. ConfigDataMgr.Instance.GetChestOutputByItemID(chestId).Values.SelectMany(row => CityUtil.GetItems(row.ItemID))];

    /// <summary>Shows the points for today's login when the player opens the game for the first time in a day.</summary>
    public void ShowLoginPanel()
    {
        if (PlayerContext.UserBase.Level < MinGreetingLevel || Vip.m_IsSameDayLogin) return;
        UIManager.Instance.AddMainPopupAction(() =>
            UIManager.Instance.Open(ComDef.VipUI, push: false, ("Login", Vip.m_LoginDays)));
    }

    internal void Register()
    {
        ServerMessages.On<SetVipInfoReply>(reply =>
        {
            Vip.InitVIPInfo(reply);
            if (Vip.m_CurrLoginLevelUp)
            {
                Player.cityModel.TryUnlockQueueItemByVIP();
                EventManager.BrocastT(ComDef.EMVIPEventType.OnVIPLevelChanged);
            }
            App.Current.After(1, ShowLoginPanel, Player.Session);
        }, ServerMessages.ShowError);
        // The server also sends new points unasked, such as those from mission rewards.
        ServerMessages.On<SetVipExpReply>(reply => AddVIPExp(reply.vipExp, reply.vipLevel), ServerMessages.ShowError);
    }

    /// <summary>Updates the player's VIP points and level, and shows what has changed.</summary>
    private static void AddVIPExp(int exp, int level)
    {
        int before = Vip.m_VIPLevel, gained = exp - Vip.m_VIPExp;
        Vip.AddVIPExp(exp, level);
        if (before < level)
        {
            Player.cityModel.TryUnlockQueueItemByVIP();
            Vip.SetLvUpChestState(before, level);
            UIManager.Instance.Open(ComDef.VipUI, push: false, ("LevelUp", new IntInt(before, level)));
            EventManager.Brocast(EventNameConstant.EventOnRefreshVIPRedPoint);
            EventManager.BrocastT(ComDef.EMVIPEventType.OnVIPLevelChanged);
        }
        TipsUtil.OpenTips(Localize(Texts.VipPointsGained, gained));
        EventManager.BrocastT(ComDef.EMVIPEventType.OnUpdateExp);
        EventManager.BrocastT(ComDef.EMVIPEventType.OnVIPExpChanged);
    }

    private static void OnChestClaimed(int level, bool isFree)
    {
        if (ConfigDataMgr.Instance.GetVIPLevelConfigByLevel(level) is not { } row) return;
        RewardPopups.Show(GetChestItems(isFree ? row.EverydayBox : row.PayBox));
        Vip.ChangeLevelChestState(level, isFree);
        EventManager.Brocast(EventNameConstant.EventOnRefreshVIPRedPoint);
    }
}
