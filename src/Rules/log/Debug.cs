/*
 * Drops messages above Logger.LogLevel, except exceptions, and passes the rest to Logger.
 */
namespace VelkGame;

/// <summary>Writes log messages. This can be used from any thread.</summary>
public static class Debug
{
    public static void Log(object? message, object? obj = null)
    {
        if (Logger.LogLevel >= LogLevel.Log) Logger.Log($"{message}", obj);
    }

    /// <summary>
    /// Formats the text before Log checks the level, so a malformed format throws even if the
    /// message would be dropped.
    /// </summary>
    public static void LogFormat(string format, params object?[] args) => Log(string.Format(format, args));

    public static void LogWarning(object? message, object? obj = null)
    {
        if (Logger.LogLevel >= LogLevel.Warning) Logger.LogWarning($"{message}", obj);
    }

    public static void LogWarningFormat(string format, params object?[] args) => LogWarning(string.Format(format, args));

    public static void LogError(object? message, object? obj = null)
    {
        if (Logger.LogLevel >= LogLevel.Error) Logger.LogError($"{message}", obj);
    }

    public static void LogErrorFormat(string format, params object?[] args) => LogError(string.Format(format, args));

    /// <summary>
    /// Skips the level check. Only the exception's message is passed on, and the stack trace in
    /// files shows this call.
    /// </summary>
    public static void LogException(Exception e, object? obj = null) => Logger.LogError(e.Message, obj);
}
