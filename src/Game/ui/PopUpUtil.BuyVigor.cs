/*
 * Offers refill packs for three currencies through one confirmation box. Each table row ties a
 * currency to its purchase type, text and config keys, price column and VIP limit; the method
 * picks the row by currency id and works out price and remaining purchases. Nothing is bought
 * until the player confirms, and the callback then decides between a recharge tip, a limit message
 * and the purchase.
 */
using Common;

namespace VelkGame;

public static partial class PopUpUtil
{
    /// <summary>A pack of points that come back, for diamonds.</summary>
    private sealed record VigorPack(
        EASY_BUY_TYPE Type, Regrowth Kind, string Size, string Full,
        Func<CommonTimeConsumeConfig, string> Price, Func<VIPDataMgr, int> Most);

    private static readonly VigorPack[] VigorPacks =
    [
        new(EASY_BUY_TYPE.PVE_VIGOR, Regrowth.Vigor, "PlayerStaminaBuyPackNum", "PrefabText960",
            costs => costs.PVEStaminaBuy, vip => vip.PVEStaminaBuyTime),
        new(EASY_BUY_TYPE.PVP_VIGOR, Regrowth.ArenaTickets, "ArenaStaminaBuyPackNum", "PrefabText961",
            costs => costs.PVPStaminaBuy, vip => vip.PVPStaminaBuyTime),
        new(EASY_BUY_TYPE.ALLIANCE_BOSS_VIGOR, Regrowth.TitanVigor, "AllianceBossStaminaBuyPackNum", "PrefabText962",
            costs => costs.TitanStaminaBuy, vip => vip.TitanStaminaBuyTime),
    ];

    /// <summary>Offers a pack of vigor (3), arena tickets (4) or Titan vigor (15), unless the player is full of it.</summary>
    /// <param name="fromPackage">Has no meaning; callers say where they come from.</param>
    public static void OpenPopUp_BuyVigor(int id, bool fromPackage)
    {
        PlayerContext player = PlayerContext.Instance;
        ConfigDataMgr config = ConfigDataMgr.Instance;
        // First throws if no row has this currency id, so callers may only pass ids from the
        // table.
        VigorPack pack = VigorPacks.First(pack => (int)pack.Kind.Currency == id);
        if (player.GetCurrencyNumById(id) >= player.GetTop(pack.Kind))
        {
            TipsUtil.OpenTips(pack.Full);
            return;
        }
        int bought = player.buyModel.GetBuyNumByType(pack.Type), most = pack.Most(player.vipData);
        // Held at 0 in case more were bought than the limit allows: 5 bought of 3 gives 0, not -2.
        int left = Math.Max(most - bought, 0);
        // The price depends on the purchase count: after 2 purchases, the config for the 3rd is
        // read. Without one, no box opens.
        if (config.GetTimeConsumeConfigByTimes(bought + 1) is not { } costs) return;
        IntInt price = CityUtil.GetFirstIntInt(pack.Price(costs));
        int size = (int)(config.GetCoefficientFunctionConfig4ID(pack.Size)?.Value ?? 0);
        ItemListConfig? item = config.GetItemListConfig(id);
        LocalizationManager texts = LocalizationManager.Instance;

        string title = string.Format(texts.GetString("PrefabText510"), texts.GetString(item?.Name ?? ""));
        string question = string.Format(texts.GetString("PrefabText477"),
            config.GetItemListConfig(price.m_Key)?.Icon, price.m_Value, item?.Icon, size, left, most);
        OpenPopUp(fromPackage, title, question, MessageBoxStyleType.OK_CANCLE, "PrefabText341", () =>
        {
            // The balance is read on confirming, while price and left keep their values from when
            // the box opened. A player who can't pay gets the recharge tip even if no purchases
            // are left.
            if (player.GetCurrencyNumById(price.m_Key) < price.m_Value) OpenPopUp_RechargeTip(false, (int)EMShopTagType.Diamond);
            else if (left == 0) TipsUtil.OpenTips("PrefabText493");
            else player.buyModel.EasyBuy(pack.Type);
        }, "PrefabText2");
    }
}
