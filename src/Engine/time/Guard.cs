namespace VelkGame.Engine;

/// <summary>Runs callbacks of others: what one throws is logged, and the rest go on.</summary>
public static class Guard
{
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
