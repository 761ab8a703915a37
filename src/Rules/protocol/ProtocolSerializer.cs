using System.Collections;
using System.Reflection;

namespace VelkGame;

/// <summary>
/// Converts messages to the Protocol Buffers wire format and back. Unknown fields are kept, and written after all others.
/// </summary>
public static class ProtocolSerializer
{
    public static byte[] Write(Record record)
    {
        var to = new WireWriter();
        RecordType.Get(record.GetType()).Write(record, to);
        return to.Written.ToArray();
    }

    /// <summary>Reads a message. Throws an <see cref="InvalidDataException"/> if the data is invalid.</summary>
    /// <param name="into">
    /// An existing message to update, instead of creating a new one. Single values are replaced, and lists are extended.
    /// </param>
    public static T Read<T>(ReadOnlySpan<byte> bytes, T? into = null) where T : Record, new()
    {
        T record = into ?? new T();
        var from = new WireReader(bytes);
        RecordType.Get(typeof(T)).Read(record, ref from);
        return record;
    }

    /// <summary>Returns a deep copy, including unknown fields.</summary>
    public static T Clone<T>(T record) where T : Record, new() => Read<T>(Write(record));

    /// <summary>
    /// Converts a message to a different type by copying all properties that have the same name. Unknown fields are lost, because
    /// their numbers may have another meaning in that type.
    /// </summary>
    public static T ConvertTo<T>(Record record) where T : Record, new()
    {
        var converted = new T();
        foreach (PropertyInfo target in typeof(T).GetProperties())
        {
            if (target.Name == nameof(Record.extensionObject)) continue;

            object? value = record.GetType().GetProperty(target.Name)?.GetValue(record);
            if (value == null) continue;

            if (target.CanWrite)
                target.SetValue(converted, value);
            else
                AddAll(from: (IList)value, to: (IList)target.GetValue(converted)!);
        }
        return converted;
    }

    private static void AddAll(IList from, IList to)
    {
        foreach (object? element in from) to.Add(element);
    }
}
