using System.Diagnostics;

namespace VelkGame;

/// <summary>A destination for log messages.</summary>
public interface ILogger
{
    void LogException(Exception exception, object? context);
    void LogFormat(LogType type, object? context, string format, params object?[] args);
    void Close();
}

/// <summary>Passes each message to all log destinations. Use <see cref="Debug"/> to write messages.</summary>
public static class Logger
{
    private const int IndentWidth = 4;

    private static int _indent;

    /// <summary>The current log destinations.</summary>
    internal static List<ILogger> Destinations { get; set; } = [new ConsoleLogger(LogLevel.Log, BaseLogger.AllTypes)];

    public static bool Enable { get; set; } = true;

    /// <summary>The highest level of messages that <see cref="Debug"/> writes.</summary>
    public static LogLevel LogLevel { get; set; } = LogLevel.Log;

    public static string Indent => new(' ', _indent);

    /// <summary>The start of each line in the log: the local time, its offset from UTC in hours, and the indentation.</summary>
    public static string Time => $"[{DateTime.Now:HH:mm:ss.ffffff zz}] {Indent}";

    public static void AddIndent() => _indent += IndentWidth;

    public static void DecIndent() => _indent = Math.Max(0, _indent - IndentWidth);

    public static void Close() => Destinations.ForEach(logger => logger.Close());

    public static void AppendLogger(ILogger logger) => Destinations = [.. Destinations, logger];

    public static void Log(string log, object? obj = null) => LogFormat(LogType.Log, null, "{0}", log);

    /// <summary>Logs a message only to files, in case it helps to find an error later.</summary>
    public static void LogToFile(string log)
    {
        if (!Enable) return;
        foreach (FileLogger logger in Destinations.OfType<FileLogger>()) logger.LogFormat(LogType.Log, null, "{0}", log);
    }

    public static void LogWarning(string log, object? obj = null) => LogFormat(LogType.Warning, null, "{0}", log);

    /// <summary>Logs an error. In files, it includes the stack trace.</summary>
    public static void LogError(string log, object? obj = null)
    {
        if (!Enable) return;

        string stack = $"\nStackTrace:\n\t{new StackTrace(1, true).ToString().Replace("\n", "\n\t")}\n";
        foreach (ILogger logger in Destinations)
        {
            string text = logger is FileLogger ? log + stack : log;
            logger.LogFormat(LogType.Error, null, "{0}", text);
        }
    }

    public static void LogFormat(LogType type, object? context, string format, params object?[] args)
    {
        if (!Enable) return;
        foreach (ILogger logger in Destinations) logger.LogFormat(type, context, format, args);
    }

    public static void LogException(Exception exception, object? context)
    {
        if (!Enable) return;
        foreach (ILogger logger in Destinations) logger.LogException(exception, context);
    }
}
