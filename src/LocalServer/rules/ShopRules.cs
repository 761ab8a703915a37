using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>Current offers on each tab of the shop.</summary>
    public Dictionary<int, ShopShelf> Shelves { get; set; } = [];
}

public sealed class ShopShelf
{
    /// <summary>Time at which the offers are replaced automatically.</summary>
    public int Until { get; set; }

    /// <summary>Number of times that the player has paid for new offers since the last automatic change.</summary>
    public int Resets { get; set; }
    public List<ShopItemList> Offers { get; set; } = [];
}

/// <summary>
/// Runs the shop. Its offers and prices stay the same until they are replaced, either automatically or when the player pays for
/// new offers.
/// </summary>
internal static class ShopRules
{
    /// <summary>The rate without a discount. Rates are hundredths of a percent of the price: 7500 is 75%.</summary>
    private const int FullPrice = 10000;
    private const int NoLimit = -1;

    public static void Register(RuleBook rules)
    {
        rules.On<GetShopGroupInfo, GetShopGroupInfoReply>((game, request) =>
        {
            ShopShelf? shelf = GetCurrentShopOffers(game, request.groupId);
            if (shelf == null) return new() { result = RESULT.SHOP_FAIL_INFO_UNEXISTED };

            var reply = new GetShopGroupInfoReply { result = RESULT.RESULT_SUCCESS, groupId = request.groupId };
            reply.shopGroupList.Add(CreateShopGroup(game, request.groupId, shelf));
            return reply;
        });
        rules.On<ResetShopGroupInfo, ResetShopGroupInfoReply>(BuyNewShopOffers);
        rules.On<BuyItem, BuyItemReply>(BuyShopOffer);
        // Diamonds can't be bought for real money, so the reply contains no offers.
        rules.On<GetDiamondShopInfo, GetDiamondShopInfoReply>((_, _) => new() { result = RESULT.RESULT_SUCCESS });
    }

    private static ResetShopGroupInfoReply BuyNewShopOffers(GameSession game, ResetShopGroupInfo request)
    {
        // Don't charge the player if there are already new offers for free.
        if (HaveShownOffersExpired(game, request.groupId)) return new() { result = RESULT.SHOP_FAIL_BUYITEM_TIMEOUT };

        ShopShelf? shelf = GetCurrentShopOffers(game, request.groupId);
        if (shelf == null) return new() { result = RESULT.SHOP_FAIL_INFO_UNEXISTED };

        IntInt? price = game.Config.GetRestockPrice((EMShopTagType)request.groupId, shelf.Resets);
        if (price == null) return new() { result = RESULT.RESULT_FAIL_PARAM };

        bool isPaid = game.Pay([price]);
        if (!isPaid) return new() { result = RESULT.PAY_FAIL_COST };

        shelf.Resets++;
        PickNewShopOffers(game, request.groupId, shelf);
        var reply = new ResetShopGroupInfoReply { result = RESULT.RESULT_SUCCESS, groupId = request.groupId };
        reply.shopGroupList.Add(CreateShopGroup(game, request.groupId, shelf));
        return reply;
    }

    private static BuyItemReply BuyShopOffer(GameSession game, BuyItem request)
    {
        ShopInfoConfig? shop = game.Config.ShopInfoConfigs.Value?.Values.FirstOrDefault(row => row.ShopID == request.shopId);
        if (shop == null) return new() { result = RESULT.SHOP_FAIL_BUYITEM_ITEMERROR };

        int tab = shop.Type;
        if (HaveShownOffersExpired(game, tab)) return new() { result = RESULT.SHOP_FAIL_BUYITEM_TIMEOUT };

        ShopItemList? offer = GetCurrentShopOffers(game, tab)?.Offers.Find(other => other.itemSort == request.itemSort);
        if (offer == null) return new() { result = RESULT.SHOP_FAIL_BUYITEM_ITEMERROR };

        bool isLimited = offer.maxBuyNum != NoLimit;
        bool isTooMany = isLimited && request.itemNum > offer.maxBuyNum;
        if (request.itemNum < 1 || isTooMany) return new() { result = RESULT.SHOP_FAIL_BUYITEM_NUM };

        RESULT lockReason = GetOfferLockReason(game, offer);
        if (lockReason != RESULT.RESULT_SUCCESS) return new() { result = lockReason };

        long price = (long)offer.PayNum * request.itemNum;
        long count = (long)offer.itemNum * request.itemNum;
        if (price > int.MaxValue || count > int.MaxValue) return new() { result = RESULT.SHOP_FAIL_BUYITEM_PAY };

        bool isPaid = game.Pay([new IntInt(offer.PayId, (int)price)]);
        if (!isPaid) return new() { result = RESULT.SHOP_FAIL_BUYITEM_PAY };

        if (isLimited) offer.maxBuyNum -= request.itemNum;
        game.Give([new IntInt(offer.itemId, (int)count)]);
        game.Report(PlayerEvent.ItemBought, tab, request.itemNum);
        return new() { result = RESULT.RESULT_SUCCESS };
    }

