using System.Collections;

namespace VelkGame;

/// <summary>
/// Loads a level and can hold it back until it may appear. A level is a scene; it reads the player's state while it is made, so
/// that happens when it appears.
/// </summary>
public sealed class LevelLoader : BehaviourSingleton<LevelLoader>
{
    private static readonly Dictionary<string, Func<Scene>> Levels = new() { ["Build"] = () => new CityScene() };

    private readonly Scope _session = new();
    private Routine? _loading;
    private Scene? _scene;
    private bool _active;

    /// <summary>Raised when a level stands.</summary>
    public event Action<string>? onLevelLoaded;

    /// <summary>How far a load is, 2 to 9.</summary>
    public event Action<float>? OnProgress;

    /// <summary>The level that is loaded or was last.</summary>
    public string Level { get; private set; } = "";

    /// <summary>The level only waits for <see cref="Active"/>.</summary>
    public bool isDone { get; private set; }

    /// <summary>There is no such level.</summary>
    public bool Failed { get; private set; }

    public void LoadLevel(string name, bool autoActive, Action? onLoad = null)
    {
        Debug.Log($"LoadLevel(). Start load level {name}");
        _loading?.Dispose();
        isDone = Failed = false;
        Level = name;
        _loading = App.Current.Routines.Start(LoadLevelAsync(name, autoActive, onLoad), _session);
    }

    /// <summary>Lets the level appear as soon as it can, also when its load hasn't begun yet.</summary>
    public void Active() => _active = true;

    public override void Destroy()
    {
        _session.Dispose();
        _scene?.Dispose();
        base.Destroy();
    }

    private IEnumerator LoadLevelAsync(string level, bool autoActive, Action? onLoad)
    {
        if (!Levels.TryGetValue(level, out Func<Scene>? make))
        {
            Debug.LogError("Load Level Fail! Level Name " + level);
            Failed = true;
            yield break;
        }
        foreach (int progress in new[] { 2, 6, 7, 8 })
        {
            OnProgress?.Invoke(progress);
            yield return null;
        }
        OnProgress?.Invoke(9);
        isDone = true;
        while (!autoActive && !_active) yield return null;
        _active = false;
        _scene?.Dispose();
        _scene = make();
        App.Current.Root.AddAt(_scene, 0);
        onLevelLoaded?.Invoke(level);
        onLoad?.Invoke();
    }
}
