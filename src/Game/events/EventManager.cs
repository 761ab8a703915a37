namespace VelkGame;

/// <summary>Handles an event with any number of values.</summary>
public delegate void Call(object?[] objs);

/// <summary>
/// The name of an event. Enum values are converted to their names, so values with the same name are the same event, even if
/// they're from different enums.
/// </summary>
public readonly record struct EventName(string? Text)
{
    public static implicit operator EventName(string? text) => new(text);
    public static implicit operator EventName(Enum value) => new(value.ToString());
}

/// <summary>
/// The game's event bus. Models raise events after a change, and listeners are removed when their owner is disposed. Methods with
/// the suffix T pass the value of a <see cref="GameEvent{T}"/>, or nothing. All others pass an array of values.
/// </summary>
public static class EventManager
{
    private static Dictionary<(Type ListenerType, string Name), ListenerList<Delegate>> Listeners => Registry.Instance.Listeners;

    public static void AddListener(EventName name, Call callback, Scope? owner = null) =>
        AddCallback(typeof(Call), name, callback, owner);

    public static void RemoveListener(EventName name, Call? callback = null) => RemoveCallback(typeof(Call), name, callback);

    public static void Brocast(EventName name, params object?[] objs)
    {
        if (name.Text == EventNameConstant.EventOnReshowMainUI) Debug.Log("-- ui EventOnReshowMainUI !");

        bool isHandled = CallListeners(typeof(Call), name, listener => ((Call)listener)(objs));
        if (!isHandled) LogUnhandledEvent(name);
    }

    public static void AddListenerT(EventName name, Action callback, Scope? owner = null) =>
        AddCallback(typeof(Action), name, callback, owner);

    /// <summary>Subscribes to an event without receiving its value.</summary>
    public static void AddListenerT(GameEvent gameEvent, Action callback, Scope? owner = null) =>
        AddCallback(typeof(Action), gameEvent.Name, callback, owner);

    public static void AddListenerT<T>(GameEvent<T> gameEvent, Action<T> callback, Scope? owner = null) =>
        AddCallback(typeof(Action<T>), gameEvent.Name, callback, owner);

    public static void RemoveListenerT(EventName name, Action callback) => RemoveCallback(typeof(Action), name, callback);

    public static void BrocastT(EventName name)
    {
        bool isHandled = CallListeners(typeof(Action), name, listener => ((Action)listener)());
        if (!isHandled) LogUnhandledEvent(name);
    }

    public static void BrocastT<T>(GameEvent<T> gameEvent, T value)
    {
        bool isHandledWithValue = CallListeners(typeof(Action<T>), gameEvent.Name, listener => ((Action<T>)listener)(value));
        bool isHandledWithoutValue = CallListeners(typeof(Action), gameEvent.Name, listener => ((Action)listener)());
        if (!isHandledWithValue && !isHandledWithoutValue) LogUnhandledEvent(gameEvent.Name);
    }

    private static void AddCallback(Type listenerType, EventName name, Delegate callback, Scope? owner)
    {
        if (string.IsNullOrEmpty(name.Text))
        {
            Debug.LogError("EventManager AddListener failed,invalid  name or null callback");
            return;
        }

        if (!Listeners.TryGetValue((listenerType, name.Text), out ListenerList<Delegate>? list))
        {
            list = new ListenerList<Delegate>(callsAdded: true);
            Listeners[(listenerType, name.Text)] = list;
        }
        if (list.Contains(callback))
        {
            Debug.LogError($"EventManager AddListener failed,{listenerType}callback is exist");
            return;
        }

        list.Add(callback);
        owner?.OnEnd(() => list.Remove(callback));
    }

    /// <summary>Removes a callback from an event. If it's null, removes all callbacks of this type.</summary>
    private static void RemoveCallback(Type listenerType, EventName name, Delegate? callback)
    {
        if (string.IsNullOrEmpty(name.Text))
            Debug.LogError("EventManager RemoveListener failed,invalid  name");
        else if (!Listeners.TryGetValue((listenerType, name.Text), out ListenerList<Delegate>? list))
            Debug.LogError($"EventManager RemoveListener failed,{name.Text} event not exist");
        else if (callback == null)
            Listeners.Remove((listenerType, name.Text));
        else if (!list.Remove(callback))
            Debug.LogError("EventManager RemoveListener failed,callback not exist");
    }

    private static bool CallListeners(Type listenerType, EventName name, Action<Delegate> call)
    {
        UIManager.ScheduleRefresh();
        if (!Listeners.TryGetValue((listenerType, name.Text ?? ""), out ListenerList<Delegate>? list)) return false;

        foreach (Delegate listener in list) Guard.Call(call, listener, name.Text!);
        return true;
    }

    /// <summary>
    /// Logs that an event has no listeners, but only once for each event. Having no listeners is normal for events that only
    /// announce a change, because open screens refresh on their own.
    /// </summary>
    private static void LogUnhandledEvent(EventName name)
    {
        if (Registry.Instance.LoggedEvents.Add(name.Text ?? ""))
            Logger.LogToFile($"EventManager brocast failed,{name.Text} event not exist");
    }

    /// <summary>
    /// Contains all listeners. In a restart, this object is destroyed last, because other singletons unsubscribe while they're
    /// being destroyed.
    /// </summary>
    private sealed class Registry : Singleton<Registry>
    {
        public override int priority => 10;

        public Dictionary<(Type ListenerType, string Name), ListenerList<Delegate>> Listeners { get; } = [];
        public HashSet<string> LoggedEvents { get; } = [];
    }
}
