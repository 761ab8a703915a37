/*
 * Handles fields that hold another message, or a list of messages. RecordType calls Write and Read
 * on each field, and these call the RecordType of the nested type, so messages of any depth are
 * processed recursively. EnterNested narrows the reader to the nested message, and LeaveNested
 * must restore the outer end before the next field is read.
 */
using System.Reflection;

namespace VelkGame;

/// <summary>A field that contains another message.</summary>
public interface IRecordField
{
    string Name { get; }
    int Number { get; }
    Type Type { get; }
    Record? Get(Record owner);
    void Set(Record owner, Record? value);
}

internal sealed class RecordField<R, V>(PropertyInfo property, FieldAttribute attribute, object? initial)
    : Field<R, V?>(property, attribute, initial), IRecordField where R : Record where V : Record, new()
{
    /// <summary>
    /// Looked up on first use instead of in the constructor. Fields are created while a RecordType
    /// is being built, so a message type that contains itself would otherwise recurse without end.
    /// </summary>
    private RecordType? _type;

    Type IRecordField.Type => typeof(V);

    private RecordType ValueType => _type ??= RecordType.Get(typeof(V));

    Record? IRecordField.Get(Record owner) => Get(owner);
    void IRecordField.Set(Record owner, Record? value) => Set(owner, (V?)value);

    public override void Write(Record record, WireWriter to)
    {
        V? value = Get(record);
        // Null is omitted, but an empty message is written as a key and the length 0, so the two
        // remain different after reading.
        if (value == null) return;

        to.WriteKey(Number, WireType.Bytes);
        to.WriteNested(ValueType, value);
    }

    public override void Read(Record record, ref WireReader from)
    {
        // If the field occurs again, its data is merged into the existing message instead of
        // replacing it.
        V value = Get(record) ?? new V();
        int outerEnd = from.EnterNested();
        ValueType.Read(value, ref from);
        from.LeaveNested(outerEnd);
        Set(record, value);
    }
}

internal sealed class RecordListField<R, V>(PropertyInfo property, FieldAttribute attribute, object? initial)
    : Field<R, List<V>>(property, attribute, initial) where R : Record where V : Record, new()
{
    private RecordType? _type;

    private RecordType ElementType => _type ??= RecordType.Get(typeof(V));

    public override void Write(Record record, WireWriter to)
    {
        foreach (V element in Get(record))
        {
            to.WriteKey(Number, WireType.Bytes);
            to.WriteNested(ElementType, element);
        }
    }

    public override void Read(Record record, ref WireReader from)
    {
        // Counted before the element is allocated. The reader keeps one count for all lists,
        // including those in nested messages.
        from.CountElementOrThrow();
        var element = new V();
        int outerEnd = from.EnterNested();
        ElementType.Read(element, ref from);
        from.LeaveNested(outerEnd);
        Get(record).Add(element);
    }
}
