namespace VelkGame.Content;

/// <summary>
/// The rows that the domains write, by table and key. A table takes its name from the row's class. What is wrong with a row is
/// noted, and the rest goes on, so that one run tells everything.
/// </summary>
public sealed class TableSet
{
    private readonly Dictionary<string, Table> _tables =
        new ConfigDataMgr(_ => null).Tables.ToDictionary(table => table.Name, table => new Table(table));

    public List<string> Problems { get; } = [];

    /// <summary>Adds a row under its keys, from the outer to the inner. The row's own ID is its number in the table.</summary>
    public void Add(object row, params object[] keys)
    {
        string name = row.GetType().Name;
        string place = $"{name}[{string.Join(", ", keys)}]";
        if (!_tables.TryGetValue(name, out Table? table))
        {
            Problems.Add($"{place}: there is no table of this name");
            return;
        }
        if (!keys.Select(key => key.GetType()).SequenceEqual(table.KeyTypes))
        {
            Problems.Add($"{place}: the keys must be {string.Join(", ", table.KeyTypes.Select(type => type.Name))}");
            return;
        }
        table.Rows.Add(row);
        if (row.GetType().GetProperty("ID") is { } id && id.GetValue(row) is 0) id.SetValue(row, table.Rows.Count);
        if (!table.Add(row, keys)) Problems.Add($"{place}: there is already a row with these keys");
    }

    /// <summary>What was added to a table so far.</summary>
    public IEnumerable<T> Rows<T>() => _tables[typeof(T).Name].Rows.Cast<T>();

    public IEnumerable<(string Resource, byte[] Content)> Files() =>
        _tables.Select(table => ("ConfigData/" + table.Key, table.Value.Write()));

    private sealed class Table
    {
        private readonly Dictionary<string, object> _rowsByKey = [];

        public Table(DataGetterBase getter)
        {
            var types = new List<Type>();
            for (Type type = getter.GetType(); type.GetGenericArguments() is [var key, var value]; type = value) types.Add(key);
            KeyTypes = types;
        }

        /// <summary>From the outer to the inner; none if the table is one object.</summary>
        public IReadOnlyList<Type> KeyTypes { get; }

        /// <summary>In the order of adding.</summary>
        public List<object> Rows { get; } = [];

        public bool Add(object row, object[] keys)
        {
            if (keys.Length == 0) return Rows.Count == 1;
            Dictionary<string, object> level = _rowsByKey;
            foreach (object key in keys[..^1])
            {
                if (!level.TryGetValue($"{key}", out object? inner)) level[$"{key}"] = inner = new Dictionary<string, object>();
                level = (Dictionary<string, object>)inner;
            }
            return level.TryAdd($"{keys[^1]}", row);
        }

        public byte[] Write() => BJsonWriter.Write(KeyTypes.Count == 0 && Rows.Count > 0
            ? Rows[0]
            : _rowsByKey.ToDictionary(row => row.Key, row => (object)BJsonWriter.Write(row.Value)));
    }
}
