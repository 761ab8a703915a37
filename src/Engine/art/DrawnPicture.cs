using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A picture that consists of shapes. It's rendered to pixels once for each size at which it appears.</summary>
internal abstract class DrawnPicture : Picture
{
    protected static readonly SKRect Unlimited = new(-4096, -4096, 8192, 8192);

    private Sprite[] _sprites = [];
    private Sprite? _oldSprite;

    /// <summary>
    /// Identifies the picture in the cache on disk. Pictures with the same key must look the same. Null if the picture shouldn't
    /// be cached.
    /// </summary>
    public abstract string? CacheKey { get; }

    /// <summary>Whether the picture has been rendered at any size, or is being rendered.</summary>
    public bool HasSprites => _sprites.Length > 0;

    /// <summary>The bounds of the drawing, in its own units. Some shapes may extend beyond them.</summary>
    public abstract SKRect Frame { get; }

    /// <summary>The area that can contain shapes. Everything outside it is cut off.</summary>
    public virtual SKRect PaintArea => Unlimited;
    public override float Width => Frame.Width;
    public override float Height => Frame.Height;

    /// <summary>Draws the shapes in the drawing's own units.</summary>
    public abstract void Paint(SKCanvas canvas);

    public override void DrawPart(SKCanvas canvas, SKRect section, SKRect target, PictureLook look)
    {
        if (section.IsEmpty || target.IsEmpty || look.Alpha <= 0) return;

        SKMatrix matrix = canvas.TotalMatrix;
        float stretch = GetStretch(section, target);
        if (GetSprite(matrix, stretch) is not { Image: { } image } sprite) return;

        SKRect pixels = GetSectionPixels(section, sprite);
        if (pixels.Width <= 0 || pixels.Height <= 0) return;

        // Size of one of the sprite's pixels, in canvas units.
        float pixelWidth = target.Width / (section.Width * sprite.Scale);
        float pixelHeight = target.Height / (section.Height * sprite.Scale);
        // Upper left corner of the whole picture, even if only a section is drawn.
        float left = target.Left - section.Left * sprite.Scale * pixelWidth;
        float top = target.Top - section.Top * sprite.Scale * pixelHeight;
        SKPaint paint = LookPaint.GetPaint(look);

        bool canCopyPixels = IsUnrotated(matrix)
            && KeepsPixelSize(pixelWidth * matrix.ScaleX, Width * sprite.Scale)
            && KeepsPixelSize(pixelHeight * matrix.ScaleY, Height * sprite.Scale);
        if (canCopyPixels)
        {
            // Copy the pixels without interpolating them. That's sharper, and twice as fast.
            float screenLeft = MathF.Round(left * matrix.ScaleX + matrix.TransX);
            float screenTop = MathF.Round(top * matrix.ScaleY + matrix.TransY);
            SKRect wholePixels = SKRectI.Round(pixels);
            SKRect screenArea = wholePixels;
            screenArea.Offset(screenLeft, screenTop);

            canvas.ResetMatrix();
            canvas.DrawImage(image, sprite.GetImageArea(wholePixels), screenArea, SKSamplingOptions.Default, paint);
            canvas.SetMatrix(in matrix);
            return;
        }

        var canvasArea = new SKRect(
            left + pixels.Left * pixelWidth,
            top + pixels.Top * pixelHeight,
            left + pixels.Right * pixelWidth,
            top + pixels.Bottom * pixelHeight);
        canvas.DrawImage(image, sprite.GetImageArea(pixels), canvasArea, new SKSamplingOptions(SKFilterMode.Linear), paint);
    }

    /// <summary>
    /// Draws the picture at 0, 0 at its original size. It isn't aligned to whole pixels, so that it can move and rotate smoothly.
    /// </summary>
    public void DrawUnaligned(SKCanvas canvas, PictureLook look)
    {
        if (GetSprite(canvas.TotalMatrix, stretch: 1) is not { Image: { } image } sprite) return;

        float pixelSize = 1 / sprite.Scale;
        SKRectI area = sprite.Area;
        var target = new SKRect(
            area.Left * pixelSize, area.Top * pixelSize, area.Right * pixelSize, area.Bottom * pixelSize);
        var sampling = new SKSamplingOptions(SKFilterMode.Linear);
        canvas.DrawImage(image, sprite.GetImageArea(area), target, sampling, LookPaint.GetPaint(look));
    }

