using System.Diagnostics;
using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>Shows scenes one after another without a frame cap and prints how long frames take and what they allocate.</summary>
internal sealed class Benchmark(params (string Name, Func<Node> Make)[] scenes) : Node
{
    private const double WarmUp = 3, Measured = 5;

    private readonly double[] _frames = new double[100_000];
    private int _scene = -1, _count, _collections;
    private long _lastFrame, _allocated;
    private double _startedAt;
    private TimeSpan _worked;

    protected override void OnUpdate(float seconds)
    {
        double frame = Stopwatch.GetElapsedTime(_lastFrame).TotalMilliseconds;
        _lastFrame = Stopwatch.GetTimestamp();
        double time = App.Current.Clock.UnscaledTime - _startedAt;
        if (_scene >= 0 && time < WarmUp)
        {
            _allocated = GC.GetAllocatedBytesForCurrentThread();
            _collections = GC.CollectionCount(0);
            _worked = Environment.CpuUsage.TotalTime;
        }
        else if (_scene >= 0 && time < WarmUp + Measured && _count < _frames.Length) _frames[_count++] = frame;
        else Next();
    }

    private void Next()
    {
        if (_scene >= 0) Report();
        else
        {
            (int width, int height) = App.Current.Host.WindowPixels;
            Console.WriteLine($"{width} × {height} pixels on {App.Current.Host.GraphicsName}");
        }
        if (ChildCount > 0) Children[0].Dispose();
        _count = 0;
        _startedAt = App.Current.Clock.UnscaledTime;
        if (++_scene < scenes.Length) Add(scenes[_scene].Make());
        else App.Current.Host.Quit();
    }

    private void Report()
    {
        TimeSpan worked = Environment.CpuUsage.TotalTime - _worked;
        long allocated = GC.GetAllocatedBytesForCurrentThread() - _allocated;
        Span<double> frames = _frames.AsSpan(0, _count);
        double all = 0;
        foreach (double frame in frames) all += frame;
        frames.Sort();
        Console.WriteLine($"{scenes[_scene].Name}: {_count / all * 1000:f0} frames a second, median {frames[_count / 2]:f1} ms, "
            + $"slowest of 100 {frames[_count * 99 / 100]:f1} ms; {worked.TotalMilliseconds / _count:f1} ms of work on all cores, "
            + $"{allocated / _count} bytes allocated per frame, {GC.CollectionCount(0) - _collections} collections");
    }
}
