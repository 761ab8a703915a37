using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Packs of vigor for diamonds. Each purchase of a day costs more, and the VIP level limits their number.</summary>
internal static class QuickBuyRules
{
    private sealed record Pack(
        EASY_BUY_TYPE Type, Regrowth Vigor, string Size,
        Func<CommonTimeConsumeConfig, string> Price, Func<VipPrivilegeConfig, int> Limit);

    private static readonly Pack[] Packs =
    [
        new(EASY_BUY_TYPE.PVE_VIGOR, Regrowth.Vigor, "PlayerStaminaBuyPackNum",
            costs => costs.PVEStaminaBuy, vip => vip.PVEStaminaBuyTime),
        new(EASY_BUY_TYPE.PVP_VIGOR, Regrowth.ArenaTickets, "ArenaStaminaBuyPackNum",
            costs => costs.PVPStaminaBuy, vip => vip.PVPStaminaBuyTime),
        new(EASY_BUY_TYPE.ALLIANCE_BOSS_VIGOR, Regrowth.TitanVigor, "AllianceBossStaminaBuyPackNum",
            costs => costs.TitanStaminaBuy, vip => vip.TitanStaminaBuyTime),
    ];

    public static void Register(RuleBook rules)
    {
        rules.On<EasyBuyInfo, EasyBuyInfoReply>((game, _) =>
        {
            var reply = new EasyBuyInfoReply { result = RESULT.RESULT_SUCCESS };
            foreach (Pack pack in Packs) reply.easyBuyList.Add(new() { type = pack.Type, buyNum = game.DoneToday($"{pack.Type}") });
            return reply;
        });
        rules.On<EasyBuy, EasyBuyReply>(Buy);
    }

    private static EasyBuyReply Buy(GameSession game, EasyBuy request)
    {
        if (Array.Find(Packs, pack => pack.Type == request.type) is not { } pack) return Refuse(RESULT.RESULT_FAIL_PARAM);
        int top = pack.Vigor.Top(game.Config, game.Save.User.level, game.Vip);
        if (game.Amount(pack.Vigor.Currency) >= top) return Refuse(RESULT.ADD_FAIL_VIGOR_MAX);
        int bought = game.DoneToday($"{pack.Type}");
        if (game.Vip is not { } vip || bought >= pack.Limit(vip)) return Refuse(RESULT.FAIL_MAX_BUY);
        CommonTimeConsumeConfig costs = game.Config.GetTimeConsumeConfigByTimes(bought + 1)!;
        if (!game.Pay(CityUtil.GetIntInt(pack.Price(costs)))) return Refuse(RESULT.PAY_FAIL_COST);

        game.NoteToday($"{pack.Type}");
        game.Give(pack.Vigor.Currency, (int)game.Config.GetCoefficientFunctionConfig4ID(pack.Size)!.Value);
        return new() { result = RESULT.RESULT_SUCCESS, type = request.type, buyNum = bought + 1 };
    }

    private static EasyBuyReply Refuse(RESULT result) => new() { result = result };
}
