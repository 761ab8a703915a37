/*
 * Answers two requests: one lists how often each pack was bought today, the other buys a pack.
 * Both use the same daily count, keyed by the pack's type, so the list reflects earlier purchases.
 * Payment comes after the other checks, and only a paid purchase raises the count and grants the
 * currency.
 */
using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Sells vigor, arena tickets and Titan vigor. See <see cref="VigorPack"/>.</summary>
internal static class QuickBuyRules
{
    public static void Register(RuleBook rules)
    {
        rules.On<EasyBuyInfo, EasyBuyInfoReply>((game, _) =>
        {
            var reply = new EasyBuyInfoReply { result = RESULT.RESULT_SUCCESS };
            foreach (VigorPack pack in VigorPack.All)
                reply.easyBuyList.Add(new() { type = pack.Type, buyNum = game.GetDailyCount($"{pack.Type}") });
            return reply;
        });
        rules.On<EasyBuy, EasyBuyReply>(BuyVigorPack);
    }

    private static EasyBuyReply BuyVigorPack(GameSession game, EasyBuy request)
    {
        VigorPack? pack = VigorPack.All.FirstOrDefault(kind => kind.Type == request.type);
        if (pack == null) return CreateRefusal(RESULT.RESULT_FAIL_PARAM);

        int cap = pack.Kind.GetCap(game.Config, game.Save.User.level, game.Vip);
        // Only the amount held before the purchase counts: with 99 of 100, a pack of any size
        // passes.
        if (game.Amount(pack.Kind.Currency) >= cap) return CreateRefusal(RESULT.ADD_FAIL_VIGOR_MAX);

        VipPrivilegeConfig? vip = game.Vip;
        string dailyCountKey = $"{pack.Type}";
        int bought = game.GetDailyCount(dailyCountKey);
        // Without a VIP row there's no limit to look up, so this refuses as if it were reached.
        if (vip == null || bought >= pack.GetDailyLimit(vip)) return CreateRefusal(RESULT.FAIL_MAX_BUY);

        // The price depends on today's purchases: after 2, this looks up the row for the 3rd.
        CommonTimeConsumeConfig prices = game.Config.GetTimeConsumeConfigByTimes(bought + 1)!;
        bool isPaid = game.Pay(CityUtil.GetIntInt(pack.GetPrice(prices)));
        if (!isPaid) return CreateRefusal(RESULT.PAY_FAIL_COST);

        game.AddToDailyCount(dailyCountKey);
        game.Give(pack.Kind.Currency, game.Config.GetCoefficient(pack.SizeCoefficient));
        return new() { result = RESULT.RESULT_SUCCESS, type = request.type, buyNum = bought + 1 };
    }

    private static EasyBuyReply CreateRefusal(RESULT result) => new() { result = result };
}