    /// <summary>Draws the picture at a different width. Only its middle is stretched, so both ends keep their shape.</summary>
    /// <param name="endWidth">Width of each end, in picture units.</param>
    public void DrawStretched(SKCanvas canvas, SKRect target, float endWidth, PictureLook look)
    {
        if (look.Alpha <= 0) return;
        SKMatrix matrix = canvas.TotalMatrix;
        if (GetSprite(matrix, target.Height / Height) is not { Image: not null } sprite) return;

        float pixelSize = target.Height / (Height * sprite.Scale);
        bool canCopyPixels = IsUnrotated(matrix) && KeepsPixelSize(pixelSize * matrix.ScaleY, Height * sprite.Scale);
        if (!canCopyPixels)
        {
            var sampling = new SKSamplingOptions(SKFilterMode.Linear);
            DrawSlices(canvas, sprite, target, endWidth, pixelSize, sampling, look);
            return;
        }

        // Align the picture to whole pixels of the screen and copy its pixels without interpolating them. That's sharper.
        var screenArea = new SKRect(
            MathF.Round(target.Left * matrix.ScaleX + matrix.TransX),
            MathF.Round(target.Top * matrix.ScaleY + matrix.TransY),
            MathF.Round(target.Right * matrix.ScaleX + matrix.TransX),
            MathF.Round(target.Bottom * matrix.ScaleY + matrix.TransY));
        canvas.ResetMatrix();
        DrawSlices(canvas, sprite, screenArea, endWidth, pixelSize: 1, SKSamplingOptions.Default, look);
        canvas.SetMatrix(in matrix);
    }

    /// <summary>Draws the left end, the middle and the right end of a picture. Only the middle is stretched.</summary>
    /// <param name="pixelSize">Size at which a pixel of the sprite is drawn, in the units of <paramref name="target"/>.</param>
    private void DrawSlices(SKCanvas canvas, Sprite sprite, SKRect target, float endWidth, float pixelSize,
        SKSamplingOptions sampling, PictureLook look)
    {
        SKRectI area = sprite.Area;
        // Width of an end and of the whole picture, in pixels of the sprite.
        int endPixels = (int)MathF.Round(endWidth * sprite.Scale);
        int framePixels = (int)MathF.Round(Width * sprite.Scale);
        float middleLeft = target.Left + endPixels * pixelSize;
        float middleRight = target.Right - endPixels * pixelSize;

        // Interpolation mixes neighboring pixels. Leave out half a pixel at both ends of the middle, so that it doesn't get the
        // colors of the ends.
        bool interpolates = sampling != SKSamplingOptions.Default;
        bool isMiddleWideEnough = framePixels - 2 * endPixels >= 2;
        float margin = interpolates && isMiddleWideEnough ? 0.5f : 0;

        SKPaint paint = LookPaint.GetPaint(look);
        // The ends include the shapes that extend beyond the frame.
        DrawSlice(area.Left, endPixels, target.Left + area.Left * pixelSize, middleLeft);
        DrawSlice(endPixels + margin, framePixels - endPixels - margin, middleLeft, middleRight);
        DrawSlice(framePixels - endPixels, area.Right, middleRight, target.Right + (area.Right - framePixels) * pixelSize);

        void DrawSlice(float firstPixel, float lastPixel, float left, float right)
        {
            var pixels = new SKRect(firstPixel, area.Top, lastPixel, area.Bottom);
            var slice = new SKRect(left, target.Top + area.Top * pixelSize, right, target.Top + area.Bottom * pixelSize);
            canvas.DrawImage(sprite.Image, sprite.GetImageArea(pixels), slice, sampling, paint);
        }
    }

    /// <summary>
    /// Returns the pixels for drawing the picture on a canvas with this matrix, stretched by a factor. While another thread is
    /// still rendering them, returns those for the most similar size, or null if there are none.
    /// </summary>
    public Sprite? GetSprite(in SKMatrix matrix, float stretch) => FindOrRequestSprite(Sprites.GetScale(matrix, stretch, Width));

    /// <summary>
    /// Returns the pixels at a certain scale. While another thread is still rendering them, returns those for the most similar
    /// scale, or null if there are none.
    /// </summary>
    public Sprite? GetSpriteAtScale(float scale) => FindOrRequestSprite(scale, inBackground: true);

