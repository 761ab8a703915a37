/*
 * Looks up rows of the shared rule tables, such as elements, heroes, soldiers, dungeons and player
 * heads, by their keys. Most methods hand their table, the key and a log message to Find, which
 * logs a miss and returns null, so callers must handle null. The others scan the table through
 * Rows, which yields nothing when the table has no value, and they log nothing.
 */
namespace VelkGame;

public partial class ConfigDataMgr
{
    public CoefficientFunctionConfig? GetCoefficientFunctionConfig4ID(string name) =>
        Find(CoefficientFunctionConfigs, name, $"GetCoefficientFunctionConfig4ID{NotFound}:{name}");

    /// <summary>
    /// "None" is a valid way to say that there is no element, so it gives null without the error
    /// that an unknown ID logs.
    /// </summary>
    public ElementListConfig? GetElementListConfig4ID(string elementId) =>
        elementId == "None" ? null : Find(ElementListConfigs, elementId, "GetElementListConfig" + NotFound);

    /// <summary>How an attack of one element fares against another.</summary>
    public ElementRestrainConfig? GetElementRestrainConfig(int active, int passive) =>
        Find(ElementRestrainConfigs, active, "ElementRestrainConfig" + NotFound)?.GetValueOrDefault(passive);

    public RoleListConfig? GetRoleListConfig4ID(int heroId) => Find(RoleListConfigs, heroId, $"RoleListConfig{NotFound}{heroId}");

    /// <summary>The hero that a fragment belongs to; 0 if none.</summary>
    public int GetRoleId4DebrisId(int fragmentId) =>
        Rows(RoleListConfigs).FirstOrDefault(role => role.FragmentID == fragmentId)?.RoleID ?? 0;

    public SoldierListConfig? GetSoldierListConfig4ID(int soldierId) =>
        Find(SoldierListConfigs, soldierId, $"GetSoldierListConfig4ID{NotFound}{soldierId}");

    public ModelListConfig? GetModelListConfig4ID(int modelId) => Find(ModelListConfigs, modelId, "ModelListConfig" + NotFound);

    public SceneDungeonChessboardConfig? GetSceneDungeonChessboardConfig4ID(int boardId) =>
        Find(SceneDungeonChessboardConfigs, boardId, $"副本关卡棋盘{NotFound}{boardId}");

    public SceneDifficultyLevelConfig? GetSceneDifficultyLevelConfig4ID(int difficultyId) =>
        Find(SceneDifficultyLevelConfigs, difficultyId, $"GetSceneDifficultyLevelConfig4ID{NotFound}:{difficultyId}");

    /// <summary>The monsters of a group, the last of the table first.</summary>
    public List<SceneDungeonMonsterConfig> GetSceneDungeonMonstersConfig4GroupId(int groupId)
    {
        // Built once, at the first call, and then reused, so the monster table must be loaded
        // before that. Grouping keeps the order it reads, so reversing first turns rows A, B, C of
        // one group into C, B, A.
        _monstersByGroup ??= Rows(SceneDungeonMonsterConfigs).Reverse().GroupBy(monster => monster.MonsterGroupID)
            .ToDictionary(group => group.Key, group => group.ToList());
        // A known group returns the cached list itself, so changing it would alter later results;
        // an unknown group gives a new empty list, unlogged.
        return _monstersByGroup.GetValueOrDefault(groupId) ?? [];
    }

    public PlayerHeadConfig? GetPlayerHeadConfig(int headId) => Find(PlayerHeadConfigs, headId, "GetPlayerHeadConfig" + NotFound);

    /// <summary>
    /// Copies the rows into a new list at each call, so a caller may reorder the list, but the rows
    /// in it are shared.
    /// </summary>
    public List<ArenaDanGradingConfig> GetArenaLevelConfigList() => [.. Rows(ArenaDanGradingConfigs)];

    public Dictionary<int, NationalityLanguageSettingConfig>? getLanguageOrNationalByType(int type) =>
        Find(NationalityLanguageSettingConfigs, type, "GetItemListConfig" + NotFound);

    public string GetLanguageSetting(string key) => LocalizationManager.Instance.GetString(key);
}
