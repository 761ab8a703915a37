using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A picture made of shapes. It is turned into pixels once for each size at which it is shown.</summary>
internal abstract class DrawnPicture : Picture
{
    protected static readonly SKRect Anywhere = new(-4096, -4096, 8192, 8192);

    private Sprite[] _sprites = [];
    private Sprite? _old;

    /// <summary>
    /// Names what is drawn: two pictures with one key look the same. Pixels of one without a key aren't kept on disk.
    /// </summary>
    public abstract string? Key { get; }

    /// <summary>The part of the drawing that lies in a given place; ink may reach beyond it.</summary>
    public abstract SKRect Frame { get; }

    /// <summary>Nothing is drawn outside of this.</summary>
    public virtual SKRect Reach => Anywhere;
    public override float Width => Frame.Width;
    public override float Height => Frame.Height;

    /// <summary>Draws the shapes in the drawing's own units.</summary>
    public abstract void Paint(SKCanvas canvas);

    public override void DrawPart(SKCanvas canvas, SKRect part, SKRect place, PictureLook look)
    {
        if (part.IsEmpty || place.IsEmpty || look.Alpha <= 0) return;
        SKMatrix matrix = canvas.TotalMatrix;
        // What lies between the edges of a nine-slice is stretched, but nobody looks closer at it.
        float wider = part.Left > 0 && part.Right < Width ? 0 : place.Width / part.Width;
        float higher = part.Top > 0 && part.Bottom < Height ? 0 : place.Height / part.Height;
        float stretch = Math.Max(wider, higher);
        if (SpriteFor(matrix, stretch > 0 ? stretch : 1) is not { Image: { } image } sprite) return;

        SKRect pixels = PixelsOf(part, sprite);
        if (pixels.Width <= 0 || pixels.Height <= 0) return;
        float x = place.Width / (part.Width * sprite.Scale), y = place.Height / (part.Height * sprite.Scale);
        float left = place.Left - part.Left * sprite.Scale * x, top = place.Top - part.Top * sprite.Scale * y;
        SKPaint paint = LookPaint.For(look);

        // Pixel on pixel is sharper than a blend of neighbors, and twice as fast.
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

    /// <summary>Draws it at 0, 0 in its own size, softly between pixels: for what turns and moves all the time.</summary>
    public void DrawFree(SKCanvas canvas, PictureLook look)
    {
        if (SpriteFor(canvas.TotalMatrix, 1) is not { Image: { } image } sprite) return;
        float unit = 1 / sprite.Scale;
        SKRectI all = sprite.Place;
        canvas.DrawImage(image, sprite.Source(all),
            new SKRect(all.Left * unit, all.Top * unit, all.Right * unit, all.Bottom * unit),
            new SKSamplingOptions(SKFilterMode.Linear), LookPaint.For(look));
    }

    /// <summary>Draws it as high as the place and wider than it is: both ends keep their form, the middle is stretched.</summary>
    /// <param name="end">The width of an end in units of the picture.</param>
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
        // Between pixels, the outermost would take over from the ends, which may be half empty.
        float inner = exact || frame - 2 * ends < 2 ? 0 : 0.5f;
        canvas.DrawImage(image, sprite.Source(new SKRect(ends + inner, all.Top, frame - ends - inner, all.Bottom)),
            new SKRect(left + ends * unit, up, right - ends * unit, down), sampling, paint);
        canvas.DrawImage(image, sprite.Source(new SKRectI(frame - ends, all.Top, all.Right, all.Bottom)),
            new SKRect(right - ends * unit, up, right + (all.Right - frame) * unit, down), sampling, paint);
        if (exact) canvas.SetMatrix(in matrix);
    }

    /// <summary>The pixels for drawing it stretched by a factor; null while another thread makes them.</summary>
    public Sprite? SpriteFor(in SKMatrix matrix, float stretch) => FindSprite(Sprites.ScaleFor(matrix, stretch, Width));

    /// <summary>The pixels at a scale; null while other threads make them.</summary>
    public Sprite? SpriteAt(float scale) => FindSprite(scale, aside: true);

    /// <summary>Forgets all pixels; they are drawn again when they are needed.</summary>
    /// <param name="keepLast">Shows one of the old sprites until then, or until the next call.</param>
    public void DropSprites(bool keepLast = false)
    {
        Sprite[] sprites = Interlocked.Exchange(ref _sprites, []);
        _old?.Drop();
        _old = keepLast ? Array.FindLast(sprites, sprite => sprite.Image != null) : null;
        foreach (Sprite sprite in sprites)
            if (sprite != _old) sprite.Drop();
    }

    /// <summary>Forgets what <see cref="DropSprites"/> has kept.</summary>
    public void DropOld()
    {
        _old?.Drop();
        _old = null;
    }

    /// <summary>Forgets the pixels that nobody has seen for a while.</summary>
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

    // What reaches over the frame belongs to the piece at that edge. Other edges lie between pixels: what rounding would take
    // away from a piece that is stretched a hundredfold is a wide gap.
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
