using System.Text;

namespace VelkGame;

/// <summary>A long-lived manager that a soft restart tears down.</summary>
public interface ISingleton
{
    /// <summary>0 to 10; a restart ends the lower ones first.</summary>
    int priority { get; }

    /// <summary>Chooses the pass of <see cref="Singleton.Destroy"/> that ends this one.</summary>
    bool delayDestroy { get; }

    void Destroy();
}

/// <summary>Every live singleton, so that a restart can end them in order.</summary>
public static class Singleton
{
    private static readonly List<ISingleton>[] Singletons = [.. Enumerable.Range(0, 11).Select(_ => new List<ISingleton>())];
    private static App? _app;

    public static void AddSingleton(ISingleton singleton)
    {
        EndWithApp();
        List<ISingleton> group = Singletons[singleton.priority];
        lock (group)
            if (!group.Contains(singleton)) group.Add(singleton);
    }

    /// <summary>
    /// Ends the singletons of one pass by priority, in it the newest first. The next use of each makes a new one.
    /// </summary>
    public static void Destroy(bool delay)
    {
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

    private static void EndWithApp()
    {
        if (!App.IsRunning || App.Current == _app) return;
        _app = App.Current;
        _app.Host.Quitting += () => Destroy(false);
    }
}

/// <summary>A manager of which there is one, made when it is first used.</summary>
public abstract class Singleton<T> : ISingleton where T : Singleton<T>, new()
{
    private static readonly Lock Creating = new();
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
        lock (Creating)
        {
            if (_instance != null) return _instance;
            _instance = new T();
            Singleton.AddSingleton(_instance);
            return _instance;
        }
    }
}
