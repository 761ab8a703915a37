using System.Collections;
using VelkGame.Engine;

namespace VelkGame;

/// <summary>
/// The rule tables and the look-ups that many features share. A feature adds its own look-ups in its own folder.
/// A missing row is logged and null; returned rows and collections are shared and must not be changed.
/// </summary>
public partial class ConfigDataMgr : Singleton<ConfigDataMgr>
{
    private const string NotFound = " Error: 未找到配置,或者对应ID的信息";

    private readonly Dictionary<int, string> _itemNames = [];
    private Dictionary<int, List<SceneDungeonMonsterConfig>>? _monstersByGroup;

    public ConfigDataMgr() : this(ResourcesLoader.ReadBytes)
    {
    }

    /// <summary>A store of its own, for code that runs beside the game, with the files that <paramref name="source"/> gives.</summary>
    public ConfigDataMgr(Func<string, byte[]?> source)
    {
        Tables = [.. typeof(ConfigDataMgr).GetFields().Select(field => field.GetValue(this)).OfType<DataGetterBase>()];
        foreach (DataGetterBase table in Tables) table.Source = source;
    }

    /// <summary>Every table, in the order of loading.</summary>
    public IReadOnlyList<DataGetterBase> Tables { get; }

    public bool AllDataLoaded { get; private set; }

    public BattleParameter battlePar { get; } = new();

    public IEnumerable<DataGetterBase> GetAllPreLoadConfig() => Tables.Where(table => table != LanguageSettings && table != DataVersion);

    /// <summary>Loads the tables, a few in each frame, and tells the loading screen how far it is.</summary>
    public IEnumerator PreloadGameData(Action<int, string>? onProgress)
    {
        yield return new WaitForEndOfFrame();
        onProgress?.Invoke(6, "LoadConfigData");
        foreach (DataGetterBase table in GetAllPreLoadConfig()) table.Load();
        InitBattleParameter();
        AllDataLoaded = true;
        Debug.Log("DataManager > PreloadGameData() End");
    }

    /// <summary>The row of a key; a miss is logged with <paramref name="message"/> and null.</summary>
    private static V? Find<K, V>(DictDataGetter<K, V> table, K key, string message) where K : notnull where V : class
    {
        if (table.Value is { } rows && rows.TryGetValue(key, out V? row)) return row;
        Debug.LogError(message);
        return null;
    }

    private static IEnumerable<V> Rows<K, V>(DictDataGetter<K, V> table) where K : notnull where V : class => table.Value?.Values ?? [];
}
