namespace VelkGame;

/// <summary>
/// Loads a table from its file on first use. If the file is missing or broken, the table counts as loaded, but has no data.
/// </summary>
public abstract class DataGetterBase(Type content)
{
    /// <summary>The class of a single row. The table has the same name.</summary>
    public Type RowType { get; } = GetRowType(content);

    public string Name => RowType.Name;

    /// <summary>Returns the content of the file "ConfigData/&lt;name&gt;", or null if it doesn't exist.</summary>
    public Func<string, byte[]?> Source { get; set; } = _ => null;

    public bool Ready { get; private set; }

    /// <summary>All rows, decoded. In a nested table, each row is a dictionary.</summary>
    public abstract IEnumerable<object> Content { get; }

    public void Load()
    {
        if (Ready) return;

        string resource = "ConfigData/" + Name;
        byte[]? bytes = Source(resource);
        if (bytes == null)
            Debug.LogError($"{resource} not existed.");
        else
            DecodeOrLogError(bytes, resource);
        Ready = true;
    }

    private void DecodeOrLogError(byte[] bytes, string resource)
    {
        try
        {
            Decode(bytes);
        }
        catch (Exception e)
        {
            Debug.LogError($"BSON Parse {resource} Failed:{e}.");
        }
    }

    protected abstract void Decode(byte[] bytes);

    private static Type GetRowType(Type type) => type.IsGenericType ? GetRowType(type.GetGenericArguments()[^1]) : type;
}

/// <summary>A table that consists of rows with keys. In a nested table, each row is a dictionary.</summary>
public sealed class DictDataGetter<K, V>() : DataGetterBase(typeof(V)) where K : notnull where V : class
{
    private DelayDictionary<K, V>? _datas;

    /// <summary>The rows, loaded on first use; null if the table has no data.</summary>
    public DelayDictionary<K, V>? Value
    {
        get
        {
            Load();
            return _datas;
        }
    }

    public override IEnumerable<object> Content => Value?.Values ?? [];

    protected override void Decode(byte[] bytes) => _datas = new((Dictionary<string, object?>)BJSON.Parse(bytes)!);
}

/// <summary>A table that consists of a single object.</summary>
public sealed class DataGetter<T>() : DataGetterBase(typeof(T)) where T : class
{
    private T? _datas;

    public T? Value
    {
        get
        {
            Load();
            return _datas;
        }
    }

    public override IEnumerable<object> Content => Value is { } value ? [value] : [];

    protected override void Decode(byte[] bytes) => _datas = BJSON.ToObject<T>(bytes);
}
