using System.Collections;
using System.Globalization;

namespace VelkGame;

/// <summary>
/// A table's rows by key, in the same order as in the file. Each row is decoded when it's first used, and then shared.
/// </summary>
public sealed class DelayDictionary<K, V> : IEnumerable<KeyValuePair<K, V>> where K : notnull where V : class
{
    private readonly Dictionary<K, Row> _rows;

    public DelayDictionary(Dictionary<string, object?> rows)
    {
        _rows = new Dictionary<K, Row>(rows.Count);
        foreach (string text in rows.Keys)
        {
            K key = GetKey(text);
            // The file may contain the same number in several forms, such as "8" and "08". Only the row with the normal form,
            // "8", counts.
            string normalForm = Convert.ToString(key, CultureInfo.InvariantCulture)!;
            _rows[key] = new Row(normalForm, rows.GetValueOrDefault(normalForm));
        }
    }

    public int Count => _rows.Count;

    public IReadOnlyCollection<K> Keys => _rows.Keys;

    /// <summary>All rows that can be decoded, in the same order as in the file.</summary>
    public IEnumerable<V> Values => this.Select(row => row.Value);

    /// <summary>The row for a key, or null if it's missing or can't be decoded.</summary>
    public V? this[K key] => TryGetValue(key, out V? value) ? value : null;

    public bool ContainsKey(K key) => _rows.ContainsKey(key);

    /// <summary>Returns whether the table contains a key. If its row can't be decoded, the row is null.</summary>
    public bool TryGetValue(K key, out V? value)
    {
        bool exists = _rows.TryGetValue(key, out Row? row);
        value = row?.Value;
        return exists;
    }

    public IEnumerator<KeyValuePair<K, V>> GetEnumerator()
    {
        foreach ((K key, Row row) in _rows)
            if (row.Value is { } value) yield return new(key, value);
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private static K GetKey(string text) => (K)Convert.ChangeType(text, typeof(K), CultureInfo.InvariantCulture);

    private sealed class Row(string key, object? content)
    {
        public V? Value => field ??= Decode();

        private V? Decode()
        {
            if (content == null) return null;
            try
            {
                return BJSON.ToObject<V>((byte[])content);
            }
            catch (Exception e)
            {
                Debug.LogError($"DelayDictionary GetItem {key} Failed:{e}.");
                return null;
            }
        }
    }
}
