using System.Diagnostics;

namespace VelkGame;

/// <summary>One wanted sink of the log.</summary>
public class LogConfig
{
    public string Name = "";

    /// <summary>"Engine" or "Console" for the console, "File" for a file in the data folder.</summary>
    public string? Type;

    public bool Enable = true;
    public LogLevel LogLevel = LogLevel.Log;

    /// <summary>Bits of the types let through; 0 lets all through. With 32 a file is written late, in larger parts.</summary>
    public int LogFilter;

    public string LogFile = "";
    public bool Roll;
}

/// <summary>A destination of the log.</summary>
public interface ILogger
{
    void LogException(Exception exception, object? context);
    void LogFormat(LogType type, object? context, string format, params object?[] args);
    void Close();
}

/// <summary>Fans every message out to the sinks. Game code logs through <see cref="Debug"/>.</summary>
public static class Logger
{
    private const int StepWidth = 4;
    private const long LeastDiskBytes = 5 << 20;

    private static List<ILogger> _loggers = [new ConsoleLogger(LogLevel.Log, 31)];
    private static int _indent;

    public static bool Enable { get; set; } = true;

    /// <summary>What <see cref="Debug"/> lets through.</summary>
    public static LogLevel LogLevel { get; set; } = LogLevel.Log;

    public static string Indent => new(' ', _indent);

    /// <summary>Start of every line: the local time, the hours from UTC and the indent.</summary>
    public static string Time => $"[{DateTime.Now:HH:mm:ss.ffffff zz}] {Indent}";

    public static void AddIndent() => _indent += StepWidth;

    public static void DecIndent() => _indent = Math.Max(0, _indent - StepWidth);

    /// <summary>
    /// Replaces the sinks and takes over what the engine reports. After <see cref="Close"/> this opens the files anew.
    /// </summary>
    public static void Init(IEnumerable<LogConfig> configs)
    {
        Close();
        EngineLog.Sink = LogEngineMessage;
        _loggers = [.. configs.Where(config => config.Enable).Select(Create).OfType<ILogger>()];
    }

    public static void Close() => _loggers.ForEach(logger => logger.Close());

    public static void AppendLogger(ILogger logger) => _loggers = [.. _loggers, logger];

    public static void Log(string log, object? obj = null) => LogFormat(LogType.Log, null, "{0}", log);

    public static void LogWarning(string log, object? obj = null) => LogFormat(LogType.Warning, null, "{0}", log);

    /// <summary>Files also get the stack of the caller.</summary>
    public static void LogError(string log, object? obj = null)
    {
        if (!Enable) return;
        string stack = $"\nStackTrace:\n\t{new StackTrace(1, true).ToString().Replace("\n", "\n\t")}\n";
        foreach (ILogger logger in _loggers)
            logger.LogFormat(LogType.Error, null, "{0}", logger is FileLogger ? log + stack : log);
    }

    public static void LogFormat(LogType type, object? context, string format, params object?[] args)
    {
        if (!Enable) return;
        foreach (ILogger logger in _loggers) logger.LogFormat(type, context, format, args);
    }

    public static void LogException(Exception exception, object? context)
    {
        if (!Enable) return;
        foreach (ILogger logger in _loggers) logger.LogException(exception, context);
    }

    private static ILogger? Create(LogConfig config) => config.Type switch
    {
        "Engine" or "Console" => new ConsoleLogger(config.LogLevel, config.LogFilter),
        "File" when App.Current.Host.FreeDiskBytes >= LeastDiskBytes => new FileLogger(
            Path.Combine(App.Current.Host.DataFolder, config.LogFile), config.LogLevel, config.LogFilter, config.Roll),
        _ => null,
    };

    private static void LogEngineMessage(string message, Exception? exception)
    {
        if (exception == null) LogWarning(message);
        else LogFormat(LogType.Error, exception, "{0}\r\nstackTrace:\r\n{1}", message, exception);
    }
}
