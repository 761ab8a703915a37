using System.Diagnostics;
using SkiaSharp;
using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>
/// Shows a full screen (a background, 300 pictures, 100 texts, 60 panels; a third of it moves) without a frame cap and
/// prints how long frames take and what they allocate.
/// </summary>
internal sealed class Benchmark : Node
{
    private const int Pictures = 300, Texts = 100, Panels = 60;
    private const double WarmUp = 3, Measured = 8;

    private readonly List<double> _frames = [];
    private readonly List<Node> _moving = [];
    private long _lastFrame = Stopwatch.GetTimestamp(), _allocated;
    private int _collections;

    private Benchmark()
    {
        SetSize(App.CanvasWidth, App.CanvasHeight);
        Add(new Image { Picture = Engine.Pictures.Get("loading"), Width = Width, Height = Height });
        string[] names = Engine.Pictures.Names.Where(name => name.StartsWith("icon-")).ToArray();
        for (int i = 0; i < Panels; i++)
            Place(new Node { Style = Theme.Get("panel"), Width = 112, Height = 88 }, i, Panels, 6);
        for (int i = 0; i < Pictures; i++)
            Place(new Image { Picture = Engine.Pictures.Get(names[i % names.Length]), Width = 48, Height = 48 }, i, Pictures, 15);
        for (int i = 0; i < Texts; i++)
            Place(new Text { Width = 140, Height = 30 }, i, Texts, 5).PlainText = $"Level {i * 37}";
    }

    public static int Run(WindowHost host)
    {
        host.TargetFrameRate = 10000;
        host.App.Root.Add(new Benchmark());
        host.Run();
        return 0;
    }

    protected override void OnUpdate(float seconds)
    {
        double time = App.Current.Clock.UnscaledTime;
        for (int i = 0; i < _moving.Count; i++) _moving[i].OffsetX = 20 * MathF.Sin((float)time * 2 + i);

        double frame = Stopwatch.GetElapsedTime(_lastFrame).TotalMilliseconds;
        _lastFrame = Stopwatch.GetTimestamp();
        if (time < WarmUp)
        {
            _allocated = GC.GetAllocatedBytesForCurrentThread();
            _collections = GC.CollectionCount(0);
            return;
        }
        _frames.Add(frame);
        if (time > WarmUp + Measured) Report();
    }

    private T Place<T>(T node, int index, int count, int columns) where T : Node
    {
        int rows = (count + columns - 1) / columns;
        node.SetPosition(10 + index % columns * (Width - 20) / columns, 10 + index / columns * (Height - 20) / rows);
        Add(node);
        if (index % 3 == 0) _moving.Add(node);
        return node;
    }

    private void Report()
    {
        long allocated = GC.GetAllocatedBytesForCurrentThread() - _allocated;
        _frames.Sort();
        Console.WriteLine($"{_frames.Count / _frames.Sum() * 1000:f0} frames a second on {App.Current.Host.GraphicsName}, {App.Current.Host.WindowPixels}");
        Console.WriteLine($"median {_frames[_frames.Count / 2]:f1} ms, slowest of 100 {_frames[_frames.Count * 99 / 100]:f1} ms");
        Console.WriteLine($"{allocated / _frames.Count} bytes allocated per frame, {GC.CollectionCount(0) - _collections} collections");
        App.Current.Host.Quit();
    }
}
