using System.Collections;

namespace VelkGame;

/// <summary>
/// Loads a level and shows it once <see cref="Active"/> has been called. The level's scene reads the player's data, so it isn't
/// created before that call.
/// </summary>
public sealed class LevelLoader : BehaviourSingleton<LevelLoader>
{
    private static readonly Dictionary<string, Func<Scene>> Levels = new() { ["Build"] = () => new CityScene() };

    private readonly Scope _session = new();
    private Routine? _loading;
    private Scene? _scene;
    private bool _isAllowedToAppear;

    /// <summary>Raised when a level has appeared.</summary>
    public event Action<string>? onLevelLoaded;

    /// <summary>
    /// Raised with the progress for the loading screen, in percent. Loading a level moves the progress bar from 2% to 9%.
    /// </summary>
    public event Action<float>? OnProgress;

    /// <summary>Name of the current level, or of the one that's being loaded.</summary>
    public string Level { get; private set; } = "";

    /// <summary>Whether the level is ready to appear.</summary>
    public bool isDone { get; private set; }

    /// <summary>Whether the requested level doesn't exist.</summary>
    public bool Failed { get; private set; }

    public void LoadLevel(string name, bool autoActive, Action? onLoad = null)
    {
        Debug.Log($"LoadLevel(). Start load level {name}");
        _loading?.Dispose();
        isDone = Failed = false;
        Level = name;
        _loading = App.Current.Routines.Start(LoadLevelAsync(name, autoActive, onLoad), _session);
    }

    /// <summary>Lets the level appear as soon as it's ready. This can also be called before loading starts.</summary>
    public void Active() => _isAllowedToAppear = true;

    public override void Destroy()
    {
        _session.Dispose();
        _scene?.Dispose();
        base.Destroy();
    }

    private IEnumerator LoadLevelAsync(string level, bool autoActive, Action? onLoad)
    {
        if (!Levels.TryGetValue(level, out Func<Scene>? createScene))
        {
            Debug.LogError("Load Level Fail! Level Name " + level);
            Failed = true;
            yield break;
        }

        // The scene is created below, so these frames only move the progress bar.
        foreach (int progress in new[] { 2, 6, 7, 8 })
        {
            OnProgress?.Invoke(progress);
            yield return null;
        }
        OnProgress?.Invoke(9);
        isDone = true;

        // The level is ready to appear, but the caller can delay that, for example until the player's data has arrived.
        while (!autoActive && !_isAllowedToAppear) yield return null;
        _isAllowedToAppear = false;

        _scene?.Dispose();
        _scene = createScene();
        App.Current.Root.AddAt(_scene, 0);
        onLevelLoaded?.Invoke(level);
        onLoad?.Invoke();
    }
}
