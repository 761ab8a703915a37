using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Sets up Skia paints for the fill or stroke of an SVG element, which can be a color or a gradient.</summary>
internal static class SvgPaints
{
    /// <summary>Sets the color or gradient of a paint.</summary>
    /// <returns>False if the color or gradient can't be used.</returns>
    public static bool TrySetPaint(SKPaint paint, SvgFile file, string value, float opacity, SKPath shape)
    {
        paint.Shader = null;
        if (!SvgFile.IsReference(value))
        {
            if (!SKColor.TryParse(value, out SKColor color)) return false;
            paint.Color = Fade(color, opacity);
            return true;
        }

        if (file.FindReference(value) is not { } gradient) return false;
        using SKShader? shader = CreateGradient(gradient, shape.TightBounds);
        if (shader == null) return false;
        // With a gradient, only the opacity of the paint's color matters.
        paint.Color = Fade(SKColors.Black, opacity);
        paint.Shader = shader;
        return true;
    }

    public static SKColor Fade(SKColor color, float opacity) => color.WithAlpha((byte)MathF.Round(color.Alpha * opacity));

    /// <summary>
    /// Creates the shader for an SVG gradient. Returns null if the gradient depends on the shape's size and the shape has none.
    /// </summary>
    private static SKShader? CreateGradient(XElement gradient, SKRect shapeBounds)
    {
        SKMatrix matrix = SKMatrix.Identity;
        // By default, the coordinates of a gradient are relative to the shape and go from 0 to 1.
        if (gradient.Attribute("gradientUnits")?.Value != "userSpaceOnUse")
        {
            if (shapeBounds.Width == 0 || shapeBounds.Height == 0) return null;
            matrix = new SKMatrix(shapeBounds.Width, 0, shapeBounds.Left, 0, shapeBounds.Height, shapeBounds.Top, 0, 0, 1);
        }
        if (gradient.Attribute("gradientTransform") is { } transform)
            matrix = matrix.PreConcat(SvgTransform.Parse(transform.Value));

        (SKColor[] colors, float[] offsets) = GetStops(gradient);
        if (gradient.Name.LocalName == "radialGradient")
        {
            var center = new SKPoint(GetNumber("cx", .5f), GetNumber("cy", .5f));
            float radius = GetNumber("r", .5f);
            return SKShader.CreateRadialGradient(center, radius, colors, offsets, SKShaderTileMode.Clamp, matrix);
        }

        var start = new SKPoint(GetNumber("x1", 0), GetNumber("y1", 0));
        var end = new SKPoint(GetNumber("x2", 1), GetNumber("y2", 0));
        return SKShader.CreateLinearGradient(start, end, colors, offsets, SKShaderTileMode.Clamp, matrix);

        float GetNumber(string name, float fallback) => SvgShapes.GetNumber(gradient, name, fallback);
    }

    private static (SKColor[] Colors, float[] Offsets) GetStops(XElement gradient)
    {
        XElement[] stops = [.. gradient.Elements()];
        var colors = new SKColor[stops.Length];
        var offsets = new float[stops.Length];
        for (int i = 0; i < stops.Length; i++)
        {
            SKColor color = SKColor.Parse(stops[i].Attribute("stop-color")?.Value ?? "#000");
            float opacity = SvgShapes.GetNumber(stops[i], "stop-opacity", 1);
            colors[i] = color.WithAlpha((byte)MathF.Round(opacity * 255));
            offsets[i] = SvgShapes.GetNumber(stops[i], "offset", 0);
        }
        return (colors, offsets);
    }
}
