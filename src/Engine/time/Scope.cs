namespace VelkGame.Engine;

/// <summary>
/// Owns tweens, timers, subscriptions and pending loads. When the scope ends, it disposes them, beginning with the newest.
/// </summary>
public sealed class Scope : IDisposable
{
    private readonly List<IDisposable> _owned = [];
    private Scope? _owner;

    public bool Ended { get; private set; }

    /// <summary>Disposes <paramref name="disposable"/> when this scope ends, or immediately if it has already ended.</summary>
    public T Own<T>(T disposable) where T : IDisposable
    {
        if (Ended)
        {
            disposable.Dispose();
            return disposable;
        }
        _owned.Add(disposable);
        if (disposable is Scope inner) inner._owner = this;
        return disposable;
    }

    /// <summary>Runs an action when this scope ends.</summary>
    public IDisposable OnEnd(Action action) => Own(new EndAction(action));

    /// <summary>Removes an object that has already been disposed from the scope.</summary>
    public void Release(IDisposable disposable)
    {
        int index = _owned.LastIndexOf(disposable);
        if (index >= 0) _owned.RemoveAt(index);
    }

    public void Dispose()
    {
        Ended = true;
        _owner?.Release(this);
        _owner = null;
        // Disposing an object can remove others from the list, so check the list again after each one.
        while (_owned.Count > 0)
        {
            IDisposable last = _owned[^1];
            _owned.RemoveAt(_owned.Count - 1);
            last.Dispose();
        }
    }

    private sealed class EndAction(Action action) : IDisposable
    {
        public void Dispose() => action();
    }
}
