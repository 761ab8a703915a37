using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Creates the paint for a <see cref="PictureLook"/>. Everything except for alpha is combined in a color filter, which is cached.
/// </summary>
internal static class LookPaint
{
    private const int MaxFilters = 256;

    [ThreadStatic] private static SKPaint? _paint;
    [ThreadStatic] private static Dictionary<(SKColor, bool, byte, byte), SKColorFilter>? _filters;

    /// <summary>
    /// Returns a paint for the next drawing call. It's changed by the next call of this method, so don't keep it.
    /// </summary>
    public static SKPaint For(in PictureLook look)
    {
        SKPaint paint = _paint ??= new SKPaint();
        paint.Color = SKColors.White.WithAlpha((byte)(Math.Clamp(look.Alpha, 0, 1) * 255 + .5f));
        paint.ColorFilter = look.Tint == SKColors.White && !look.Grayed && look.Glow <= 0 && look.Dim <= 0 ? null : GetFilter(look);
        return paint;
    }

    private static SKColorFilter GetFilter(in PictureLook look)
    {
        var key = (look.Tint, look.Grayed, (byte)(Math.Clamp(look.Glow, 0, 1) * 63), (byte)(Math.Clamp(look.Dim, 0, 1) * 63));
        Dictionary<(SKColor, bool, byte, byte), SKColorFilter> filters = _filters ??= [];
        if (filters.TryGetValue(key, out SKColorFilter? filter)) return filter;
        if (filters.Count >= MaxFilters) filters.Clear();
        // Without a graphics card, this is twice as fast for large pictures as using a matrix.
        return filters[key] = key is (_, false, 0, 0)
            ? SKColorFilter.CreateBlendMode(look.Tint, SKBlendMode.Modulate)
            : SKColorFilter.CreateColorMatrix(CreateColorMatrix(look.Tint, look.Grayed, key.Item3 / 63f, key.Item4 / 63f));
    }

    private static float[] CreateColorMatrix(SKColor tint, bool grayed, float glow, float dim)
    {
        var matrix = new float[20];
        ReadOnlySpan<float> luma = [.3f, .59f, .11f], tints = [tint.Red / 255f, tint.Green / 255f, tint.Blue / 255f],
            night = [.05f, .07f, .15f];
        for (int row = 0; row < 3; row++)
        {
            float keep = tints[row] * (1 - glow) * (1 - dim);
            for (int column = 0; column < 3; column++)
                matrix[row * 5 + column] = keep * (grayed ? luma[column] * .85f : row == column ? 1 : 0);
            matrix[row * 5 + 4] = glow * (1 - dim) + night[row] * dim;
        }
        matrix[18] = tint.Alpha / 255f;
        return matrix;
    }
}
