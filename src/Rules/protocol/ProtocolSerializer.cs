using System.Collections;
using System.Reflection;

namespace VelkGame;

/// <summary>
/// Turns records into the bytes that travel between the game and its server, and back: the Protocol Buffers wire format.
/// Unknown fields are kept and written back behind the known ones.
/// </summary>
public static class ProtocolSerializer
{
    public static byte[] Write(Record record)
    {
        var to = new WireWriter();
        RecordType.Of(record.GetType()).Write(record, to);
        return to.Written.ToArray();
    }

    /// <summary>
    /// Reads a whole message; if <paramref name="into"/> is given, into that record: single values replace, lists grow.
    /// Throws an <see cref="InvalidDataException"/> if the bytes are no such message.
    /// </summary>
    public static T Read<T>(ReadOnlySpan<byte> bytes, T? into = null) where T : Record, new()
    {
        T record = into ?? new T();
        var from = new WireReader(bytes);
        RecordType.Of(typeof(T)).Read(record, ref from);
        return record;
    }

    /// <summary>A deep copy, unknown fields included.</summary>
    public static T Clone<T>(T record) where T : Record, new() => Read<T>(Write(record));

    /// <summary>
    /// What two kinds of records have in common, by name. Their fields may travel under other numbers, so unknown ones don't go
    /// along.
    /// </summary>
    public static T As<T>(Record record) where T : Record, new()
    {
        var same = new T();
        foreach (PropertyInfo field in typeof(T).GetProperties().Where(field => field.Name != nameof(Record.extensionObject)))
        {
            if (record.GetType().GetProperty(field.Name)?.GetValue(record) is not { } value) continue;
            if (field.CanWrite) field.SetValue(same, value);
            else foreach (object? element in (IList)value) ((IList)field.GetValue(same)!).Add(element);
        }
        return same;
    }
}
