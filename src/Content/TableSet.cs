using System.Reflection;

namespace VelkGame.Content;

/// <summary>A table row with its keys. Nested tables have several keys, from the outermost to the innermost.</summary>
public sealed record Entry(object Row, object[] Keys)
{
    public override string ToString() => $"{Row.GetType().Name}[{string.Join(", ", Keys)}]";
}

/// <summary>
/// The rows of all tables. The class of a row decides which table it belongs to. Problems are collected instead of thrown, so
/// that one run reports all of them.
/// </summary>
public sealed class TableSet
{
    private readonly Dictionary<string, Table> _tables =
        new ConfigDataMgr(_ => null).Tables.ToDictionary(table => table.Name, table => new Table(GetKeyTypes(table.GetType())));

    public List<string> Problems { get; } = [];

    /// <summary>All rows of all tables, in the order in which they were added to each table.</summary>
    public IEnumerable<Entry> Entries => _tables.Values.SelectMany(table => table.Entries);

    /// <summary>Adds a row to its table. If the row's ID is 0, it's set to the row's number in the table.</summary>
    /// <param name="keys">The keys of the row, from the outermost to the innermost.</param>
    public void Add(object row, params object[] keys)
    {
        var entry = new Entry(row, keys);
        if (!_tables.TryGetValue(row.GetType().Name, out Table? table))
        {
            Problems.Add($"{entry}: there is no table of this name");
            return;
        }

        bool hasValidKeys = keys.Select(key => key.GetType()).SequenceEqual(table.KeyTypes);
        if (!hasValidKeys)
        {
            Problems.Add($"{entry}: the keys must be {string.Join(", ", table.KeyTypes.Select(type => type.Name))}");
            return;
        }

        bool isNew = table.Add(entry);
        if (!isNew) Problems.Add($"{entry}: there is already a row with these keys");
    }

    /// <summary>Returns the rows that have been added to a table so far.</summary>
    public IEnumerable<T> GetRows<T>() => _tables[typeof(T).Name].Entries.Select(entry => (T)entry.Row);

    public IEnumerable<(string Resource, byte[] Content)> GetFiles() =>
        _tables.Select(table => ("ConfigData/" + table.Key, table.Value.Write()));

    /// <summary>
    /// Returns the types of a table's keys, from the outermost to the innermost. Tables that consist of a single object have
    /// none.
    /// </summary>
    private static List<Type> GetKeyTypes(Type table) =>
        table.GetGenericArguments() is [var key, var value] ? [key, .. GetKeyTypes(value)] : [];

    private sealed class Table(List<Type> keyTypes)
    {
        private readonly Dictionary<string, object> _rowsByKey = [];

        public List<Type> KeyTypes => keyTypes;

        public List<Entry> Entries { get; } = [];

        /// <summary>Adds a row. Returns false if there's already one with the same keys.</summary>
        public bool Add(Entry entry)
        {
            Entries.Add(entry);
            PropertyInfo? id = entry.Row.GetType().GetProperty("ID");
            if (id?.GetValue(entry.Row) is 0) id.SetValue(entry.Row, Entries.Count);

            bool isSingleObject = entry.Keys.Length == 0;
            if (isSingleObject) return Entries.Count == 1;

            // Rows with several keys are in nested dictionaries, with one level for each key.
            Dictionary<string, object> level = _rowsByKey;
            foreach (object key in entry.Keys[..^1]) level = GetOrAddLevel(level, $"{key}");
            return level.TryAdd($"{entry.Keys[^1]}", entry.Row);
        }

        /// <summary>
        /// Serializes the table. Each entry of the outermost level is a separate document, so that the game can decode it on its
        /// own.
        /// </summary>
        public byte[] Write()
        {
            bool isSingleObject = keyTypes.Count == 0 && Entries.Count > 0;
            if (isSingleObject) return BJsonWriter.Write(Entries[0].Row);

            Dictionary<string, object> documents =
                _rowsByKey.ToDictionary(row => row.Key, row => (object)BJsonWriter.Write(row.Value));
            return BJsonWriter.Write(documents);
        }

        private static Dictionary<string, object> GetOrAddLevel(Dictionary<string, object> level, string key)
        {
            if (level.TryGetValue(key, out object? existing)) return (Dictionary<string, object>)existing;

            var inner = new Dictionary<string, object>();
            level[key] = inner;
            return inner;
        }
    }
}
