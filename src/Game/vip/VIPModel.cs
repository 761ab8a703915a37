using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>Handles VIP points, the chests of each VIP level, and the daily pop-up with the points for logging in.</summary>
public sealed class VIPModel
{
    /// <summary>The lowest player level at which the daily pop-up appears.</summary>
    private const int MinLevelForLoginPoints = 3;
    private const int Diamond = (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;

    private static PlayerContext Player => PlayerContext.Instance;
    private static VIPDataMgr Vip => Player.vipData;

    /// <summary>Uses items to gain VIP points.</summary>
    /// <param name="count">Number of items; 0 to buy one and use it right away.</param>
    public void UseExpItem(int itemId, int count)
    {
        var request = new ClientMessage { setVipExp = new() { configId = itemId, count = count } };
        // The subscription to this reply shows the new points. The empty callback is still necessary: it prevents a double tap
        // from sending the request twice and buying two items.
        NetworkManager.Instance.Send<SetVipExpReply>(request, onReply: _ => { }, ServerMessages.LogError);
    }

    /// <summary>
    /// Buys an item that gives VIP points and uses it right away, after asking the player to confirm the price.
    /// </summary>
    public void ConfirmExpItemPurchase(int itemId, IntInt price)
    {
        string? currencyIcon = ConfigDataMgr.Instance.GetItemIconByID(price.m_Key);
        PopUpUtil.Confirm(
            Localize(Texts.BuyThisFor, price.m_Value, currencyIcon),
            onConfirm: BuyAndUse,
            ok: Texts.Confirm,
            // Don't buy the item if the player has reached the highest level in the meantime.
            dependsOn: () => Vip.GetItemsToMaxLevel(pointsPerItem: 1) > 0);

        // A count of 0 means that the server sells the player an item first.
        void BuyAndUse() => UseExpItem(itemId, count: 0);
    }

    /// <summary>Buys the premium chest of a VIP level, after asking the player to confirm the price.</summary>
    public void GetBuyChest(int level, int price)
    {
        string? currencyIcon = ConfigDataMgr.Instance.GetItemIconByID(Diamond);
        PopUpUtil.Confirm(
            Localize(Texts.BuyThisFor, price, currencyIcon),
            onConfirm: BuyChest,
            title: Texts.BuyChest,
            ok: Texts.Confirm,
            cancel: Texts.RemovalCancel);

        void BuyChest()
        {
            var request = new ClientMessage { getVipLevelGift = new() { vipLevel = level } };
            NetworkManager.Instance.Send<GetVipLevelGiftReply>(request, _ => OnChestClaimed(level, isFree: false));
        }
    }

    public void GetFreeChest(int level)
    {
        var request = new ClientMessage { getVipDailyGift = new() { vipLevel = level } };
        NetworkManager.Instance.Send<GetVipDailyGiftReply>(request, _ => OnChestClaimed(level, isFree: true));
    }

    /// <summary>Returns the contents of a chest.</summary>
    public static List<Item> GetChestItems(int chestId)
    {
        ICollection<CommonChestOutputConfig> rows = ConfigDataMgr.Instance.GetChestOutputByItemID(chestId).Values;
        return [.. rows.SelectMany(row => CityUtil.GetItems(row.ItemID))];
    }

    /// <summary>Shows the VIP points for today's login, but only after the first login of the day.</summary>
    public void ShowLoginPanel()
    {
        if (PlayerContext.UserBase.Level < MinLevelForLoginPoints || Vip.m_IsSameDayLogin) return;

        UIManager.Instance.AddMainPopupAction(() =>
            UIManager.Instance.Open(ComDef.VipUI, push: false, ("Login", Vip.m_LoginDays)));
    }

    internal void Register()
    {
        ServerMessages.On<SetVipInfoReply>(UpdateFrom, ServerMessages.ShowError);
        // The server also sends new points without a request, for example after a mission.
        ServerMessages.On<SetVipExpReply>(reply => AddVIPExp(reply.vipExp, reply.vipLevel), ServerMessages.ShowError);
    }

    /// <summary>Updates the VIP data after a login or at midnight, and shows the points for logging in today.</summary>
    private void UpdateFrom(SetVipInfoReply reply)
    {
        Vip.InitVIPInfo(reply);
        if (Vip.m_CurrLoginLevelUp)
        {
            Player.cityModel.TryUnlockQueueItemByVIP();
            EventManager.BrocastT(ComDef.EMVIPEventType.OnVIPLevelChanged);
        }
        App.Current.After(seconds: 1, ShowLoginPanel, Player.Session);
    }

    /// <summary>Updates the player's VIP points and level, and shows what has changed.</summary>
    private static void AddVIPExp(int totalPoints, int newLevel)
    {
        int oldLevel = Vip.m_VIPLevel;
        int gainedPoints = totalPoints - Vip.m_VIPExp;
        Vip.AddVIPExp(totalPoints, newLevel);

        if (newLevel > oldLevel)
        {
            Player.cityModel.TryUnlockQueueItemByVIP();
            Vip.SetLvUpChestState(oldLevel, newLevel);
            UIManager.Instance.Open(ComDef.VipUI, push: false, ("LevelUp", new IntInt(oldLevel, newLevel)));
            EventManager.Brocast(EventNameConstant.EventOnRefreshVIPRedPoint);
            EventManager.BrocastT(ComDef.EMVIPEventType.OnVIPLevelChanged);
        }

        TipsUtil.OpenTips(Localize(Texts.VipPointsGained, gainedPoints));
        EventManager.BrocastT(ComDef.EMVIPEventType.OnUpdateExp);
        EventManager.BrocastT(ComDef.EMVIPEventType.OnVIPExpChanged);
    }

    private static void OnChestClaimed(int level, bool isFree)
    {
        VipPrivilegeConfig? config = ConfigDataMgr.Instance.GetVIPLevelConfigByLevel(level);
        if (config == null) return;

        int chestId = isFree ? config.EverydayBox : config.PayBox;
        RewardPopups.Show(GetChestItems(chestId));
        Vip.ChangeLevelChestState(level, isFree);
        EventManager.Brocast(EventNameConstant.EventOnRefreshVIPRedPoint);
    }
}
