using System.Reflection;

namespace VelkGame.UI;

/// <summary>
/// Registers a task class under the name of its screen, and tells how its window lies among the others. Nothing else makes a
/// screen known.
/// </summary>
/// <remarks>
/// Orders, from below: maps −1, screens 0, the resource bar 1, pop-ups, results and clouds 2, the tutorial 2 to 4,
/// the reconnect panel 4, the foreground 100. Equal orders lie as they were shown: a pop-up that leads on to other screens
/// stays at 0, so that they lie over it.
/// </remarks>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ScreenAttribute(string name) : Attribute
{
    private static readonly Lazy<Dictionary<string, (ScreenAttribute Screen, Type Class)>> Screens = new(() =>
        typeof(ScreenAttribute).Assembly.GetTypes()
            .SelectMany(type => type.GetCustomAttributes<ScreenAttribute>(), (type, screen) => (screen, type))
            .ToDictionary(entry => entry.screen.Name));

    public string Name { get; } = name;
    public int Order { get; init; }

    /// <summary>Dims and locks what lies below.</summary>
    public bool Modal { get; init; }

    public ResourceLabShowType ResourceBar { get; init; }

    /// <summary>The group to which the screen belongs; starting one may close the screens of another group.</summary>
    public int Group { get; init; } = 4;

    /// <summary>All screens that exist.</summary>
    public static IEnumerable<ScreenAttribute> All => Screens.Value.Values.Select(entry => entry.Screen);

    /// <summary>The task class of a screen, or null while the feature isn't there.</summary>
    public static Type? Find(string name) => Screens.Value.GetValueOrDefault(name).Class;
}
