using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Draws the elements of a drawing onto a canvas.</summary>
internal sealed class SvgPainter(SvgFile file, SKCanvas canvas, string[]? omittedIds, Action<string, SKMatrix>? onOmitted)
{
    /// <summary>
    /// Draws an element's shape or children with the element's colors, but without its transform, opacity, clip path and filter.
    /// </summary>
    public void DrawContent(XElement element, SvgStyle ink)
    {
        ink = GetStyle(element, ink, out _);
        if (SvgShapes.GetOutline(element, ink.EvenOdd) is { } path) DrawShape(path, ink, 1);
        else foreach (XElement child in element.Elements()) Draw(child, ink);
    }

    private void Draw(XElement element, SvgStyle ink)
    {
        string kind = element.Name.LocalName;
        if (kind is not ("g" or "use" or "path" or "rect" or "circle" or "ellipse")) return;
        ink = GetStyle(element, ink, out float opacity);
        int before = canvas.SaveCount;
        if (element.Attribute("transform") is { } transform)
        {
            canvas.Save();
            canvas.Concat(SvgTransform.Parse(transform.Value));
        }
        if (FindReference(element, "clip-path") is { } clip) ClipTo(clip);
        if (FindReference(element, "filter") is { } filter) PushBlur(filter);

        if (SvgShapes.GetOutline(element, ink.EvenOdd) is { } path) DrawShape(path, ink, opacity);
        else
        {
            if (opacity < 1) PushLayer(opacity);
            if (kind == "use") DrawUse(element, ink);
            else foreach (XElement child in element.Elements()) Draw(child, ink);
        }
        canvas.RestoreToCount(before);
    }

    private void DrawUse(XElement use, SvgStyle ink)
    {
        string name = use.Attribute("href")!.Value[1..];
        if (file.Find(name) is not { } target) return;
        canvas.Save();
        canvas.Translate(SvgShapes.GetNumber(use, "x"), SvgShapes.GetNumber(use, "y"));
        if (omittedIds != null && omittedIds.Contains(name))
        {
            onOmitted?.Invoke(name, canvas.TotalMatrix);
            canvas.Restore();
            return;
        }
        if (target.Name.LocalName != "symbol") Draw(target, ink);
        else
        {
            if (target.Attribute("viewBox") is { } box)
            {
                SKRect frame = SvgFile.ParseViewBox(box.Value);
                float width = SvgShapes.GetNumber(use, "width", frame.Width), height = SvgShapes.GetNumber(use, "height", frame.Height);
                float scale = Math.Min(width / frame.Width, height / frame.Height);
                canvas.Translate((width - frame.Width * scale) / 2, (height - frame.Height * scale) / 2);
                canvas.Scale(scale);
                canvas.Translate(-frame.Left, -frame.Top);
                if (target.Attribute("overflow") == null) canvas.ClipRect(frame, SKClipOperation.Intersect, true);
            }
            DrawContent(target, ink);
        }
        canvas.Restore();
    }

    private void DrawShape(SKPath path, SvgStyle ink, float opacity)
    {
        using (path)
        {
            bool both = ink.HasFill && ink.HasStroke;
            if (both && opacity < 1) PushLayer(opacity);
            float alpha = both ? 1 : opacity;
            using var paint = new SKPaint { IsAntialias = true };
            if (ink.HasFill && SvgPaints.TrySet(paint, file, ink.Fill, ink.FillOpacity * alpha, path)) canvas.DrawPath(path, paint);
            if (ink.HasStroke && SvgPaints.TrySet(paint, file, ink.Stroke, ink.StrokeOpacity * alpha, path))
            {
                paint.IsStroke = true;
                paint.StrokeWidth = ink.StrokeWidth;
                paint.StrokeCap = ink.Cap;
                paint.StrokeJoin = ink.Join;
                using SKPathEffect? dash = ink.Dash is { } lengths ? CreateDash(SvgStyle.ParseNumbers(lengths)) : null;
                paint.PathEffect = dash;
                canvas.DrawPath(path, paint);
            }
            if (both && opacity < 1) canvas.Restore();
        }
    }

    private SvgStyle GetStyle(XElement element, SvgStyle ink, out float opacity)
    {
        opacity = 1;
        string? classes = null;
        foreach (XAttribute attribute in element.Attributes())
        {
            string name = attribute.Name.LocalName;
            if (name == "class") classes = attribute.Value;
            else if (name == "opacity") opacity = SvgStyle.ParseNumber(attribute.Value);
            else ink = ink.With(name, attribute.Value);
        }
        if (classes == null) return ink;
        IEnumerable<SvgSheet.Rule> rules = file.StyleSheet.GetRules(classes);
        foreach (SvgSheet.Rule rule in rules)
            if (rule.Name.StartsWith("--")) ink = ink.With(rule.Name, rule.Value);
        foreach (SvgSheet.Rule rule in rules)
        {
            if (rule.Name == "opacity") opacity = SvgStyle.ParseNumber(rule.Value);
            else if (!rule.Name.StartsWith("--")) ink = ink.With(rule.Name, rule.Value);
        }
        return ink;
    }

    private void ClipTo(XElement clip)
    {
        using SKPath outline = SvgShapes.GetClipOutline(clip);
        canvas.Save();
        canvas.ClipPath(outline, SKClipOperation.Intersect, true);
    }

    private void PushBlur(XElement filter)
    {
        float size = SvgShapes.GetNumber(filter.Elements().First(), "stdDeviation");
        using var paint = new SKPaint();
        using SKImageFilter blur = SKImageFilter.CreateBlur(size, size);
        paint.ImageFilter = blur;
        canvas.SaveLayer(paint);
    }

    private void PushLayer(float opacity)
    {
        using var paint = new SKPaint();
        paint.Color = SKColors.Black.WithAlpha((byte)MathF.Round(opacity * 255));
        canvas.SaveLayer(paint);
    }

    private XElement? FindReference(XElement element, string name) =>
        element.Attribute(name)?.Value is { } value && value.StartsWith("url(#") ? file.Find(value[5..^1]) : null;

    private static SKPathEffect CreateDash(float[] lengths) =>
        SKPathEffect.CreateDash(lengths.Length % 2 == 0 ? lengths : [.. lengths, .. lengths], 0);
}
