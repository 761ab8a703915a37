using Common;

namespace VelkGame;

/// <summary>
/// A pack of points that come back, for diamonds. Each purchase of a day costs more, and the VIP level limits their number.
/// </summary>
/// <param name="Size">The coefficient with the points of a pack.</param>
public sealed record VigorPack(
    EASY_BUY_TYPE Type, Regeneration Kind, string Size,
    Func<CommonTimeConsumeConfig, string> Price, Func<VipPrivilegeConfig, int> Most)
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
