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

    private static readonly Assembly[] GameAssemblies = [typeof(App).Assembly, typeof(PlayerContext).Assembly, typeof(ConfigDataMgr).Assembly];
    private static readonly Dictionary<Type, FieldInfo[]> FieldsByType = [];

    public static Dictionary<string, int> Count()
    {
        var counts = new Dictionary<string, int>();
        var seen = new HashSet<object>(ReferenceEqualityComparer.Instance);
        var open = new Stack<object>();
        IEnumerable<Type> types = GameAssemblies.SelectMany(assembly => assembly.GetTypes()).Where(type => !type.ContainsGenericParameters);
        foreach (FieldInfo field in types.SelectMany(type => type.GetFields(BindingFlags.Static | Any)))
            if (!field.IsLiteral) Visit(field.GetValue(null));
        while (open.TryPop(out object? thing))
        {
            if (thing is Array array && !array.GetType().GetElementType()!.IsPrimitive)
                foreach (object? entry in array) Visit(entry);
            else foreach (FieldInfo field in GetFields(thing.GetType())) Visit(field.GetValue(thing));
        }
        return counts;

        void Visit(object? thing)
        {
            // The local server caches its replies, and isn't part of the client.
            if (thing is null or string or System.Reflection.Pointer or ConfigDataMgr or Dispatcher) return;
            Type type = thing.GetType();
            if (type.IsPrimitive || type.IsEnum) return;
            if (!type.IsValueType)
            {
                if (!seen.Add(thing)) return;
                string name = type.ToString();
                if (thing is Delegate || GameAssemblies.Contains(type.Assembly)) counts[name] = counts.GetValueOrDefault(name) + 1;
            }
            open.Push(thing);
        }
    }

    private static FieldInfo[] GetFields(Type type)
    {
        if (FieldsByType.TryGetValue(type, out FieldInfo[]? known)) return known;
        var fields = new List<FieldInfo>();
        bool foreign =
            typeof(Type).IsAssignableFrom(type) || Array.Exists(IgnoredNamespaces, space => type.Namespace?.StartsWith(space) == true);
        for (Type? level = foreign ? null : type; level != null; level = level.BaseType)
            fields.AddRange(level.GetFields(BindingFlags.Instance | Any).Where(field => CanContainObjects(field.FieldType)));
        return FieldsByType[type] = [.. fields];
    }

    private static bool CanContainObjects(Type type) => !type.IsPrimitive && !type.IsPointer && !type.IsEnum && type != typeof(string);
}
