/*
 * Maps the properties of a Record class to numbered fields on the wire. Create chooses a generic
 * subclass by the property's type and instantiates it by reflection, with the property's initial
 * value as the default. The subclass turns the getter and setter into typed delegates, so later
 * reads and writes need no reflection calls. Write emits key and value, whereas Read expects the
 * key to be consumed already and takes only the value.
 */
using System.Numerics;
using System.Reflection;

namespace VelkGame;

/// <summary>Reads and writes a field of a <see cref="Record"/>.</summary>
public abstract class Field(PropertyInfo property, FieldAttribute attribute)
{
    public string Name { get; } = property.Name;
    public int Number { get; } = attribute.Number;
    /// <summary>
    /// Any generic type counts as a list, so a nullable number such as int? would be mistaken for
    /// one.
    /// </summary>
    public bool IsList { get; } = property.PropertyType.IsGenericType;

    /// <summary>
    /// Writes the field's key and value. A field with its default value is omitted, unless the field is required.
    /// </summary>
    public abstract void Write(Record record, WireWriter to);

    public abstract void Read(Record record, ref WireReader from);

    public static Field Create(PropertyInfo property, FieldAttribute attribute, Record initial)
    {
        Type fieldType = GetFieldType(property.DeclaringType!, property.PropertyType);
        return (Field)Activator.CreateInstance(fieldType, property, attribute, property.GetValue(initial))!;
    }

    /// <summary>
    /// ZigZag keeps small negative numbers short: -1 becomes 1, 1 becomes 2 and -2 becomes 3.
    /// Without it, -1 becomes 64 set bits.
    /// </summary>
    protected static ulong Encode(long value, bool zigZag) => (ulong)(zigZag ? (value << 1) ^ (value >> 63) : value);

    /// <summary>Returns the class that reads and writes values of a type.</summary>
    private static Type GetFieldType(Type record, Type value)
    {
        // The order matters. Enums and float are value types too, but would break NumberField's
        // integer constraint, and List<int> would otherwise end up as a list of records.
        if (value.IsEnum) return typeof(NumberField<,>).MakeGenericType(record, typeof(int));
        if (value == typeof(string)) return typeof(TextField<>).MakeGenericType(record);
        if (value == typeof(float)) return typeof(FloatField<>).MakeGenericType(record);
        if (value == typeof(List<int>)) return typeof(NumberListField<>).MakeGenericType(record);
        if (value.IsGenericType) return typeof(RecordListField<,>).MakeGenericType(record, value.GetGenericArguments()[0]);
        if (value.IsValueType) return typeof(NumberField<,>).MakeGenericType(record, value);
        return typeof(RecordField<,>).MakeGenericType(record, value);
    }
}

/// <summary>A field with a property of type <typeparamref name="V"/> in the record class <typeparamref name="R"/>.</summary>
internal abstract class Field<R, V>(PropertyInfo property, FieldAttribute attribute, object? initial)
    : Field(property, attribute) where R : Record
{
    private readonly Func<R, V> _get = property.GetMethod!.CreateDelegate<Func<R, V>>();
    /// <summary>
    /// Null for a property without a setter, such as a list; Set must not be called for those.
    /// </summary>
    private readonly Action<R, V>? _set = property.SetMethod?.CreateDelegate<Action<R, V>>();

    protected V Default { get; } = (V)initial!;
    protected bool ZigZag { get; } = attribute.Options.HasFlag(FieldOptions.ZigZag);
    protected bool Required { get; } = attribute.Options.HasFlag(FieldOptions.Required);

    protected V Get(Record record) => _get((R)record);
    protected void Set(Record record, V value) => _set!((R)record, value);
}

internal sealed class NumberField<R, V>(PropertyInfo property, FieldAttribute attribute, object? initial)
    : Field<R, V>(property, attribute, initial) where R : Record where V : struct, IBinaryInteger<V>
{
    public override void Write(Record record, WireWriter to)
    {
        V value = Get(record);
        if (value == Default && !Required) return;

        to.WriteKey(Number, WireType.Varint);
        // Truncating to long keeps the bits of a ulong above long.MaxValue, and the cast in Encode
        // restores the value.
        to.WriteVarint(Encode(long.CreateTruncating(value), ZigZag));
    }

    /// <summary>
    /// Keeps the low bits that fit V: 2^32 + 5 becomes 5 in an int, without an exception. If a
    /// field occurs twice, the last value wins.
    /// </summary>
    public override void Read(Record record, ref WireReader from) => Set(record, V.CreateTruncating(from.ReadInteger(ZigZag)));
}

internal sealed class FloatField<R>(PropertyInfo property, FieldAttribute attribute, object? initial)
    : Field<R, float>(property, attribute, initial) where R : Record
{
    public override void Write(Record record, WireWriter to)
    {
        float value = Get(record);
        // NaN never equals the default, so it's always written.
        if (value == Default && !Required) return;

        to.WriteKey(Number, WireType.Fixed32);
        to.WriteFixed32(BitConverter.SingleToUInt32Bits(value));
    }

    public override void Read(Record record, ref WireReader from) => Set(record, from.ReadFloat());
}

internal sealed class TextField<R>(PropertyInfo property, FieldAttribute attribute, object? initial)
    : Field<R, string?>(property, attribute, initial) where R : Record
{
    public override void Write(Record record, WireWriter to)
    {
        string? value = Get(record);
        // Null has no form on the wire, so it's skipped even for a required field.
        if (value == null || (value == Default && !Required)) return;

        to.WriteKey(Number, WireType.Bytes);
        to.WriteText(value);
    }

    public override void Read(Record record, ref WireReader from) => Set(record, from.ReadText());
}

internal sealed class NumberListField<R>(PropertyInfo property, FieldAttribute attribute, object? initial)
    : Field<R, List<int>>(property, attribute, initial) where R : Record
{
    public override void Write(Record record, WireWriter to)
    {
        // Writes a key for each element, including zeros, and nothing for an empty list. Required
        // has no effect here.
        foreach (int value in Get(record))
        {
            to.WriteKey(Number, WireType.Varint);
            to.WriteVarint(Encode(value, ZigZag));
        }
    }

    public override void Read(Record record, ref WireReader from)
    {
        // Adds to the record's existing list, so elements spread over several fields accumulate.
        List<int> list = Get(record);
        // Either all elements are packed into one field, or each element has its own.
        bool isPacked = from.Type == WireType.Bytes;
        if (!isPacked)
        {
            ReadElement(list, ref from);
            return;
        }

        // Limits reading to the packed bytes; the saved end must be restored afterwards, or the
        // fields that follow couldn't be read.
        int outerEnd = from.EnterNested();
        while (from.MoveToNextPacked()) ReadElement(list, ref from);
        from.LeaveNested(outerEnd);
    }

    private void ReadElement(List<int> list, ref WireReader from)
    {
        // Comes before Add, so an element that makes it throw is never stored.
        from.CountElementOrThrow();
        list.Add((int)from.ReadInteger(ZigZag));
    }
}
