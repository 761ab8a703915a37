using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>The days in a row on which the player was here, and the last of them.</summary>
    public int LoginDays { get; set; }

    public int LastLoginDay { get; set; }

    /// <summary>The VIP level at the start of the day.</summary>
    public int FirstVipLevelToday { get; set; }

    /// <summary>VIP levels whose daily chest was taken today, and those whose paid chest was bought.</summary>
    public HashSet<int> DailyChests { get; set; } = [];

    public HashSet<int> PaidChests { get; set; } = [];
}

/// <summary>VIP points for coming back, and what the player's VIP level stands at.</summary>
internal static class VipRules
{
    private const int Claimed = 1;
    private const int Locked = 2;

    public static void Register(RuleBook rules) => rules.On<SetVipInfo, SetVipInfoReply>(Tell);

    private static SetVipInfoReply Tell(GameSession game, SetVipInfo request)
    {
        int before = Level(game);
        if (game.Save.LastLoginDay != game.Today) StartDay(game, before);
        var reply = new SetVipInfoReply
        {
            result = RESULT.RESULT_SUCCESS,
            vipLevel = Level(game),
            vipExp = game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP),
            loginDay = game.Save.LoginDays,
            isLevelup = Level(game) > before ? 1 : 0,
            todayMinLevel = game.Save.FirstVipLevelToday,
        };
        foreach (int level in game.Save.DailyChests.Union(game.Save.PaidChests))
        {
            reply.vipGift.Add(new VipGift
            {
                vipLevel = level,
                isReward = game.Save.DailyChests.Contains(level) ? Claimed : Locked,
                isBuy = game.Save.PaidChests.Contains(level) ? Claimed : Locked,
            });
        }
        return reply;
    }

    private static void StartDay(GameSession game, int level)
    {
        int away = game.Save.LastLoginDay == 0 ? 0 : game.Today - game.Save.LastLoginDay;
        game.Save.LastLoginDay = game.Today;
        game.Save.LoginDays = away <= 1 ? game.Save.LoginDays + 1 : 1;
        game.Report(Deed.CameBack, away);
        game.Save.FirstVipLevelToday = level;
        game.Save.DailyChests.Clear();
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, game.Config.GetVIPExpByDays(game.Save.LoginDays));
    }

    private static int Level(GameSession game) => game.Vip?.VipLevel ?? 0;
}
