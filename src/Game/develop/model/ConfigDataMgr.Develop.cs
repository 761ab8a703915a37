/*
 * Answers look-ups in the development tables, nested dictionaries that are walked one key at a
 * time through the two Row helpers. A key that Row can't find gives a warning and null, so callers
 * must expect null or the fallback that a method puts in its place. Questions about experience and
 * top levels go through a LevelTrack instead. Track builds one from table rows at the first
 * request, and it is then kept in a field and shared by later calls.
 */
using System.Runtime.CompilerServices;

namespace VelkGame;

// The look-ups of the hero, soldier, draug, equipment, relation and attribute tables.
public partial class ConfigDataMgr
{
    /// <summary>
    /// The key needs both numbers, because the same rating has a separate run of levels for each
    /// quality.
    /// </summary>
    private readonly Dictionary<(int Rating, int Quality), LevelTrack> _heroLevels = [];
    private readonly Dictionary<int, LevelTrack> _soldierLevels = [];
    private LevelTrack? _draugLevels;

    /// <summary>The levels of a hero, which start anew with each quality.</summary>
    public LevelTrack HeroLevels(int rating, int quality)
    {
        // An empty track is stored too, so a rating or quality without rows is warned of at the
        // first request and answered silently from then on.
        if (_heroLevels.TryGetValue((rating, quality), out LevelTrack? track)) return track;
        // The inner call picks the table of the rating, the outer one the quality within it.
        // Without the rating, the outer call gets null and adds no second warning.
        Dictionary<int, RoleLevelUpConfig>? rows = Row(Row(RoleLevelUpConfigs, rating, "rating"), quality, "quality");
        return _heroLevels[(rating, quality)] =
            Track(rows?.Values, row => new(row.TotalExp, row.UpExp, row.TotalCurrency, row.UpCurrency));
    }

    public LevelTrack SoldierLevels(int rating)
    {
        // Works as for heroes, but soldiers have no quality, so the rating alone finds the track.
        if (_soldierLevels.TryGetValue(rating, out LevelTrack? track)) return track;
        return _soldierLevels[rating] = Track(
            Row(SoldierLevelUpConfigs, rating, "rating")?.Values,
            row => new(row.TotalExp, row.UpExp, row.TotalCurrency, row.UpCurrency));
    }

    /// <summary>
    /// There is a single track for all draugs, built on first use. The table is read without Row,
    /// so a missing one gives an empty track and no warning. Its currency columns are called gold.
    /// </summary>
    public LevelTrack DraugLevels => _draugLevels ??=
        Track(RoleDraugFrameUpConfigs.Value?.Values, row => new(row.TotalExp, row.UpExp, row.TotalGold, row.UpGold));

    /// <summary>
    /// Three steps down, of which the first that fails decides the warning: if rating 3 and quality
    /// 2 exist but level 99 doesn't, the log names only level 99.
    /// </summary>
    public RoleLevelUpConfig? GetRoleLevelupConfigByRatingQualityLevel(int rating, int quality, int level) =>
        Row(Row(Row(RoleLevelUpConfigs, rating, "rating"), quality, "quality"), level, "level");

    public int GetRoleLevelByRatingQualityExp(int rating, int quality, int exp) => HeroLevels(rating, quality).LevelAt(exp);

    public int GetTopLevelByRatingQuality(int rating, int quality) => HeroLevels(rating, quality).Top;

    public RoleQualityUpConfig? GetRoleQualityUpConfigByRoleIDQuality(int roleId, int quality) =>
        Row(Row(RoleQualityUpConfigs, roleId, "roleId"), quality, "quality");

    /// <summary>
    /// Takes the last key in the order of the dictionary, not the largest, so the rows of a role
    /// must be stored with rising quality. An unknown role gives 0.
    /// </summary>
    public int GetTopQualityByRoleId(int roleId) => Row(RoleQualityUpConfigs, roleId, "roleId")?.Keys.LastOrDefault() ?? 0;

    public RoleStarUpConfig? GetRoleStarUpConfigByRoleIDStar(int roleId, int stars) =>
        Row(Row(RoleStarUpConfigs, roleId, "roleId"), stars, "stars");

    /// <summary>The coins for the next level of a skill; more than anybody has if there is none.</summary>
    public int GetHeroSkillLevelUpCost(int rating, int skillType, int level) =>
        Row(Row(Row(RoleSkillUpConfigs, rating, "rating"), skillType, "skillType"), level, "level")?.UpCurrency ?? int.MaxValue;

    public RoleDraugListConfig? GetDraugConfigByID(int draugId) => Row(RoleDraugListConfigs, draugId, "draugId");

    /// <summary>The icon of any draug, for the reel that turns while a new one is drawn.</summary>
    public string GetRandomDraugIcon()
    {
        List<RoleDraugListConfig> draugs = [.. Rows(RoleDraugListConfigs)];
        // Next returns 0 to Count - 1, so each row is equally likely. The empty table is handled
        // first because index 0 would already be out of range there.
        return draugs.Count == 0 ? "" : draugs[Random.Shared.Next(draugs.Count)].Icon;
    }

