using System.Collections.Concurrent;
using System.Text;

namespace VelkGame;

/// <summary>
/// Base class for log destinations, which filters messages by level and type. If a message can't be written, for example because
/// the disk is full, it's dropped, because logging must never cause an error.
/// </summary>
public abstract class BaseLogger(LogLevel level, int filter) : ILogger
{
    /// <summary>A filter that includes all types of messages.</summary>
    public const int AllTypes = ExceptionBit | ErrorBit | AssertBit | WarningBit | LogBit;

    // The filter consists of these bits. If it's 0, only the level decides which types are written.
    private const int ExceptionBit = 1, ErrorBit = 2, AssertBit = 4, WarningBit = 8, LogBit = 16;

    public void LogFormat(LogType type, object? context, string format, params object?[] args)
    {
        if (IsLogTypeAllowed(type)) IgnoreErrors(() => Write($"{Logger.Time}[{type}]{string.Format(format, args)}"));
    }

    public void LogException(Exception exception, object? context)
    {
        if (IsLogTypeAllowed(LogType.Exception)) IgnoreErrors(() => Write($"{Logger.Time}[Exception]{exception}"));
    }

    public virtual void Close()
    {
    }

    protected static void IgnoreErrors(Action write)
    {
        try
        {
            write();
        }
        catch (Exception)
        {
            // There's no other place where this error could be reported.
        }
    }

    protected abstract void Write(string line);

    /// <summary>
    /// Returns whether to write messages of this type. Levels and types are numbered differently, so the level Warning includes
    /// normal messages.
    /// </summary>
    protected bool IsLogTypeAllowed(LogType type)
    {
        // The filter can allow exceptions at any level.
        if (type == LogType.Exception && (filter & ExceptionBit) != 0) return true;
        if ((int)level < (int)type) return false;
        // Without a filter, only the level counts.
        if (filter == 0) return true;

        int bit = type switch
        {
            LogType.Error => ErrorBit,
            LogType.Assert => AssertBit,
            LogType.Warning => WarningBit,
            LogType.Log => LogBit,
            _ => 0,
        };
        return (filter & bit) != 0;
    }
}

/// <summary>
/// Writes to the terminal on a separate thread, because a terminal blocks all output while its user selects text. If that takes
/// too long, messages are dropped.
/// </summary>
public sealed class ConsoleLogger(LogLevel level, int filter) : BaseLogger(level, filter)
{
    private static readonly BlockingCollection<string> lines = new(boundedCapacity: 10_000);

    static ConsoleLogger()
    {
        var writer = new Thread(WriteLines) { IsBackground = true, Name = "Terminal" };
        writer.Start();
        AppDomain.CurrentDomain.ProcessExit += (_, _) =>
        {
            lines.CompleteAdding();
            writer.Join(millisecondsTimeout: 1000);
        };
    }

    protected override void Write(string line) => lines.TryAdd(line);

    private static void WriteLines()
    {
        foreach (string line in lines.GetConsumingEnumerable()) IgnoreErrors(() => Console.WriteLine(line));
    }
}

/// <summary>Writes to a file, which is overwritten at each start.</summary>
public sealed class FileLogger : BaseLogger
{
    /// <summary>If this bit is set in the filter, the file is written in large blocks instead of line by line.</summary>
    public const int BufferedBit = 32;

    /// <summary>
    /// Maximum size of the file. It's much more than a day of playing needs, but an error that keeps repeating must not fill the
    /// disk.
    /// </summary>
    private const long MaxFileSize = 100 << 20;

    private readonly Lock _lock = new();
    private StreamWriter? _writer;

    public FileLogger(string path, LogLevel level, int filter, bool roll) : base(level, filter)
    {
        if (roll)
        {
            string folder = Path.GetDirectoryName(path) ?? "";
            path = Path.Combine(folder, Path.GetFileName(path).Replace(".", "_1."));
        }

        try
        {
            bool isBuffered = (filter & BufferedBit) != 0;
            _writer = new StreamWriter(path, append: false, new UTF8Encoding(false)) { AutoFlush = !isBuffered };
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            IgnoreErrors(() => Console.Error.WriteLine($"No log file: {e.Message}"));
        }
        IgnoreErrors(() => Write($"******{DateTime.Now:yyyy-MM-dd HH:mm:ss.fff}******"));
    }

    public override void Close()
    {
        lock (_lock)
        {
            IgnoreErrors(() => _writer?.Dispose());
            _writer = null;
        }
    }

    protected override void Write(string line)
    {
        lock (_lock)
        {
            if (_writer?.BaseStream.Position < MaxFileSize) _writer.Write(line + "\n");
        }
    }
}
