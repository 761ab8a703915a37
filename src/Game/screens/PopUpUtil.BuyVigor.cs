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
        ConfigDataMgr config = ConfigDataMgr.Instance;
        if (VigorPack.All.FirstOrDefault(pack => (int)pack.Kind.Currency == id) is not { } pack)
        {
            Debug.LogError($"There is no pack of currency {id}");
            return;
        }
        if (player.GetCurrencyNumById(id) >= player.GetCap(pack.Kind))
        {
            TipsUtil.OpenTips(pack.Type switch
            {
                EASY_BUY_TYPE.PVE_VIGOR => Texts.VigorFullForPurchase,
                EASY_BUY_TYPE.PVP_VIGOR => Texts.ArenaTicketsFull,
                _ => Texts.TitanVigorFull,
            });
            return;
        }
        int bought = player.buyModel.GetBuyNumByType(pack.Type), most = pack.Most(player.vipData.m_CurrLevelConfig);
        int left = Math.Max(most - bought, 0);
        if (config.GetTimeConsumeConfigByTimes(bought + 1) is not { } costs) return;
        IntInt price = CityUtil.GetFirstIntInt(pack.Price(costs));
        int size = config.GetCoefficient(pack.Size);
        ItemListConfig? item = config.GetItemListConfig(id);
        LocalizationManager texts = LocalizationManager.Instance;

        string title = texts.Format(Texts.Get, texts.GetString(item?.Name ?? ""));
        string question = texts.Format(Texts.AskSpendToGet,
            config.GetItemListConfig(price.m_Key)?.Icon, price.m_Value, item?.Icon, size, left, most);
        Confirm(question, () =>
        {
            if (player.GetCurrencyNumById(price.m_Key) < price.m_Value) OpenPopUp_RechargeTip(false, (int)EMShopTagType.Diamond);
            // The price has changed, because an earlier purchase was completed or a new day has begun.
            else if (player.buyModel.GetBuyNumByType(pack.Type) != bought) OpenPopUp_BuyVigor(id, fromPackage);
            else if (left == 0) TipsUtil.OpenTips(Texts.NoPurchasesLeftToday);
            else player.buyModel.EasyBuy(pack.Type);
        }, title, Texts.Confirm);
    }
}
