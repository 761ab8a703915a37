using Common;

namespace VelkGame;

/// <summary>
/// Vigor or tickets that players can buy for diamonds. The price rises after several purchases on the same day, and the VIP level
/// limits the number of purchases.
/// </summary>
/// <param name="SizeCoefficient">Name of the coefficient that contains the amount of vigor or tickets in a pack.</param>
/// <param name="GetPrice">Returns the price from the table row for the next purchase.</param>
/// <param name="GetDailyLimit">
/// Returns the maximum number of purchases a day from the table row of the player's VIP level.
/// </param>
public sealed record VigorPack(
    EASY_BUY_TYPE Type, Regeneration Kind, string SizeCoefficient,
    Func<CommonTimeConsumeConfig, string> GetPrice, Func<VipPrivilegeConfig, int> GetDailyLimit)
{
    public static readonly IReadOnlyList<VigorPack> All =
    [
        new(EASY_BUY_TYPE.PVE_VIGOR, Regeneration.Vigor, "PlayerStaminaBuyPackNum",
            costs => costs.PVEStaminaBuy, vip => vip.PVEStaminaBuyTime),
        new(EASY_BUY_TYPE.PVP_VIGOR, Regeneration.ArenaTickets, "ArenaStaminaBuyPackNum",
            costs => costs.PVPStaminaBuy, vip => vip.PVPStaminaBuyTime),
        new(EASY_BUY_TYPE.ALLIANCE_BOSS_VIGOR, Regeneration.TitanVigor, "AllianceBossStaminaBuyPackNum",
            costs => costs.TitanStaminaBuy, vip => vip.TitanStaminaBuyTime),
    ];
}