    /// <summary>Returns the reason why the player can't buy an offer yet, or a success if there's none.</summary>
    private static RESULT GetOfferLockReason(GameSession game, ShopItemList offer)
    {
        int vipLevel = game.Vip?.VipLevel ?? 0;
        int arenaGrade = ArenaRanks.GetGrade(game.Config, game.Save.Arena.Cups).DanGrading;
        return ShopLock.GetLockReason(offer, vipLevel, arenaGrade, GetBuildingLevel);

        int GetBuildingLevel(int type) => game.Save.City.Buildings
            .Where(building => building.buildingId == type)
            .Select(building => building.level)
            .DefaultIfEmpty()
            .Max();
    }

    /// <summary>Returns the current offers on a tab, or null if there's no such tab.</summary>
    private static ShopShelf? GetCurrentShopOffers(GameSession game, int tab)
    {
        ShopInfoConfig? shop = game.Config.ShopInfoConfigs.Value?[tab];
        if (shop == null) return null;

        ShopShelf? shelf = game.Save.Shelves.GetValueOrDefault(tab);
        if (shelf != null && !HasShopShelfExpired(game, tab, shelf)) return shelf;

        // Offers change at fixed times of the day in the server's time zone.
        int localTime = game.Now + GameSession.TimeZone;
        int period = shop.AutoRefreshTime;
        int nextChange = (localTime / period + 1) * period;
        shelf = new ShopShelf { Until = nextChange - GameSession.TimeZone };
        PickNewShopOffers(game, tab, shelf);
        game.Save.Shelves[tab] = shelf;
        return shelf;
    }

    /// <summary>Whether the offers on a tab have expired since the player saw them.</summary>
    private static bool HaveShownOffersExpired(GameSession game, int tab)
    {
        ShopShelf? shownShelf = game.Save.Shelves.GetValueOrDefault(tab);
        return shownShelf != null && HasShopShelfExpired(game, tab, shownShelf);
    }

    /// <summary>
    /// Whether the offers have to be replaced. Offers never last longer than the time between two automatic changes. If they seem
    /// to, the computer's clock was set back, so they count as expired.
    /// </summary>
    private static bool HasShopShelfExpired(GameSession game, int tab, ShopShelf shelf)
    {
        int period = game.Config.ShopInfoConfigs.Value![tab]!.AutoRefreshTime;
        return shelf.Until <= game.Now || shelf.Until > game.Now + period;
    }

    /// <summary>Picks a random item for each slot of a tab.</summary>
    private static void PickNewShopOffers(GameSession game, int tab, ShopShelf shelf)
    {
        shelf.Offers.Clear();
        foreach ((int slot, Dictionary<int, ShopItemConfig> items) in game.Config.ShopItemConfigs.Value![tab]!)
        {
            // Items for higher player levels replace those for lower ones, so only use the highest level that the player has
            // reached.
            List<ShopItemConfig> unlocked = [.. items.Values.Where(row => row.PlayerLevel <= game.Save.User.level)];
            int highestLevel = unlocked.Select(row => row.PlayerLevel).DefaultIfEmpty().Max();
            List<ShopItemConfig> current = unlocked.FindAll(row => row.PlayerLevel == highestLevel);
            ShopItemConfig? picked = game.PickByWeight(current, row => row.Weight);
            if (picked != null) shelf.Offers.Add(CreateShopOffer(game, picked, slot));
        }
    }

    /// <summary>Creates an offer with a random discount.</summary>
    private static ShopItemList CreateShopOffer(GameSession game, ShopItemConfig config, int slot)
    {
        // The table cell contains the possible rates, each with its weight.
        IntInt? discount = game.PickByWeight(CityUtil.GetIntInt(config.Discount), option => option.m_Value);
        int rate = discount?.m_Key ?? FullPrice;
        IntInt item = CityUtil.GetFirstIntInt(config.ItemNum);
        IntInt price = CityUtil.GetFirstIntInt(config.Cost);
        long reducedPrice = (long)price.m_Value * rate / FullPrice;
        return new()
        {
            itemId = item.m_Key,
            itemNum = item.m_Value,
            itemSort = slot,
            cost = config.Cost,
            off = rate,
            maxBuyNum = config.MaxBuyNum,
            PayId = price.m_Key,
            PayNum = (int)reducedPrice,
            vipLevel = config.VipLevel,
            pvpLevel = config.ArenaLevel,
            building = config.BuildingNum,
        };
    }

    private static ShopGroupList CreateShopGroup(GameSession game, int tab, ShopShelf shelf)
    {
        var group = new ShopGroupList
        {
            shopId = game.Config.ShopInfoConfigs.Value![tab]!.ShopID,
            refreshTime = shelf.Until,
            refreshCount = shelf.Resets,
        };
        group.ShopItemList.AddRange(shelf.Offers);
        return group;
    }
}
