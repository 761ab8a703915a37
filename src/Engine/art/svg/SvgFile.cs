using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A file with drawings, which are elements with an ID. It supports only what the game's art uses: shapes, gradients, clip paths,
/// blur, and classes that set colors.
/// </summary>
internal sealed class SvgFile
{
    private readonly XElement _root;
    private readonly Dictionary<string, XElement> _byId = [];

    public SvgFile(string text)
    {
        _root = XElement.Parse(text);
        StyleSheet = new SvgSheet(string.Concat(_root.Elements().Where(e => e.Name.LocalName == "style").Select(e => e.Value)));
        foreach (XElement element in _root.Descendants())
            if (element.Attribute("id") is { } id) _byId.TryAdd(id.Value, element);
    }

    public SvgSheet StyleSheet { get; }

    public XElement? Find(string id) => _byId.GetValueOrDefault(id);

    /// <summary>Draws the content of an element in its own units, or the whole file if there's no element with this ID.</summary>
    /// <param name="classes">Classes that set the drawing's colors, such as "red" or "fair copper iron".</param>
    /// <param name="omittedIds">IDs of drawings to leave out.</param>
    /// <param name="onOmitted">Called for each drawing that was left out, with its ID and its matrix on the canvas.</param>
    public void Draw(
        SKCanvas canvas, string id, string? classes, string[]? omittedIds = null, Action<string, SKMatrix>? onOmitted = null)
    {
        var ink = new SvgStyle();
        foreach (SvgSheet.Rule rule in StyleSheet.GetRules(classes ?? "")) ink = ink.With(rule.Name, rule.Value);
        new SvgPainter(this, canvas, omittedIds, onOmitted).DrawContent(Find(id) ?? _root, ink);
    }

    public static SKRect ParseViewBox(string viewBox)
    {
        float[] n = SvgStyle.ParseNumbers(viewBox);
        return SKRect.Create(n[0], n[1], n[2], n[3]);
    }
}
