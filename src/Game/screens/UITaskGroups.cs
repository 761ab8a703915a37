/*
 * Holds a group number for each screen name and the pairs of groups that exclude each other.
 * RegisterAll fills both, and HasConflict reads them, returning false if either name is
 * unregistered.
 */
namespace VelkGame.UI;

/// <summary>Assigns screens to groups. Opening a screen closes all screens of conflicting groups.</summary>
internal sealed class UITaskGroups
{
    private readonly Dictionary<string, int> _groups = [];
    private readonly HashSet<(int, int)> _conflicts = [];

    public void RegisterAll()
    {
        SetUITaskGroupConflict(1, 3);
        SetUITaskGroupConflict(1, 4);
        SetUITaskGroupConflict(1, 5);
        SetUITaskGroupConflict(1, 2);
        SetUITaskGroupConflict(4, 5);
        foreach (ScreenAttribute screen in ScreenAttribute.All) RegisterUITaskWithGroup(screen.Name, screen.Group);
    }

    public void RegisterUITaskWithGroup(string name, int group) => _groups[name] = group;

    public void SetUITaskGroupConflict(int a, int b)
    {
        // Without a pair for equal numbers, screens of one group don't conflict.
        if (a == b) return;
        // HasConflict looks up a single order, so both are stored: (1, 3) also adds (3, 1).
        _conflicts.Add((a, b));
        _conflicts.Add((b, a));
    }

    public bool Contains(string name) => _groups.ContainsKey(name);

    /// <summary>Whether opening <paramref name="name"/> closes <paramref name="other"/>.</summary>
    public bool HasConflict(string name, string other) =>
        _groups.TryGetValue(name, out int a) && _groups.TryGetValue(other, out int b) && _conflicts.Contains((a, b));
}
