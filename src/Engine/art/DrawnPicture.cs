using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A picture that consists of shapes. It's rendered to pixels once for each size in which it appears.</summary>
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

    /// <summary>The bounds of the drawing, in its own units. Some shapes may extend beyond them.</summary>
    public abstract SKRect Frame { get; }

    /// <summary>Everything outside this area is cut off.</summary>
    public virtual SKRect PaintArea => Unlimited;
    public override float Width => Frame.Width;
    public override float Height => Frame.Height;

    /// <summary>Draws the shapes in the drawing's own units.</summary>
    public abstract void Paint(SKCanvas canvas);

    public override void DrawPart(SKCanvas canvas, SKRect section, SKRect place, PictureLook look)
    {
        if (section.IsEmpty || place.IsEmpty || look.Alpha <= 0) return;
        SKMatrix matrix = canvas.TotalMatrix;
        // The middle of a nine-slice can be stretched without needing a higher resolution.
        float wider = section.Left > 0 && section.Right < Width ? 0 : place.Width / section.Width;
        float higher = section.Top > 0 && section.Bottom < Height ? 0 : place.Height / section.Height;
        float stretch = Math.Max(wider, higher);
        if (GetSprite(matrix, stretch > 0 ? stretch : 1) is not { Image: { } image } sprite) return;

        SKRect pixels = GetPixels(section, sprite);
        if (pixels.Width <= 0 || pixels.Height <= 0) return;
        float x = place.Width / (section.Width * sprite.Scale), y = place.Height / (section.Height * sprite.Scale);
        float left = place.Left - section.Left * sprite.Scale * x, top = place.Top - section.Top * sprite.Scale * y;
        SKPaint paint = LookPaint.For(look);

        // If each pixel of the picture matches one on the screen, copying them is sharper than interpolation, and twice as fast.
        if (IsUnrotated(matrix) && MatchesPixels(x * matrix.ScaleX, Width * sprite.Scale) && MatchesPixels(y * matrix.ScaleY, Height * sprite.Scale))
        {
            SKRect target = pixels = SKRectI.Round(pixels);
            target.Offset(MathF.Round(left * matrix.ScaleX + matrix.TransX), MathF.Round(top * matrix.ScaleY + matrix.TransY));
            canvas.ResetMatrix();
            canvas.DrawImage(image, sprite.GetImageArea(pixels), target, SKSamplingOptions.Default, paint);
            canvas.SetMatrix(in matrix);
            return;
        }
        var stretched = new SKRect(left + pixels.Left * x, top + pixels.Top * y, left + pixels.Right * x,
            top + pixels.Bottom * y);
        canvas.DrawImage(image, sprite.GetImageArea(pixels), stretched, new SKSamplingOptions(SKFilterMode.Linear), paint);
    }

    /// <summary>
    /// Draws the picture at 0, 0 in its original size. It isn't aligned to pixels, so that it can move and turn smoothly.
    /// </summary>
    public void DrawUnaligned(SKCanvas canvas, PictureLook look)
    {
        if (GetSprite(canvas.TotalMatrix, 1) is not { Image: { } image } sprite) return;
        float unit = 1 / sprite.Scale;
        SKRectI all = sprite.Area;
        canvas.DrawImage(image, sprite.GetImageArea(all),
            new SKRect(all.Left * unit, all.Top * unit, all.Right * unit, all.Bottom * unit),
            new SKSamplingOptions(SKFilterMode.Linear), LookPaint.For(look));
    }

    /// <summary>Draws the picture wider than it is. Only the middle is stretched, so both ends keep their shape.</summary>
    /// <param name="endWidth">Width of an end, in picture units.</param>
    public void DrawStretched(SKCanvas canvas, SKRect place, float endWidth, PictureLook look)
    {
        if (look.Alpha <= 0) return;
        SKMatrix matrix = canvas.TotalMatrix;
        if (GetSprite(matrix, place.Height / Height) is not { Image: { } image } sprite) return;

        float unit = place.Height / (Height * sprite.Scale);
        int ends = (int)MathF.Round(endWidth * sprite.Scale), frame = (int)MathF.Round(Width * sprite.Scale);
        SKRectI all = sprite.Area;
        SKPaint paint = LookPaint.For(look);
        bool exact = IsUnrotated(matrix) && MatchesPixels(unit * matrix.ScaleY, Height * sprite.Scale);
        float left = place.Left, right = place.Right, top = place.Top;
        if (exact)
        {
            (left, right) = (MathF.Round(left * matrix.ScaleX + matrix.TransX),
                MathF.Round(right * matrix.ScaleX + matrix.TransX));
            top = MathF.Round(top * matrix.ScaleY + matrix.TransY);
            unit = 1;
            canvas.ResetMatrix();
        }
        float up = top + all.Top * unit, down = top + all.Bottom * unit;
        SKSamplingOptions sampling = exact ? SKSamplingOptions.Default : new SKSamplingOptions(SKFilterMode.Linear);
        canvas.DrawImage(image, sprite.GetImageArea(new SKRectI(all.Left, all.Top, ends, all.Bottom)),
            new SKRect(left + all.Left * unit, up, left + ends * unit, down), sampling, paint);
        // Interpolation mixes neighboring pixels, so leave out the outermost ones, which would pick up colors of the ends.
        float inner = exact || frame - 2 * ends < 2 ? 0 : 0.5f;
        canvas.DrawImage(image, sprite.GetImageArea(new SKRect(ends + inner, all.Top, frame - ends - inner, all.Bottom)),
            new SKRect(left + ends * unit, up, right - ends * unit, down), sampling, paint);
        canvas.DrawImage(image, sprite.GetImageArea(new SKRectI(frame - ends, all.Top, all.Right, all.Bottom)),
            new SKRect(right - ends * unit, up, right + (all.Right - frame) * unit, down), sampling, paint);
        if (exact) canvas.SetMatrix(in matrix);
    }

    /// <summary>
    /// Returns the pixels for drawing the picture on a canvas with this matrix, stretched by a factor. Returns null while another
    /// thread is rendering them.
    /// </summary>
    public Sprite? GetSprite(in SKMatrix matrix, float stretch) => FindSprite(Sprites.GetScale(matrix, stretch, Width));

    /// <summary>Returns the pixels at a certain scale. Returns null while another thread is rendering them.</summary>
    public Sprite? GetSpriteAtScale(float scale) => FindSprite(scale, inBackground: true);

    /// <summary>Drops all pixels. They're rendered again when they're needed.</summary>
    /// <param name="keepLast">Whether to keep one of the sprites and show it in the meantime.</param>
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

    private static bool IsUnrotated(in SKMatrix matrix) => matrix is { SkewX: 0, SkewY: 0, ScaleX: > 0, ScaleY: > 0 };

    private static bool MatchesPixels(float factor, float length) => Math.Abs(factor - 1) * length < 1;

    private Sprite? FindSprite(float scale, bool inBackground = false)
    {
        Sprite? nearest = null;
        bool known = false;
        foreach (Sprite sprite in _sprites)
        {
            if (sprite.Scale == scale)
            {
                sprite.LastUsedFrame = Sprites.Frame;
                if (sprite.Image != null) return sprite;
                known = true;
            }
            else if (sprite.Image != null && (nearest == null
                || Math.Abs(sprite.Scale - scale) < Math.Abs(nearest.Scale - scale)))
            {
                nearest = sprite;
            }
        }
        if (known) return nearest ?? _oldSprite;
        var wanted = new Sprite(scale);
        _sprites = [.. _sprites, wanted];
        Sprites.Request(this, wanted, inBackground);
        return wanted.Image != null ? wanted : nearest ?? _oldSprite;
    }

    // A section at the edge of the frame includes everything beyond that edge. Don't round the other edges to whole pixels: if
    // the section is stretched a hundredfold, that would leave a wide gap.
    private SKRect GetPixels(SKRect part, Sprite sprite)
    {
        SKRectI all = sprite.Area;
        return new SKRect(
            part.Left <= 0 ? all.Left : Math.Max(all.Left, part.Left * sprite.Scale),
            part.Top <= 0 ? all.Top : Math.Max(all.Top, part.Top * sprite.Scale),
            part.Right >= Width ? all.Right : Math.Min(all.Right, part.Right * sprite.Scale),
            part.Bottom >= Height ? all.Bottom : Math.Min(all.Bottom, part.Bottom * sprite.Scale));
    }
}
