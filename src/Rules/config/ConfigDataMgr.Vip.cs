namespace VelkGame;

public sealed partial class ConfigDataMgr
{
    private const int NoVipLevel = 9999;

    public VipPrivilegeConfig? GetVIPLevelConfigByLevel(int level) => Find(VipPrivilegeConfigs, level);

    public int GetVIPTopLevel() => Math.Max((VipPrivilegeConfigs.Value?.Count ?? 0) - 1, 0);

    /// <summary>The level that so many points reach; the top one for all beyond.</summary>
    public VipPrivilegeConfig? GetVIPLevelConfigByExp(int exp) =>
        VipPrivilegeConfigs.Value?.Values.LastOrDefault(row => row.TotalExp <= exp);

    public VipPrivilegeDescribeConfig? GetVIPDescConfigByIndex(int index) => Find(VipPrivilegeDescribeConfigs, index);

    /// <summary>The points for so many days in a row; days beyond the table count as its last one.</summary>
    public int GetVIPExpByDays(int days)
    {
        IEnumerable<VipExpAwardConfig> rows = VipExpAwardConfigs.Value?.Values ?? [];
        return (rows.FirstOrDefault(row => row.Day == days) ?? rows.LastOrDefault())?.VipExp ?? 0;
    }

    public Dictionary<int, VipExpBuyListConfig> GetVIPExpBuyDic() => VipExpBuyListConfigs.Value?.ToDictionary() ?? [];

    /// <summary>The first VIP level with a privilege; 9999 when none has it.</summary>
    public int GetVipLvByUnLockFun(EMVipFunType function) =>
        VipPrivilegeConfigs.Value?.Values.FirstOrDefault(row => function switch
        {
            EMVipFunType.DungeonAutoCombatSwitch => row.DungeonAutoCombatSwitch,
            _ => row.DungeonCombatResSwitch,
        } >= 1)?.VipLevel ?? NoVipLevel;
}
