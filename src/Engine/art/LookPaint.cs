using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// Creates the paint for a <see cref="PictureLook"/>. Everything except for alpha is combined in a color filter, which is cached.
/// </summary>
internal static class LookPaint
{
    private const int MaxFilters = 256;

    /// <summary>Glow and dim are rounded to this number of steps, so that similar looks can share a filter.</summary>
    private const float Steps = 63;

    [ThreadStatic] private static SKPaint? _paint;
    [ThreadStatic] private static Dictionary<(SKColor, bool, byte, byte), SKColorFilter>? _filters;

    /// <summary>
    /// Returns a paint for the next drawing call. It's changed by the next call of this method, so don't keep it.
    /// </summary>
    public static SKPaint GetPaint(in PictureLook look)
    {
        SKPaint paint = _paint ??= new SKPaint();
        paint.Color = SKColors.White.WithAlpha((byte)(Math.Clamp(look.Alpha, 0, 1) * 255 + .5f));
        bool needsFilter = look.Tint != SKColors.White || look.Grayed || look.Glow > 0 || look.Dim > 0;
        paint.ColorFilter = needsFilter ? GetFilter(look) : null;
        return paint;
    }

    /// <summary>Returns a filter that changes colors as described by a look. The look's opacity isn't part of it.</summary>
    private static SKColorFilter GetFilter(in PictureLook look)
    {
        // Round these values, so that an animation doesn't need a new filter for each frame.
        var glow = (byte)(Math.Clamp(look.Glow, 0, 1) * Steps);
        var dim = (byte)(Math.Clamp(look.Dim, 0, 1) * Steps);
        var key = (look.Tint, look.Grayed, glow, dim);
        Dictionary<(SKColor, bool, byte, byte), SKColorFilter> filters = _filters ??= [];
        if (filters.TryGetValue(key, out SKColorFilter? filter)) return filter;
        if (filters.Count >= MaxFilters) filters.Clear();

        // Without a graphics card, drawing large pictures with a blend mode is twice as fast as with a color matrix.
        bool isOnlyTinted = !look.Grayed && glow == 0 && dim == 0;
        filter = isOnlyTinted
            ? SKColorFilter.CreateBlendMode(look.Tint, SKBlendMode.Modulate)
            : SKColorFilter.CreateColorMatrix(CreateColorMatrix(look.Tint, look.Grayed, glow / Steps, dim / Steps));
        filters[key] = filter;
        return filter;
    }

    /// <summary>
    /// Creates a color matrix with one row for each channel of the result. Each row contains factors for red, green, blue and
    /// alpha, followed by a constant.
    /// </summary>
    private static float[] CreateColorMatrix(SKColor tint, bool grayed, float glow, float dim)
    {
        // To the eye, green is brighter than red, and blue is darkest.
        ReadOnlySpan<float> brightness = [.3f, .59f, .11f];
        ReadOnlySpan<float> nightColor = [.05f, .07f, .15f];
        ReadOnlySpan<float> tints = [tint.Red / 255f, tint.Green / 255f, tint.Blue / 255f];

        const float grayBrightness = .85f;
        const int columns = 5, alpha = 3, constant = 4;
        var matrix = new float[4 * columns];
        for (int row = 0; row < 3; row++)
        {
            // Fraction of the original color that remains after glow has added white, and dim the color of the night.
            float strength = tints[row] * (1 - glow) * (1 - dim);
            for (int column = 0; column < 3; column++)
            {
                float factor = row == column ? 1 : 0;
                if (grayed) factor = brightness[column] * grayBrightness;
                matrix[row * columns + column] = strength * factor;
            }
            matrix[row * columns + constant] = glow * (1 - dim) + nightColor[row] * dim;
        }
        matrix[alpha * columns + alpha] = tint.Alpha / 255f;
        return matrix;
    }
}
