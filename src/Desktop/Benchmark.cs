using System.Diagnostics;
using VelkGame.Engine;
using VelkGame.UI;

namespace VelkGame.Desktop;

/// <summary>
/// Measures startup time, frame times of the busiest scenes and of every screen, and memory use. With the names of screens, it
/// only measures their frame times.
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
        if (!ScreenTour.CheckScreens(screens)) return 1;
        using var benchmark = new Benchmark();
        if (screens.Length == 0)
        {
            for (int i = 0; i < StartCount; i++)
                if (!benchmark.MeasureStartup()) return 1;
            if (!benchmark.MeasureScenes()) return 1;
        }
        return benchmark.MeasureScreens(screens) ? 0 : 1;
    }

    public void Dispose()
    {
        _host?.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    /// <summary>
    /// Measures the time until the main screen can be used, in a separate process. If the game can't start, that process prints
    /// the reason.
    /// </summary>
    private bool MeasureStartup()
    {
        ProcessStartInfo start = Program.GetRestartInfo(["--player", "new"]);
        start.RedirectStandardOutput = true;
        var watch = Stopwatch.StartNew();
        using Process game = Process.Start(start)!;
        string? line;
        do line = game.StandardOutput.ReadLine();
        while (line?.Contains("is usable") == false);
        if (line == null) return false;
        TimeSpan passed = watch.Elapsed, worked = game.TotalProcessorTime;
        Console.WriteLine(
            $"Start: {passed.TotalSeconds:f2} s, {worked.TotalSeconds:f2} s of work on all cores, {GetMegabytes(game)} MB");
        game.Kill();
        game.WaitForExit();
        return true;
    }

    private bool MeasureScenes()
    {
        if (OpenWindow("scenes") is not { } host) return false;
        Console.WriteLine($"{host.WindowPixels.Width} × {host.WindowPixels.Height} pixels on {host.GraphicsName}");
        foreach ((string name, Func<Node> make) in new (string, Func<Node>)[]
        {
            ("1,200 pictures", () => new Crowd()), ("The same as a bare batch", () => new BareCrowd()),
            ("A full screen", () => new FullScreen()), ("The city in use", () => new CityTour()),
            ("The busiest fight", () => new BusyFight()),
        })
        {
            using Node scene = make();
            host.App.Root.Add(scene);
            Wait(SettlingSeconds);
            Measure(name, SceneSeconds);
        }
        return true;
    }

    private bool MeasureScreens(string[] screens)
    {
        if (OpenWindow("screens") is not { } host) return false;
        using var game = new GuidedGame(host.App, host.Step, (x, y) =>
        {
            host.Click(x, y);
            for (int frame = 0; frame < 3; frame++) host.Step();
        });
        if (!game.Start("late", LocalizationManager.DEFAULT_LANGUAGE)) return false;
        Console.WriteLine($"In the city: {GetMegabytes(Process.GetCurrentProcess())} MB");
        game.Tour(screens, name => Measure(name, ScreenSeconds));
        for (int round = 1; screens.Length == 0 && round <= TourCount; round++)
        {
            Console.WriteLine($"After {round} rounds through all screens: {GetMegabytes(Process.GetCurrentProcess())} MB");
            if (round < TourCount) game.Tour(screens, _ => { });
        }
        Console.WriteLine(_slowScenes.Count == 0
            ? "All reach 60 frames a second." : $"Below 60 frames a second: {string.Join(", ", _slowScenes)}");
        return true;
    }

    private WindowHost? OpenWindow(string name)
    {
        _host?.Dispose();
        _host = Program.OpenWindow(Directory.CreateDirectory(Path.Combine(_folder, name)).FullName);
        _host?.TargetFrameRate = 0;
        return _host;
    }

    private void Wait(double seconds)
    {
        for (double end = _host!.App.Clock.UnscaledTime + seconds; _host.App.Clock.UnscaledTime < end;) _host.Step();
    }

    private void Measure(string name, double seconds)
    {
        _frameTimes.Clear();
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        TimeSpan worked = Environment.CpuUsage.TotalTime;
        for (double end = _host!.App.Clock.UnscaledTime + seconds; _host.App.Clock.UnscaledTime < end;)
        {
            long begun = Stopwatch.GetTimestamp();
            _host.Step();
            _frameTimes.Add(Stopwatch.GetElapsedTime(begun).TotalMilliseconds);
        }
        worked = Environment.CpuUsage.TotalTime - worked;
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        _frameTimes.Sort();
        int count = _frameTimes.Count;
        double median = _frameTimes[count / 2];
        if (median > FrameMilliseconds) _slowScenes.Add(name);
        // Other programs can only slow frames down. The fastest tenth shows what a frame takes on an idle computer.
        Console.WriteLine($"{name}: median {median:f1} ms, quickest of 10 {_frameTimes[count / 10]:f1} ms, slowest of 100 "
            + $"{_frameTimes[count * 99 / 100]:f1} ms; {worked.TotalMilliseconds / count:f1} ms of work on all cores, "
            + $"{allocated / count} bytes allocated");
    }

    private static long GetMegabytes(Process process)
    {
        process.Refresh();
        return process.WorkingSet64 >> 20;
    }
}
