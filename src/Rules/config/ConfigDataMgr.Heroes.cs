namespace VelkGame;

// Lookups in the tables of heroes, soldiers, draugs, equipment, bonds and attributes.
public partial class ConfigDataMgr
{
    private const string TriggeringBuff = "16";

    // Types of attributes. The attribute table uses them as keys.
    private const int FightAttributes = 0, CityAttributes = 1;

    private readonly Dictionary<(int Rating, int Quality), ExpCurve> _heroLevels = [];
    private readonly Dictionary<int, ExpCurve> _soldierLevels = [];
    private ExpCurve? _draugLevels;

    /// <summary>
    /// Returns the experience that a hero needs for each level. Each quality has its own levels, which start from 1.
    /// </summary>
    public ExpCurve GetHeroExpCurve(int rating, int quality)
    {
        if (_heroLevels.TryGetValue((rating, quality), out ExpCurve? levels)) return levels;

        Dictionary<int, RoleLevelUpConfig>? rows = Find(Find(RoleLevelUpConfigs, rating), quality);
        levels = CreateExpCurve(rows?.Values, row => new(row.TotalExp, row.UpExp, row.TotalCurrency, row.UpCurrency));
        _heroLevels[(rating, quality)] = levels;
        return levels;
    }

    public ExpCurve GetSoldierExpCurve(int rating)
    {
        if (_soldierLevels.TryGetValue(rating, out ExpCurve? levels)) return levels;

        Dictionary<int, SoldierLevelUpConfig>? rows = Find(SoldierLevelUpConfigs, rating);
        levels = CreateExpCurve(rows?.Values, row => new(row.TotalExp, row.UpExp, row.TotalCurrency, row.UpCurrency));
        _soldierLevels[rating] = levels;
        return levels;
    }

    public ExpCurve DraugLevels => _draugLevels ??=
        CreateExpCurve(RoleDraugFrameUpConfigs.Value?.Values, row => new(row.TotalExp, row.UpExp, row.TotalGold, row.UpGold));

    public RoleLevelUpConfig? GetRoleLevelupConfigByRatingQualityLevel(int rating, int quality, int level) =>
        Find(Find(Find(RoleLevelUpConfigs, rating), quality), level);

    public int GetRoleLevelByRatingQualityExp(int rating, int quality, int exp) =>
        GetHeroExpCurve(rating, quality).GetLevelForExp(exp);

    public int GetTopLevelByRatingQuality(int rating, int quality) => GetHeroExpCurve(rating, quality).MaxLevel;

    public RoleQualityUpConfig? GetRoleQualityUpConfigByRoleIDQuality(int roleId, int quality) =>
        Find(Find(RoleQualityUpConfigs, roleId), quality);

    public int GetTopQualityByRoleId(int roleId) => Find(RoleQualityUpConfigs, roleId)?.Keys.LastOrDefault() ?? 0;

    public RoleStarUpConfig? GetRoleStarUpConfigByRoleIDStar(int roleId, int stars) =>
        Find(Find(RoleStarUpConfigs, roleId), stars);

    /// <summary>
    /// Returns how many coins a hero's next skill level costs, or the highest possible number if there's no next level.
    /// </summary>
    public int GetHeroSkillLevelUpCost(int rating, int skillType, int level) =>
        Find(Find(Find(RoleSkillUpConfigs, rating), skillType), level)?.UpCurrency ?? int.MaxValue;

    public RoleDraugListConfig? GetDraugConfigByID(int draugId) => Find(RoleDraugListConfigs, draugId);

    /// <summary>Returns the icon of a random draug, for the animation while a new one is drawn.</summary>
    public string GetRandomDraugIcon()
    {
        List<RoleDraugListConfig> draugs = [.. GetRows(RoleDraugListConfigs)];
        return draugs.Count == 0 ? "" : draugs[Random.Shared.Next(draugs.Count)].Icon;
    }

    public RoleDraugFrameUpConfig? GetDraugFrameLevelConfigByLevel(int level) => Find(RoleDraugFrameUpConfigs, level);

