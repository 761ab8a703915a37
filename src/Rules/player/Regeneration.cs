using Common;

namespace VelkGame;

/// <summary>A currency that regenerates over time, up to a cap: vigor, arena tickets, Titan vigor and skill points.</summary>
public sealed class Regeneration
{
    private const int DefaultCap = 99, DefaultSecondsPerPoint = 600;

    public static readonly Regeneration Vigor = new(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, "PlayerStaminaCD")
    {
        RestoreType = 1,
        GetVipCapBonus = vip => vip.PVEStaminaExtraTop,
    };

    public static readonly Regeneration ArenaTickets = new(CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET, "ArenaStaminaCD")
    {
        RestoreType = 2,
        CapCoefficient = "ArenaStaminaTop",
        GetVipCapBonus = vip => vip.PVPStaminaExtraTop,
    };

    public static readonly Regeneration TitanVigor = new(CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR, "AllianceBossStaminaCD")
    {
        RestoreType = 3,
        CapCoefficient = "AllianceBossStaminaTop",
        GetVipCapBonus = vip => vip.TitanStaminaExtraTop,
    };

    public static readonly Regeneration SkillPoints = new(CURRENCY_TYPE.CURRENCY_TYPE_SKILL_POINTS, "SkillPointsCD")
    {
        CapCoefficient = "SkillPointsLimit",
        GetVipCapBonus = vip => vip.SkillPointsExtraTop,
        GetVipSecondsReduction = vip => vip.SkillPointsCDTimeReduce,
    };

    public static readonly IReadOnlyList<Regeneration> All = [Vigor, ArenaTickets, TitanVigor, SkillPoints];

    private readonly string _intervalCoefficient;

    private Regeneration(CURRENCY_TYPE currency, string intervalName)
    {
        Currency = currency;
        _intervalCoefficient = intervalName;
    }

    public CURRENCY_TYPE Currency { get; }

    /// <summary>
    /// Number that identifies the currency in <see cref="Restore"/>; 0 for skill points, which have their own messages.
    /// </summary>
    public int RestoreType { get; private init; }

    /// <summary>
    /// Name of the coefficient that contains the cap; null for vigor, because its cap depends on the player level.
    /// </summary>
    private string? CapCoefficient { get; init; }

    private Func<VipPrivilegeConfig, int> GetVipCapBonus { get; init; } = _ => 0;
    private Func<VipPrivilegeConfig, int> GetVipSecondsReduction { get; init; } = _ => 0;

    /// <summary>Returns the amount up to which the currency regenerates.</summary>
    public int GetCap(ConfigDataMgr config, int playerLevel, VipPrivilegeConfig? vip)
    {
        int? cap = CapCoefficient is null
            ? config.PlayerLevelUpConfigs.Value?[playerLevel]?.StaminaTop
            : config.GetCoefficient(CapCoefficient);
        if (cap is null) return DefaultCap;

        int vipBonus = vip is null ? 0 : GetVipCapBonus(vip);
        return cap.Value + vipBonus;
    }

    /// <summary>Returns how many seconds it takes to regenerate a point.</summary>
    public int GetSecondsPerPoint(ConfigDataMgr config, VipPrivilegeConfig? vip)
    {
        int reduction = vip is null ? 0 : GetVipSecondsReduction(vip);
        return Math.Max(1, config.GetCoefficient(_intervalCoefficient, DefaultSecondsPerPoint) - reduction);
    }
}
