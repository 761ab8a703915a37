/*
 * Handles market requests, in which the player swaps food for ore or ore for food. The outer
 * Exchange carries out the orders one by one; the inner one checks a single order, takes the
 * payment and hands out the goods. The outer method raises the market's workCount after each
 * order, so the next one has a smaller allowance.
 */
using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Exchanges food and ore at the market, up to a daily limit.</summary>
internal static class CityMarketRules
{
    public static void Register(RuleBook rules) => rules.On<SetBuildingMarket, SetBuildingMarketReply>(Exchange);

    private static SetBuildingMarketReply Exchange(GameSession game, SetBuildingMarket request)
    {
        var city = new City(game);
        Building? market = city.Find(EMBuildingType.Market);
        if (market == null) return new() { result = RESULT.BUILDING_FAIL_STATUS };

        // The limit depends on the market's level. With a limit of 1000 and 300 already exchanged,
        // an order of 500 leaves 200, so a second order of 300 is refused.
        int dailyLimit = CityUtil.GetInt(city.FindLevelConfig(market, market.level)!.Efficacy)[0];
        foreach (MarketOrder order in request.orderList)
        {
            // The market's work count is the amount that has been exchanged today. If an order can't be carried out, refusing the
            // request also undoes the previous orders.
            RESULT result = Exchange(game, city, order, maxCount: dailyLimit - market.workCount);
            if (result != RESULT.RESULT_SUCCESS) return new() { result = result };

            market.workCount += order.count;
            game.Report(PlayerEvent.Traded, order.demandId, order.count);
        }
        return new() { result = RESULT.RESULT_SUCCESS, balance = dailyLimit - market.workCount };
    }

    private static RESULT Exchange(GameSession game, City city, MarketOrder order, int maxCount)
    {
        const CURRENCY_TYPE food = CURRENCY_TYPE.CURRENCY_TYPE_FOOD, ore = CURRENCY_TYPE.CURRENCY_TYPE_ORE;
        var given = (CURRENCY_TYPE)order.consumeId;
        var wanted = (CURRENCY_TYPE)order.demandId;
        bool isPossible = (given, wanted) is (food, ore) or (ore, food);
        // A negative count would lower workCount and so raise the allowance, hence the lower
        // bound.
        if (!isPossible || order.count < 1 || order.count > maxCount) return RESULT.RESULT_FAIL_PARAM;
        if (order.count > city.GetFreeStorage(wanted)) return RESULT.RESOURCE_FAIL_MAX;

        // The price depends on the count, not on the direction of the exchange.
        bool isPaid = game.Pay(given, CityRules.GetExchangePrice(game.Config, order.count));
        if (!isPaid) return RESULT.PAY_FAIL_RESOURCE;

        game.Give(wanted, order.count);
        return RESULT.RESULT_SUCCESS;
    }
}
