/*
 * Turns the theme's XML into lookup tables and builds paints, text looks and styles from them on
 * request. The constructor reads colors, gradients and text sizes at once, in document order, so
 * these can only use colors defined above them. Styles stay XML until FindStyle merges their
 * inherited attributes and creates their layers. The Style constructor then calls back into
 * FindTextLook and FindStyle for its text and state styles, so one request can build several
 * styles. Finished styles aren't kept here; Theme caches those it hands out.
 */
using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Reads the theme file. The comment at its top describes the format.</summary>
internal sealed class ThemeFile
{
    /// <summary>
    /// Colors and gradients share this table, so a later entry replaces an earlier one of the same
    /// name, even if it's of the other kind.
    /// </summary>
    private readonly Dictionary<string, ThemePaint> _paints = [];
    private readonly Dictionary<string, TextLook> _texts = [];
    private readonly Dictionary<string, XElement> _styles = [];

    public ThemeFile(XElement theme)
    {
        foreach (XElement entry in theme.Elements())
        {
            string name = entry.Attribute("name")!.Value;
            switch (entry.Name.LocalName)
            {
                case "color":
                    _paints[name] = new ThemePaint(SKColor.Parse(entry.Attribute("value")!.Value));
                    break;
                case "paint":
                    _paints[name] = ReadGradient(entry);
                    break;
                case "text":
                    // "cream" has to be defined above the first text entry. Otherwise, GetColor
                    // would try to parse the name as a color code and throw.
                    _texts[name] = new TextLook(ReadNumber(entry, "size"), (int)ReadNumber(entry, "weight"), GetColor("cream"));
                    break;
                case "style":
                    // Kept as XML, because "like" and the state attributes may refer to styles
                    // further down.
                    _styles[name] = entry;
                    break;
            }
        }
    }

    public IEnumerable<string> StyleNames => _styles.Keys;

    public bool HasStyle(string name) => _styles.ContainsKey(name);

    /// <summary>Returns a text style, such as "label gold outlined", or null if it's invalid.</summary>
    public TextLook? FindTextLook(string description)
    {
        // "label gold outlined" takes the look "label", replaces its color and then sets its
        // outline to 4. Each step copies the record, so the stored look stays unchanged. One
        // unknown word makes the whole description invalid.
        string[] words = description.Split(' ');
        if (!_texts.TryGetValue(words[0], out TextLook? look)) return null;

        foreach (string word in words.Skip(1))
        {
            bool isColor = _paints.ContainsKey(word) || SKColor.TryParse(word, out _);
            if (word == "outlined") look = look with { Outline = 4 };
            else if (word == "over-scene") look = look with { Outline = 6 };
            else if (isColor) look = look with { Color = GetColor(word) };
            else return null;
        }
        return look;
    }

    public Style? FindStyle(string name)
    {
        if (!_styles.TryGetValue(name, out XElement? element)) return null;

        // A style inherits the attributes of the style that "like" refers to. It also inherits the layers if it has none of its
        // own.
        var attributes = new Dictionary<string, string>();
        XElement? layerSource = null;
        XElement? current = element;
        while (current != null)
        {
            // The loop goes from the style to its ancestors and TryAdd keeps the first value, so
            // the nearest one wins: a height of 40 here hides an inherited 60.
            foreach (XAttribute attribute in current.Attributes()) attributes.TryAdd(attribute.Name.LocalName, attribute.Value);
            if (layerSource == null && current.HasElements) layerSource = current;

            string? like = current.Attribute("like")?.Value;
            // The style must exist, or the lookup throws, and the chain must end in a style
            // without "like", or the loop wouldn't end.
            current = like == null ? null : _styles[like];
        }

        // Inherited layers are created anew with the merged attributes, so a layer with the fill
        // "$face" gets this style's own face. Some style in the chain needs layers, because Style
        // takes the maximum of their widths, which throws if there are none.
        ThemeLayer[] layers = [.. (layerSource ?? element).Elements().Select(layer => CreateLayer(layer, attributes))];
        return new Style(name, attributes, layers, this);
    }

