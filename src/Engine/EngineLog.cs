namespace VelkGame.Engine;

/// <summary>Where the engine reports what went wrong. The game puts its own logger behind it.</summary>
public static class EngineLog
{
    /// <summary>Takes a message and, for errors, the exception behind it.</summary>
    public static Action<string, Exception?> Sink { get; set; } = (message, exception) =>
        Console.Error.WriteLine(exception == null ? message : $"{message}: {exception}");

    public static void Warn(string message) => Sink(message, null);
    public static void Error(string message, Exception exception) => Sink(message, exception);
}
