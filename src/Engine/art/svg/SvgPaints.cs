using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Converts the fill or stroke of an element, which is a color or a reference to a gradient, to a Skia paint.</summary>
internal static class SvgPaints
{
    /// <returns>False if the color or gradient can't be used.</returns>
    public static bool TrySet(SKPaint paint, SvgFile file, string value, float opacity, SKPath shape)
    {
        paint.Shader = null;
        if (!value.StartsWith("url(#"))
        {
            if (!SKColor.TryParse(value, out SKColor color)) return false;
            paint.Color = color.WithAlpha((byte)MathF.Round(color.Alpha * opacity));
            return true;
        }
        if (file.Find(value[5..^1]) is not { } gradient) return false;
        using SKShader? shader = CreateGradient(gradient, shape.TightBounds);
        if (shader == null) return false;
        paint.Color = SKColors.Black.WithAlpha((byte)MathF.Round(opacity * 255));
        paint.Shader = shader;
        return true;
    }

    private static SKShader? CreateGradient(XElement gradient, SKRect box)
    {
        SKMatrix place = SKMatrix.Identity;
        if (gradient.Attribute("gradientUnits")?.Value != "userSpaceOnUse")
        {
            if (box.Width == 0 || box.Height == 0) return null;
            place = new SKMatrix(box.Width, 0, box.Left, 0, box.Height, box.Top, 0, 0, 1);
        }
        if (gradient.Attribute("gradientTransform") is { } transform)
            place = place.PreConcat(SvgTransform.Parse(transform.Value));

        XElement[] stops = [.. gradient.Elements()];
        var colors = new SKColor[stops.Length];
        var offsets = new float[stops.Length];
        for (int i = 0; i < stops.Length; i++)
        {
            SKColor color = SKColor.Parse(stops[i].Attribute("stop-color")?.Value ?? "#000");
            colors[i] = color.WithAlpha((byte)MathF.Round(SvgShapes.GetNumber(stops[i], "stop-opacity", 1) * 255));
            offsets[i] = SvgShapes.GetNumber(stops[i], "offset", 0);
        }

        if (gradient.Name.LocalName == "radialGradient")
        {
            var center = new SKPoint(SvgShapes.GetNumber(gradient, "cx", .5f), SvgShapes.GetNumber(gradient, "cy", .5f));
            return SKShader.CreateRadialGradient(center, SvgShapes.GetNumber(gradient, "r", .5f), colors, offsets,
                SKShaderTileMode.Clamp, place);
        }
        var from = new SKPoint(SvgShapes.GetNumber(gradient, "x1", 0), SvgShapes.GetNumber(gradient, "y1", 0));
        var to = new SKPoint(SvgShapes.GetNumber(gradient, "x2", 1), SvgShapes.GetNumber(gradient, "y2", 0));
        return SKShader.CreateLinearGradient(from, to, colors, offsets, SKShaderTileMode.Clamp, place);
    }
}