    private ThemeLayer CreateLayer(XElement element, Dictionary<string, string> styleAttributes)
    {
        var layer = new ThemeLayer
        {
            Left = GetNumber("left"),
            Top = GetNumber("top"),
            Right = GetNumber("right"),
            Bottom = GetNumber("bottom"),
            Width = GetNumber("width"),
            Picture = Get("name"),
            PictureCount = (int)(GetNumber("count") ?? 1),
            PictureSpacing = GetNumber("step") ?? 0,
            Clip = Get("clip") != null,
            Mirrored = Get("mirrored") != null
        };
        // This replaces all four distances, including any set by "left", "top", "right" or
        // "bottom".
        if (Get("at") is { } at) (layer.Left, layer.Top, layer.Right, layer.Bottom) = ParseEdges(at);
        if (Get("height") is { } height)
        {
            if (height.EndsWith('%')) layer.RelativeHeight = SvgStyle.ParseNumber(height[..^1]) / 100;
            else layer.Height = SvgStyle.ParseNumber(height);
        }
        if (Get("corner") is { } corner) layer.Corners = ParseCorners(corner);
        if (Get("fill") is { } fill) layer.Fill = GetPaint(fill);
        if (Get("line") is { } line)
        {
            layer.Line = GetPaint(line);
            layer.LineWidth = GetNumber("thick") ?? 2;
        }
        if (Get("when") is { } states) layer.States = ParseStates(states);
        layer.Children = [.. element.Elements().Select(child => CreateLayer(child, styleAttributes))];
        return layer;

        string? Get(string name)
        {
            // A value such as "$face" refers to an attribute of the style.
            string? value = element.Attribute(name)?.Value;
            // "$face" is looked up as "face" and throws if neither the style nor its ancestors
            // define it.
            bool isStyleAttribute = value != null && value.StartsWith('$');
            return isStyleAttribute ? styleAttributes[value![1..]] : value;
        }

        // A missing number stays null instead of 0, because ThemeLayer treats them differently:
        // with a width, a left distance of 0 aligns the layer to the left edge, while null on both
        // sides centers it.
        float? GetNumber(string name) => Get(name) is { } value ? SvgStyle.ParseNumber(value) : null;
    }

    private static float[] ParseCorners(string text)
    {
        float[] radii = SvgStyle.ParseNumbers(text);
        // Unless there are exactly four radii, the first one applies to all corners.
        return radii.Length == 4 ? radii : [radii[0], radii[0], radii[0], radii[0]];
    }

    private static BoxState[] ParseStates(string text) =>
        [.. text.Split(' ').Select(state => Enum.Parse<BoxState>(state, ignoreCase: true))];

    /// <summary>
    /// Parses distances from the edges, such as "1" (all edges), "1 2" (1 on the left and right, 2 at the top and bottom) or "1 2
    /// 3 4" (left, top, right, bottom). With only three numbers, the distance from the bottom is null.
    /// </summary>
    public static (float Left, float Top, float Right, float? Bottom) ParseEdges(string text)
    {
        float[] n = SvgStyle.ParseNumbers(text);
        return n.Length switch
        {
            1 => (n[0], n[0], n[0], n[0]),
            2 => (n[0], n[1], n[0], n[1]),
            3 => (n[0], n[1], n[2], null),
            _ => (n[0], n[1], n[2], n[3])
        };
    }

    /// <summary>
    /// For a gradient, this is the color of its first stop.
    /// </summary>
    public SKColor GetColor(string name) => GetPaint(name).Colors[0];

    /// <summary>Returns a color or gradient, optionally with an opacity, such as "ink/.4".</summary>
    public ThemePaint GetPaint(string text)
    {
        string[] parts = text.Split('/');
        // Names in the theme take precedence over color codes. Text that is neither throws.
        ThemePaint paint = _paints.GetValueOrDefault(parts[0]) ?? new ThemePaint(SKColor.Parse(parts[0]));
        return parts.Length > 1 ? paint.WithOpacity(SvgStyle.ParseNumber(parts[1])) : paint;
    }

    private ThemePaint ReadGradient(XElement entry)
    {
        // Each stop consists of a color and a position, such as "#FFE583 0".
        string[] stops = entry.Attribute("stops")!.Value.Split(',', StringSplitOptions.TrimEntries);
        string[][] parts = [.. stops.Select(stop => stop.Split(' '))];
        // A stop can use a color name, if it's defined above, or an opacity: "ink/0 1" is a
        // transparent ink at position 1.
        SKColor[] colors = [.. parts.Select(stop => GetColor(stop[0]))];
        float[] positions = [.. parts.Select(stop => SvgStyle.ParseNumber(stop[1]))];

        // Only the presence of these attributes counts, not their value. If both are present,
        // ThemePaint draws a radial gradient.
        bool isHorizontal = entry.Attribute("across") != null;
        bool isRadial = entry.Attribute("round") != null;
        return new ThemePaint(colors, positions, isHorizontal, isRadial);
    }

    private static float ReadNumber(XElement element, string name) => SvgStyle.ParseNumber(element.Attribute(name)!.Value);
}
