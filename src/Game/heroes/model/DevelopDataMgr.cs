using System.Diagnostics.CodeAnalysis;

namespace VelkGame;

/// <summary>The heroes and soldiers that the player owns, by the number the server gave each, and questions about them.</summary>
public sealed partial class DevelopDataMgr
{
    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    private readonly OrderedDictionary<int, HeroDevelopData> _heroes = [];

    /// <summary>Skill points that the player has now.</summary>
    public int m_SkillPoint { get; set; }

    /// <summary>When the next skill point comes, on the server's clock.</summary>
    public long m_NextSkillPointTime { get; set; }

    /// <summary>Skill points bought today.</summary>
    public int m_SkillPointBuyTime { get; set; }

    /// <summary>Draugs drawn today.</summary>
    public int DraugRinseTime { get; set; }

    public int m_SkillPointTotal => PlayerContext.Instance.GetCap(Regeneration.SkillPoints);

    /// <summary>Seconds until the next skill point.</summary>
    public int m_SkillPointCD =>
        Regeneration.SkillPoints.GetSecondsPerPoint(Config, PlayerContext.Instance.vipData.m_CurrLevelConfig);

    /// <summary>The quality from which a hero can't receive another's growth any more.</summary>
    public int m_ExtendedHeroMaxQuality => Config.GetCoefficient("InheritQualityTop1");

    /// <summary>The highest quality that a hero can pass on.</summary>
    public int m_MaxHeroQualityExtend => Config.GetCoefficient("InheritQualityTop");

    public int m_ExtendDiamondCost => Config.GetCoefficient("InheritConsume");
    public int m_ExtendItemCost => Config.GetCoefficient("InheritingItemConsume");

    public bool AddHero(int uid, HeroDevelopData hero)
    {
        if (_heroes.TryAdd(uid, hero)) return true;
        Debug.LogError($"-- develop AddHero 包含相同UID的Data : {uid}");
        return false;
    }

    public bool UpdateHero(int uid, Common.Hero hero)
    {
        if (GetHero(uid, out HeroDevelopData? held))
        {
            held.UpdateHero(hero);
            return true;
        }
        Debug.LogError($"-- develop UpdateHero 未包含该UID的Data : {uid}");
        return false;
    }

    /// <summary>The stored record of a hero, brought up to date; a hero that wasn't held is new to the player.</summary>
    public HeroDevelopData AddOrUpdateHero(Common.Hero hero)
    {
        if (GetHero(hero.heroId, out HeroDevelopData? held))
        {
            held.UpdateHero(hero);
            return held;
        }
        return Welcome(new HeroDevelopData(hero, HeroOwner.Player));
    }

    /// <summary>Adds a hero that the player hasn't seen yet.</summary>
    public HeroDevelopData Welcome(HeroDevelopData hero)
    {
        AddHero(hero.m_Uid, hero);
        UpdateHeroProps();
        hero.SetIsNew(true);
        return hero;
    }

    /// <summary>Works the attributes of all heroes out anew, after something changed that isn't their own.</summary>
    public void UpdateHeroProps()
    {
        foreach (HeroDevelopData hero in _heroes.Values) hero.UpdateProp();
    }

    public bool GetHero(int uid, [NotNullWhen(true)] out HeroDevelopData? hero) => _heroes.TryGetValue(uid, out hero);

    public IReadOnlyDictionary<int, HeroDevelopData> GetHeroData() => _heroes;

    public int GetHeroCount() => _heroes.Count;

    public bool HasHero(int roleId) => GetHero4RoleId(roleId, out _);

    public bool GetHero4RoleId(int roleId, [NotNullWhen(true)] out HeroDevelopData? hero)
    {
        hero = OfRole(roleId).FirstOrDefault();
        return hero != null;
    }

    public HeroDevelopData? GetMostStarHeroByRoleId(int roleId) => OfRole(roleId).MaxBy(hero => hero.m_Stars);
    public HeroDevelopData? GetMostQualityHeroByRoleId(int roleId) => OfRole(roleId).MaxBy(hero => hero.m_Quality);
    public HeroDevelopData? GetMostLevelHeroByRoleId(int roleId) => OfRole(roleId).MaxBy(hero => hero.m_Level);

    public NotOwnedHeroData? GetNotOwnedHero(int roleId) =>
        Config.GetRoleListConfig4ID(roleId) is { } role ? new(role, 0, 0) : null;

    /// <summary>The heroes that the player could still collect, by role.</summary>
    public Dictionary<int, NotOwnedHeroData> GetNotOwnedHeroData() =>
        Collectable.Where(role => !HasHero(role.RoleID)).ToDictionary(
            role => role.RoleID,
            role => new NotOwnedHeroData(
                role,
                PlayerContext.Instance.GetItemNumByConfigID(role.FragmentID),
                ProgressionRules.GetFragmentsToCompose(Config, role)));

    /// <summary>How many kinds of heroes the player has, and how many there are.</summary>
    public IntInt GetHeroCurrTotal() => new(_heroes.Values.DistinctBy(hero => hero.m_RoleID).Count(), Collectable.Count());

    public bool HasCanComposeHero() => GetNotOwnedHeroData().Values.Any(hero => hero.m_CanCompose);

    public bool NeedShowHeroRedPoint() =>
        HasCanComposeHero()
        || _heroes.Values.Any(hero => hero.NeedPointState)
        || _soldiers.Values.Any(soldier => soldier.NeedPointState);

    public void InitHeroFormation()
    {
        foreach (HeroDevelopData hero in _heroes.Values) hero.InitHeroFormationList();
    }

    public List<int> GetHeroFormationList(int uid) => Teams(team => team.heroIsToTeam(uid));

    /// <summary>The heroes that could pass their growth on to another: first those of higher quality, then the others.</summary>
    public List<HeroDevelopData> GetCanExtendHeroList(HeroDevelopData receiver) =>
    [
        .. _heroes.Values.Where(hero => hero.m_Uid != receiver.m_Uid)
            .OrderBy(hero => hero.m_Quality <= receiver.m_Quality).ThenByDescending(hero => hero.m_Rating),
    ];

    /// <summary>A draug as it would be with another experience and level, for previews.</summary>
    public HeroDraugData? GetCopyDraug(HeroDraugData? draug, int exp, int level) => draug is null ? null : new(draug, exp, level);

    private static IEnumerable<RoleListConfig> Collectable =>
        Config.RoleListConfigs.Value?.Values.Where(role => role.Type == ProgressionRules.CollectableHero) ?? [];

    /// <summary>The numbers of the teams that have somebody in them.</summary>
    private static List<int> Teams(Func<FormationData, bool> has) =>
        [.. PlayerContext.Instance.formationModel.GetFormationList().Where(has).Select(team => team.teamId)];

    private IEnumerable<HeroDevelopData> OfRole(int roleId) => _heroes.Values.Where(hero => hero.m_RoleID == roleId);
}
