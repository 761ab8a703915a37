using System.Runtime.CompilerServices;

namespace VelkGame;

/// <summary>
/// The rule tables and the look-ups that many features share. Each feature adds its own look-ups in a part beside this one.
/// A missing row is logged and null; returned rows and collections are shared and must not be changed.
/// </summary>
public partial class ConfigDataMgr
{
    private readonly Dictionary<int, string> _itemNames = [];
    private Dictionary<int, List<SceneDungeonMonsterConfig>>? _monstersByGroup;

    public ConfigDataMgr() : this(ResourcesLoader.ReadBytes)
    {
    }

    /// <summary>A store for code that runs beside the game, with the files that <paramref name="source"/> gives.</summary>
    public ConfigDataMgr(Func<string, byte[]?> source)
    {
        Tables = [.. typeof(ConfigDataMgr).GetFields().Select(field => field.GetValue(this)).OfType<DataGetterBase>()];
        foreach (DataGetterBase table in Tables) table.Source = source;
    }

    /// <summary>Every table, in the order of loading.</summary>
    public IReadOnlyList<DataGetterBase> Tables { get; }

    public bool AllDataLoaded { get; internal set; }

    /// <summary>Returns a text in the player's language. Set by the client.</summary>
    public Func<string, string> Localize { get; init; } = key => key;

    public BattleParameter battlePar { get; } = new();

    public IEnumerable<DataGetterBase> GetAllPreLoadConfig() =>
        Tables.Where(table => table != LanguageSettings && table != DataVersion);

    /// <summary>The row of a key, or the inner table of a nested one; a miss is logged in the name of the look-up.</summary>
    private static V? Find<K, V>(DictDataGetter<K, V> table, K key, [CallerMemberName] string lookUp = "")
        where K : notnull where V : class => table.Value?[key] ?? Missing<V>(lookUp, key);

    private static V? Find<K, V>(Dictionary<K, V>? rows, K key, [CallerMemberName] string lookUp = "")
        where K : notnull where V : class => rows == null ? null : rows.GetValueOrDefault(key) ?? Missing<V>(lookUp, key);

    private static V? Missing<V>(string lookUp, object key) where V : class
    {
        Debug.LogError($"{lookUp} Error: 未找到配置,或者对应ID的信息 : {key}");
        return null;
    }

    private static IEnumerable<V> Rows<K, V>(DictDataGetter<K, V> table) where K : notnull where V : class =>
        table.Value?.Values ?? [];
}
