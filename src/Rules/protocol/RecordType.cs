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
        Fields =
        [
            .. type.GetProperties()
                .Select(property => (property, attribute: property.GetCustomAttribute<FieldAttribute>()))
                .Where(entry => entry.attribute != null)
                .OrderBy(entry => entry.attribute!.Number)
                .Select(entry => Field.Create(entry.property, entry.attribute!, initial)),
        ];
        _byNumber = new Field?[Fields.Length == 0 ? 0 : Fields[^1].Number + 1];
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
    /// Updates a message with the data up to the reader's end. Single values are replaced, lists are extended, and nested
    /// messages are merged.
    /// </summary>
    public void Read(Record record, ref WireReader from)
    {
        while (from.MoveToNextField() is var number and not 0)
        {
            if (number < _byNumber.Length && _byNumber[number] is { } field) field.Read(record, ref from);
            else (record.extensionObject ??= []).AddRange(from.Skip(number));
        }
    }
}