    public RoleDraugLevelConfig? GetDraugLevelConfigByIDLevel(int draugId, int level) =>
        Find(RoleDraugLevelConfigs, draugId)?.GetValueOrDefault(level);

    public int GetDraugLevelByExp(int exp) => DraugLevels.GetLevelForExp(exp);

    /// <summary>
    /// Returns how many rinse points the n-th draug of a day costs. If the table has fewer prices, its last one applies.
    /// </summary>
    public int GetDraugRinseCostByTimes(int times) => GetTimeConsumeConfigByTimes(times)?.DraugRinseCon ?? int.MaxValue;

    public SoldierListConfig? GetSoldierConfigByID(int soldierId) => Find(SoldierListConfigs, soldierId);

    public SoldierLevelUpConfig? GetSoldierLevelupConfigByRatingLevel(int rating, int level) =>
        Find(Find(SoldierLevelUpConfigs, rating), level);

    public int GetSoldierLevelByRatingExp(int rating, int exp) => GetSoldierExpCurve(rating).GetLevelForExp(exp);

    public int GetSoldierTopLevelByRating(int rating) => GetSoldierExpCurve(rating).MaxLevel;

    public SoldierStarUpConfig? GetSoldierStarUpConfigBySoldierIDStar(int soldierId, int stars) =>
        Find(Find(SoldierStarUpConfigs, soldierId), stars);

    /// <summary>Returns the effects of a piece of equipment, or null if the item can't be worn.</summary>
    public EquipListConfig? GetEquipmentConfigByID(int equipmentId) => EquipListConfigs.Value?[equipmentId];

    /// <summary>Returns the recipe of an item, or null if it can't be crafted.</summary>
    public EquipCompoundConfig? GetEquipmentComposeConfigByID(int itemId) => EquipCompoundConfigs.Value?[itemId];

    /// <summary>Returns all attributes that heroes can have.</summary>
    public IReadOnlyCollection<PanelAttributeShowConfig> GetDevelopPropList() =>
        [.. Find(PanelAttributeShowConfigs, FightAttributes)?.Values.AsEnumerable() ?? []];

    public PanelAttributeShowConfig? GetDevelopPropByType(int type) =>
        Find(PanelAttributeShowConfigs, FightAttributes)?.GetValueOrDefault(type);

    public PanelAttributeShowConfig? GetCityPropByID(int id) =>
        Find(PanelAttributeShowConfigs, CityAttributes)?.GetValueOrDefault(id);

    public string GetDevelopPropNameByType(int type) => GetLanguageSetting(GetDevelopPropByType(type)?.Name ?? "");

    public RoleRelationListConfig? GetRelationConfigByID(int relationId) => Find(RoleRelationListConfigs, relationId);

    public Dictionary<int, RoleRelationLevelConfig> GetRelationLevelConfigsByID(int relationId) =>
        Find(RoleRelationLevelConfigs, relationId) ?? [];

    /// <summary>Returns the player level that unlocks a feature.</summary>
    public int GetFunctionUnlockLevel(int functionId) => FunctionUnlockListConfigs.Value?[functionId]?.PlayerLevel ?? 0;

    /// <summary>Adds a buff to a list, along with all buffs that it triggers. Each buff is only added once.</summary>
    public List<int> GetTotalBuffID(int buffId, List<int> found)
    {
        if (found.Contains(buffId)) return found;

        NewBuffListConfig? buff = NewBuffListConfigs.Value?[buffId];
        if (buff == null) return found;

        found.Add(buffId);
        // The first part is the buff's type, and the others are its arguments.
        string[] function = buff.Fuction.Split('|');
        if (function[0] != TriggeringBuff) return found;

        string triggeredBuffs = string.Join('|', function.Skip(1));
        foreach (IntInt triggered in CityUtil.GetIntInt(triggeredBuffs)) GetTotalBuffID(triggered.m_Value, found);
        return found;
    }

    private static ExpCurve CreateExpCurve<T>(IEnumerable<T>? rows, Func<T, LevelStep> toStep) =>
        new([.. (rows ?? []).Select(toStep)]);
}
