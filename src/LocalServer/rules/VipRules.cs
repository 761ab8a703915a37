using Client;
using Common;
using Server;
using static Common.CURRENCY_TYPE;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>Number of consecutive days on which the player has logged in.</summary>
    public int LoginDays { get; set; }

    /// <summary>
    /// The last day on which the player logged in, counted like <see cref="GameSession.Today"/>; 0 before the first login.
    /// </summary>
    public int LastLoginDay { get; set; }

    /// <summary>The VIP level at the start of the day.</summary>
    public int FirstVipLevelToday { get; set; }

    /// <summary>VIP levels whose daily chest was claimed today.</summary>
    public HashSet<int> DailyChests { get; set; } = [];

    /// <summary>VIP levels whose chest has been bought.</summary>
    public HashSet<int> PaidChests { get; set; } = [];
}

/// <summary>Handles VIP points and levels, and the chests of each level.</summary>
internal static class VipRules
{
    private const int Claimed = 1;
    private const int Locked = 2;

    public static void Register(RuleBook rules)
    {
        rules.On<SetVipInfo, SetVipInfoReply>(GetVipInfo);
        rules.On<SetVipExp, SetVipExpReply>(GainVipPoints);
        rules.On<GetVipDailyGift, GetVipDailyGiftReply>(ClaimDailyVipChest);
        rules.On<GetVipLevelGift, GetVipLevelGiftReply>(BuyChest);
    }

    /// <summary>
    /// Creates the reply that tells the client about new VIP points. If the player has reached a new VIP level, this is reported
    /// as an event.
    /// </summary>
    public static SetVipExpReply HandleNewVipPoints(GameSession game, int levelBefore)
    {
        int level = GetVipLevel(game);
        bool isNewLevel = level > levelBefore;
        if (isNewLevel) game.Report(PlayerEvent.VipLevelReached, amount: level);
        return new()
        {
            result = RESULT.RESULT_SUCCESS,
            vipLevel = level,
            vipExp = game.Amount(CURRENCY_TYPE_VIP_EXP),
            isLevelup = isNewLevel ? 1 : 0,
            todayMinLevel = game.Save.FirstVipLevelToday,
        };
    }

    /// <summary>Whether the player has reached the highest VIP level, where more points would have no effect.</summary>
    public static bool IsMaxLevel(GameSession game) => game.Vip is { UpExp: 0 };

