/*
 * Builds Record instances with random content through reflection. Create picks a random share of
 * the properties marked with FieldAttribute, sets writable ones through CreateValue and adds to
 * read-only lists through FillList; CreateValue calls Create again for nested records. All draws
 * come from one seeded Random, so a result depends on the seed and on every call made before.
 */
using System.Collections;
using System.Reflection;

namespace VelkGame.Tests;

/// <summary>Creates messages with random content.</summary>
public sealed class RandomRecords(int seed)
{
    public Random Random { get; } = new(seed);

    public static IEnumerable<Type> AllTypes { get; } =
        [.. typeof(Record).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Record)))];

    public T Create<T>(double density = 0.5) where T : Record => (T)Create(typeof(T), density);

    /// <param name="density">Fraction of the fields that get a value.</param>
    public Record Create(Type type, double density = 0.5)
    {
        var record = (Record)Activator.CreateInstance(type)!;
        foreach (PropertyInfo property in type.GetProperties().Where(property => property.IsDefined(typeof(FieldAttribute))))
        {
            if (Random.NextDouble() > density) continue;

            if (property.CanWrite)
                property.SetValue(record, CreateValue(property.PropertyType));
            else
                FillList((IList)property.GetValue(record)!, property.PropertyType.GetGenericArguments()[0]);
        }
        return record;
    }

    private void FillList(IList list, Type elementType)
    {
        for (int count = Random.Next(4); count > 0; count--) list.Add(CreateValue(elementType));
    }

    private object CreateValue(Type type)
    {
        // Nested records use the default density of 0.5, whatever was passed for the outer one.
        if (type.IsSubclassOf(typeof(Record))) return Create(type);

        // Shifting by 0 to 63 bits varies the magnitude, so small numbers turn up as well as huge
        // ones. The result isn't negative, but casting it to int keeps only the low 32 bits, which
        // can be.
        long number = Random.NextInt64() >> Random.Next(64);
        if (type.IsEnum) return Enum.ToObject(type, (int)number);

        return Type.GetTypeCode(type) switch
        {
            TypeCode.Int32 => (object)(int)number,
            TypeCode.UInt32 => (uint)number,
            TypeCode.Int64 => -number,
            TypeCode.UInt64 => (ulong)number,
            TypeCode.Single => (float)number,
            _ => new string((char)Random.Next(' ', 0x2000), Random.Next(200)),
        };
    }
}
