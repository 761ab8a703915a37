/*
 * Walks the object graph from the static fields of two assemblies and counts the objects by type
 * name. Take puts the values of those fields on a stack, then takes one after another and passes
 * on what its fields or array entries hold. Meet decides what is followed and what is counted, and
 * Fields decides which fields of a type are worth reading.
 */
using System.Reflection;

namespace VelkGame.Tests.Ui;

/// <summary>
/// Counts what the running game holds, by type: everything that can be reached from its static fields. What grows from one count to
/// the next was left behind.
/// </summary>
internal static class ObjectCensus
{
    /// <summary>
    /// Objects of other types, such as lists, are walked through but not counted, except for
    /// delegates.
    /// </summary>
    private static readonly Assembly[] Ours = [typeof(App).Assembly, typeof(PlayerContext).Assembly];
    /// <summary>
    /// Kept between counts, because finding the fields by reflection is slow and the result for a
    /// type doesn't change.
    /// </summary>
    private static readonly Dictionary<Type, FieldInfo[]> FieldsOf = [];

    public static Dictionary<string, int> Take()
    {
        var counts = new Dictionary<string, int>();
        // Compares by identity, so that equal but separate objects count separately and a cycle of
        // references comes to an end.
        var seen = new HashSet<object>(ReferenceEqualityComparer.Instance);
        // An explicit stack instead of recursion, because a long chain of objects could overflow
        // the call stack.
        var open = new Stack<object>();
        foreach (FieldInfo field in Ours.SelectMany(assembly => assembly.GetTypes()).Where(type => !type.ContainsGenericParameters)
                     .SelectMany(type => type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)))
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
            // What can be reached only through a ConfigDataMgr is left out with it.
            if (thing is null or string or System.Reflection.Pointer or ConfigDataMgr || thing.GetType().IsPrimitive || thing.GetType().IsEnum) return;
            Type type = thing.GetType();
            // Reflection boxes a struct anew at each read, so its identity says nothing. It isn't
            // counted, but is followed for the references inside.
            if (!type.IsValueType)
            {
                if (!seen.Add(thing)) return;
                if (thing is Delegate || Ours.Contains(type.Assembly)) counts[type.ToString()] = counts.GetValueOrDefault(type.ToString()) + 1;
            }
            open.Push(thing);
        }
    }

    private static FieldInfo[] Fields(Type type)
    {
        if (FieldsOf.TryGetValue(type, out FieldInfo[]? known)) return known;
        var fields = new List<FieldInfo>();
        // Reflection and the runtime's own machinery hold much that is none of the game's business.
        bool foreign = type.Namespace is { } space && (space.StartsWith("System.Reflection") || space.StartsWith("System.Threading")
            || space.StartsWith("System.Net") || space.StartsWith("System.IO") || space.StartsWith("SkiaSharp") || space.StartsWith("HarfBuzz"));
        // Goes up level by level, because reflection on a derived type doesn't return the private
        // fields of its base types. A foreign type gets an empty list, which ends the walk there.
        for (Type? level = foreign || typeof(Type).IsAssignableFrom(type) ? null : type; level != null; level = level.BaseType)
            fields.AddRange(level.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                .Where(field => !field.FieldType.IsPrimitive && !field.FieldType.IsPointer && !field.FieldType.IsEnum && field.FieldType != typeof(string)));
        return FieldsOf[type] = [.. fields];
    }
}
