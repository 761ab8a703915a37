using System.Collections;
using System.Globalization;

namespace VelkGame;

/// <summary>
/// The rows of one table by key, in file order. A row is decoded when it is first asked for and then shared by all readers.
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
            // A number may be written in several ways; the row is the one under its plain form.
            string plain = Convert.ToString(key, CultureInfo.InvariantCulture)!;
            _rows[key] = new Row(plain, rows.GetValueOrDefault(plain));
        }
    }

    public int Count => _rows.Count;

    public IReadOnlyCollection<K> Keys => _rows.Keys;

    /// <summary>Every row that can be decoded, in file order.</summary>
    public IEnumerable<V> Values => this.Select(row => row.Value);

    /// <summary>The row, or null if the table has no such key or the row can't be decoded.</summary>
    public V? this[K key] => TryGetValue(key, out V? value) ? value : null;

    public bool ContainsKey(K key) => _rows.ContainsKey(key);

    /// <summary>True when the table has the key, even if its row can't be decoded and is null.</summary>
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
