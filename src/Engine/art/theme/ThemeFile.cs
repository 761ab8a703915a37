using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Reads the theme file. The comment at its top describes the format.</summary>
internal sealed class ThemeFile
{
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
                case "color": _paints[name] = new ThemePaint(SKColor.Parse(entry.Attribute("value")!.Value)); break;
                case "paint": _paints[name] = ReadGradient(entry); break;
                case "text":
                    _texts[name] = new TextLook(ReadNumber(entry, "size"), (int)ReadNumber(entry, "weight"), GetColor("cream"));
                    break;
                case "style": _styles[name] = entry; break;
            }
        }
    }

    public IEnumerable<string> StyleNames => _styles.Keys;

    public bool HasStyle(string name) => _styles.ContainsKey(name);

    /// <summary>Returns a text style, such as "label gold outlined", or null if it's invalid.</summary>
    public TextLook? FindText(string description)
    {
        string[] words = description.Split(' ');
        if (!_texts.TryGetValue(words[0], out TextLook? look)) return null;
        foreach (string word in words.Skip(1))
        {
            if (word is "outlined" or "over-scene") look = look with { Outline = word == "outlined" ? 4 : 6 };
            else if (_paints.ContainsKey(word) || SKColor.TryParse(word, out _)) look = look with { Color = GetColor(word) };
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
        XElement? layers = null;
        for (XElement? from = element; from != null; from = from.Attribute("like") is { } like ? _styles[like.Value] : null)
        {
            foreach (XAttribute attribute in from.Attributes()) attributes.TryAdd(attribute.Name.LocalName, attribute.Value);
            if (layers == null && from.HasElements) layers = from;
        }
        return new Style(name, attributes, [.. (layers ?? element).Elements().Select(layer => CreateLayer(layer, attributes))], this);
    }

    private ThemeLayer CreateLayer(XElement element, Dictionary<string, string> style)
    {
        string? Value(string name)
        {
            string? value = element.Attribute(name)?.Value;
            return value?.StartsWith('$') == true ? style[value[1..]] : value;
        }

        float? Length(string name) => Value(name) is { } value ? SvgStyle.ParseNumber(value) : null;

        var layer = new ThemeLayer
        {
            Left = Length("left"), Top = Length("top"), Right = Length("right"), Bottom = Length("bottom"),
            Width = Length("width"),
            Picture = Value("name"), PictureCount = (int)(Length("count") ?? 1), PictureSpacing = Length("step") ?? 0,
            Clip = Value("clip") != null, Mirrored = Value("mirrored") != null
        };
        if (Value("at") is { } at) (layer.Left, layer.Top, layer.Right, layer.Bottom) = ParseEdges(at);
        if (Value("height") is { } height)
        {
            if (height.EndsWith('%')) layer.RelativeHeight = SvgStyle.ParseNumber(height[..^1]) / 100;
            else layer.Height = SvgStyle.ParseNumber(height);
        }
        if (Value("corner") is { } corner)
        {
            float[] corners = SvgStyle.ParseNumbers(corner);
            layer.Corners = corners.Length == 4 ? corners : [corners[0], corners[0], corners[0], corners[0]];
        }
        if (Value("fill") is { } fill) layer.Fill = GetPaint(fill);
        if (Value("line") is { } line) (layer.Line, layer.LineWidth) = (GetPaint(line), Length("thick") ?? 2);
        if (Value("when") is { } when)
            layer.States = [.. when.Split(' ').Select(state => Enum.Parse<BoxState>(state, ignoreCase: true))];
        layer.Children = [.. element.Elements().Select(inner => CreateLayer(inner, style))];
        return layer;
    }

    /// <summary>
    /// Parses the distances from the left, top, right and bottom edge. One number applies to all edges, and two are for the sides
    /// and for top and bottom. With three numbers, there's no distance from the bottom.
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

    public SKColor GetColor(string name) => GetPaint(name).Colors[0];

    public ThemePaint GetPaint(string text)
    {
        string[] parts = text.Split('/');
        ThemePaint paint = _paints.GetValueOrDefault(parts[0]) ?? new ThemePaint(SKColor.Parse(parts[0]));
        return parts.Length > 1 ? paint.WithOpacity(SvgStyle.ParseNumber(parts[1])) : paint;
    }

    private ThemePaint ReadGradient(XElement entry)
    {
        string[][] stops = [.. entry.Attribute("stops")!.Value.Split(',', StringSplitOptions.TrimEntries)
            .Select(stop => stop.Split(' '))];
        return new ThemePaint([.. stops.Select(stop => GetColor(stop[0]))], [.. stops.Select(stop => SvgStyle.ParseNumber(stop[1]))],
            entry.Attribute("across") != null, entry.Attribute("round") != null);
    }

    private static float ReadNumber(XElement element, string name) => SvgStyle.ParseNumber(element.Attribute(name)!.Value);
}