    /// <summary>Drops all sprites. They're rendered again when they're needed.</summary>
    /// <param name="keepLast">Whether to keep one sprite and show it until a new one has been rendered.</param>
    public void DropSprites(bool keepLast = false)
    {
        Sprite[] sprites = Interlocked.Exchange(ref _sprites, []);
        _oldSprite?.Drop();
        _oldSprite = keepLast ? Array.FindLast(sprites, sprite => sprite.Image != null) : null;
        foreach (Sprite sprite in sprites)
            if (sprite != _oldSprite) sprite.Drop();
    }

    /// <summary>Drops the sprite that <see cref="DropSprites"/> has kept.</summary>
    public void DropOldSprite()
    {
        _oldSprite?.Drop();
        _oldSprite = null;
    }

    /// <summary>Drops pixels that haven't been used for a while.</summary>
    public void DropIdleSprites()
    {
        Sprite[] idle = Array.FindAll(_sprites, sprite => sprite.IsIdle);
        if (idle.Length == 0) return;
        _sprites = [.. _sprites.Except(idle)];
        foreach (Sprite sprite in idle) sprite.Drop();
    }

    /// <summary>
    /// Returns how much larger a section of the picture has to be rendered to look sharp in an area of the canvas.
    /// </summary>
    private float GetStretch(SKRect section, SKRect target)
    {
        float stretchX = target.Width / section.Width;
        float stretchY = target.Height / section.Height;

        // The sections in the middle of a nine-slice are plain, so they can be stretched without becoming blurred.
        bool isMiddleColumn = section.Left > 0 && section.Right < Width;
        bool isMiddleRow = section.Top > 0 && section.Bottom < Height;
        float stretch = (isMiddleColumn, isMiddleRow) switch
        {
            (true, true) => 1,
            (true, false) => stretchY,
            (false, true) => stretchX,
            _ => Math.Max(stretchX, stretchY)
        };
        // Nothing is visible in an empty area, so any valid scale will do.
        return stretch > 0 ? stretch : 1;
    }

    private static bool IsUnrotated(in SKMatrix matrix) => matrix is { SkewX: 0, SkewY: 0, ScaleX: > 0, ScaleY: > 0 };

    /// <summary>Returns whether scaling a length by a factor changes it by less than a pixel.</summary>
    private static bool KeepsPixelSize(float factor, float length) => Math.Abs(factor - 1) * length < 1;

    /// <summary>
    /// Returns the pixels at a scale. If they haven't been rendered yet, requests them and returns the most similar ones.
    /// </summary>
    private Sprite? FindOrRequestSprite(float scale, bool inBackground = false)
    {
        foreach (Sprite sprite in _sprites)
        {
            if (sprite.Scale != scale) continue;
            sprite.LastUsedFrame = Sprites.Frame;
            return sprite.Image != null ? sprite : FindSubstitute(scale);
        }

        var newSprite = new Sprite(scale);
        _sprites = [.. _sprites, newSprite];
        Sprites.RequestSprite(this, newSprite, inBackground);
        // The sprite has either been rendered immediately, or another thread is still working on it.
        return newSprite.Image != null ? newSprite : FindSubstitute(scale);
    }

    /// <summary>Returns the sprite with the most similar scale, which is shown until the right one has been rendered.</summary>
    private Sprite? FindSubstitute(float scale)
    {
        Sprite? nearest = null;
        float nearestDistance = float.PositiveInfinity;
        foreach (Sprite sprite in _sprites)
        {
            float distance = Math.Abs(sprite.Scale - scale);
            if (sprite.Image == null || distance >= nearestDistance) continue;
            nearest = sprite;
            nearestDistance = distance;
        }
        return nearest ?? _oldSprite;
    }

    /// <summary>
    /// Returns the pixels that belong to a section of the picture. A section at the edge of the frame includes everything that
    /// extends beyond that edge.
    /// </summary>
    private SKRect GetSectionPixels(SKRect section, Sprite sprite)
    {
        SKRectI area = sprite.Area;
        // Don't round these edges to whole pixels. If the section is stretched a hundredfold, that would leave a wide gap.
        return new SKRect(
            section.Left <= 0 ? area.Left : Math.Max(area.Left, section.Left * sprite.Scale),
            section.Top <= 0 ? area.Top : Math.Max(area.Top, section.Top * sprite.Scale),
            section.Right >= Width ? area.Right : Math.Min(area.Right, section.Right * sprite.Scale),
            section.Bottom >= Height ? area.Bottom : Math.Min(area.Bottom, section.Bottom * sprite.Scale));
    }
}
