namespace VelkGame;

/// <summary>Listener of an event that carries any values.</summary>
public delegate void Call(object?[] objs);

/// <summary>Names an event. An enum value stands for its own name, whatever its enum.</summary>
public readonly record struct EventName(string? Text)
{
    public static implicit operator EventName(string? text) => new(text);
    public static implicit operator EventName(Enum value) => new(value.ToString());
}

/// <summary>
/// The game's event bus: models raise an event after their state changed, open screens listen. There are two families.
/// <see cref="Call"/> listeners get an array of values. Typed listeners, the T operations, are procedures of up to four
/// arguments and hear only events with exactly their argument types. A listener ends with its owner.
/// </summary>
public static class EventManager
{
    private static Dictionary<(Type Family, string Name), ListenerList<Delegate>> Listeners => Registry.Instance.Listeners;

    public static void AddListener(EventName name, Call callback, Scope? owner = null) =>
        Add(typeof(Call), name, callback, owner);

    public static void RemoveListener(EventName name, Call? callback = null) => Remove(typeof(Call), name, callback);

    public static void Brocast(EventName name, params object?[] objs)
    {
        if (name.Text == EventNameConstant.EventOnReshowMainUI) Debug.Log("-- ui EventOnReshowMainUI !");
        if (!Walk(typeof(Call), name, listener => ((Call)listener)(objs))) NoteUnheard(name);
    }

    /// <param name="callback">An action; a lambda that ends in an assignment is a function and would never be called.</param>
    public static void AddListenerT(EventName name, Delegate callback, Scope? owner = null)
    {
        if (callback.Method.ReturnType != typeof(void))
            throw new ArgumentException("A listener returns nothing", nameof(callback));
        Add(callback.GetType(), name, callback, owner);
    }

    public static void RemoveListenerT(EventName name, Delegate callback) => Remove(callback.GetType(), name, callback);

    public static void BrocastT(EventName name)
    {
        if (!Walk(typeof(Action), name, listener => ((Action)listener)())) NoteUnheard(name);
    }

    public static void BrocastT<T>(EventName name, T t) => Walk(typeof(Action<T>), name, listener => ((Action<T>)listener)(t));

    public static void BrocastT<T, T1>(EventName name, T t, T1 t1) =>
        Walk(typeof(Action<T, T1>), name, listener => ((Action<T, T1>)listener)(t, t1));

    public static void BrocastT<T, T1, T2>(EventName name, T t, T1 t1, T2 t2) =>
        Walk(typeof(Action<T, T1, T2>), name, listener => ((Action<T, T1, T2>)listener)(t, t1, t2));

    public static void BrocastT<T, T1, T2, T3>(EventName name, T t, T1 t1, T2 t2, T3 t3) =>
        Walk(typeof(Action<T, T1, T2, T3>), name, listener => ((Action<T, T1, T2, T3>)listener)(t, t1, t2, t3));

    private static void Add(Type family, EventName name, Delegate callback, Scope? owner)
    {
        if (string.IsNullOrEmpty(name.Text))
        {
            Debug.LogError("EventManager AddListener failed,invalid  name or null callback");
            return;
        }
        if (!Listeners.TryGetValue((family, name.Text), out ListenerList<Delegate>? list))
            Listeners[(family, name.Text)] = list = new(callsAdded: true);
        if (list.Contains(callback))
        {
            Debug.LogError($"EventManager AddListener failed,{family}callback is exist");
            return;
        }
        list.Add(callback);
        owner?.OnEnd(() => list.Remove(callback));
    }

    private static void Remove(Type family, EventName name, Delegate? callback)
    {
        if (string.IsNullOrEmpty(name.Text))
            Debug.LogError("EventManager RemoveListener failed,invalid  name");
        else if (!Listeners.TryGetValue((family, name.Text), out ListenerList<Delegate>? list))
            Debug.LogError($"EventManager RemoveListener failed,{name.Text} event not exist");
        else if (callback == null)
            Listeners.Remove((family, name.Text));
        else if (!list.Remove(callback))
            Debug.LogError("EventManager RemoveListener failed,callback not exist");
    }

    private static bool Walk(Type family, EventName name, Action<Delegate> call)
    {
        UIManager.RefreshSoon();
        if (!Listeners.TryGetValue((family, name.Text ?? ""), out ListenerList<Delegate>? list)) return false;
        foreach (Delegate listener in list) Guard.Call(call, listener, name.Text!);
        return true;
    }

    /// <summary>Most events tell only that something has changed, which open screens see without them.</summary>
    private static void NoteUnheard(EventName name)
    {
        if (Registry.Instance.Unheard.Add(name.Text ?? ""))
            Logger.LogToFile($"EventManager brocast failed,{name.Text} event not exist");
    }

    /// <summary>Holds the listeners; the last to go in a restart, because others still unsubscribe while they end.</summary>
    private sealed class Registry : Singleton<Registry>
    {
        public override int priority => 10;

        public Dictionary<(Type Family, string Name), ListenerList<Delegate>> Listeners { get; } = [];
        public HashSet<string> Unheard { get; } = [];
    }
}
