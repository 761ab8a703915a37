namespace VelkGame;

/// <summary>The rules of growth that the game previews and the server applies.</summary>
public static class ProgressionRules
{
    /// <summary>The <see cref="RoleListConfig.Type"/> of heroes that a player can own.</summary>
    public const int CollectableHero = 1;

    /// <summary>The functions that open at a player level, by the ids of their rows.</summary>
    public const int HeroStarsFunction = 105, DraugsFunction = 106, SoldierStarsFunction = 107, SkillsFunction = 108,
        InheritanceFunction = 109;

    /// <summary>The item that turns into fragments of any hero.</summary>
    public const int UniversalFragment = 1004;

    /// <summary>The item that pays for passing growth on.</summary>
    public const int InheritanceCard = 1009;

    /// <summary>The fragments that make a hero at its first stars.</summary>
    public static int GetFragmentsToCompose(ConfigDataMgr config, RoleListConfig role) =>
        config.GetRoleStarUpConfigByRoleIDStar(role.RoleID, role.InitialStar)?.TotalFragment ?? int.MaxValue;

    /// <summary>The experience that a soldier gives when another consumes it.</summary>
    public static int GetExpFromSoldier(ConfigDataMgr config, SoldierListConfig soldier, int level, int stars) =>
        (config.GetSoldierLevelupConfigByRatingLevel(soldier.Rating, level)?.FurnishExp ?? 0)
        + (config.GetSoldierStarUpConfigBySoldierIDStar(soldier.SoldierID, stars)?.FurnishExp ?? 0);

    /// <summary>The diamonds for the n-th pack of skill points of a day.</summary>
    public static int GetSkillPointPrice(ConfigDataMgr config, int time) =>
        CityUtil.GetFirstIntInt(config.GetTimeConsumeConfigByTimes(time)?.SkillPointsBuy).m_Value;
}
