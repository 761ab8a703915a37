namespace VelkGame.Engine;

/// <summary>
/// The handlers of an event, called in the order in which they were added. Adding a handler twice has no effect. Handlers don't
/// have to accept the event's argument.
/// </summary>
public sealed class Listeners<T>(string description)
{
    private readonly ListenerList<Delegate> _handlers = new();

    public int Count => _handlers.Count;

    public void Add(Action<T> handler) => AddOnce(handler);
    public void Add(Action handler) => AddOnce(handler);

    /// <summary>Replaces all handlers with this one.</summary>
    public void Set(Action<T> handler)
    {
        Clear();
        Add(handler);
    }

    public void Set(Action handler)
    {
        Clear();
        Add(handler);
    }

    public void Remove(Action<T> handler) => _handlers.Remove(handler);
    public void Remove(Action handler) => _handlers.Remove(handler);
    public void Clear() => _handlers.Clear();

    public void Raise(T argument)
    {
        foreach (Delegate handler in _handlers)
        {
            if (handler is Action<T> typed) Guard.Call(typed, argument, description);
            else Guard.Call((Action)handler, description);
        }
    }

    private void AddOnce(Delegate handler)
    {
        if (!_handlers.Contains(handler)) _handlers.Add(handler);
    }
}
