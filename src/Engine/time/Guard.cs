namespace VelkGame.Engine;

/// <summary>Calls callbacks and logs their exceptions, so that a failed callback doesn't stop anything else.</summary>
public static class Guard
{
    /// <param name="what">Describes the callback in the log.</param>
    public static void Call(Action action, string what)
    {
        try { action(); }
        catch (Exception e) { EngineLog.Error($"{what} failed", e); }
    }

    public static void Call<T>(Action<T> action, T argument, string what)
    {
        try { action(argument); }
        catch (Exception e) { EngineLog.Error($"{what} failed", e); }
    }

    public static void CallAll(ListenerList<Action> listeners, string what)
    {
        foreach (Action listener in listeners) Call(listener, what);
    }

    public static void CallAll<T>(ListenerList<Action<T>> listeners, T argument, string what)
    {
        foreach (Action<T> listener in listeners) Call(listener, argument, what);
    }
}
