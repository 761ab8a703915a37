using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>The market, where players exchange food and ore up to a daily limit.</summary>
internal static class CityMarketRules
{
    public static void Register(RuleBook rules) => rules.On<SetBuildingMarket, SetBuildingMarketReply>(Exchange);

    private static SetBuildingMarketReply Exchange(GameSession game, SetBuildingMarket request)
    {
        var city = new City(game);
        if (city.Find(EMBuildingType.Market) is not { } market) return new() { result = RESULT.BUILDING_FAIL_STATUS };
        int limit = CityUtil.GetInt(city.FindLevelConfig(market, market.level)!.Efficacy)[0];
        foreach (MarketOrder order in request.orderList)
        {
            var given = (CURRENCY_TYPE)order.consumeId;
            var wanted = (CURRENCY_TYPE)order.demandId;
            if ((given, wanted) is not ((CURRENCY_TYPE.CURRENCY_TYPE_FOOD, CURRENCY_TYPE.CURRENCY_TYPE_ORE)
                    or (CURRENCY_TYPE.CURRENCY_TYPE_ORE, CURRENCY_TYPE.CURRENCY_TYPE_FOOD))
                || order.count < 1 || order.count > limit - market.workCount) return new() { result = RESULT.RESULT_FAIL_PARAM };
            if (order.count > city.GetFreeStorage(wanted)) return new() { result = RESULT.RESOURCE_FAIL_MAX };
            if (!game.Pay(given, CityRules.GetExchangePrice(game.Config, order.count)))
                return new() { result = RESULT.PAY_FAIL_RESOURCE };
            game.Give(wanted, order.count);
            market.workCount += order.count;
            game.Report(PlayerEvent.Traded, order.demandId, order.count);
        }
        return new() { result = RESULT.RESULT_SUCCESS, balance = limit - market.workCount };
    }
}
