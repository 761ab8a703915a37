using System.Runtime.CompilerServices;

namespace VelkGame;

/// <summary>
/// The game's tables, with lookups that many features share. Each feature adds its own lookups in another part of this class. If
/// a row is missing, lookups log it and return null. Don't change the rows and collections that they return, because they're
/// shared.
/// </summary>
public partial class ConfigDataMgr
{
    private readonly Dictionary<int, string> _itemNames = [];
    private Dictionary<int, List<SceneDungeonMonsterConfig>>? _monstersByGroup;

    public ConfigDataMgr() : this(ResourcesLoader.ReadBytes)
    {
    }

    /// <summary>Creates tables that get their files from a callback.</summary>
    /// <param name="source">Returns the content of a file, or null if it doesn't exist.</param>
    public ConfigDataMgr(Func<string, byte[]?> source)
    {
        Tables = [.. typeof(ConfigDataMgr).GetFields().Select(field => field.GetValue(this)).OfType<DataGetterBase>()];
        foreach (DataGetterBase table in Tables) table.Source = source;
    }

    /// <summary>All tables, in the order in which they're loaded.</summary>
    public IReadOnlyList<DataGetterBase> Tables { get; }

    public bool AllDataLoaded { get; internal set; }

    /// <summary>Returns a text in the player's language. Set by the client.</summary>
    public Func<string, string> Localize { get; init; } = key => key;

    public BattleParameter battlePar { get; } = new();

    public IEnumerable<DataGetterBase> GetAllPreLoadConfig() =>
        Tables.Where(table => table != LanguageSettings && table != DataVersion);

    /// <summary>
    /// Returns the row for a key, or the inner dictionary of a nested table. If it's missing, this logs the name of the lookup
    /// and returns null.
    /// </summary>
    private static V? Find<K, V>(DictDataGetter<K, V> table, K key, [CallerMemberName] string lookUp = "")
        where K : notnull where V : class => table.Value?[key] ?? LogMissing<V>(lookUp, key);

    private static V? Find<K, V>(Dictionary<K, V>? rows, K key, [CallerMemberName] string lookUp = "")
        where K : notnull where V : class => rows == null ? null : rows.GetValueOrDefault(key) ?? LogMissing<V>(lookUp, key);

    private static V? LogMissing<V>(string lookUp, object key) where V : class
    {
        Debug.LogError($"{lookUp} Error: 未找到配置,或者对应ID的信息 : {key}");
        return null;
    }

    private static IEnumerable<V> GetRows<K, V>(DictDataGetter<K, V> table) where K : notnull where V : class =>
        table.Value?.Values ?? [];
}
