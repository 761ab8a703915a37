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
/// The shop. Offers and prices stay the same until they are replaced, either automatically or when the player pays for it.
/// </summary>
internal static class ShopRules
{
    private const int FullPrice = 10000, NoLimit = -1;

    public static void Register(RuleBook rules)
    {
        rules.On<GetShopGroupInfo, GetShopGroupInfoReply>((game, request) =>
        {
            if (GetShelf(game, request.groupId) is not { } shelf) return new() { result = RESULT.SHOP_FAIL_INFO_UNEXISTED };
            var reply = new GetShopGroupInfoReply { result = RESULT.RESULT_SUCCESS, groupId = request.groupId };
            reply.shopGroupList.Add(CreateGroup(game, request.groupId, shelf));
            return reply;
        });
        rules.On<ResetShopGroupInfo, ResetShopGroupInfoReply>(Reset);
        rules.On<BuyItem, BuyItemReply>(Buy);
        // Diamonds can't be bought for real money.
        rules.On<GetDiamondShopInfo, GetDiamondShopInfoReply>((_, _) => new() { result = RESULT.RESULT_SUCCESS });
    }

    private static ResetShopGroupInfoReply Reset(GameSession game, ResetShopGroupInfo request)
    {
        if (GetShelf(game, request.groupId) is not { } shelf) return new() { result = RESULT.SHOP_FAIL_INFO_UNEXISTED };
        if (game.Config.GetShopResetPrice((EMShopTagType)request.groupId, shelf.Resets) is not { } price)
            return new() { result = RESULT.RESULT_FAIL_PARAM };
        if (!game.Pay([price])) return new() { result = RESULT.PAY_FAIL_COST };
        shelf.Resets++;
        Restock(game, request.groupId, shelf);
        var reply = new ResetShopGroupInfoReply { result = RESULT.RESULT_SUCCESS, groupId = request.groupId };
        reply.shopGroupList.Add(CreateGroup(game, request.groupId, shelf));
        return reply;
    }

    private static BuyItemReply Buy(GameSession game, BuyItem request)
    {
        int tab = game.Config.ShopInfoConfigs.Value?.Values.FirstOrDefault(row => row.ShopID == request.shopId)?.Type ?? NoLimit;
        // The offers have changed since the player saw them.
        if (game.Save.Shelves.TryGetValue(tab, out ShopShelf? seen) && IsExpired(game, tab, seen))
            return new() { result = RESULT.SHOP_FAIL_BUYITEM_TIMEOUT };
        if (GetShelf(game, tab)?.Offers.Find(offer => offer.itemSort == request.itemSort) is not { } offer)
            return new() { result = RESULT.SHOP_FAIL_BUYITEM_ITEMERROR };
        if (request.itemNum < 1 || offer.maxBuyNum != NoLimit && offer.maxBuyNum < request.itemNum)
            return new() { result = RESULT.SHOP_FAIL_BUYITEM_NUM };
        int grade = ArenaRanks.Grade(game.Config, game.Save.Arena.Cups).DanGrading;
        RESULT refusal = ShopLock.GetLockReason(offer, game.Vip?.VipLevel ?? 0, grade, GetBuildingLevel);
        if (refusal != RESULT.RESULT_SUCCESS) return new() { result = refusal };
        long price = (long)offer.PayNum * request.itemNum, count = (long)offer.itemNum * request.itemNum;
        if (price > int.MaxValue || count > int.MaxValue || !game.Pay([new IntInt(offer.PayId, (int)price)]))
            return new() { result = RESULT.SHOP_FAIL_BUYITEM_PAY };

        if (offer.maxBuyNum != NoLimit) offer.maxBuyNum -= request.itemNum;
        game.Give([new IntInt(offer.itemId, (int)count)]);
        game.Report(PlayerEvent.ItemBought, tab, request.itemNum);
        return new() { result = RESULT.RESULT_SUCCESS };

        int GetBuildingLevel(int type) => game.Save.City.Buildings
            .Where(building => building.buildingId == type).Select(building => building.level).DefaultIfEmpty().Max();
    }

    private static ShopShelf? GetShelf(GameSession game, int tab)
    {
        if (game.Config.ShopInfoConfigs.Value?[tab] is not { } info) return null;
        if (game.Save.Shelves.TryGetValue(tab, out ShopShelf? shelf) && !IsExpired(game, tab, shelf)) return shelf;
        int period = info.AutoRefreshTime;
        shelf = new ShopShelf { Until = ((game.Now + GameSession.TimeZone) / period + 1) * period - GameSession.TimeZone };
        Restock(game, tab, shelf);
        return game.Save.Shelves[tab] = shelf;
    }

    /// <summary>
    /// Whether the offers have to be replaced. If that's due too far in the future, the computer's clock was set back.
    /// </summary>
    private static bool IsExpired(GameSession game, int tab, ShopShelf shelf) =>
        shelf.Until <= game.Now || shelf.Until > game.Now + game.Config.ShopInfoConfigs.Value![tab]!.AutoRefreshTime;

    private static void Restock(GameSession game, int tab, ShopShelf shelf)
    {
        shelf.Offers.Clear();
        foreach ((int place, Dictionary<int, ShopItemConfig> goods) in game.Config.ShopItemConfigs.Value![tab]!)
        {
            List<ShopItemConfig> reached = [.. goods.Values.Where(row => row.PlayerLevel <= game.Save.User.level)];
            int level = reached.Select(row => row.PlayerLevel).DefaultIfEmpty().Max();
            if (game.PickByWeight(reached.FindAll(row => row.PlayerLevel == level), row => row.Weight) is not { } drawn) continue;
            int off = game.PickByWeight(CityUtil.GetIntInt(drawn.Discount), rate => rate.m_Value)?.m_Key ?? FullPrice;
            IntInt item = CityUtil.GetFirstIntInt(drawn.ItemNum), price = CityUtil.GetFirstIntInt(drawn.Cost);
            shelf.Offers.Add(new ShopItemList
            {
                itemId = item.m_Key, itemNum = item.m_Value, itemSort = place,
                cost = drawn.Cost, off = off, maxBuyNum = drawn.MaxBuyNum,
                PayId = price.m_Key, PayNum = (int)((long)price.m_Value * off / FullPrice),
                vipLevel = drawn.VipLevel, pvpLevel = drawn.ArenaLevel, building = drawn.BuildingNum,
            });
        }
    }

    private static ShopGroupList CreateGroup(GameSession game, int tab, ShopShelf shelf)
    {
        var group = new ShopGroupList
        {
            shopId = game.Config.ShopInfoConfigs.Value![tab]!.ShopID, refreshTime = shelf.Until, refreshCount = shelf.Resets,
        };
        group.ShopItemList.AddRange(shelf.Offers);
        return group;
    }
}
