/*
 * Turns SVG shape elements into Skia paths in the element's own units, for painting with
 * GetOutline and for clipping with GetClipOutline, which merges several outlines into one. Both
 * return a new path that the caller has to dispose. GetNumber reads the numeric attributes for
 * them and for other SVG classes.
 */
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
            // Missing or unreadable path data gives an empty path, not null, because null tells
            // the painter to look for children instead.
            SKPath path = SKPath.ParseSvgPathData(element.Attribute("d")?.Value ?? "") ?? new SKPath();
            if (evenOdd) path.FillType = SKPathFillType.EvenOdd;
            return path;
        }

        using var builder = new SKPathBuilder();
        switch (element.Name.LocalName)
        {
            case "rect":
                SKRect box = SKRect.Create(Get("x"), Get("y"), Get("width"), Get("height"));
                float cornerX = Get("rx");
                // With rx="8" alone, the corners are 8 x 8. Without either, they are square.
                float cornerY = GetNumber(element, "ry", fallback: cornerX);
                builder.AddRoundRect(box, cornerX, cornerY, SKPathDirection.Clockwise);
                break;
            case "circle":
                builder.AddCircle(Get("cx"), Get("cy"), Get("r"), SKPathDirection.Clockwise);
                break;
            case "ellipse":
                float x = Get("cx"), y = Get("cy");
                float radiusX = Get("rx"), radiusY = Get("ry");
                // A center of 50 and a radius of 20 give bounds from 30 to 70.
                var bounds = new SKRect(x - radiusX, y - radiusY, x + radiusX, y + radiusY);
                builder.AddOval(bounds, SKPathDirection.Clockwise);
                break;
            default:
                return null;
        }
        return builder.Detach();

        float Get(string name) => GetNumber(element, name);
    }

    /// <summary>Returns the combined outlines of all shapes in a clip path.</summary>
    public static SKPath GetClipOutline(XElement clip)
    {
        using var builder = new SKPathBuilder();
        foreach (XElement child in clip.Elements())
        {
            using SKPath? outline = GetOutline(child);
            // Children that aren't shapes, such as groups, add nothing to the clip.
            if (outline == null) continue;

            string? transform = child.Attribute("transform")?.Value;
            // Each child's transform is applied to its points, since the combined path can't keep
            // a matrix per shape.
            SKMatrix matrix = transform == null ? SKMatrix.Identity : SvgTransform.Parse(transform);
            builder.AddPath(outline, in matrix, SKPathAddMode.Append);
        }
        return builder.Detach();
    }

    /// <summary>
    /// The fallback is for a missing attribute only. A present one has to be a number, with or
    /// without "px"; other text throws.
    /// </summary>
    public static float GetNumber(XElement element, string name, float fallback = 0) =>
        element.Attribute(name) is { } attribute ? SvgStyle.ParseNumber(attribute.Value) : fallback;
}
