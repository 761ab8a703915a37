namespace VelkGame.Content;

/// <summary>A row with its keys, from the outer to the inner.</summary>
public sealed record Entry(object Row, object[] Keys)
{
    public override string ToString() => $"{Row.GetType().Name}[{string.Join(", ", Keys)}]";
}

/// <summary>
/// The rows that the domains write, by table and key. A table takes its name from the row's class. What is wrong with a row is
/// noted, and the rest goes on, so that one run tells everything.
/// </summary>
public sealed class TableSet
{
    private readonly Dictionary<string, Table> _tables =
        new ConfigDataMgr(_ => null).Tables.ToDictionary(table => table.Name, table => new Table(KeyTypes(table.GetType())));

    public List<string> Problems { get; } = [];

    /// <summary>All rows, table by table, in the order of adding.</summary>
    public IEnumerable<Entry> Entries => _tables.Values.SelectMany(table => table.Entries);

    /// <summary>
    /// Adds a row under its keys, from the outer to the inner. A row without an ID gets its number in the table.
    /// </summary>
    public void Add(object row, params object[] keys)
    {
        var entry = new Entry(row, keys);
        if (!_tables.TryGetValue(row.GetType().Name, out Table? table))
            Problems.Add($"{entry}: there is no table of this name");
        else if (!keys.Select(key => key.GetType()).SequenceEqual(table.KeyTypes))
            Problems.Add($"{entry}: the keys must be {string.Join(", ", table.KeyTypes.Select(type => type.Name))}");
        else if (!table.Add(entry))
            Problems.Add($"{entry}: there is already a row with these keys");
    }

    /// <summary>What was added to a table so far.</summary>
    public IEnumerable<T> Rows<T>() => _tables[typeof(T).Name].Entries.Select(entry => (T)entry.Row);

    public IEnumerable<(string Resource, byte[] Content)> Files() =>
        _tables.Select(table => ("ConfigData/" + table.Key, table.Value.Write()));

    /// <summary>The types of a table's keys, from the outer to the inner; none if the table is one object.</summary>
    private static List<Type> KeyTypes(Type table) =>
        table.GetGenericArguments() is [var key, var value] ? [key, .. KeyTypes(value)] : [];

    private sealed class Table(List<Type> keyTypes)
    {
        private readonly Dictionary<string, object> _rowsByKey = [];

        public List<Type> KeyTypes => keyTypes;

        public List<Entry> Entries { get; } = [];

        public bool Add(Entry entry)
        {
            Entries.Add(entry);
            if (entry.Row.GetType().GetProperty("ID") is { } id && id.GetValue(entry.Row) is 0)
                id.SetValue(entry.Row, Entries.Count);
            if (entry.Keys.Length == 0) return Entries.Count == 1;

            Dictionary<string, object> level = _rowsByKey;
            foreach (object key in entry.Keys[..^1])
            {
                if (!level.TryGetValue($"{key}", out object? inner)) level[$"{key}"] = inner = new Dictionary<string, object>();
                level = (Dictionary<string, object>)inner;
            }
            return level.TryAdd($"{entry.Keys[^1]}", entry.Row);
        }

        /// <summary>Each row of the outermost level is a document of its own, so that the game can decode it alone.</summary>
        public byte[] Write() => BJsonWriter.Write(keyTypes.Count == 0 && Entries.Count > 0
            ? Entries[0].Row
            : _rowsByKey.ToDictionary(row => row.Key, row => (object)BJsonWriter.Write(row.Value)));
    }
}
