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

    public ThemePaint WithOpacity(float alpha) =>
        this with { Colors = [.. Colors.Select(c => c.WithAlpha((byte)MathF.Round(c.Alpha * alpha)))] };

    public void ApplyTo(SKPaint paint, SKRect box)
    {
        paint.Color = Colors.Length == 1 ? Colors[0] : SKColors.Black;
        if (Colors.Length == 1) return;
        using SKShader shader = IsRadial
            ? SKShader.CreateRadialGradient(new SKPoint(box.MidX, box.MidY), box.Height / 2, Colors, Stops,
                SKShaderTileMode.Clamp)
            : SKShader.CreateLinearGradient(new SKPoint(box.Left, box.Top),
                IsHorizontal ? new SKPoint(box.Right, box.Top) : new SKPoint(box.Left, box.Bottom), Colors, Stops,
                SKShaderTileMode.Clamp);
        paint.Shader = shader;
    }
}
