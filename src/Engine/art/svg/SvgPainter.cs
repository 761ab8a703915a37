/*
 * Walks an SVG element tree and paints it on the canvas. DrawContent is the entry, both for a
 * whole drawing and for the inside of a symbol; it hands the children to Draw, which recurses
 * through groups and "use" references until it reaches shapes. Style travels down as a value, so a
 * child can't change its parent's or sibling's style. The canvas is the shared state: every method
 * that saves it or pushes a layer relies on a matching restore, either its own or the one at the
 * end of Draw.
 */
using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Draws the elements of a drawing onto a canvas.</summary>
internal sealed class SvgPainter(SvgFile file, SKCanvas canvas, string[]? omittedIds, Action<string, SKMatrix>? onOmitted)
{
    /// <summary>
    /// Draws an element's shape or children with the element's colors, but without its transform, opacity, clip path and filter.
    /// </summary>
    public void DrawContent(XElement element, SvgStyle parentStyle)
    {
        // The opacity is dropped here. Callers that want to fade the content have to push a layer
        // first.
        SvgStyle style = GetStyle(element, parentStyle, out _);
        using SKPath? outline = SvgShapes.GetOutline(element, style.EvenOdd);
        if (outline != null) DrawShape(outline, style, opacity: 1);
        else DrawChildren(element, style);
    }

    /// <summary>Draws a shape or a group of shapes. Skips elements that only others refer to, such as gradients.</summary>
    private void Draw(XElement element, SvgStyle parentStyle)
    {
        string kind = element.Name.LocalName;
        if (kind is not ("g" or "use" or "path" or "rect" or "circle" or "ellipse")) return;

        SvgStyle style = GetStyle(element, parentStyle, out float opacity);
        // Transform, clip, blur and opacity may each add an entry to the canvas stack. Remembering
        // the depth lets one call at the end undo however many were pushed.
        int layers = canvas.SaveCount;
        if (element.Attribute("transform") is { } transform)
        {
            canvas.Save();
            canvas.Concat(SvgTransform.Parse(transform.Value));
        }
        // The order matters: the transform comes first, so that clip and blur use the element's
        // own units. The clip comes before the blur layer, so the blurred result is cut off at the
        // clip's edge when the layer is restored.
        if (FindReference(element, "clip-path") is { } clip) ClipTo(clip);
        if (FindReference(element, "filter") is { } filter) PushBlur(filter);

        using SKPath? outline = SvgShapes.GetOutline(element, style.EvenOdd);
        if (outline != null)
        {
            DrawShape(outline, style, opacity);
        }
        else
        {
            // Children can overlap, so a group is faded as a whole in a layer instead of fading
            // each child.
            if (opacity < 1) PushLayer(opacity);
            if (kind == "use") DrawUse(element, style);
            else DrawChildren(element, style);
        }
        canvas.RestoreToCount(layers);
    }

    private void DrawChildren(XElement element, SvgStyle style)
    {
        foreach (XElement child in element.Elements()) Draw(child, style);
    }

    /// <summary>
    /// Draws the element that a "use" refers to, at the position given by x and y. Requires an href
    /// attribute that starts with "#". An unknown ID draws nothing.
    /// </summary>
    private void DrawUse(XElement use, SvgStyle style)
    {
        string reference = use.Attribute("href")!.Value; // Such as "#flag"
        string id = reference[1..];
        if (file.FindElement(id) is not { } target) return;

        canvas.Save();
        canvas.Translate(SvgShapes.GetNumber(use, "x"), SvgShapes.GetNumber(use, "y"));
        // Omission is tested here only, so an ID in omittedIds has an effect where a "use" refers
        // to it. The callback runs after the translation, so that its matrix includes x and y.
        bool isOmitted = omittedIds != null && omittedIds.Contains(id);
        if (isOmitted) onOmitted?.Invoke(id, canvas.TotalMatrix);
        else if (target.Name.LocalName == "symbol") DrawSymbol(target, use, style);
        else Draw(target, style);
        canvas.Restore();
    }

    /// <summary>Draws a symbol at the size of the element that uses it.</summary>
    private void DrawSymbol(XElement symbol, XElement use, SvgStyle style)
    {
        if (symbol.Attribute("viewBox") is { } viewBox)
        {
            SKRect frame = SvgFile.ParseViewBox(viewBox.Value);
            float width = SvgShapes.GetNumber(use, "width", frame.Width);
            float height = SvgShapes.GetNumber(use, "height", frame.Height);
            // The smaller ratio keeps the proportions and fits the whole frame. A 100 x 50 frame
            // used at 200 x 200 gets the scale min(2, 4) = 2 and is moved down by (200 - 100) / 2
            // = 50.
            float scale = Math.Min(width / frame.Width, height / frame.Height);

            // Center the symbol.
            canvas.Translate((width - frame.Width * scale) / 2, (height - frame.Height * scale) / 2);
            canvas.Scale(scale);
            canvas.Translate(-frame.Left, -frame.Top);
            // The clip is set after the scaling and translation, because the frame is in the
            // symbol's units. An overflow attribute with any value turns it off.
            if (symbol.Attribute("overflow") == null) canvas.ClipRect(frame, SKClipOperation.Intersect, antialias: true);
        }
        DrawContent(symbol, style);
    }

