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
}
