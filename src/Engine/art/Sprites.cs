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
    private const int MaxWidth = 4096, FramesAfterResize = 10, FramesToKeepOld = 60, FramesBetweenCleanups = 300;

    private static readonly HashSet<DrawnPicture> RenderedPictures = [];
    private static readonly ConcurrentQueue<Sprite> FinishedSprites = new();
    private static readonly List<DrawnPicture> OldPictures = [];
    private static Atlas? _atlas, _oldAtlas;
    private static SpriteCache? _cache;
    private static double _spentMilliseconds;
    private static float _newScale;
    private static int _newScaleFrames, _oldFrames, _pendingTasks;

    // Headless apps can run on several threads, each at a different scale.
    [ThreadStatic] private static float _windowScale;
    [ThreadStatic] private static bool _inWindow;

    /// <summary>Whether other threads are still drawing pictures that the window needs.</summary>
    public static bool IsDrawing => Volatile.Read(ref _pendingTasks) > 0 || !FinishedSprites.IsEmpty;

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
        _spentMilliseconds = 0;
        if (++Frame % FramesBetweenCleanups == 0) DropIdle();
        if (!Steady(scale) || _atlas is { IsFull: true } || _atlas?.Context != context) Restart(context, scale);
        else if (OldPictures.Count > 0 && ++_oldFrames == FramesToKeepOld) DropOld();
        if (FinishedSprites.IsEmpty) return;
        var ready = new List<Sprite>();
        while (FinishedSprites.TryDequeue(out Sprite? sprite))
        {
            if (sprite.IsDropped) sprite.Drop();
            if (context == null || sprite.Image is not { } image) continue;
            if (Atlas.Fits(image)) ready.Add(sprite);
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
    public static float GetScale(in SKMatrix matrix, float stretch, float width)
    {
        float actual = stretch * MathF.Sqrt(Math.Abs(matrix.ScaleX * matrix.ScaleY - matrix.SkewX * matrix.SkewY));
        float resting = _windowScale > 0 ? stretch * _windowScale : actual;
        float ratio = actual / resting;
        if (ratio is < .8f or > 1.15f) resting *= MathF.Pow(ZoomStep, MathF.Ceiling(MathF.Log(ratio, ZoomStep) - .01f));
        return Math.Clamp(MathF.Round(width * resting), 1, MaxWidth) / width;
    }

    /// <summary>Renders a sprite, either now or, if there's no time left in this frame, on another thread.</summary>
    /// <param name="inBackground">Whether a window should always use another thread.</param>
    public static void Request(DrawnPicture picture, Sprite sprite, bool inBackground)
    {
        lock (RenderedPictures) RenderedPictures.Add(picture);
        if (!_inWindow) Render(picture, sprite);
        else if (inBackground || _spentMilliseconds >= FrameBudgetMilliseconds) TrackTask(Task.Run(() => LoadOrRender(picture, sprite)));
        else
        {
            long start = Stopwatch.GetTimestamp();
            LoadOrRender(picture, sprite);
            _spentMilliseconds += Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
    }

    /// <summary>Counts a task as <see cref="IsDrawing"/> until it has ended.</summary>
    public static T TrackTask<T>(T drawing) where T : Task
    {
        Interlocked.Increment(ref _pendingTasks);
        drawing.ContinueWith(_ => Interlocked.Decrement(ref _pendingTasks), TaskContinuationOptions.ExecuteSynchronously);
        return drawing;
    }

    private static void LoadOrRender(DrawnPicture picture, Sprite sprite) => Guard.Call(() =>
    {
        if (_cache?.TryRead(picture, sprite) != true) Render(picture, sprite);
        FinishedSprites.Enqueue(sprite);
    }, "Drawing a picture");

    private static void Render(DrawnPicture picture, Sprite sprite)
    {
        using var recorder = new SKPictureRecorder();
        picture.Paint(recorder.BeginRecording(picture.PaintArea, useRTree: true));
        using SKPicture shapes = recorder.EndRecording();

        SKRect frame = picture.Frame, ink = shapes.CullRect;
        ink.Offset(-frame.Left, -frame.Top);
        float scale = sprite.Scale;
        sprite.Area = new SKRectI((int)MathF.Floor(ink.Left * scale) - 1, (int)MathF.Floor(ink.Top * scale) - 1,
            (int)MathF.Ceiling(ink.Right * scale) + 1, (int)MathF.Ceiling(ink.Bottom * scale) + 1);
        using SKSurface surface = SKSurface.Create(new SKImageInfo(sprite.Area.Width, sprite.Area.Height));
        SKCanvas canvas = surface.Canvas;
        canvas.Translate(-sprite.Area.Left, -sprite.Area.Top);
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
        return _windowScale > 0 && _newScaleFrames < FramesAfterResize;
    }

    private static void Restart(GRRecordingContext? context, float scale)
    {
        // Keep the old pictures on the screen until they have been rendered again.
        DropOld();
        _oldAtlas = _atlas;
        _oldFrames = 0;
        _atlas = context == null ? null : new Atlas(context, scale);
        _windowScale = scale;
        FinishedSprites.Clear();
        lock (RenderedPictures)
        {
            foreach (DrawnPicture picture in RenderedPictures) picture.DropSprites(keepLast: true);
            OldPictures.AddRange(RenderedPictures);
            RenderedPictures.Clear();
        }
    }

    /// <summary>
    /// Drops pictures that haven't been used for a while. When they're needed again, they're loaded from the cache.
    /// </summary>
    private static void DropIdle()
    {
        lock (RenderedPictures)
            foreach (DrawnPicture picture in RenderedPictures) picture.DropIdleSprites();
    }

    private static void DropOld()
    {
        foreach (DrawnPicture picture in OldPictures) picture.DropOldSprite();
        OldPictures.Clear();
        _oldAtlas?.Dispose();
        _oldAtlas = null;
    }
}