    private static SetVipInfoReply GetVipInfo(GameSession game, SetVipInfo request)
    {
        int oldLevel = GetVipLevel(game);
        if (game.Save.LastLoginDay != game.Today) HandleFirstLoginOfDay(game, oldLevel);
        // The reply to this request already contains the new points, so don't send them twice.
        game.Envelope.setVipExpReply = null;

        int newLevel = GetVipLevel(game);
        var reply = new SetVipInfoReply
        {
            result = RESULT.RESULT_SUCCESS,
            vipLevel = newLevel,
            vipExp = game.Amount(CURRENCY_TYPE_VIP_EXP),
            loginDay = game.Save.LoginDays,
            isLevelup = newLevel > oldLevel ? 1 : 0,
            todayMinLevel = game.Save.FirstVipLevelToday,
        };
        // Only claimed chests matter here. The client unlocks the others on its own, depending on the VIP level.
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

    /// <summary>Counts a login on a new day, resets the daily chests, and gives VIP points for the login.</summary>
    private static void HandleFirstLoginOfDay(GameSession game, int vipLevel)
    {
        int lastLoginDay = game.Save.LastLoginDay;
        game.Save.LastLoginDay = game.Today;

        bool wasClockSetBack = game.Today < lastLoginDay;
        if (wasClockSetBack) return;

        bool isFirstLogin = lastLoginDay == 0;
        int daysSinceLogin = isFirstLogin ? 0 : game.Today - lastLoginDay;
        bool hasMissedDay = daysSinceLogin > 1;
        game.Save.LoginDays = hasMissedDay ? 1 : game.Save.LoginDays + 1;
        game.Report(PlayerEvent.DailyLogin, daysSinceLogin);

        game.Save.FirstVipLevelToday = vipLevel;
        game.Save.DailyChests.Clear();
        game.Give(CURRENCY_TYPE_VIP_EXP, game.Config.GetVIPExpByDays(game.Save.LoginDays));
    }

    /// <summary>
    /// Uses items to gain VIP points. If the request's count is 0, the player buys one item and uses it at once.
    /// </summary>
    private static SetVipExpReply GainVipPoints(GameSession game, SetVipExp request)
    {
        VipExpBuyListConfig? item = game.Config.GetVIPExpBuyDic().Values.FirstOrDefault(row => row.ItemID == request.configId);
        if (item == null || request.count < 0) return new() { result = RESULT.RESULT_FAIL_PARAM };

        // The player may have sent this before knowing that an earlier request has reached the highest level.
        if (IsMaxLevel(game)) return new() { result = RESULT.UP_FAIL_IVMAX };

        bool isPurchase = request.count == 0;
        if (isPurchase)
        {
            bool isPaid = game.Pay([CityUtil.GetFirstIntInt(item.Consume)]);
            if (!isPaid) return new() { result = RESULT.PAY_FAIL_COST };
        }
        else
        {
            bool areRemoved = game.RemoveItem(request.configId, request.count);
            if (!areRemoved) return new() { result = RESULT.PAY_FAIL_ITEM };
        }

        int count = isPurchase ? 1 : request.count;
        long pointsPerItem = long.Parse(game.Config.GetItemListConfig(request.configId)!.Value);
        long points = Math.Min(count * pointsPerItem, int.MaxValue);
        game.Give(CURRENCY_TYPE_VIP_EXP, (int)points);

        // Whenever the player gets VIP points, this reply is created automatically.
        return game.Envelope.setVipExpReply!;
    }

    /// <summary>
    /// Gives the player the daily chest of a VIP level. This can be the level at the start of the day, or a higher one that the
    /// player has reached since then.
    /// </summary>
    private static GetVipDailyGiftReply ClaimDailyVipChest(GameSession game, GetVipDailyGift request)
    {
        int lowestLevel = Math.Max(game.Save.FirstVipLevelToday, 1);
        bool isAvailable = request.vipLevel >= lowestLevel && request.vipLevel <= GetVipLevel(game);
        if (!isAvailable) return new() { result = RESULT.VIP_FAIL_LEVEL_NO_ENOUGH };

        bool isUnclaimed = game.Save.DailyChests.Add(request.vipLevel);
        if (!isUnclaimed) return new() { result = RESULT.VIP_FAIL_GIFT };

        game.GiveChest(game.Config.GetVIPLevelConfigByLevel(request.vipLevel)!.EverydayBox);
        return new() { result = RESULT.RESULT_SUCCESS };
    }

    private static GetVipLevelGiftReply BuyChest(GameSession game, GetVipLevelGift request)
    {
        if (request.vipLevel < 1 || request.vipLevel > GetVipLevel(game))
            return new() { result = RESULT.VIP_FAIL_LEVEL_NO_ENOUGH };

        bool isBought = game.Save.PaidChests.Contains(request.vipLevel);
        if (isBought) return new() { result = RESULT.VIP_FAIL_GIFT };

        VipPrivilegeConfig config = game.Config.GetVIPLevelConfigByLevel(request.vipLevel)!;
        bool isPaid = game.Pay(CURRENCY_TYPE_DIAMOND, config.PayBoxPrice);
        if (!isPaid) return new() { result = RESULT.PAY_FAIL_COST };

        game.Save.PaidChests.Add(request.vipLevel);
        game.GiveChest(config.PayBox);
        return new() { result = RESULT.RESULT_SUCCESS };
    }

    private static int GetVipLevel(GameSession game) => game.Vip?.VipLevel ?? 0;
}
