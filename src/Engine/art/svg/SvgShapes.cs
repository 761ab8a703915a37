using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Converts the shapes of a drawing to Skia paths.</summary>
internal static class SvgShapes
{
    /// <summary>Returns the outline of a path, rectangle, circle or ellipse, or null for any other element.</summary>
    public static SKPath? GetOutline(XElement element, bool evenOdd = false)
    {
        if (element.Name.LocalName == "path")
        {
            SKPath path = SKPath.ParseSvgPathData(element.Attribute("d")?.Value ?? "") ?? new SKPath();
            if (evenOdd) path.FillType = SKPathFillType.EvenOdd;
            return path;
        }
        using var builder = new SKPathBuilder();
        switch (element.Name.LocalName)
        {
            case "rect":
                float corner = GetNumber(element, "rx");
                builder.AddRoundRect(
                    SKRect.Create(GetNumber(element, "x"), GetNumber(element, "y"), GetNumber(element, "width"),
                        GetNumber(element, "height")),
                    corner, GetNumber(element, "ry", corner), SKPathDirection.Clockwise);
                break;
            case "circle":
                builder.AddCircle(GetNumber(element, "cx"), GetNumber(element, "cy"), GetNumber(element, "r"), SKPathDirection.Clockwise);
                break;
            case "ellipse":
                float x = GetNumber(element, "cx"), y = GetNumber(element, "cy"), rx = GetNumber(element, "rx"),
                    ry = GetNumber(element, "ry");
                builder.AddOval(new SKRect(x - rx, y - ry, x + rx, y + ry), SKPathDirection.Clockwise);
                break;
            default:
                return null;
        }
        return builder.Detach();
    }

    /// <summary>Returns the combined outlines of all shapes in a clip path.</summary>
    public static SKPath GetClipOutline(XElement clip)
    {
        using var builder = new SKPathBuilder();
        foreach (XElement child in clip.Elements())
        {
            using SKPath? path = GetOutline(child);
            if (path == null) continue;
            SKMatrix place = child.Attribute("transform") is { } transform ? SvgTransform.Parse(transform.Value)
                : SKMatrix.Identity;
            builder.AddPath(path, in place, SKPathAddMode.Append);
        }
        return builder.Detach();
    }

    public static float GetNumber(XElement element, string name, float fallback = 0) =>
        element.Attribute(name) is { } attribute ? SvgStyle.ParseNumber(attribute.Value) : fallback;
}
