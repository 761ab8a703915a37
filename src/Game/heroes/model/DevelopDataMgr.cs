using System.Diagnostics.CodeAnalysis;

namespace VelkGame;

/// <summary>The player's heroes and soldiers, by instance ID.</summary>
public sealed partial class DevelopDataMgr
{
    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    private readonly OrderedDictionary<int, HeroDevelopData> _heroes = [];

    /// <summary>Current number of skill points.</summary>
    public int m_SkillPoint { get; set; }

    /// <summary>Server time at which the next skill point is due.</summary>
    public long m_NextSkillPointTime { get; set; }

    /// <summary>Number of times that the player has bought skill points today.</summary>
    public int m_SkillPointBuyTime { get; set; }

    /// <summary>Number of times that the player has rerolled draugs today.</summary>
    public int DraugRinseTime { get; set; }

    public int m_SkillPointTotal => PlayerContext.Instance.GetCap(Regeneration.SkillPoints);

    /// <summary>How many seconds it takes to regenerate a skill point.</summary>
    public int m_SkillPointCD =>
        Regeneration.SkillPoints.GetSecondsPerPoint(Config, PlayerContext.Instance.vipData.m_CurrLevelConfig);

    /// <summary>Highest quality at which a hero can still inherit from another hero.</summary>
    public int m_ExtendedHeroMaxQuality => Config.GetCoefficient("InheritQualityTop1");

    /// <summary>Highest quality that one hero can inherit from another.</summary>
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
        if (!GetHero(uid, out HeroDevelopData? existing))
        {
            Debug.LogError($"-- develop UpdateHero 未包含该UID的Data : {uid}");
            return false;
        }

        existing.UpdateHero(hero);
        return true;
    }

    /// <summary>Updates a hero, or adds it if it's new. Returns the stored hero.</summary>
    public HeroDevelopData AddOrUpdateHero(Common.Hero hero)
    {
        if (!GetHero(hero.heroId, out HeroDevelopData? existing))
            return AddHeroAsNew(new HeroDevelopData(hero, HeroOwner.Player));

        existing.UpdateHero(hero);
        return existing;
    }

    /// <summary>Adds a hero and marks it as new.</summary>
    public HeroDevelopData AddHeroAsNew(HeroDevelopData hero)
    {
        AddHero(hero.m_Uid, hero);
        UpdateAttributesOfAllHeroes();
        hero.SetIsNew(true);
        return hero;
    }

    /// <summary>Recalculates the attributes of all heroes, for example after a change to their bonds.</summary>
    public void UpdateAttributesOfAllHeroes()
    {
        foreach (HeroDevelopData hero in _heroes.Values) hero.UpdateProp();
    }

    public bool GetHero(int uid, [NotNullWhen(true)] out HeroDevelopData? hero) => _heroes.TryGetValue(uid, out hero);

    public IReadOnlyDictionary<int, HeroDevelopData> GetHeroData() => _heroes;

    public int GetHeroCount() => _heroes.Count;

    public bool HasHero(int roleId) => GetHero4RoleId(roleId, out _);

    public bool GetHero4RoleId(int roleId, [NotNullWhen(true)] out HeroDevelopData? hero)
    {
        hero = GetHeroesByRoleId(roleId).FirstOrDefault();
        return hero != null;
    }

    public HeroDevelopData? GetMostStarHeroByRoleId(int roleId) => GetHeroesByRoleId(roleId).MaxBy(hero => hero.m_Stars);
    public HeroDevelopData? GetMostQualityHeroByRoleId(int roleId) => GetHeroesByRoleId(roleId).MaxBy(hero => hero.m_Quality);
    public HeroDevelopData? GetMostLevelHeroByRoleId(int roleId) => GetHeroesByRoleId(roleId).MaxBy(hero => hero.m_Level);

    public NotOwnedHeroData? GetNotOwnedHero(int roleId) =>
        Config.GetRoleListConfig4ID(roleId) is { } role ? new(role, m_Num: 0, m_TotalNum: 0) : null;

    /// <summary>Returns the heroes that the player doesn't have yet, by role ID.</summary>
    public Dictionary<int, NotOwnedHeroData> GetNotOwnedHeroData()
    {
        var heroes = new Dictionary<int, NotOwnedHeroData>();
        foreach (RoleListConfig role in CollectableRoles.Where(role => !HasHero(role.RoleID)))
        {
            int fragments = PlayerContext.Instance.GetItemNumByConfigID(role.FragmentID);
            int neededFragments = ProgressionRules.GetFragmentsToCompose(Config, role);
            heroes.Add(role.RoleID, new(role, fragments, neededFragments));
        }
        return heroes;
    }

    /// <summary>Returns how many different heroes the player has, and how many there are in the game.</summary>
    public IntInt GetHeroCurrTotal() => new(_heroes.Values.DistinctBy(hero => hero.m_RoleID).Count(), CollectableRoles.Count());

    public bool HasCanComposeHero() => GetNotOwnedHeroData().Values.Any(hero => hero.m_CanCompose);

    public bool NeedShowHeroRedPoint() => NeedsHeroBadge || NeedsSoldierBadge;

    /// <summary>Whether the player can get a new hero or improve one that's in a team.</summary>
    public bool NeedsHeroBadge => HasCanComposeHero() || _heroes.Values.Any(hero => hero.NeedPointState);

    /// <summary>Whether the player can add a star to a soldier that's in a team.</summary>
    public bool NeedsSoldierBadge => _soldiers.Values.Any(soldier => soldier.NeedPointState);

    public void InitHeroFormation()
    {
        foreach (HeroDevelopData hero in _heroes.Values) hero.InitHeroFormationList();
    }

    public List<int> GetHeroFormationList(int uid) => GetTeamNumbers(team => team.heroIsToTeam(uid));

    /// <summary>Returns the player's other heroes. Those with a higher quality than the receiver come first.</summary>
    public List<HeroDevelopData> GetCanExtendHeroList(HeroDevelopData receiver) =>
    [
        .. _heroes.Values
            .Where(hero => hero.m_Uid != receiver.m_Uid)
            .OrderByDescending(hero => hero.m_Quality > receiver.m_Quality)
            .ThenByDescending(hero => hero.m_Rating),
    ];

    /// <summary>Returns a copy of a draug with a different level and experience, for previews.</summary>
    public HeroDraugData? GetCopyDraug(HeroDraugData? draug, int exp, int level) => draug is null ? null : new(draug, exp, level);

    private static IEnumerable<RoleListConfig> CollectableRoles =>
        Config.RoleListConfigs.Value?.Values.Where(role => role.Type == ProgressionRules.CollectableHero) ?? [];

    /// <summary>Returns the numbers of the teams that meet a condition.</summary>
    private static List<int> GetTeamNumbers(Func<FormationData, bool> isMatch) =>
        [.. PlayerContext.Instance.formationModel.GetFormationList().Where(isMatch).Select(team => team.teamId)];

    private IEnumerable<HeroDevelopData> GetHeroesByRoleId(int roleId) => _heroes.Values.Where(hero => hero.m_RoleID == roleId);
}
