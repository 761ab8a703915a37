/*
 * Turns binary JSON into typed objects in two passes. BJsonParser first builds a tree of
 * dictionaries, lists and plain values, then Convert walks the tree and recursively fits each node
 * to the type that the target declares. ToInstance matches members to properties by name through a
 * reflection cache that all calls share.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;

namespace VelkGame;

/// <summary>Decodes binary JSON to generic values, or to objects with properties of the same names, regardless of case.</summary>
public static class BJSON
{
    /// <summary>
    /// Reflection runs once per type in the normal case. Threads that race for a new type may both
    /// build the map, but one result is kept, and the maps are only read afterwards.
    /// </summary>
    private static readonly ConcurrentDictionary<Type, Dictionary<string, PropertyInfo>> PropertiesByType = new();

    public static object? Parse(byte[] json) => new BJsonParser(json).Decode();

    public static T ToObject<T>(byte[] json) => (T)Convert(Parse(json), typeof(T))!;

    private static object? Convert(object? value, Type type)
    {
        // An int? is handled as int, because neither ChangeType nor Enum.Parse accepts a nullable
        // target.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (value == null || type.IsInstanceOfType(value)) return value;

        if (value is List<object?> items) return ToList(items, type);
        if (value is Dictionary<string, object?> members)
        {
            bool isDictionary = typeof(IDictionary).IsAssignableFrom(type);
            return isDictionary ? ToDictionary(members, type) : ToInstance(members, type);
        }

        // Enum.Parse takes names as well as digits, so both the number 2 and the text
        // "Development" give EMResearchType.Development.
        if (type.IsEnum) return Enum.Parse(type, ToText(value));
        if (type == typeof(string)) return ToText(value);
        // Throws if the number doesn't fit, such as 300 for a byte. Fractions are rounded to an
        // integer target, with halves going to the even number: 2.5 becomes 2.
        return System.Convert.ChangeType(value, type, CultureInfo.InvariantCulture);
    }

    private static string ToText(object value) => System.Convert.ToString(value, CultureInfo.InvariantCulture)!;

    private static IDictionary ToDictionary(Dictionary<string, object?> members, Type type)
    {
        Type[] arguments = type.GetGenericArguments();
        var result = (IDictionary)Activator.CreateInstance(type)!;
        foreach ((string name, object? value) in members)
        {
            // Member names are text, so a Dictionary<int, T> gets its keys by conversion: "12"
            // becomes 12. Names that convert to the same key, such as "1" and "01", make Add
            // throw.
            object key = Convert(name, arguments[0])!;
            result.Add(key, Convert(value, arguments[1]));
        }
        return result;
    }

    private static IList ToList(List<object?> items, Type type)
    {
        // A target that isn't an array must have the item type as its first generic argument, and
        // must accept a List of it.
        Type itemType = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(itemType))!;
        foreach (object? value in items) list.Add(Convert(value, itemType));
        if (!type.IsArray) return list;

        var array = Array.CreateInstance(itemType, list.Count);
        list.CopyTo(array, 0);
        return array;
    }

    private static object ToInstance(Dictionary<string, object?> members, Type type)
    {
        object instance = Activator.CreateInstance(type)!;
        Dictionary<string, PropertyInfo> properties = PropertiesByType.GetOrAdd(type, GetWritableProperties);
        foreach ((string name, object? value) in members)
        {
            // Unknown members are ignored, and a null leaves the property at the value that the
            // constructor gave it.
            if (value != null && properties.TryGetValue(name, out PropertyInfo? property))
                property.SetValue(instance, Convert(value, property.PropertyType));
        }
        return instance;
    }

    /// <summary>
    /// Property names that differ only in case make ToDictionary throw, since the lookup ignores
    /// case.
    /// </summary>
    private static Dictionary<string, PropertyInfo> GetWritableProperties(Type type) =>
        type.GetProperties(BindingFlags.Public | BindingFlags.Instance).Where(p => p.CanWrite)
            .ToDictionary(p => p.Name, StringComparer.OrdinalIgnoreCase);
}