    private void DrawShape(SKPath outline, SvgStyle style, float opacity)
    {
        // The stroke covers a part of the fill. Fade both together, so that the fill doesn't show through the stroke.
        bool needsLayer = style.HasFill && style.HasStroke && opacity < 1;
        if (needsLayer) PushLayer(opacity);
        // If a layer does the fading, the paint must not fade again. Otherwise the opacities
        // multiply: .5 with a fill-opacity of .5 gives .25.
        float paintOpacity = needsLayer ? 1 : opacity;

        using var paint = new SKPaint { IsAntialias = true };
        if (style.HasFill)
        {
            bool canFill = SvgPaints.TrySetPaint(paint, file, style.Fill, style.FillOpacity * paintOpacity, outline);
            if (canFill) canvas.DrawPath(outline, paint);
        }
        if (style.HasStroke)
        {
            // The paint is reused, so the fill has to be drawn before DrawStroke switches it to
            // stroking. TrySetPaint removes a gradient left from the fill.
            bool canStroke = SvgPaints.TrySetPaint(paint, file, style.Stroke, style.StrokeOpacity * paintOpacity, outline);
            if (canStroke) DrawStroke(outline, style, paint);
        }
        if (needsLayer) canvas.Restore();
    }

    private void DrawStroke(SKPath outline, SvgStyle style, SKPaint paint)
    {
        paint.IsStroke = true;
        paint.StrokeWidth = style.StrokeWidth;
        paint.StrokeCap = style.Cap;
        paint.StrokeJoin = style.Join;
        using SKPathEffect? dash = style.Dash == null ? null : CreateDash(SvgStyle.ParseNumbers(style.Dash));
        paint.PathEffect = dash;
        canvas.DrawPath(outline, paint);
    }

    /// <summary>Returns the style of an element. Its classes override its attributes, and both override the parent.</summary>
    private SvgStyle GetStyle(XElement element, SvgStyle parentStyle, out float opacity)
    {
        SvgStyle style = parentStyle;
        string? classes = null;
        // Opacity isn't inherited, so it's returned separately and starts at 1 for each element.
        opacity = 1;
        foreach (XAttribute attribute in element.Attributes())
        {
            string name = attribute.Name.LocalName;
            if (name == "class") classes = attribute.Value;
            else if (name == "opacity") opacity = SvgStyle.ParseNumber(attribute.Value);
            else style = style.WithProperty(name, attribute.Value);
        }
        if (classes == null) return style;

        // Set all variables first, because the other rules can use them.
        IEnumerable<SvgSheet.Rule> rules = file.StyleSheet.GetRules(classes);
        foreach (SvgSheet.Rule rule in rules)
            if (rule.IsVariable) style = style.WithProperty(rule.Name, rule.Value);
        foreach (SvgSheet.Rule rule in rules)
        {
            if (rule.Name == "opacity") opacity = SvgStyle.ParseNumber(rule.Value);
            else if (!rule.IsVariable) style = style.WithProperty(rule.Name, rule.Value);
        }
        return style;
    }

    private void ClipTo(XElement clip)
    {
        using SKPath outline = SvgShapes.GetClipOutline(clip);
        canvas.Save();
        canvas.ClipPath(outline, SKClipOperation.Intersect, antialias: true);
    }

    /// <summary>
    /// Starts a layer that is blurred when Draw restores it. The filter's first child has to be the
    /// one with the stdDeviation.
    /// </summary>
    private void PushBlur(XElement filter)
    {
        float size = SvgShapes.GetNumber(filter.Elements().First(), "stdDeviation");
        using var paint = new SKPaint();
        using SKImageFilter blur = SKImageFilter.CreateBlur(size, size);
        paint.ImageFilter = blur;
        canvas.SaveLayer(paint);
    }

    /// <summary>
    /// Starts a layer that the caller must restore. Only the alpha of the paint's color counts: an
    /// opacity of .5 becomes 128.
    /// </summary>
    private void PushLayer(float opacity)
    {
        using var paint = new SKPaint();
        paint.Color = SvgPaints.Fade(SKColors.Black, opacity);
        canvas.SaveLayer(paint);
    }

    /// <summary>
    /// Returns null if the attribute is missing, isn't a url(#...) reference or names an unknown
    /// ID. The element is then drawn without that clip or blur.
    /// </summary>
    private XElement? FindReference(XElement element, string attribute)
    {
        string? value = element.Attribute(attribute)?.Value;
        return value != null && SvgFile.IsReference(value) ? file.FindReference(value) : null;
    }

    private static SKPathEffect CreateDash(float[] lengths)
    {
        // Dashes and gaps alternate, so an odd number of lengths has to be repeated.
        if (lengths.Length % 2 != 0) lengths = [.. lengths, .. lengths];
        // Skia needs an even number of lengths. For example, 5 3 2 has become 5 3 2 5 3 2 here.
        return SKPathEffect.CreateDash(lengths, phase: 0);
    }
}
