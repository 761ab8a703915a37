using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A color or gradient of the theme. Gradients run from top to bottom, from left to right, or from the center outward.
/// </summary>
internal sealed record ThemePaint(SKColor[] Colors, float[] Stops, bool IsHorizontal = false, bool IsRadial = false)
{
    public ThemePaint(SKColor color) : this([color], [0])
    {
    }

    public ThemePaint WithOpacity(float opacity) =>
        this with { Colors = [.. Colors.Select(color => SvgPaints.Fade(color, opacity))] };

    public void ApplyTo(SKPaint paint, SKRect box)
    {
        if (Colors.Length == 1)
        {
            paint.Color = Colors[0];
            return;
        }

        using SKShader shader = CreateGradient(box);
        // With a gradient, only the opacity of the paint's color matters.
        paint.Color = SKColors.Black;
        paint.Shader = shader;
    }

    private SKShader CreateGradient(SKRect box)
    {
        if (IsRadial)
        {
            var center = new SKPoint(box.MidX, box.MidY);
            return SKShader.CreateRadialGradient(center, box.Height / 2, Colors, Stops, SKShaderTileMode.Clamp);
        }

        var start = new SKPoint(box.Left, box.Top);
        SKPoint end = IsHorizontal ? new SKPoint(box.Right, box.Top) : new SKPoint(box.Left, box.Bottom);
        return SKShader.CreateLinearGradient(start, end, Colors, Stops, SKShaderTileMode.Clamp);
    }
}
