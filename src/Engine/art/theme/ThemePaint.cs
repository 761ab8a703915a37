using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A colour or gradient of the theme. Gradients run from the top of a layer to its foot, across it, or out of its middle.
/// </summary>
internal sealed record ThemePaint(SKColor[] Colours, float[] Stops, bool Across = false, bool Round = false)
{
    public ThemePaint(SKColor colour) : this([colour], [0])
    {
    }

    public ThemePaint Faded(float alpha) =>
        this with { Colours = [.. Colours.Select(c => c.WithAlpha((byte)MathF.Round(c.Alpha * alpha)))] };

    public void Set(SKPaint paint, SKRect box)
    {
        paint.Color = Colours.Length == 1 ? Colours[0] : SKColors.Black;
        if (Colours.Length == 1) return;
        using SKShader shader = Round
            ? SKShader.CreateRadialGradient(new SKPoint(box.MidX, box.MidY), box.Height / 2, Colours, Stops,
                SKShaderTileMode.Clamp)
            : SKShader.CreateLinearGradient(new SKPoint(box.Left, box.Top),
                Across ? new SKPoint(box.Right, box.Top) : new SKPoint(box.Left, box.Bottom), Colours, Stops,
                SKShaderTileMode.Clamp);
        paint.Shader = shader;
    }
}
