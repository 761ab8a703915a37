namespace VelkGame.Engine;

/// <summary>The engine's log messages. The game passes them to its own logger.</summary>
public static class EngineLog
{
    /// <summary>Receives each log message, and its exception if there is one.</summary>
    public static Action<string, Exception?> Sink { get; set; } = (message, exception) =>
        Console.Error.WriteLine(exception == null ? message : $"{message}: {exception}");

    public static void Warn(string message) => Sink(message, null);
    public static void Error(string message, Exception exception) => Sink(message, exception);
}
