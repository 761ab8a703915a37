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
    private const int MaxWidth = 4096, FramesAfterResize = 10, FramesToKeepOldPictures = 60, FramesBetweenCleanups = 300;

    private static readonly HashSet<DrawnPicture> RenderedPictures = [];
    private static readonly ConcurrentQueue<Sprite> FinishedSprites = new();
    private static readonly List<DrawnPicture> OldPictures = [];
    private static Atlas? _atlas, _oldAtlas;
    private static SpriteCache? _cache;
    private static double _renderingMilliseconds;
    private static float _pendingScale;
    private static int _pendingScaleFrames, _oldPictureFrames, _pendingTasks;

    // Headless apps can run on several threads, each at a different scale.
    [ThreadStatic] private static float _windowScale;
    [ThreadStatic] private static bool _drawsWindow;

    /// <summary>Whether other threads are still drawing pictures that the window needs.</summary>
    public static bool IsDrawing => Volatile.Read(ref _pendingTasks) > 0 || !FinishedSprites.IsEmpty;

    /// <summary>Pixels per canvas unit.</summary>
    public static float WindowScale => _windowScale > 0 ? _windowScale : 1;

    /// <summary>Number of the window's current frame.</summary>
    public static int Frame { get; private set; }

    /// <summary>Makes the current thread the one that draws the window, and loads the art in the background.</summary>
    /// <param name="cacheFolder">Folder for rendered pictures.</param>
    public static void InitializeForWindow(string cacheFolder)
    {
        _drawsWindow = true;
        _cache = new SpriteCache(cacheFolder);
        // Looking up any name loads the index of the art files.
        Task.Run(() => Pictures.HasPicture(""));
    }

    /// <summary>
    /// Prepares for drawing a frame: handles changes of the window's size, frees pictures that are no longer needed, and moves
    /// finished ones to the graphics card.
    /// </summary>
    public static void BeginFrame(SKCanvas canvas)
    {
        float scale = canvas.TotalMatrix.ScaleX;
        if (!_drawsWindow)
        {
            // Without a window, pictures are rendered when they're drawn, so there's nothing else to prepare.
            _windowScale = scale;
            return;
        }

        _renderingMilliseconds = 0;
        Frame++;
        if (Frame % FramesBetweenCleanups == 0) DropIdleSprites();

        GRRecordingContext? context = canvas.Context;
        bool hasNewScale = DetectNewScale(scale);
        bool isAtlasOutdated = _atlas is { IsFull: true } || _atlas?.Context != context;
        if (hasNewScale || isAtlasOutdated) StartNewAtlas(context, scale);
        else if (OldPictures.Count > 0) DropOldPicturesWhenReplaced();

        if (!FinishedSprites.IsEmpty) MoveToGraphicsCard(context);
    }

    /// <summary>Drops the old pictures after enough frames to render their replacements.</summary>
    private static void DropOldPicturesWhenReplaced()
    {
        _oldPictureFrames++;
        if (_oldPictureFrames == FramesToKeepOldPictures) DropOldPictures();
    }

    private static void MoveToGraphicsCard(GRRecordingContext? context)
    {
        var smallSprites = new List<Sprite>();
        while (FinishedSprites.TryDequeue(out Sprite? sprite))
        {
            // If the sprite was dropped while another thread was rendering it, free the new image as well.
            if (sprite.IsDropped) sprite.Drop();
            if (context == null || sprite.Image is not { } image) continue;

            if (Atlas.IsSmallEnough(image))
            {
                smallSprites.Add(sprite);
            }
            else if (context is GRContext graphicsCard && image.ToTextureImage(graphicsCard) is { } texture)
            {
                // Keep only the texture, because a second copy in main memory would double the memory usage.
                sprite.Image = texture;
                image.Dispose();
            }
        }
        if (smallSprites.Count > 0) _atlas!.Add(smallSprites);
    }

    /// <summary>
    /// Returns the scale at which a picture should be rendered, in pixels per picture unit. Small changes in size, such as during
    /// a tween, don't affect it.
    /// </summary>
    public static float GetScale(in SKMatrix matrix, float stretch, float width)
    {
        // Calculate the scale from the change in the picture's area, because that also works if it's rotated.
        float canvasScale = MathF.Sqrt(Math.Abs(matrix.ScaleX * matrix.ScaleY - matrix.SkewX * matrix.SkewY));
        float actualScale = stretch * canvasScale;
        // Most pictures are drawn at the window's scale, so start with that.
        float scale = _windowScale > 0 ? stretch * _windowScale : actualScale;

        // If the picture is clearly larger or smaller than usual, adapt the scale in steps.
        float zoom = actualScale / scale;
        if (zoom is < .8f or > 1.15f)
        {
            // Allow for rounding errors, which could add a step.
            float steps = MathF.Ceiling(MathF.Log(zoom, ZoomStep) - .01f);
            scale *= MathF.Pow(ZoomStep, steps);
        }

        // The width has to be a whole number of pixels.
        float pixels = Math.Clamp(MathF.Round(width * scale), 1, MaxWidth);
        return pixels / width;
    }

    /// <summary>Renders a sprite, either now or, if there's no time left in this frame, on another thread.</summary>
    /// <param name="inBackground">Whether to leave it to another thread in any case. Ignored without a window.</param>
    public static void RequestSprite(DrawnPicture picture, Sprite sprite, bool inBackground)
    {
        lock (RenderedPictures) RenderedPictures.Add(picture);
        if (!_drawsWindow)
        {
            RenderSprite(picture, sprite);
        }
        else if (inBackground || _renderingMilliseconds >= FrameBudgetMilliseconds)
        {
            TrackTask(Task.Run(() => LoadOrRenderSprite(picture, sprite)));
        }
        else
        {
            long start = Stopwatch.GetTimestamp();
            LoadOrRenderSprite(picture, sprite);
            _renderingMilliseconds += Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
    }

    /// <summary>Makes <see cref="IsDrawing"/> true until a task is finished.</summary>
    private static void TrackTask(Task task)
    {
        Interlocked.Increment(ref _pendingTasks);
        task.ContinueWith(_ => Interlocked.Decrement(ref _pendingTasks), TaskContinuationOptions.ExecuteSynchronously);
    }

    private static void LoadOrRenderSprite(DrawnPicture picture, Sprite sprite) => Guard.Call(() =>
    {
        bool isLoaded = _cache != null && _cache.TryLoadSprite(picture, sprite);
        if (!isLoaded) RenderSprite(picture, sprite);
        FinishedSprites.Enqueue(sprite);
    }, "Drawing a picture");

    private static void RenderSprite(DrawnPicture picture, Sprite sprite)
    {
        // Record the shapes first, to find out how much space they need.
        using var recorder = new SKPictureRecorder();
        picture.Paint(recorder.BeginRecording(picture.PaintArea, useRTree: true));
        using SKPicture shapes = recorder.EndRecording();

        SKRect frame = picture.Frame;
        SKRect bounds = shapes.CullRect;
        bounds.Offset(-frame.Left, -frame.Top);
        sprite.Area = GetPixelArea(bounds, sprite.Scale);

        using SKSurface surface = SKSurface.Create(new SKImageInfo(sprite.Area.Width, sprite.Area.Height));
        SKCanvas canvas = surface.Canvas;
        canvas.Translate(-sprite.Area.Left, -sprite.Area.Top);
        canvas.Scale(sprite.Scale);
        canvas.Translate(-frame.Left, -frame.Top);
        canvas.DrawPicture(shapes);

        if (_cache != null)
        {
            using SKPixmap pixels = surface.PeekPixels();
            _cache.SaveSprite(picture, sprite, pixels.GetPixelSpan());
        }
        sprite.Image = surface.Snapshot();
    }

    /// <summary>Returns the area that shapes cover, in pixels, with a transparent pixel on each side.</summary>
    private static SKRectI GetPixelArea(SKRect bounds, float scale)
    {
        int left = (int)MathF.Floor(bounds.Left * scale);
        int top = (int)MathF.Floor(bounds.Top * scale);
        int right = (int)MathF.Ceiling(bounds.Right * scale);
        int bottom = (int)MathF.Ceiling(bounds.Bottom * scale);
        return new SKRectI(left - 1, top - 1, right + 1, bottom + 1);
    }

    /// <summary>Returns whether pictures have to be rendered for a new scale. Called once per frame.</summary>
    private static bool DetectNewScale(float scale)
    {
        if (scale == _windowScale) return false;

        _pendingScaleFrames = scale == _pendingScale ? _pendingScaleFrames + 1 : 0;
        _pendingScale = scale;
        // While the window is being resized, keep using the old pictures. In the first frame, there aren't any yet.
        bool isResizing = _pendingScaleFrames < FramesAfterResize;
        bool isFirstFrame = _windowScale <= 0;
        return isFirstFrame || !isResizing;
    }

    /// <summary>
    /// Starts a new atlas, which combines small pictures in a large one. Everything that's still in use is rendered again.
    /// </summary>
    private static void StartNewAtlas(GRRecordingContext? context, float scale)
    {
        // Keep the old pictures on the screen until they have been rendered again.
        DropOldPictures();
        _oldAtlas = _atlas;
        _oldPictureFrames = 0;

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
    private static void DropIdleSprites()
    {
        lock (RenderedPictures)
        {
            foreach (DrawnPicture picture in RenderedPictures) picture.DropIdleSprites();
            // Some pictures are never drawn again, such as those of earlier health bars. The others will be added again.
            RenderedPictures.RemoveWhere(picture => !picture.HasSprites);
        }
    }

    private static void DropOldPictures()
    {
        foreach (DrawnPicture picture in OldPictures) picture.DropOldSprite();
        OldPictures.Clear();
        _oldAtlas?.Dispose();
        _oldAtlas = null;
    }
}
