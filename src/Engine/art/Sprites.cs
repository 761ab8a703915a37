using System.Collections.Concurrent;
using System.Diagnostics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Renders pictures to pixels. The window's thread does this for a few milliseconds per frame and leaves the rest to other
/// threads. Without a window, pictures are always rendered immediately.
/// </summary>
internal static class Sprites
{
    private const double FrameBudgetMilliseconds = 4;
    private const float ZoomStep = 1.15f;
    private const int MostPixels = 4096, SteadyFrames = 10, OldFrames = 60, SweepFrames = 300;

    private static readonly HashSet<DrawnPicture> drawn = [];
    private static readonly ConcurrentQueue<Sprite> finished = new();
    private static readonly List<DrawnPicture> old = [];
    private static Atlas? _atlas, _oldAtlas;
    private static SpriteCache? _cache;
    private static double _spent;
    private static float _newScale;
    private static int _newScaleFrames, _oldFrames, _underWay;

    // Headless apps can run on several threads, each at a different scale.
    [ThreadStatic] private static float _windowScale;
    [ThreadStatic] private static bool _inWindow;

    /// <summary>Whether other threads are still drawing pictures that the window needs.</summary>
    public static bool IsDrawing => Volatile.Read(ref _underWay) > 0 || !finished.IsEmpty;

    /// <summary>Pixels per canvas unit.</summary>
    public static float WindowScale => _windowScale > 0 ? _windowScale : 1;

    /// <summary>Number of the window's current frame.</summary>
    public static int Frame { get; private set; }

    /// <summary>Makes the current thread the one that draws the window, and loads the art in the background.</summary>
    /// <param name="cacheFolder">Folder for rendered pictures.</param>
    public static void Prepare(string cacheFolder)
    {
        _inWindow = true;
        _cache = new SpriteCache(cacheFolder);
        Task.Run(() => Pictures.Has(""));
    }

    /// <summary>
    /// Prepares for drawing a frame: handles changes of the window's size, frees pictures that are no longer needed, and moves
    /// finished ones to the graphics card.
    /// </summary>
    public static void BeginFrame(SKCanvas canvas)
    {
        float scale = canvas.TotalMatrix.ScaleX;
        if (!_inWindow)
        {
            _windowScale = scale;
            return;
        }
        GRRecordingContext? context = canvas.Context;
        _spent = 0;
        if (++Frame % SweepFrames == 0) DropIdle();
        if (!Steady(scale) || _atlas is { Full: true } || _atlas?.Context != context) BeginAnew(context, scale);
        else if (old.Count > 0 && ++_oldFrames == OldFrames) DropOld();
        if (finished.IsEmpty) return;
        var ready = new List<Sprite>();
        while (finished.TryDequeue(out Sprite? sprite))
        {
            if (sprite.Dropped) sprite.Drop();
            if (context == null || sprite.Image is not { } image) continue;
            if (Atlas.Takes(image)) ready.Add(sprite);
            // Without a copy in main memory, it takes up half the space.
            else if (context is GRContext card && image.ToTextureImage(card) is { } texture)
            {
                sprite.Image = texture;
                image.Dispose();
            }
        }
        if (ready.Count > 0) _atlas!.Add(ready);
    }

    /// <summary>
    /// Returns the scale at which a picture should be rendered, in pixels per picture unit. Small changes of its size, such as
    /// those by tweens, don't affect it.
    /// </summary>
    public static float ScaleFor(in SKMatrix matrix, float stretch, float width)
    {
        float actual = stretch * MathF.Sqrt(Math.Abs(matrix.ScaleX * matrix.ScaleY - matrix.SkewX * matrix.SkewY));
        float resting = _windowScale > 0 ? stretch * _windowScale : actual;
        float ratio = actual / resting;
        if (ratio is < .8f or > 1.15f) resting *= MathF.Pow(ZoomStep, MathF.Ceiling(MathF.Log(ratio, ZoomStep) - .01f));
        return Math.Clamp(MathF.Round(width * resting), 1, MostPixels) / width;
    }

