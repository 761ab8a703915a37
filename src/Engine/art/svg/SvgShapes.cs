using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Converts the shapes of a drawing to Skia paths.</summary>
internal static class SvgShapes
{
    /// <summary>Returns the outline of a path, rectangle, circle or ellipse, or null for any other element.</summary>
    public static SKPath? Outline(XElement element, bool evenOdd = false)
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
                float corner = Length(element, "rx");
                builder.AddRoundRect(
                    SKRect.Create(Length(element, "x"), Length(element, "y"), Length(element, "width"),
                        Length(element, "height")),
                    corner, Length(element, "ry", corner), SKPathDirection.Clockwise);
                break;
            case "circle":
                builder.AddCircle(Length(element, "cx"), Length(element, "cy"), Length(element, "r"), SKPathDirection.Clockwise);
                break;
            case "ellipse":
                float x = Length(element, "cx"), y = Length(element, "cy"), rx = Length(element, "rx"),
                    ry = Length(element, "ry");
                builder.AddOval(new SKRect(x - rx, y - ry, x + rx, y + ry), SKPathDirection.Clockwise);
                break;
            default:
                return null;
        }
        return builder.Detach();
    }

    /// <summary>Returns the combined outlines of all shapes in a clip path.</summary>
    public static SKPath Clip(XElement clip)
    {
        using var builder = new SKPathBuilder();
        foreach (XElement child in clip.Elements())
        {
            using SKPath? path = Outline(child);
            if (path == null) continue;
            SKMatrix place = child.Attribute("transform") is { } transform ? SvgTransform.Parse(transform.Value)
                : SKMatrix.Identity;
            builder.AddPath(path, in place, SKPathAddMode.Append);
        }
        return builder.Detach();
    }

    public static float Length(XElement element, string name, float otherwise = 0) =>
        element.Attribute(name) is { } attribute ? SvgInk.Number(attribute.Value) : otherwise;
}
