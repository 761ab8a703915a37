/*
 * Multiplies a color by a look's tint, grays it if the look asks for that, then scales its
 * opacity; nodes also combine their tints through Multiply.
 */
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Applies a <see cref="PictureLook"/> to colors.</summary>
internal static class Colors
{
    public static SKColor ApplyTo(this in PictureLook look, SKColor color)
    {
        // Tinting comes before graying, so a grayed color stays neutral under a colored tint.
        color = color.Multiply(look.Tint);
        if (look.Grayed)
        {
            var gray = (byte)(color.Red * 0.3f + color.Green * 0.59f + color.Blue * 0.11f);
            color = new SKColor(gray, gray, gray, color.Alpha);
        }
        return color.WithAlpha((byte)(color.Alpha * look.Alpha));
    }

    public static SKColor Multiply(this SKColor a, SKColor b)
    {
        if (b == SKColors.White) return a;
        // A channel of 255 counts as one, so 128 times 128 gives 16384 / 255 = 64, rounded down.
        return new SKColor(
            (byte)(a.Red * b.Red / 255),
            (byte)(a.Green * b.Green / 255),
            (byte)(a.Blue * b.Blue / 255),
            (byte)(a.Alpha * b.Alpha / 255));
    }
}
