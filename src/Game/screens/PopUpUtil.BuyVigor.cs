using Common;

namespace VelkGame;

public static partial class PopUpUtil
{
    /// <summary>
    /// Asks whether the player wants to buy vigor, arena tickets or Titan vigor. If they already have the maximum, a message says
    /// so.
    /// </summary>
    /// <param name="id">ID of the currency: 3 for vigor, 4 for arena tickets, or 15 for Titan vigor.</param>
    /// <param name="fromPackage">Not used.</param>
    public static void OpenPopUp_BuyVigor(int id, bool fromPackage)
    {
        VigorPack? pack = VigorPack.All.FirstOrDefault(pack => (int)pack.Kind.Currency == id);
        if (pack == null)
        {
            Debug.LogError($"There is no pack of currency {id}");
            return;
        }

        PlayerContext player = PlayerContext.Instance;
        bool isFull = player.GetCurrencyNumById(id) >= player.GetCap(pack.Kind);
        if (isFull)
            TipsUtil.OpenTips(GetAlreadyFullMessage(pack.Type));
        else
            ConfirmPurchase(pack);
    }

    private static void ConfirmPurchase(VigorPack pack)
    {
        PlayerContext player = PlayerContext.Instance;
        ConfigDataMgr config = ConfigDataMgr.Instance;

        int purchasesToday = player.buyModel.GetBuyNumByType(pack.Type);
        int maxPurchases = pack.GetDailyLimit(player.vipData.m_CurrLevelConfig);
        int purchasesLeft = Math.Max(maxPurchases - purchasesToday, 0);

        // The price depends on how often the player has already bought this today.
        CommonTimeConsumeConfig? costs = config.GetTimeConsumeConfigByTimes(purchasesToday + 1);
        if (costs == null) return;

        IntInt price = CityUtil.GetFirstIntInt(pack.GetPrice(costs));
        int priceCurrencyId = price.m_Key;
        int priceAmount = price.m_Value;
        string? priceIcon = config.GetItemListConfig(priceCurrencyId)?.Icon;

        int currencyId = (int)pack.Kind.Currency;
        ItemListConfig? currency = config.GetItemListConfig(currencyId);
        int amount = config.GetCoefficient(pack.SizeCoefficient);

        string title = Localize(Texts.Get, Localize(currency?.Name ?? ""));
        string question = Localize(
            Texts.AskSpendToGet, priceIcon, priceAmount, currency?.Icon, amount, purchasesLeft, maxPurchases);
        Confirm(question, Buy, title, Texts.Confirm);

        void Buy()
        {
            bool canAfford = player.GetCurrencyNumById(priceCurrencyId) >= priceAmount;
            // An earlier purchase may have been completed in the meantime, or a new day may have begun.
            bool hasPriceChanged = player.buyModel.GetBuyNumByType(pack.Type) != purchasesToday;

            if (!canAfford)
                OpenPopUp_RechargeTip(fromPackage: false, (int)EMShopTagType.Diamond);
            else if (hasPriceChanged)
                OpenPopUp_BuyVigor(currencyId, fromPackage: false);
            else if (purchasesLeft == 0)
                TipsUtil.OpenTips(Texts.NoPurchasesLeftToday);
            else
                player.buyModel.EasyBuy(pack.Type);
        }
    }

    private static string GetAlreadyFullMessage(EASY_BUY_TYPE type) => type switch
    {
        EASY_BUY_TYPE.PVE_VIGOR => Texts.VigorFullForPurchase,
        EASY_BUY_TYPE.PVP_VIGOR => Texts.ArenaTicketsFull,
        _ => Texts.TitanVigorFull,
    };
}
