using System.Numerics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Runs an application without a window or sound, for tests and screenshots. The caller controls the time and the input.
/// </summary>
public sealed class HeadlessApp : IDisposable
{
    private const double FrameSeconds = 1.0 / 60;

    private readonly string? _ownFolder;

    /// <param name="dataFolder">
    /// Folder for saved data. If null, the app uses a temporary folder and deletes it at the end.
    /// </param>
    /// <param name="startsAt">Time of the first frame. <see cref="Noon"/> if null.</param>
    public HeadlessApp(string? dataFolder = null, DateTimeOffset? startsAt = null, ISoundDevice? sound = null)
    {
        if (dataFolder == null)
        {
            _ownFolder = Directory.CreateTempSubdirectory("velkgame-").FullName;
            dataFolder = _ownFolder;
        }

        var host = new AppHost(dataFolder, Path.Combine(AppContext.BaseDirectory, "content"));
        App = new App(host, new Clock(startsAt ?? Noon), sound ?? new SilentDevice());
    }

    /// <summary>
    /// A time far from midnight, both on this computer and in the server's time zone, so that no new day begins unexpectedly.
    /// </summary>
    public static DateTimeOffset Noon { get; } = new(2026, 6, 17, 12, 0, 0, TimeSpan.FromHours(8));

    public App App { get; }

    /// <summary>
    /// Raised after each frame. Game time stands still while the handlers run, so they can wait for other threads.
    /// </summary>
    public event Action? Stepped;

    /// <summary>Simulates a number of seconds at 60 frames per second. Without an argument, runs a single frame.</summary>
    public HeadlessApp Step(double seconds = FrameSeconds)
    {
        // Allow for rounding errors, which could add an extra frame.
        for (double left = seconds; left > 1e-9; left -= FrameSeconds)
        {
            App.RunFrame(Math.Min(left, FrameSeconds));
            App.EndFrame();
            Stepped?.Invoke();
        }
        return this;
    }

    /// <summary>Runs frames until a condition is met. Returns false after a timeout.</summary>
    public bool StepUntil(Func<bool> condition, double timeout = 30)
    {
        for (double passed = 0; passed < timeout && !condition(); passed += FrameSeconds) Step();
        return condition();
    }

    /// <summary>Taps a point on the canvas.</summary>
    public HeadlessApp Click(float x, float y) => Drag(x, y, x, y, frames: 1);

    /// <summary>Drags a finger across the canvas.</summary>
    public HeadlessApp Drag(float fromX, float fromY, float toX, float toY, int frames = 10)
    {
        var from = new Vector2(fromX, fromY);
        var to = new Vector2(toX, toY);
        for (int i = 0; i <= frames; i++)
        {
            App.Input.Touch(0, Vector2.Lerp(from, to, (float)i / frames), down: true);
            Step();
        }
        App.Input.Touch(0, to, down: false);
        return Step();
    }

    /// <summary>Presses a key for one frame.</summary>
    public HeadlessApp Press(Key key)
    {
        App.Input.Press(key);
        Step();
        App.Input.Release(key);
        return this;
    }

    public HeadlessApp Type(string text)
    {
        App.Input.Type(text);
        return Step();
    }

    /// <summary>Draws the canvas.</summary>
    /// <param name="scale">Pixels per canvas unit.</param>
    public SKImage Draw(float scale = 1)
    {
        var size = new SKImageInfo((int)(App.CanvasWidth * scale), (int)(App.CanvasHeight * scale));
        using SKSurface surface = SKSurface.Create(size);
        surface.Canvas.Scale(scale);
        App.Draw(surface.Canvas);
        return surface.Snapshot();
    }

    /// <summary>Saves a screenshot as a PNG file.</summary>
    public HeadlessApp SaveScreenshot(string path, float scale = 1)
    {
        using SKImage image = Draw(scale);
        using SKData data = image.Encode(SKEncodedImageFormat.Png, 100);
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        using FileStream stream = File.Create(path);
        data.SaveTo(stream);
        return this;
    }

    public void Dispose()
    {
        App.Dispose();
        if (_ownFolder != null) Directory.Delete(_ownFolder, recursive: true);
    }
}
