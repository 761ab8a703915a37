using System.Reflection;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>
/// Counts the objects that the running game keeps in memory, by type, starting from its static fields. If a number keeps growing,
/// there's a memory leak.
/// </summary>
internal static class ObjectCensus
{
    private const BindingFlags Any = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    // Types of the runtime and of libraries, which contain many objects that don't belong to the game.
    private static readonly string[] Foreign =
        ["System.Reflection", "System.Threading", "System.Net", "System.IO", "SkiaSharp", "HarfBuzz"];

    private static readonly Assembly[] Ours = [typeof(App).Assembly, typeof(PlayerContext).Assembly, typeof(ConfigDataMgr).Assembly];
    private static readonly Dictionary<Type, FieldInfo[]> FieldsOf = [];

    public static Dictionary<string, int> Take()
    {
        var counts = new Dictionary<string, int>();
        var seen = new HashSet<object>(ReferenceEqualityComparer.Instance);
        var open = new Stack<object>();
        IEnumerable<Type> types = Ours.SelectMany(assembly => assembly.GetTypes()).Where(type => !type.ContainsGenericParameters);
        foreach (FieldInfo field in types.SelectMany(type => type.GetFields(BindingFlags.Static | Any)))
            if (!field.IsLiteral) Meet(field.GetValue(null));
        while (open.TryPop(out object? thing))
        {
            if (thing is Array array && !array.GetType().GetElementType()!.IsPrimitive)
                foreach (object? entry in array) Meet(entry);
            else foreach (FieldInfo field in Fields(thing.GetType())) Meet(field.GetValue(thing));
        }
        return counts;

        void Meet(object? thing)
        {
            // The local server caches its replies, and isn't part of the client.
            if (thing is null or string or System.Reflection.Pointer or ConfigDataMgr or Dispatcher) return;
            Type type = thing.GetType();
            if (type.IsPrimitive || type.IsEnum) return;
            if (!type.IsValueType)
            {
                if (!seen.Add(thing)) return;
                string name = type.ToString();
                if (thing is Delegate || Ours.Contains(type.Assembly)) counts[name] = counts.GetValueOrDefault(name) + 1;
            }
            open.Push(thing);
        }
    }

    private static FieldInfo[] Fields(Type type)
    {
        if (FieldsOf.TryGetValue(type, out FieldInfo[]? known)) return known;
        var fields = new List<FieldInfo>();
        bool foreign =
            typeof(Type).IsAssignableFrom(type) || Array.Exists(Foreign, space => type.Namespace?.StartsWith(space) == true);
        for (Type? level = foreign ? null : type; level != null; level = level.BaseType)
            fields.AddRange(level.GetFields(BindingFlags.Instance | Any).Where(field => MayHold(field.FieldType)));
        return FieldsOf[type] = [.. fields];
    }

    private static bool MayHold(Type type) => !type.IsPrimitive && !type.IsPointer && !type.IsEnum && type != typeof(string);
}
