using System.Collections;
using System.Globalization;

namespace VelkGame;

/// <summary>
/// The rows of one table by key, in file order. A row is decoded when it is first asked for and then shared by all readers.
/// </summary>
public sealed class DelayDictionary<K, V> : IEnumerable<KeyValuePair<K, V>> where K : notnull where V : class
{
    private readonly Dictionary<string, object?> _baseData;
    private readonly Dictionary<K, V?> _finalData;

    public DelayDictionary(Dictionary<string, object?> rows)
    {
        _baseData = rows;
        _finalData = new Dictionary<K, V?>(rows.Count);
        foreach (string key in rows.Keys) _finalData[GetKey(key)] = null;
    }

    public int Count => _finalData.Count;

    public IReadOnlyCollection<K> Keys => _finalData.Keys;

    /// <summary>Every row that can be decoded, in file order.</summary>
    public IEnumerable<V> Values => this.Select(row => row.Value);

    /// <summary>The row, or null if the table has no such key or the row can't be decoded.</summary>
    public V? this[K key] => TryGetValue(key, out V? value) ? value : null;

    public bool ContainsKey(K key) => _finalData.ContainsKey(key);

    /// <summary>True when the table has the key, even if its row can't be decoded and is null.</summary>
    public bool TryGetValue(K key, out V? value)
    {
        if (!_finalData.TryGetValue(key, out value)) return false;
        if (value == null) _finalData[key] = value = GetValue(string.Create(CultureInfo.InvariantCulture, $"{key}"));
        return true;
    }

    public IEnumerator<KeyValuePair<K, V>> GetEnumerator()
    {
        foreach (string text in _baseData.Keys)
        {
            K key = GetKey(text);
            if (this[key] is { } value) yield return new(key, value);
        }
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private static K GetKey(string text) => (K)Convert.ChangeType(text, typeof(K), CultureInfo.InvariantCulture);

    private V? GetValue(string key)
    {
        if (!_baseData.TryGetValue(key, out object? row)) return null;
        try
        {
            return BJSON.ToObject<V>((byte[])row!);
        }
        catch (Exception e)
        {
            Debug.LogError($"DelayDictionary GetItem {key} Failed:{e}.");
            return null;
        }
    }
}
