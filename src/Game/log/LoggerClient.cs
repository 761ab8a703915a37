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

/// <summary>The client's half of <see cref="Logger"/>: which sinks there are on this machine.</summary>
public static class LoggerClient
{
    private const long LeastDiskBytes = 5 << 20;

    extension(Logger)
    {
        /// <summary>
        /// Replaces the sinks and takes over what the engine reports. After <see cref="Logger.Close"/> this opens the files anew.
        /// </summary>
        public static void Init(IEnumerable<LogConfig> configs)
        {
            Logger.Close();
            EngineLog.Sink = LogEngineMessage;
            Logger.Destinations = [.. configs.Where(config => config.Enable).Select(Create).OfType<ILogger>()];
        }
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
        if (exception == null) Logger.LogWarning(message);
        else Logger.LogFormat(LogType.Error, exception, "{0}\r\nstackTrace:\r\n{1}", message, exception);
    }
}
