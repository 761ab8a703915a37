using System.Diagnostics;
using VelkGame.Engine;
using VelkGame.UI;

namespace VelkGame.Desktop;

/// <summary>
/// Measures the startup time, the memory use, and the time per frame in the busiest scenes and on every screen. If the command
/// line names some screens, only measures the time per frame on those.
/// </summary>
internal sealed class Benchmark : IDisposable
{
    private const double SceneSeconds = 5, ScreenSeconds = 0.5, SettlingSeconds = 3, FrameMilliseconds = 1000.0 / 60;
    private const int StartCount = 3, TourCount = 3;

    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
    private readonly List<double> _frameTimes = [];
    private readonly List<string> _slowScenes = [];
    private WindowHost? _host;

    public static int Run(string[] screens)
    {
        if (!ScreenTour.CheckScreenNames(screens)) return 1;

        using var benchmark = new Benchmark();
        bool measuresEverything = screens.Length == 0;
        if (measuresEverything)
        {
            bool isMeasured = benchmark.MeasureStartups() && benchmark.MeasureScenes();
            if (!isMeasured) return 1;
        }
        return benchmark.MeasureScreens(screens) ? 0 : 1;
    }

    public void Dispose()
    {
        _host?.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    private bool MeasureStartups()
    {
        for (int i = 0; i < StartCount; i++)
        {
            bool isStarted = MeasureStartup();
            if (!isStarted) return false;
        }
        return true;
    }

    /// <summary>
    /// Starts the game in a separate process, and measures the time until the main screen can be used. Returns false if the game
    /// can't start. In that case, the separate process has printed the reason.
    /// </summary>
    private bool MeasureStartup()
    {
        ProcessStartInfo start = Program.GetRestartInfo(["--player", "new"]);
        start.RedirectStandardOutput = true;
        var watch = Stopwatch.StartNew();
        using Process game = Process.Start(start)!;

        // The game writes this to its log as soon as the player can use the main screen.
        const string readyMessage = "is usable";
        string? line;
        do line = game.StandardOutput.ReadLine();
        while (line != null && !line.Contains(readyMessage));

        bool hasExited = line == null;
        if (hasExited) return false;

        double seconds = watch.Elapsed.TotalSeconds;
        double cpuSeconds = game.TotalProcessorTime.TotalSeconds;
        Console.WriteLine($"Startup: {seconds:f2} s, {cpuSeconds:f2} s of CPU time, {GetMegabytes(game)} MB");
        game.Kill();
        game.WaitForExit();
        return true;
    }

    private bool MeasureScenes()
    {
        if (OpenWindow("scenes") is not { } host) return false;

        Console.WriteLine($"{host.WindowPixels.Width} × {host.WindowPixels.Height} pixels on {host.GraphicsName}");
        MeasureScene("1,200 pictures", () => new Crowd());
        MeasureScene("The same as a single batch", () => new BatchedCrowd());
        MeasureScene("A full screen", () => new BusyScreen());
        MeasureScene("The city in use", () => new CityTour());
        MeasureScene("The busiest fight", () => new BusyFight());
        return true;
    }

    private void MeasureScene(string name, Func<Node> create)
    {
        using Node scene = create();
        _host!.App.Root.Add(scene);
        Wait(SettlingSeconds);
        MeasureFrames(name, SceneSeconds);
    }

    private bool MeasureScreens(string[] screens)
    {
        if (OpenWindow("screens") is not { } host) return false;

        using var game = new GuidedGame(host.App, host.Step, Click);
        bool isStarted = game.Start("late", LocalizationManager.DEFAULT_LANGUAGE);
        if (!isStarted) return false;

        Console.WriteLine($"In the city: {GetMegabytes(Process.GetCurrentProcess())} MB");
        game.VisitScreens(screens, name => MeasureFrames(name, ScreenSeconds));
        bool visitsAllScreens = screens.Length == 0;
        if (visitsAllScreens) MeasureMemory(game);

        Console.WriteLine(_slowScenes.Count == 0
            ? "All reach 60 frames per second."
            : $"Below 60 frames per second: {string.Join(", ", _slowScenes)}");
        return true;

        void Click(float x, float y)
        {
            // A click takes several frames, because the window handles the press and the release separately.
            const int clickFrames = 3;
            host.Click(x, y);
            for (int frame = 0; frame < clickFrames; frame++) host.Step();
        }
    }

    /// <summary>
    /// Prints the memory use after each of several tours of all screens, to show whether it keeps growing. The caller must have
    /// completed the first tour.
    /// </summary>
    private static void MeasureMemory(GuidedGame game)
    {
        for (int tour = 1; tour <= TourCount; tour++)
        {
            if (tour > 1) game.VisitScreens(screens: [], onArrival: _ => { });
            Console.WriteLine($"After {tour} tours of all screens: {GetMegabytes(Process.GetCurrentProcess())} MB");
        }
    }

    private WindowHost? OpenWindow(string name)
    {
        _host?.Dispose();
        _host = Program.OpenWindow(Directory.CreateDirectory(Path.Combine(_folder, name)).FullName);
        const int unlimited = 0;
        _host?.TargetFrameRate = unlimited;
        return _host;
    }

    private void Wait(double seconds)
    {
        double end = _host!.App.Clock.UnscaledTime + seconds;
        while (_host.App.Clock.UnscaledTime < end) _host.Step();
    }

    private void MeasureFrames(string name, double seconds)
    {
        long bytesBefore = GC.GetAllocatedBytesForCurrentThread();
        TimeSpan cpuTimeBefore = Environment.CpuUsage.TotalTime;
        RecordFrameTimes(seconds);
        TimeSpan cpuTime = Environment.CpuUsage.TotalTime - cpuTimeBefore;
        long bytes = GC.GetAllocatedBytesForCurrentThread() - bytesBefore;

        int count = _frameTimes.Count;
        _frameTimes.Sort();
        double median = GetPercentile(50);
        if (median > FrameMilliseconds) _slowScenes.Add(name);

        // Other programs slow some frames down, so the fastest frames show best how long a frame takes on an idle computer.
        Console.WriteLine($"{name}: median {median:f1} ms, fastest of 10 {GetPercentile(10):f1} ms, "
            + $"slowest of 100 {GetPercentile(99):f1} ms; {cpuTime.TotalMilliseconds / count:f1} ms of CPU time, "
            + $"{bytes / count} bytes allocated");

        double GetPercentile(int percent) => _frameTimes[count * percent / 100];
    }

    private void RecordFrameTimes(double seconds)
    {
        _frameTimes.Clear();
        double end = _host!.App.Clock.UnscaledTime + seconds;
        while (_host.App.Clock.UnscaledTime < end)
        {
            long frameStart = Stopwatch.GetTimestamp();
            _host.Step();
            _frameTimes.Add(Stopwatch.GetElapsedTime(frameStart).TotalMilliseconds);
        }
    }

    private static long GetMegabytes(Process process)
    {
        process.Refresh();
        return process.WorkingSet64 >> 20;
    }
}
