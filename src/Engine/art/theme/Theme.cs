using System.Collections.Concurrent;
using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Finds the styles and colors in the theme file by name.</summary>
public static class Theme
{
    private static readonly Lazy<ThemeFile> LazyFile =
        new(() => new ThemeFile(XElement.Load(Path.Combine(ArtLibrary.Folder, "theme.xml"))));
    private static readonly ConcurrentDictionary<string, Style> Styles = new();
    private static readonly ConcurrentDictionary<string, TextLook> TextLooks = new();

    public static IEnumerable<string> StyleNames => LazyFile.Value.StyleNames;

    public static bool Has(string name) => LazyFile.Value.HasStyle(name);

    /// <summary>Returns whether this is a valid text style, such as "label gold".</summary>
    internal static bool HasText(string description) => LazyFile.Value.FindText(description) != null;

    /// <summary>
    /// Returns the style of a box, such as "panel", "button-gold" or "cell-blue". Unknown names return a panel.
    /// </summary>
    public static Style Get(string name) =>
        Styles.GetOrAdd(name, _ => LazyFile.Value.FindStyle(name) ?? UseFallback("style", name, LazyFile.Value.FindStyle("panel")!));

    /// <summary>
    /// Returns a text style. It starts with a size ("title", "heading", "label", "text", "number", "small", "small-bold" or
    /// "smallest"), which can be followed by a color or an outline, such as "label gold" or "small over-scene". Unknown names
    /// return "text".
    /// </summary>
    public static TextLook Text(string name) =>
        TextLooks.GetOrAdd(name, _ => LazyFile.Value.FindText(name) ?? UseFallback("text", name, LazyFile.Value.FindText("text")!));

    /// <summary>Returns a color by its name.</summary>
    public static SKColor Color(string name) => LazyFile.Value.GetColor(name);

    /// <summary>Makes a paint fill an area with a color or gradient of the theme.</summary>
    internal static void SetPaint(SKPaint paint, string name, SKRect place) => LazyFile.Value.GetPaint(name).ApplyTo(paint, place);

    private static T UseFallback<T>(string kind, string name, T other)
    {
        EngineLog.Warn($"The theme has no {kind} \"{name}\"");
        return other;
    }
}
