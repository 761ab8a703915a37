using System.Reflection;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>
/// Counts the objects that the running game keeps in memory, by type, starting from its static fields. If a number keeps growing,
/// there's a memory leak.
/// </summary>
internal static class ObjectCounter
{
    private const BindingFlags Any = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    // Types of the runtime and of libraries, which contain many objects that don't belong to the game.
    private static readonly string[] IgnoredNamespaces =
        ["System.Reflection", "System.Threading", "System.Net", "System.IO", "SkiaSharp", "HarfBuzz"];

    private static readonly Assembly[] GameAssemblies =
        [typeof(App).Assembly, typeof(PlayerContext).Assembly, typeof(ConfigDataMgr).Assembly];

    private static readonly Dictionary<Type, FieldInfo[]> FieldsByType = [];

    public static Dictionary<string, int> CountObjects()
    {
        var counts = new Dictionary<string, int>();
        var seen = new HashSet<object>(ReferenceEqualityComparer.Instance);
        var remaining = new Stack<object>();

        foreach (FieldInfo field in GetStaticFields()) Visit(field.GetValue(null));
        while (remaining.TryPop(out object? current))
        {
            if (current is Array array && !array.GetType().GetElementType()!.IsPrimitive)
            {
                foreach (object? entry in array) Visit(entry);
            }
            else
            {
                foreach (FieldInfo field in GetFields(current.GetType())) Visit(field.GetValue(current));
            }
        }
        return counts;

        void Visit(object? value)
        {
            // Skip the local server, because it caches its replies and isn't part of the client.
            if (value is null or string or System.Reflection.Pointer or ConfigDataMgr or Dispatcher) return;

            Type type = value.GetType();
            if (type.IsPrimitive || type.IsEnum) return;

            bool isNew = type.IsValueType || seen.Add(value);
            if (!isNew) return;

            bool belongsToGame = value is Delegate || GameAssemblies.Contains(type.Assembly);
            if (belongsToGame && !type.IsValueType)
            {
                string name = type.ToString();
                counts[name] = counts.GetValueOrDefault(name) + 1;
            }
            remaining.Push(value);
        }
    }

    private static IEnumerable<FieldInfo> GetStaticFields() =>
        from assembly in GameAssemblies
        from type in assembly.GetTypes()
        where !type.ContainsGenericParameters
        from field in type.GetFields(BindingFlags.Static | Any)
        where !field.IsLiteral
        select field;

    /// <summary>Returns all fields of a type that can contain other objects, including inherited ones.</summary>
    private static FieldInfo[] GetFields(Type type)
    {
        if (FieldsByType.TryGetValue(type, out FieldInfo[]? known)) return known;

        var fields = new List<FieldInfo>();
        bool isIgnored = typeof(Type).IsAssignableFrom(type)
            || Array.Exists(IgnoredNamespaces, name => type.Namespace?.StartsWith(name) == true);
        if (!isIgnored)
        {
            for (Type? level = type; level != null; level = level.BaseType)
                fields.AddRange(level.GetFields(BindingFlags.Instance | Any).Where(field => CanContainObjects(field.FieldType)));
        }
        FieldsByType[type] = [.. fields];
        return FieldsByType[type];
    }

    private static bool CanContainObjects(Type type) =>
        !type.IsPrimitive && !type.IsPointer && !type.IsEnum && type != typeof(string);
}
