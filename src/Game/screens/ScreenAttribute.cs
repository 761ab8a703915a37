using System.Reflection;

namespace VelkGame.UI;

/// <summary>
/// Registers a class as a screen, and sets how its window is layered. Only screens with this attribute can be opened by name.
/// </summary>
/// <remarks>
/// Orders, from back to front: maps −1, screens 0, the resource bar 1, pop-ups, result screens and clouds 2, the tutorial 2 to 4,
/// the reconnect panel 4, the foreground 100. Windows with the same order are stacked in the order in which they're shown.
/// Pop-ups that lead to other screens should stay at 0, so that these screens can cover them.
/// </remarks>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ScreenAttribute(string name) : Attribute
{
    private static readonly Lazy<Dictionary<string, (ScreenAttribute Screen, Type Class)>> ScreensByName = new(FindScreens);

    public string Name { get; } = name;
    public int Order { get; init; }

    /// <summary>Whether this window dims the windows below it and blocks their input.</summary>
    public bool Modal { get; init; }

    public ResourceLabShowType ResourceBar { get; init; }

    /// <summary>The screen's group. Opening a screen closes all screens of conflicting groups.</summary>
    public int Group { get; init; } = 4;

    /// <summary>All registered screens.</summary>
    public static IEnumerable<ScreenAttribute> All => ScreensByName.Value.Values.Select(entry => entry.Screen);

    /// <summary>Returns the class of a screen, or null if there's no such screen.</summary>
    public static Type? FindClass(string name) => ScreensByName.Value.GetValueOrDefault(name).Class;

    private static Dictionary<string, (ScreenAttribute Screen, Type Class)> FindScreens()
    {
        var screens = new Dictionary<string, (ScreenAttribute Screen, Type Class)>();
        foreach (Type type in typeof(ScreenAttribute).Assembly.GetTypes())
        {
            ScreenAttribute? screen = type.GetCustomAttribute<ScreenAttribute>();
            if (screen != null) screens.Add(screen.Name, (screen, type));
        }
        return screens;
    }
}
