using Common;

namespace VelkGame.LocalServer;

public sealed partial class GameSession
{
    /// <summary>The row of the player's VIP level.</summary>
    public VipPrivilegeConfig? Vip => Config.VipPrivilegeConfigs.Value?.Values
        .LastOrDefault(row => row.TotalExp <= Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP));
}