    public RoleDraugFrameUpConfig? GetDraugFrameLevelConfigByLevel(int level) => Row(RoleDraugFrameUpConfigs, level, "level");

    /// <summary>
    /// An unknown draug is warned of, but a level without a row quietly gives null, so callers can
    /// ask for a level past the end.
    /// </summary>
    public RoleDraugLevelConfig? GetDraugLevelConfigByIDLevel(int draugId, int level) =>
        Row(RoleDraugLevelConfigs, draugId, "draugId")?.GetValueOrDefault(level);

    public int GetDraugLevelByExp(int exp) => DraugLevels.LevelAt(exp);

    /// <summary>The diamonds for the n-th draug drawn; beyond the table's end, those of its last row.</summary>
    public int GetDraugRinseCostByTimes(int times) => GetTimeConsumeConfigByTimes(times)?.DraugRinseCon ?? int.MaxValue;

    public SoldierListConfig? GetSoldierConfigByID(int soldierId) => Row(SoldierListConfigs, soldierId, "soldierId");

    public SoldierLevelUpConfig? GetSoldierLevelupConfigByRatingLevel(int rating, int level) =>
        Row(Row(SoldierLevelUpConfigs, rating, "rating"), level, "level");

    public int GetSoldierLevelByRatingExp(int rating, int exp) => SoldierLevels(rating).LevelAt(exp);

    public int GetSoldierTopLevelByRating(int rating) => SoldierLevels(rating).Top;

    public SoldierStarUpConfig? GetSoldierStarUpConfigBySoldierIDStar(int soldierId, int stars) =>
        Row(Row(SoldierStarUpConfigs, soldierId, "soldierId"), stars, "stars");

    public EquipListConfig? GetEquipmentConfigByID(int equipmentId) => Row(EquipListConfigs, equipmentId, "equipmentId");

    /// <summary>The recipe of an item; null for one that can't be made.</summary>
    public EquipCompoundConfig? GetEquipmentComposeConfigByID(int itemId) => EquipCompoundConfigs.Value?[itemId];

    /// <summary>Every attribute that a hero has.</summary>
    public IReadOnlyCollection<PanelAttributeShowConfig> GetDevelopPropList() =>
        [.. Row(PanelAttributeShowConfigs, 0, "panel")?.Values.AsEnumerable() ?? []];

    /// <summary>
    /// Panel 0 holds the attributes of heroes and panel 1, read by GetCityPropByID, those of the
    /// city. A type that the panel lacks gives null without a warning.
    /// </summary>
    public PanelAttributeShowConfig? GetDevelopPropByType(int type) =>
        Row(PanelAttributeShowConfigs, 0, "panel")?.GetValueOrDefault(type);

    public PanelAttributeShowConfig? GetCityPropByID(int id) => Row(PanelAttributeShowConfigs, 1, "panel")?.GetValueOrDefault(id);

    public string GetDevelopPropNameByType(int type) => GetLanguageSetting(GetDevelopPropByType(type)?.Name ?? "");

    public RoleRelationListConfig? GetRelationConfigByID(int relationId) => Row(RoleRelationListConfigs, relationId, "relationId");

    /// <summary>
    /// Never null: an unknown relation gives a new, empty dictionary, so callers can loop over the
    /// result at once.
    /// </summary>
    public Dictionary<int, RoleRelationLevelConfig> GetRelationLevelConfigsByID(int relationId) =>
        Row(RoleRelationLevelConfigs, relationId, "relationId") ?? [];

    /// <summary>The player level from which a function can be used.</summary>
    public int GetFunctionUnlockLevel(int functionId) => FunctionUnlockListConfigs.Value?[functionId]?.PlayerLevel ?? 0;

    /// <summary>
    /// The steps keep the order in which the rows are enumerated. The delegate exists because the
    /// row classes share no type and name their columns differently; null rows make an empty track.
    /// </summary>
    private static LevelTrack Track<T>(IEnumerable<T>? rows, Func<T, LevelStep> step) => new([.. (rows ?? []).Select(step)]);

    /// <summary>A row, or an inner table, of a table; a warning names the key that is missing.</summary>
    private static V? Row<K, V>(DictDataGetter<K, V> table, K key, string name, [CallerMemberName] string lookUp = "")
        where K : notnull where V : class
    {
        // A table that has no value and a row that is null end alike, in the warning below.
        if (table.Value?[key] is { } row) return row;
        Debug.LogWarning($"{lookUp} 未找到配置{name} : {key}");
        return null;
    }

    /// <summary>
    /// Serves the inner tables. The compiler fills in lookUp with the method that contains the
    /// call, so in a nested look-up each warning names the public method, not this helper.
    /// </summary>
    private static V? Row<K, V>(Dictionary<K, V>? rows, K key, string name, [CallerMemberName] string lookUp = "")
        where K : notnull where V : class
    {
        // Null means that the step before found nothing and has already logged it.
        if (rows is null) return null;
        if (rows.TryGetValue(key, out V? row)) return row;
        Debug.LogWarning($"{lookUp} 未找到配置{name} : {key}");
        return null;
    }
}