    /// <summary>Renders a sprite, either now or, if there's no time left in this frame, on another thread.</summary>
    /// <param name="aside">Whether a window should always use another thread.</param>
    public static void Make(DrawnPicture picture, Sprite sprite, bool aside)
    {
        lock (drawn) drawn.Add(picture);
        if (!_inWindow) Paint(picture, sprite);
        else if (aside || _spent >= FrameBudgetMilliseconds) Watch(Task.Run(() => Finish(picture, sprite)));
        else
        {
            long start = Stopwatch.GetTimestamp();
            Finish(picture, sprite);
            _spent += Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
    }

    /// <summary>Counts a task as <see cref="IsDrawing"/> until it has ended.</summary>
    public static T Watch<T>(T drawing) where T : Task
    {
        Interlocked.Increment(ref _underWay);
        drawing.ContinueWith(_ => Interlocked.Decrement(ref _underWay), TaskContinuationOptions.ExecuteSynchronously);
        return drawing;
    }

    private static void Finish(DrawnPicture picture, Sprite sprite) => Guard.Call(() =>
    {
        if (_cache?.TryRead(picture, sprite) != true) Paint(picture, sprite);
        finished.Enqueue(sprite);
    }, "Drawing a picture");

    private static void Paint(DrawnPicture picture, Sprite sprite)
    {
        using var recorder = new SKPictureRecorder();
        picture.Paint(recorder.BeginRecording(picture.Reach, useRTree: true));
        using SKPicture shapes = recorder.EndRecording();

        SKRect frame = picture.Frame, ink = shapes.CullRect;
        ink.Offset(-frame.Left, -frame.Top);
        float scale = sprite.Scale;
        sprite.Place = new SKRectI((int)MathF.Floor(ink.Left * scale) - 1, (int)MathF.Floor(ink.Top * scale) - 1,
            (int)MathF.Ceiling(ink.Right * scale) + 1, (int)MathF.Ceiling(ink.Bottom * scale) + 1);
        using SKSurface surface = SKSurface.Create(new SKImageInfo(sprite.Place.Width, sprite.Place.Height));
        SKCanvas canvas = surface.Canvas;
        canvas.Translate(-sprite.Place.Left, -sprite.Place.Top);
        canvas.Scale(scale);
        canvas.Translate(-frame.Left, -frame.Top);
        canvas.DrawPicture(shapes);
        if (_cache != null)
        {
            using SKPixmap pixels = surface.PeekPixels();
            _cache.Write(picture, sprite, pixels.GetPixelSpan());
        }
        sprite.Image = surface.Snapshot();
    }

    // While the window is being resized, keep using the old pictures.
    private static bool Steady(float scale)
    {
        if (scale == _windowScale) return true;
        _newScaleFrames = scale == _newScale ? _newScaleFrames + 1 : 0;
        _newScale = scale;
        return _windowScale > 0 && _newScaleFrames < SteadyFrames;
    }

    private static void BeginAnew(GRRecordingContext? context, float scale)
    {
        // Keep the old pictures on the screen until they have been rendered again.
        DropOld();
        _oldAtlas = _atlas;
        _oldFrames = 0;
        _atlas = context == null ? null : new Atlas(context, scale);
        _windowScale = scale;
        finished.Clear();
        lock (drawn)
        {
            foreach (DrawnPicture picture in drawn) picture.DropSprites(keepLast: true);
            old.AddRange(drawn);
            drawn.Clear();
        }
    }

    /// <summary>
    /// Drops pictures that haven't been used for a while. When they're needed again, they're loaded from the cache.
    /// </summary>
    private static void DropIdle()
    {
        lock (drawn)
            foreach (DrawnPicture picture in drawn) picture.DropIdle();
    }

    private static void DropOld()
    {
        foreach (DrawnPicture picture in old) picture.DropOld();
        old.Clear();
        _oldAtlas?.Dispose();
        _oldAtlas = null;
    }
}
