/*
 * Looks up rows of tables that several features use, such as coefficients, elements, heroes and
 * monsters. Lookups by a table's key go through Find, which loads the table on first use, and logs
 * an error and returns null if the key is missing. Monster groups come from an index that the
 * first request builds and later ones reuse.
 */
namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>
    /// A missing name is logged even if GetCoefficient then uses its fallback.
    /// </summary>
    public CoefficientFunctionConfig? GetCoefficientFunctionConfig4ID(string name) => Find(CoefficientFunctionConfigs, name);

    /// <summary>Returns a coefficient, rounded to an integer.</summary>
    public int GetCoefficient(string name, int fallback = 0) =>
        (int)MathF.Round(GetCoefficientFunctionConfig4ID(name)?.Value ?? fallback);

    /// <summary>
    /// "None" stands for no element, so it returns null without the error that Find logs for
    /// unknown IDs.
    /// </summary>
    public ElementListConfig? GetElementListConfig4ID(string elementId) =>
        elementId == "None" ? null : Find(ElementListConfigs, elementId);

    /// <summary>Returns how effective attacks of one element are against another.</summary>
    public ElementRestrainConfig? GetElementRestrainConfig(int active, int passive) =>
        Find(ElementRestrainConfigs, active)?.GetValueOrDefault(passive);

    public RoleListConfig? GetRoleListConfig4ID(int heroId) => Find(RoleListConfigs, heroId);

    /// <summary>Returns the hero that a fragment belongs to, or 0 if there's none.</summary>
    public int GetRoleId4DebrisId(int fragmentId) =>
        GetRows(RoleListConfigs).FirstOrDefault(role => role.FragmentID == fragmentId)?.RoleID ?? 0;

    public SoldierListConfig? GetSoldierListConfig4ID(int soldierId) => Find(SoldierListConfigs, soldierId);

    public ModelListConfig? GetModelListConfig4ID(int modelId) => Find(ModelListConfigs, modelId);

    public SceneDungeonChessboardConfig? GetSceneDungeonChessboardConfig4ID(int boardId) =>
        Find(SceneDungeonChessboardConfigs, boardId);

    public SceneDifficultyLevelConfig? GetSceneDifficultyLevelConfig4ID(int difficultyId) =>
        Find(SceneDifficultyLevelConfigs, difficultyId);

    /// <summary>Returns a group's monsters, in the reverse order of the table.</summary>
    public List<SceneDungeonMonsterConfig> GetSceneDungeonMonstersConfig4GroupId(int groupId)
    {
        // Reversing before grouping also reverses each group: rows A, B, C of one group become C,
        // B, A.
        _monstersByGroup ??= GetRows(SceneDungeonMonsterConfigs).Reverse().GroupBy(monster => monster.MonsterGroupID)
            .ToDictionary(group => group.Key, group => group.ToList());
        // A known group returns the cached list itself, so changing it would affect later calls.
        return _monstersByGroup.GetValueOrDefault(groupId) ?? [];
    }

    public PlayerHeadConfig? GetPlayerHeadConfig(int headId) => Find(PlayerHeadConfigs, headId);

    public List<ArenaDanGradingConfig> GetArenaLevelConfigList() => [.. GetRows(ArenaDanGradingConfigs)];

    /// <summary>
    /// Returns the table's own inner dictionary, not a copy.
    /// </summary>
    public Dictionary<int, NationalityLanguageSettingConfig>? getLanguageOrNationalByType(int type) =>
        Find(NationalityLanguageSettingConfigs, type);

    public string GetLanguageSetting(string key) => Localize(key);
}
