using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A file of drawings, each an element with an id. It reads the part of SVG that the game's art uses (shapes, gradients, clips,
/// blur, classes with tones) and records a drawing in a tenth of a millisecond, in any tones.
/// </summary>
internal sealed class SvgFile
{
    private readonly XElement _root;
    private readonly Dictionary<string, XElement> _byId = [];

    public SvgFile(string text)
    {
        _root = XElement.Parse(text);
        Sheet = new SvgSheet(string.Concat(_root.Elements().Where(e => e.Name.LocalName == "style").Select(e => e.Value)));
        foreach (XElement element in _root.Descendants())
            if (element.Attribute("id") is { } id) _byId.TryAdd(id.Value, element);
    }

    public SvgSheet Sheet { get; }

    public XElement? Find(string id) => _byId.GetValueOrDefault(id);

    /// <summary>Draws one drawing in its own units; an unknown id draws the whole file.</summary>
    /// <param name="classes">Classes around the drawing, such as "red" or "fair copper iron": they set its tones.</param>
    /// <param name="without">Drawings that it uses and that are left out.</param>
    /// <param name="leftOut">Hears of each that was, with its place on the canvas.</param>
    public void Draw(
        SKCanvas canvas, string id, string? classes, string[]? without = null, Action<string, SKMatrix>? leftOut = null)
    {
        var ink = new SvgInk();
        foreach (SvgSheet.Rule rule in Sheet.For(classes ?? "")) ink = ink.With(rule.Name, rule.Value);
        new SvgPainter(this, canvas, without, leftOut).DrawContent(Find(id) ?? _root, ink);
    }

    public static SKRect Frame(string viewBox)
    {
        float[] n = SvgInk.Numbers(viewBox);
        return SKRect.Create(n[0], n[1], n[2], n[3]);
    }
}
