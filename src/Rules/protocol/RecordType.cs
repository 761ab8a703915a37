using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.InteropServices;

namespace VelkGame;

/// <summary>
/// Reads and writes all messages of one type. The attributes of its properties are only read once, because reflection is slow.
/// </summary>
public sealed class RecordType
{
    private static readonly ConcurrentDictionary<Type, RecordType> Cache = new();

    private readonly Field?[] _byNumber;

    private RecordType(Type type)
    {
        var initial = (Record)Activator.CreateInstance(type)!;
        List<Field> fields = [];
        foreach (PropertyInfo property in type.GetProperties())
        {
            FieldAttribute? attribute = property.GetCustomAttribute<FieldAttribute>();
            if (attribute != null) fields.Add(Field.Create(property, attribute, initial));
        }
        Fields = [.. fields.OrderBy(field => field.Number)];

        int numbers = Fields.Length == 0 ? 0 : Fields[^1].Number + 1;
        _byNumber = new Field?[numbers];
        foreach (Field field in Fields) _byNumber[field.Number] = field;
    }

    /// <summary>All fields, sorted by number.</summary>
    public Field[] Fields { get; }

    public static RecordType Get(Type type) => Cache.GetOrAdd(type, static missing => new RecordType(missing));

    public void Write(Record record, WireWriter to)
    {
        foreach (Field field in Fields) field.Write(record, to);
        if (record.extensionObject is { } unknown) to.WriteRaw(unknown);
    }

    /// <summary>
    /// Updates a message with the remaining data from a reader. Single values are replaced, lists are extended, and nested
    /// messages are merged.
    /// </summary>
    public void Read(Record record, ref WireReader from)
    {
        for (int number = from.MoveToNextField(); number != 0; number = from.MoveToNextField())
        {
            Field? field = number < _byNumber.Length ? _byNumber[number] : null;
            if (field != null)
            {
                field.Read(record, ref from);
            }
            else
            {
                record.extensionObject ??= [];
                record.extensionObject.AddRange(from.Skip(number));
            }
        }
    }
}
