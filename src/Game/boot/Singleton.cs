using System.Text;

namespace VelkGame;

/// <summary>A manager that exists until the game restarts.</summary>
public interface ISingleton
{
    /// <summary>Order of destruction, from 0 to 10. Singletons with a lower priority are destroyed first.</summary>
    int priority { get; }

    /// <summary>Only a call of <see cref="Singleton.Destroy"/> with the same value destroys this singleton.</summary>
    bool delayDestroy { get; }

    void Destroy();
}

/// <summary>The list of all existing singletons.</summary>
public static class Singleton
{
    private static readonly List<ISingleton>[] Singletons = [.. Enumerable.Range(0, 11).Select(_ => new List<ISingleton>())];
    private static App? _app;

    public static void AddSingleton(ISingleton singleton)
    {
        SubscribeToQuitting();
        List<ISingleton> group = Singletons[singleton.priority];
        lock (group)
        {
            if (!group.Contains(singleton)) group.Add(singleton);
        }
    }

    /// <summary>
    /// Destroys the singletons with this value of <see cref="ISingleton.delayDestroy"/>, ordered by priority and then newest
    /// first. Each is created again when it's next used.
    /// </summary>
    public static void Destroy(bool delay)
    {
        // The log message also lists the singletons that remain.
        var visited = new StringBuilder();
        foreach (List<ISingleton> group in Singletons)
        {
            for (int i = group.Count - 1; i >= 0; i--)
            {
                ISingleton singleton = group[i];
                visited.Append(singleton).Append(", ");
                if (singleton.delayDestroy != delay) continue;

                group.RemoveAt(i);
                singleton.Destroy();
            }
        }
        Debug.Log("Destory Singleton list is: " + visited);
    }

    private static void SubscribeToQuitting()
    {
        if (!App.IsRunning || App.Current == _app) return;

        _app = App.Current;
        _app.Host.Quitting += () => Destroy(delay: false);
    }
}

/// <summary>Base class for managers with a single instance, which is created when it's first used.</summary>
public abstract class Singleton<T> : ISingleton where T : Singleton<T>, new()
{
    private static readonly Lock CreationLock = new();
    private static T? _instance;

    public static T Instance => _instance ?? Create();

    public virtual int priority => 0;

    public virtual bool delayDestroy => false;

    public virtual void Destroy()
    {
        if (_instance == this) _instance = null;
    }

    private static T Create()
    {
        lock (CreationLock)
        {
            if (_instance != null) return _instance;

            _instance = new T();
            Singleton.AddSingleton(_instance);
            return _instance;
        }
    }
}
