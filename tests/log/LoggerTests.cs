/*
 * Checks which messages the static Logger passes on, how it copes with outputs that fail, and what
 * ends up in its log file. Each test sets up the loggers with Logger.Init, writes through Debug or
 * Logger, and then reads the result from a Recorder, a ClosedTerminal or the file. Since Logger is
 * shared by the whole process, Dispose puts a console logger back before the app goes away.
 */
using System.Collections.Concurrent;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class LoggerTests : IDisposable
{
    private sealed class Recorder(LogLevel level, int filter) : BaseLogger(level, filter)
    {
        public List<string> Lines { get; } = [];

        /// <summary>
        /// Drops everything up to the first space, that space and the four characters after it. For
        /// example, "abc 123 [Log] x" becomes "[Log] x".
        /// </summary>
        protected override void Write(string line) => Lines.Add(line[(line.IndexOf(' ') + 5)..]);
    }

    /// <summary>
    /// Keeps each line before it throws, so a test can see that a write was tried and failed. The
    /// queue is concurrent because the test reads it while lines may still be arriving.
    /// </summary>
    private sealed class ClosedTerminal : StringWriter
    {
        public ConcurrentQueue<string?> RejectedLines { get; } = [];

        public override void WriteLine(string? value)
        {
            RejectedLines.Enqueue(value);
            throw new IOException("as the test wants");
        }
    }

    private readonly HeadlessApp _app = new();

    public void Dispose()
    {
        Logger.Init([new LogConfig { Type = "Console" }]);
        _app.Dispose();
    }

    /// <summary>
    /// In the rows with filter 0 the level alone decides. The other rows show that 31 passes all
    /// four types, 8 just warnings and 1 just exceptions.
    /// </summary>
    [Theory]
    [InlineData(LogLevel.Log, 31, "Log Warning Error Exception")]
    [InlineData(LogLevel.Warning, 0, "Log Warning Error")]
    [InlineData(LogLevel.Error, 0, "Error")]
    [InlineData(LogLevel.Log, 8, "Warning")]
    [InlineData(LogLevel.Exception, 1, "Exception")]
    public void Logger_writes_only_messages_that_match_its_level_and_filter(LogLevel level, int filter, string expectedTypes)
    {
        var recorder = new Recorder(level, filter);
        // Removes the loggers set up before, so that the recorder is the only one left.
        Logger.Init([]);
        Logger.AppendLogger(recorder);
        // The braces would make formatting throw if the message were taken for a format string.
        Debug.Log("{braces}");
        Debug.LogWarning("careful");
        Debug.LogError("wrong");
        Logger.LogException(new InvalidOperationException("thrown"), null);

        // Each line starts with its type in brackets.
        IEnumerable<string> types = recorder.Lines.Select(line => line.Split('[', ']')[1]);
        // Splitting at the brackets leaves the type at index 1, after the empty text before the
        // first bracket. The joined string also reveals a wrong order or a message written twice.
        Assert.Equal(expectedTypes, string.Join(' ', types));
    }

    [Fact]
    public void Log_messages_that_cannot_be_written_are_ignored()
    {
        // This file behaves like a full disk.
        Logger.Init([new() { Type = "File", LogFile = "/dev/full" }, new() { Type = "Console" }]);
        TextWriter terminal = Console.Out;
        var closedTerminal = new ClosedTerminal();
        Console.SetOut(closedTerminal);
        try
        {
            Debug.Log("lost");
            Debug.LogError("lost too");
            // There's only an argument 0, so formatting this message fails. That must not reach
            // the caller either.
            Logger.LogFormat(LogType.Log, null, "{1}", "no place for it");
            Logger.Close();

            // Messages from earlier tests may still be in the queue.
            Assert.True(SpinWait.SpinUntil(
                () => closedTerminal.RejectedLines.Any(line => line!.Contains("lost too")), TimeSpan.FromSeconds(30)));
        }
        finally
        {
            // Console.Out belongs to the whole process, so it has to be restored even if the wait
            // fails.
            Console.SetOut(terminal);
        }
    }

    [Fact]
    public void Log_file_is_overwritten_at_each_start()
    {
        StartFileLog();
        Debug.Log("first run");

        // Starts the log again under the same name, which must empty the file. Close has to come
        // before reading, and messages after it must not reach the file.
        StartFileLog();
        Debug.Log("second run");
        Logger.Close();
        Debug.Log("too late");

        string text = File.ReadAllText(LogFile);
        Assert.StartsWith("******", text);
        Assert.Contains("second run", text);
        Assert.DoesNotContain("first run", text);
        Assert.DoesNotContain("too late", text);
    }

    [Fact]
    public void Log_file_includes_errors_from_the_engine()
    {
        StartFileLog();
        // The exception has to end up in the log and must not escape from Step, or the test would
        // fail there.
        _app.App.Updating += () => throw new InvalidOperationException("an error of the engine");
        _app.Step();
        Logger.Close();
        Assert.Contains("an error of the engine", File.ReadAllText(LogFile));
    }

    /// <summary>
    /// With Roll set, the name "Normal.Log.txt" given in StartFileLog turns into this one, inside
    /// the app's data folder.
    /// </summary>
    private string LogFile => Path.Combine(_app.App.Host.DataFolder, "Normal_1.Log_1.txt");

    private static void StartFileLog() => Logger.Init([new() { Type = "File", LogFile = "Normal.Log.txt", Roll = true }]);
}
