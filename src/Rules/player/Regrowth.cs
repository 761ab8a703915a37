using Common;

namespace VelkGame;

/// <summary>Points that come back with time, up to a cap: the three kinds of vigor and the skill points.</summary>
public sealed class Regrowth
{
    private const int TopWithoutRow = 99;

    public static readonly Regrowth Vigor = new(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, "PlayerStaminaCD")
    {
        RestoreType = 1, VipTop = vip => vip.PVEStaminaExtraTop,
    };

    public static readonly Regrowth ArenaTickets = new(CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET, "ArenaStaminaCD")
    {
        RestoreType = 2, TopName = "ArenaStaminaTop", VipTop = vip => vip.PVPStaminaExtraTop,
    };

    public static readonly Regrowth TitanVigor = new(CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR, "AllianceBossStaminaCD")
    {
        RestoreType = 3, TopName = "AllianceBossStaminaTop", VipTop = vip => vip.TitanStaminaExtraTop,
    };

    public static readonly Regrowth SkillPoints = new(CURRENCY_TYPE.CURRENCY_TYPE_SKILL_POINTS, "SkillPointsCD")
    {
        TopName = "SkillPointsLimit", VipTop = vip => vip.SkillPointsExtraTop, VipSeconds = vip => vip.SkillPointsCDTimeReduce,
    };

    public static readonly IReadOnlyList<Regrowth> All = [Vigor, ArenaTickets, TitanVigor, SkillPoints];

    private readonly string _secondsName;

    private Regrowth(CURRENCY_TYPE currency, string secondsName)
    {
        Currency = currency;
        _secondsName = secondsName;
    }

    public CURRENCY_TYPE Currency { get; }

    /// <summary>The number of the kind in <see cref="Restore"/>; 0 for skill points, which have messages of their own.</summary>
    public int RestoreType { get; private init; }

    /// <summary>The coefficient with the cap; vigor has one for each player level instead.</summary>
    private string? TopName { get; init; }

    private Func<VipPrivilegeConfig, int> VipTop { get; init; } = _ => 0;
    private Func<VipPrivilegeConfig, int> VipSeconds { get; init; } = _ => 0;

    /// <summary>The amount up to which points come back.</summary>
    public int Top(ConfigDataMgr config, int playerLevel, VipPrivilegeConfig? vip)
    {
        int? top = TopName is null
            ? config.PlayerLevelUpConfigs.Value?[playerLevel]?.StaminaTop
            : config.Coefficient(TopName);
        return top is null ? TopWithoutRow : top.Value + (vip is null ? 0 : VipTop(vip));
    }

    /// <summary>Seconds for one point.</summary>
    public int Seconds(ConfigDataMgr config, VipPrivilegeConfig? vip) =>
        Math.Max(1, config.Coefficient(_secondsName, 600) - (vip is null ? 0 : VipSeconds(vip)));
}
