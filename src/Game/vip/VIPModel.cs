using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>Gains of VIP points, the two chests of each VIP level, and the greeting of the day.</summary>
public sealed class VIPModel
{
    /// <summary>Who has just begun isn't greeted.</summary>
    private const int GreetingLevel = 3;
    private const int Diamond = (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;

    private static PlayerContext Player => PlayerContext.Instance;
    private static VIPDataMgr Data => Player.vipData;

    /// <summary>Uses items for points.</summary>
    /// <param name="count">0 buys one and uses it.</param>
    public void UseExpItem(int itemId, int count) => NetworkManager.Instance.Send<SetVipExpReply>(
        new ClientMessage { setVipExp = new() { configId = itemId, count = count } },
        // Whoever subscribed to new points shows them. To have a reply of its own keeps a second tap from buying again.
        _ => { }, ServerMessages.LogError);

    /// <summary>Asks before it buys an item, whose points count at once.</summary>
    public void BuyExpItem(int itemId, IntInt price) => PopUpUtil.Confirm(
        Localize(Texts.BuyThisFor, price.m_Value, ConfigDataMgr.Instance.GetItemIconByID(price.m_Key)),
        () => UseExpItem(itemId, 0), ok: Texts.Confirm, dependsOn: () => Data.GetItemsToMaxLevel(pointsPerItem: 1) > 0);

    /// <summary>Asks before it buys the paid chest of a level.</summary>
    public void GetBuyChest(int level, int price) => PopUpUtil.Confirm(
        Localize(Texts.BuyThisFor, price, ConfigDataMgr.Instance.GetItemIconByID(Diamond)),
        () => NetworkManager.Instance.Send<GetVipLevelGiftReply>(
            new ClientMessage { getVipLevelGift = new() { vipLevel = level } },
            _ => OnGetChest(level, isFree: false)),
        Texts.BuyChest, Texts.Confirm, Texts.RemovalCancel);

    public void GetFreeChest(int level) => NetworkManager.Instance.Send<GetVipDailyGiftReply>(
        new ClientMessage { getVipDailyGift = new() { vipLevel = level } },
        _ => OnGetChest(level, isFree: true));

    /// <summary>Returns the content of a chest.</summary>
    public static List<Item> GetChestItems(int chest) =>
        [.. ConfigDataMgr.Instance.GetChestOutputByItemID(chest).Values.SelectMany(row => CityUtil.GetItems(row.ItemID))];

    /// <summary>Greets the player on the first visit of a day with the points that it brought.</summary>
    public void ShowLoginPanel()
    {
        if (PlayerContext.UserBase.Level < GreetingLevel || Data.m_IsSameDayLogin) return;
        UIManager.Instance.AddMainPopupAction(() =>
            UIManager.Instance.Open(ComDef.VipUI, push: false, ("Login", Data.m_LoginDays)));
    }

    internal void Register()
    {
        ServerMessages.On<SetVipInfoReply>(reply =>
        {
            Data.InitVIPInfo(reply);
            if (Data.m_CurrLoginLevelUp)
            {
                Player.cityModel.TryUnlockQueueItemByVIP();
                EventManager.BrocastT(ComDef.EMVIPEventType.OnVIPLevelChanged);
            }
            App.Current.After(1, ShowLoginPanel, Player.Session);
        }, ServerMessages.ShowError);
        // Points also come unasked, from missions and other rewards.
        ServerMessages.On<SetVipExpReply>(reply => AddVIPExp(reply.vipExp, reply.vipLevel), ServerMessages.ShowError);
    }

    /// <summary>Takes over the player's new points. A new level acts at once, and is announced.</summary>
    private static void AddVIPExp(int exp, int level)
    {
        int before = Data.m_VIPLevel, gained = exp - Data.m_VIPExp;
        Data.AddVIPExp(exp, level);
        if (before < level)
        {
            Player.cityModel.TryUnlockQueueItemByVIP();
            Data.SetLvUpChestState(before, level);
            UIManager.Instance.Open(ComDef.VipUI, push: false, ("LevelUp", new IntInt(before, level)));
            EventManager.Brocast(EventNameConstant.EventOnRefreshVIPRedPoint);
            EventManager.BrocastT(ComDef.EMVIPEventType.OnVIPLevelChanged);
        }
        TipsUtil.OpenTips(Localize(Texts.VipPointsGained, gained));
        EventManager.BrocastT(ComDef.EMVIPEventType.OnUpdateExp);
        EventManager.BrocastT(ComDef.EMVIPEventType.OnVIPExpChanged);
    }

    private static void OnGetChest(int level, bool isFree)
    {
        if (ConfigDataMgr.Instance.GetVIPLevelConfigByLevel(level) is not { } row) return;
        RewardPopups.Show(GetChestItems(isFree ? row.EverydayBox : row.PayBox));
        Data.ChangeLevelChestState(level, isFree);
        EventManager.Brocast(EventNameConstant.EventOnRefreshVIPRedPoint);
    }
}
