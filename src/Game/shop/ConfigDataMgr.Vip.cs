namespace VelkGame;

public sealed partial class ConfigDataMgr
{
    private const int NoVipLevel = 9999;

    /// <summary>The first VIP level with a privilege; 9999 when none has it.</summary>
    public int GetVipLvByUnLockFun(EMVipFunType function) =>
        VipPrivilegeConfigs.Value?.Values.FirstOrDefault(row => function switch
        {
            EMVipFunType.DungeonAutoCombatSwitch => row.DungeonAutoCombatSwitch,
            _ => row.DungeonCombatResSwitch,
        } >= 1)?.VipLevel ?? NoVipLevel;
}
