using System.Collections.Concurrent;
using System.Diagnostics;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Turns pictures into pixels. In a window a frame makes what fits into a few milliseconds and leaves the rest to other
/// threads; without a window every picture is there at once.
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

    // Headless apps draw on threads and at scales of their own.
    [ThreadStatic] private static float _windowScale;
    [ThreadStatic] private static bool _inWindow;

    /// <summary>Whether other threads are still drawing pictures that the window needs.</summary>
    public static bool IsDrawing => Volatile.Read(ref _underWay) > 0 || !finished.IsEmpty;

    /// <summary>Pixels for a unit of the canvas.</summary>
    public static float WindowScale => _windowScale > 0 ? _windowScale : 1;

    /// <summary>Counts the frames of the window.</summary>
    public static int Frame { get; private set; }

    /// <summary>
    /// Makes this thread the window's. Others read the art while it opens; drawn pictures are kept in a folder.
    /// </summary>
    public static void Prepare(string cacheFolder)
    {
        _inWindow = true;
        _cache = new SpriteCache(cacheFolder);
        Task.Run(() => Pictures.Has(""));
    }

    /// <summary>Tells at which scale the canvas units of the coming frame are drawn.</summary>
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
            // On the card alone it takes half the memory.
            else if (context is GRContext card && image.ToTextureImage(card) is { } texture)
            {
                sprite.Image = texture;
                image.Dispose();
            }
        }
        if (ready.Count > 0) _atlas!.Add(ready);
    }

    /// <summary>
    /// The pixels for a unit that a picture needs. Tweens that make it a little smaller or larger don't change them.
    /// </summary>
    public static float ScaleFor(in SKMatrix matrix, float stretch, float width)
    {
        float actual = stretch * MathF.Sqrt(Math.Abs(matrix.ScaleX * matrix.ScaleY - matrix.SkewX * matrix.SkewY));
        float resting = _windowScale > 0 ? stretch * _windowScale : actual;
        float ratio = actual / resting;
        if (ratio is < .8f or > 1.15f) resting *= MathF.Pow(ZoomStep, MathF.Ceiling(MathF.Log(ratio, ZoomStep) - .01f));
        return Math.Clamp(MathF.Round(width * resting), 1, MostPixels) / width;
    }

    /// <summary>Makes the pixels of a sprite: now, or soon on another thread when this frame has no time left.</summary>
    /// <param name="aside">In a window it is always left to another thread.</param>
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

    /// <summary>Counts as <see cref="IsDrawing"/> until a drawing on another thread ends.</summary>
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

    // While the window is being resized the old pixels do.
    private static bool Steady(float scale)
    {
        if (scale == _windowScale) return true;
        _newScaleFrames = scale == _newScale ? _newScaleFrames + 1 : 0;
        _newScale = scale;
        return _windowScale > 0 && _newScaleFrames < SteadyFrames;
    }

    private static void BeginAnew(GRRecordingContext? context, float scale)
    {
        // What is on the screen stays until it is drawn anew.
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

    /// <summary>Pictures that nobody has seen for a while are read again when they are needed.</summary>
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
