using System.Collections.Concurrent;
using System.Text;

namespace VelkGame;

/// <summary>
/// Decides by level and filter which messages a sink takes. A line that can't be written, on a full disk or a closed terminal,
/// is dropped: nothing may fail because it logs.
/// </summary>
public abstract class BaseLogger(LogLevel level, int filter) : ILogger
{
    private const int ExceptionBit = 1;

    public void LogFormat(LogType type, object? context, string format, params object?[] args)
    {
        if (IsLogTypeAllowed(type)) Try(() => Write($"{Logger.Time}[{type}]{string.Format(format, args)}"));
    }

    public void LogException(Exception exception, object? context)
    {
        if (IsLogTypeAllowed(LogType.Exception)) Try(() => Write($"{Logger.Time}[Exception]{exception}"));
    }

    public virtual void Close()
    {
    }

    protected static void Try(Action write)
    {
        try { write(); }
        catch (Exception) { /* There is no other place to tell it. */ }
    }

    protected abstract void Write(string line);

    /// <summary>Levels and types count differently: a sink of level Warning takes ordinary lines too.</summary>
    protected bool IsLogTypeAllowed(LogType type)
    {
        if (type == LogType.Exception && (filter & ExceptionBit) != 0) return true;
        if ((int)level < (int)type) return false;
        int bit = type switch { LogType.Error => 2, LogType.Assert => 4, LogType.Warning => 8, LogType.Log => 16, _ => 0 };
        return filter == 0 || (filter & bit) != 0;
    }
}

/// <summary>
/// Writes to the terminal that the game was started from, beside the game: a terminal holds its output, and whoever writes, while
/// its user marks text. Lines that it doesn't take for long are lost.
/// </summary>
public sealed class ConsoleLogger(LogLevel level, int filter) : BaseLogger(level, filter)
{
    private static readonly BlockingCollection<string> lines = new(boundedCapacity: 10_000);

    static ConsoleLogger()
    {
        var writer = new Thread(() =>
        {
            foreach (string line in lines.GetConsumingEnumerable()) Try(() => Console.WriteLine(line));
        }) { IsBackground = true, Name = "Terminal" };
        writer.Start();
        AppDomain.CurrentDomain.ProcessExit += (_, _) =>
        {
            lines.CompleteAdding();
            writer.Join(1000);
        };
    }

    protected override void Write(string line) => lines.TryAdd(line);
}

/// <summary>Writes to a file that begins anew with every start.</summary>
public sealed class FileLogger : BaseLogger
{
    private const int BufferedBit = 32;

    /// <summary>
    /// Far more than a day of play writes: a fault that repeats, or a server that provokes it, must not fill the disk.
    /// </summary>
    private const long MostBytes = 100 << 20;

    private readonly Lock _lock = new();
    private StreamWriter? _writer;

    public FileLogger(string path, LogLevel level, int filter, bool roll) : base(level, filter)
    {
        if (roll) path = Path.Combine(Path.GetDirectoryName(path) ?? "", Path.GetFileName(path).Replace(".", "_1."));
        try
        {
            _writer = new StreamWriter(path, false, new UTF8Encoding(false)) { AutoFlush = (filter & BufferedBit) == 0 };
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Try(() => Console.Error.WriteLine($"No log file: {e.Message}"));
        }
        Try(() => Write($"******{DateTime.Now:yyyy-MM-dd HH:mm:ss.fff}******"));
    }

    public override void Close()
    {
        lock (_lock)
        {
            Try(() => _writer?.Dispose());
            _writer = null;
        }
    }

    protected override void Write(string line)
    {
        lock (_lock)
            if (_writer?.BaseStream.Position < MostBytes) _writer.Write(line + "\n");
    }
}
