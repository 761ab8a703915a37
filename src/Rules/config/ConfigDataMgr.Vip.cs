namespace VelkGame;

public sealed partial class ConfigDataMgr
{
    private const int UnavailableVipLevel = 9999;

    public VipPrivilegeConfig? GetVIPLevelConfigByLevel(int level) => Find(VipPrivilegeConfigs, level);

    public int GetVIPTopLevel() => Math.Max((VipPrivilegeConfigs.Value?.Count ?? 0) - 1, 0);

    /// <summary>Returns the VIP level of a player with this many VIP points.</summary>
    public VipPrivilegeConfig? GetVIPLevelConfigByExp(int exp) =>
        VipPrivilegeConfigs.Value?.Values.LastOrDefault(row => row.TotalExp <= exp);

    public VipPrivilegeDescribeConfig? GetVIPDescConfigByIndex(int index) => Find(VipPrivilegeDescribeConfigs, index);

    /// <summary>
    /// Returns the VIP points for logging in on several consecutive days. If the table has fewer days, its last row applies.
    /// </summary>
    public int GetVIPExpByDays(int days)
    {
        IEnumerable<VipExpAwardConfig> rows = VipExpAwardConfigs.Value?.Values ?? [];
        VipExpAwardConfig? row = rows.FirstOrDefault(award => award.Day == days) ?? rows.LastOrDefault();
        return row?.VipExp ?? 0;
    }

    public Dictionary<int, VipExpBuyListConfig> GetVIPExpBuyDic() => VipExpBuyListConfigs.Value?.ToDictionary() ?? [];

    /// <summary>Returns the lowest VIP level that has a privilege, or 9999 if no level has it.</summary>
    public int GetVipLvByUnLockFun(EMVipFunType function)
    {
        VipPrivilegeConfig? level = VipPrivilegeConfigs.Value?.Values.FirstOrDefault(HasPrivilege);
        return level?.VipLevel ?? UnavailableVipLevel;

        bool HasPrivilege(VipPrivilegeConfig row) => function == EMVipFunType.DungeonAutoCombatSwitch
            ? row.DungeonAutoCombatSwitch >= 1
            : row.DungeonCombatResSwitch >= 1;
    }
}
