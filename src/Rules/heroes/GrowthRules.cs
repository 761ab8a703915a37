namespace VelkGame;

/// <summary>The rules of growth that the game previews and the server applies.</summary>
public static class GrowthRules
{
    /// <summary>The <see cref="RoleListConfig.Type"/> of heroes that a player can own.</summary>
    public const int CollectableHero = 1;

    /// <summary>The functions that open at a player level, by the ids of their rows.</summary>
    public const int HeroStars = 105, Draugs = 106, SoldierStars = 107, Skills = 108, Inheritance = 109;

    /// <summary>The item that turns into fragments of any hero.</summary>
    public const int UniversalFragment = 1004;

    /// <summary>The item that pays for passing growth on.</summary>
    public const int InheritanceCard = 1009;

    /// <summary>The fragments that make a hero at its first stars.</summary>
    public static int FragmentsToCompose(ConfigDataMgr config, RoleListConfig role) =>
        config.GetRoleStarUpConfigByRoleIDStar(role.RoleID, role.InitialStar)?.TotalFragment ?? int.MaxValue;

    /// <summary>The experience that a soldier gives when another consumes it.</summary>
    public static int SoldierWorth(ConfigDataMgr config, SoldierListConfig soldier, int level, int stars) =>
        (config.GetSoldierLevelupConfigByRatingLevel(soldier.Rating, level)?.FurnishExp ?? 0)
        + (config.GetSoldierStarUpConfigBySoldierIDStar(soldier.SoldierID, stars)?.FurnishExp ?? 0);

    /// <summary>The diamonds for the n-th pack of skill points of a day.</summary>
    public static int SkillPointPrice(ConfigDataMgr config, int time) =>
        CityUtil.GetFirstIntInt(config.GetTimeConsumeConfigByTimes(time)?.SkillPointsBuy).m_Value;
}
