using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A picture that consists of shapes. It's rendered to pixels once for each size in which it appears.</summary>
internal abstract class DrawnPicture : Picture
{
    protected static readonly SKRect Anywhere = new(-4096, -4096, 8192, 8192);

    private Sprite[] _sprites = [];
    private Sprite? _old;

    /// <summary>
    /// Identifies the picture in the cache on disk. Pictures with the same key must look the same. Null if the picture shouldn't
    /// be cached.
    /// </summary>
    public abstract string? Key { get; }

    /// <summary>The bounds of the drawing, in its own units. Some shapes may extend beyond them.</summary>
    public abstract SKRect Frame { get; }

    /// <summary>Everything outside this area is cut off.</summary>
    public virtual SKRect Reach => Anywhere;
    public override float Width => Frame.Width;
    public override float Height => Frame.Height;

    /// <summary>Draws the shapes in the drawing's own units.</summary>
    public abstract void Paint(SKCanvas canvas);

    public override void DrawPart(SKCanvas canvas, SKRect part, SKRect place, PictureLook look)
    {
        if (part.IsEmpty || place.IsEmpty || look.Alpha <= 0) return;
        SKMatrix matrix = canvas.TotalMatrix;
        // The middle of a nine-slice can be stretched without needing a higher resolution.
        float wider = part.Left > 0 && part.Right < Width ? 0 : place.Width / part.Width;
        float higher = part.Top > 0 && part.Bottom < Height ? 0 : place.Height / part.Height;
        float stretch = Math.Max(wider, higher);
        if (SpriteFor(matrix, stretch > 0 ? stretch : 1) is not { Image: { } image } sprite) return;

        SKRect pixels = PixelsOf(part, sprite);
        if (pixels.Width <= 0 || pixels.Height <= 0) return;
        float x = place.Width / (part.Width * sprite.Scale), y = place.Height / (part.Height * sprite.Scale);
        float left = place.Left - part.Left * sprite.Scale * x, top = place.Top - part.Top * sprite.Scale * y;
        SKPaint paint = LookPaint.For(look);

        // If each pixel of the picture matches one on the screen, copying them is sharper than interpolation, and twice as fast.
        if (Upright(matrix) && Fits(x * matrix.ScaleX, Width * sprite.Scale) && Fits(y * matrix.ScaleY, Height * sprite.Scale))
        {
            SKRect target = pixels = SKRectI.Round(pixels);
            target.Offset(MathF.Round(left * matrix.ScaleX + matrix.TransX), MathF.Round(top * matrix.ScaleY + matrix.TransY));
            canvas.ResetMatrix();
            canvas.DrawImage(image, sprite.Source(pixels), target, SKSamplingOptions.Default, paint);
            canvas.SetMatrix(in matrix);
            return;
        }
        var stretched = new SKRect(left + pixels.Left * x, top + pixels.Top * y, left + pixels.Right * x,
            top + pixels.Bottom * y);
        canvas.DrawImage(image, sprite.Source(pixels), stretched, new SKSamplingOptions(SKFilterMode.Linear), paint);
    }

    /// <summary>
    /// Draws the picture at 0, 0 in its original size. It isn't aligned to pixels, so that it can move and turn smoothly.
    /// </summary>
    public void DrawFree(SKCanvas canvas, PictureLook look)
    {
        if (SpriteFor(canvas.TotalMatrix, 1) is not { Image: { } image } sprite) return;
        float unit = 1 / sprite.Scale;
        SKRectI all = sprite.Place;
        canvas.DrawImage(image, sprite.Source(all),
            new SKRect(all.Left * unit, all.Top * unit, all.Right * unit, all.Bottom * unit),
            new SKSamplingOptions(SKFilterMode.Linear), LookPaint.For(look));
    }

