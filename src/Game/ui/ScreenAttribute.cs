using System.Reflection;

namespace VelkGame.UI;

/// <summary>Registers a task class under the name of its screen, and tells how its window lies among the others.</summary>
/// <remarks>
/// Orders, from below: maps −1, screens 0, the resource bar 1, pop-ups, results and clouds 2, the tutorial 2 to 4,
/// the reconnect panel 4, the foreground 100. Equal orders lie as they were shown.
/// </remarks>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ScreenAttribute(string name) : Attribute
{
    private static readonly Lazy<Dictionary<string, Type>> Classes = new(() =>
        typeof(ScreenAttribute).Assembly.GetTypes()
            .Select(type => (type, screen: type.GetCustomAttribute<ScreenAttribute>()))
            .Where(entry => entry.screen != null)
            .ToDictionary(entry => entry.screen!.Name, entry => entry.type));

    public string Name { get; } = name;
    public int Order { get; init; }

    /// <summary>Dims and locks what lies below.</summary>
    public bool Modal { get; init; }

    public ResourceLabShowType ResourceBar { get; init; }

    /// <summary>The names of all screens that exist.</summary>
    public static IReadOnlyCollection<string> Names => Classes.Value.Keys;

    /// <summary>The task class of a screen, or null while the feature isn't there.</summary>
    public static Type? Find(string name) => Classes.Value.GetValueOrDefault(name);
}
