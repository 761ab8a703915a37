using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A file with drawings. Each drawing is an element with an ID. Only the SVG features that the game's art uses are supported:
/// shapes, gradients, clip paths, blur, and classes that set colors.
/// </summary>
internal sealed class SvgFile
{
    private readonly XElement _root;
    private readonly Dictionary<string, XElement> _byId = [];

    public SvgFile(string text)
    {
        _root = XElement.Parse(text);
        IEnumerable<XElement> styleSheets = _root.Elements().Where(element => element.Name.LocalName == "style");
        StyleSheet = new SvgSheet(string.Concat(styleSheets.Select(element => element.Value)));

        foreach (XElement element in _root.Descendants())
            if (element.Attribute("id") is { } id) _byId.TryAdd(id.Value, element);
    }

    public SvgSheet StyleSheet { get; }

    public XElement? FindElement(string id) => _byId.GetValueOrDefault(id);

    /// <summary>Returns whether a value refers to an element, such as "url(#shadow)".</summary>
    public static bool IsReference(string value) => value.StartsWith("url(#");

    /// <summary>Finds the element that a value such as "url(#shadow)" refers to.</summary>
    public XElement? FindReference(string value) => FindElement(value["url(#".Length..^1]);

    /// <summary>Draws the content of an element in its own units, or the whole file if there's no element with this ID.</summary>
    /// <param name="classes">Classes that set the drawing's colors, such as "red" or "fair copper iron".</param>
    /// <param name="omittedIds">IDs of drawings to leave out.</param>
    /// <param name="onOmitted">Called for each drawing that was left out, with its ID and its matrix on the canvas.</param>
    public void Draw(
        SKCanvas canvas, string id, string? classes, string[]? omittedIds = null, Action<string, SKMatrix>? onOmitted = null)
    {
        var style = new SvgStyle();
        foreach (SvgSheet.Rule rule in StyleSheet.GetRules(classes ?? "")) style = style.WithProperty(rule.Name, rule.Value);

        var painter = new SvgPainter(this, canvas, omittedIds, onOmitted);
        painter.DrawContent(FindElement(id) ?? _root, style);
    }

    public static SKRect ParseViewBox(string viewBox)
    {
        float[] numbers = SvgStyle.ParseNumbers(viewBox);
        return SKRect.Create(numbers[0], numbers[1], numbers[2], numbers[3]);
    }
}
