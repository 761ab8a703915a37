namespace VelkGame;

/// <summary>Costs and unlock conditions of heroes, soldiers and draugs.</summary>
public static class ProgressionRules
{
    /// <summary>Value of <see cref="RoleListConfig.Type"/> for heroes that players can own.</summary>
    public const int CollectableHero = 1;

    /// <summary>IDs of features that are unlocked at a certain player level.</summary>
    public const int HeroStarsFunction = 105, DraugsFunction = 106, SoldierStarsFunction = 107, SkillsFunction = 108,
        InheritanceFunction = 109;

    /// <summary>ID of the item that can be exchanged for fragments of any hero.</summary>
    public const int UniversalFragment = 1004;

    /// <summary>ID of the item that players can use to pay for inheritance.</summary>
    public const int InheritanceCard = 1009;

    /// <summary>Returns the number of fragments needed to get a hero.</summary>
    public static int GetFragmentsToCompose(ConfigDataMgr config, RoleListConfig role) =>
        config.GetRoleStarUpConfigByRoleIDStar(role.RoleID, role.InitialStar)?.TotalFragment ?? int.MaxValue;

    /// <summary>Returns how much experience another soldier gains if this one is used up.</summary>
    public static int GetExpFromSoldier(ConfigDataMgr config, SoldierListConfig soldier, int level, int stars) =>
        (config.GetSoldierLevelupConfigByRatingLevel(soldier.Rating, level)?.FurnishExp ?? 0)
        + (config.GetSoldierStarUpConfigBySoldierIDStar(soldier.SoldierID, stars)?.FurnishExp ?? 0);

    /// <summary>Returns how many diamonds a pack of skill points costs.</summary>
    /// <param name="time">1 for the first purchase of the day, 2 for the second, and so on.</param>
    public static int GetSkillPointPrice(ConfigDataMgr config, int time) =>
        CityUtil.GetFirstIntInt(config.GetTimeConsumeConfigByTimes(time)?.SkillPointsBuy).m_Value;
}