    /// <summary>Draws the picture wider than it is. Only the middle is stretched, so both ends keep their shape.</summary>
    /// <param name="end">Width of an end, in picture units.</param>
    public void DrawWide(SKCanvas canvas, SKRect place, float end, PictureLook look)
    {
        if (look.Alpha <= 0) return;
        SKMatrix matrix = canvas.TotalMatrix;
        if (SpriteFor(matrix, place.Height / Height) is not { Image: { } image } sprite) return;

        float unit = place.Height / (Height * sprite.Scale);
        int ends = (int)MathF.Round(end * sprite.Scale), frame = (int)MathF.Round(Width * sprite.Scale);
        SKRectI all = sprite.Place;
        SKPaint paint = LookPaint.For(look);
        bool exact = Upright(matrix) && Fits(unit * matrix.ScaleY, Height * sprite.Scale);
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
        canvas.DrawImage(image, sprite.Source(new SKRectI(all.Left, all.Top, ends, all.Bottom)),
            new SKRect(left + all.Left * unit, up, left + ends * unit, down), sampling, paint);
        // Interpolation mixes neighboring pixels, so leave out the outermost ones, which would pick up colors of the ends.
        float inner = exact || frame - 2 * ends < 2 ? 0 : 0.5f;
        canvas.DrawImage(image, sprite.Source(new SKRect(ends + inner, all.Top, frame - ends - inner, all.Bottom)),
            new SKRect(left + ends * unit, up, right - ends * unit, down), sampling, paint);
        canvas.DrawImage(image, sprite.Source(new SKRectI(frame - ends, all.Top, all.Right, all.Bottom)),
            new SKRect(right - ends * unit, up, right + (all.Right - frame) * unit, down), sampling, paint);
        if (exact) canvas.SetMatrix(in matrix);
    }

    /// <summary>
    /// Returns the pixels for drawing the picture on a canvas with this matrix, stretched by a factor. Returns null while another
    /// thread is rendering them.
    /// </summary>
    public Sprite? SpriteFor(in SKMatrix matrix, float stretch) => FindSprite(Sprites.ScaleFor(matrix, stretch, Width));

    /// <summary>Returns the pixels at a certain scale. Returns null while another thread is rendering them.</summary>
    public Sprite? SpriteAt(float scale) => FindSprite(scale, aside: true);

    /// <summary>Drops all pixels. They're rendered again when they're needed.</summary>
    /// <param name="keepLast">Whether to keep one of the sprites and show it in the meantime.</param>
    public void DropSprites(bool keepLast = false)
    {
        Sprite[] sprites = Interlocked.Exchange(ref _sprites, []);
        _old?.Drop();
        _old = keepLast ? Array.FindLast(sprites, sprite => sprite.Image != null) : null;
        foreach (Sprite sprite in sprites)
            if (sprite != _old) sprite.Drop();
    }

    /// <summary>Drops the sprite that <see cref="DropSprites"/> has kept.</summary>
    public void DropOld()
    {
        _old?.Drop();
        _old = null;
    }

    /// <summary>Drops pixels that haven't been used for a while.</summary>
    public void DropIdle()
    {
        Sprite[] idle = Array.FindAll(_sprites, sprite => sprite.Idle);
        if (idle.Length == 0) return;
        _sprites = [.. _sprites.Except(idle)];
        foreach (Sprite sprite in idle) sprite.Drop();
    }

    private static bool Upright(in SKMatrix matrix) => matrix is { SkewX: 0, SkewY: 0, ScaleX: > 0, ScaleY: > 0 };

    private static bool Fits(float factor, float length) => Math.Abs(factor - 1) * length < 1;

    private Sprite? FindSprite(float scale, bool aside = false)
    {
        Sprite? nearest = null;
        bool known = false;
        foreach (Sprite sprite in _sprites)
        {
            if (sprite.Scale == scale)
            {
                sprite.Seen = Sprites.Frame;
                if (sprite.Image != null) return sprite;
                known = true;
            }
            else if (sprite.Image != null && (nearest == null
                || Math.Abs(sprite.Scale - scale) < Math.Abs(nearest.Scale - scale)))
            {
                nearest = sprite;
            }
        }
        if (known) return nearest ?? _old;
        var wanted = new Sprite(scale);
        _sprites = [.. _sprites, wanted];
        Sprites.Make(this, wanted, aside);
        return wanted.Image != null ? wanted : nearest ?? _old;
    }

    // A section at the edge of the frame includes everything beyond that edge. Don't round the other edges to whole pixels: if
    // the section is stretched a hundredfold, that would leave a wide gap.
    private SKRect PixelsOf(SKRect part, Sprite sprite)
    {
        SKRectI all = sprite.Place;
        return new SKRect(
            part.Left <= 0 ? all.Left : Math.Max(all.Left, part.Left * sprite.Scale),
            part.Top <= 0 ? all.Top : Math.Max(all.Top, part.Top * sprite.Scale),
            part.Right >= Width ? all.Right : Math.Min(all.Right, part.Right * sprite.Scale),
            part.Bottom >= Height ? all.Bottom : Math.Min(all.Bottom, part.Bottom * sprite.Scale));
    }
}
