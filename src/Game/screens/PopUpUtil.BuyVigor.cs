using Common;

namespace VelkGame;

public static partial class PopUpUtil
{
    /// <summary>
    /// Offers to sell the player vigor (3), arena tickets (4) or Titan vigor (15), unless they already have the maximum.
    /// </summary>
    /// <param name="fromPackage">Not used.</param>
    public static void OpenPopUp_BuyVigor(int id, bool fromPackage)
    {
        PlayerContext player = PlayerContext.Instance;
        VigorPack? pack = VigorPack.All.FirstOrDefault(pack => (int)pack.Kind.Currency == id);
        if (pack == null)
        {
            Debug.LogError($"There is no pack of currency {id}");
            return;
        }
        if (player.GetCurrencyNumById(id) >= player.GetCap(pack.Kind))
        {
            TipsUtil.OpenTips(GetFullMessage(pack.Type));
            return;
        }

        ConfigDataMgr config = ConfigDataMgr.Instance;
        int bought = player.buyModel.GetBuyNumByType(pack.Type);
        int maxPurchases = pack.GetDailyLimit(player.vipData.m_CurrLevelConfig);
        int purchasesLeft = Math.Max(maxPurchases - bought, 0);
        CommonTimeConsumeConfig? costs = config.GetTimeConsumeConfigByTimes(bought + 1);
        if (costs == null) return;

        IntInt price = CityUtil.GetFirstIntInt(pack.GetPrice(costs));
        string? priceIcon = config.GetItemListConfig(price.m_Key)?.Icon;
        ItemListConfig? item = config.GetItemListConfig(id);
        int amount = config.GetCoefficient(pack.SizeCoefficient);

        string title = Localize(Texts.Get, Localize(item?.Name ?? ""));
        string question = Localize(
            Texts.AskSpendToGet, priceIcon, price.m_Value, item?.Icon, amount, purchasesLeft, maxPurchases);
        Confirm(question, Buy, title, Texts.Confirm);

        void Buy()
        {
            if (player.GetCurrencyNumById(price.m_Key) < price.m_Value)
                OpenPopUp_RechargeTip(false, (int)EMShopTagType.Diamond);
            // The price has changed, because an earlier purchase was completed or a new day has begun.
            else if (player.buyModel.GetBuyNumByType(pack.Type) != bought)
                OpenPopUp_BuyVigor(id, fromPackage);
            else if (purchasesLeft == 0)
                TipsUtil.OpenTips(Texts.NoPurchasesLeftToday);
            else
                player.buyModel.EasyBuy(pack.Type);
        }
    }

    private static string GetFullMessage(EASY_BUY_TYPE type) => type switch
    {
        EASY_BUY_TYPE.PVE_VIGOR => Texts.VigorFullForPurchase,
        EASY_BUY_TYPE.PVP_VIGOR => Texts.ArenaTicketsFull,
        _ => Texts.TitanVigorFull,
    };
}
