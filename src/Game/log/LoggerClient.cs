namespace VelkGame;

/// <summary>Settings for one output of the log.</summary>
public class LogConfig
{
    public string Name = "";

    /// <summary>Where to write messages: "Engine" or "Console" for the console, "File" for a file in the data folder.</summary>
    public string? Type;

    public bool Enable = true;
    public LogLevel LogLevel = LogLevel.Log;

    /// <summary>
    /// Bit mask of the message types to write; 0 for all types. If 32 is added, the file is written in large blocks instead of
    /// line by line.
    /// </summary>
    public int LogFilter;

    public string LogFile = "";

    /// <summary>Whether to insert "_1" before each dot in the file name.</summary>
    public bool Roll;
}

/// <summary>Client-only members of <see cref="Logger"/>.</summary>
public static class LoggerClient
{
    private const long MinFreeDiskBytes = 5 << 20;

    extension(Logger)
    {
        /// <summary>
        /// Replaces all outputs, and starts logging messages from the engine, too. This also reopens the files after
        /// <see cref="Logger.Close"/>.
        /// </summary>
        public static void Init(IEnumerable<LogConfig> configs)
        {
            Logger.Close();
            EngineLog.Sink = LogEngineMessage;
            Logger.Destinations = [.. configs.Where(config => config.Enable).Select(CreateLogger).OfType<ILogger>()];
        }
    }

    private static ILogger? CreateLogger(LogConfig config) => config.Type switch
    {
        "Engine" or "Console" => new ConsoleLogger(config.LogLevel, config.LogFilter),
        "File" when App.Current.Host.FreeDiskBytes >= MinFreeDiskBytes => new FileLogger(
            Path.Combine(App.Current.Host.DataFolder, config.LogFile), config.LogLevel, config.LogFilter, config.Roll),
        _ => null,
    };

    private static void LogEngineMessage(string message, Exception? exception)
    {
        if (exception == null) Logger.LogWarning(message);
        else Logger.LogFormat(LogType.Error, exception, "{0}\r\nstackTrace:\r\n{1}", message, exception);
    }
}
