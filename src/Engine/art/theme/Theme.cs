using System.Collections.Concurrent;
using System.Xml.Linq;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Styles and colors of all screens, by their names in the theme file.</summary>
public static class Theme
{
    private static readonly Lazy<ThemeFile> file =
        new(() => new ThemeFile(XElement.Load(Path.Combine(ArtLibrary.Folder, "theme.xml"))));
    private static readonly ConcurrentDictionary<string, Style> styles = new();
    private static readonly ConcurrentDictionary<string, TextLook> texts = new();

    /// <summary>The names of all boxes.</summary>
    public static IEnumerable<string> StyleNames => file.Value.StyleNames;

    public static bool Has(string name) => file.Value.HasStyle(name);

    /// <summary>Whether a text's look can be described like this.</summary>
    internal static bool HasText(string description) => file.Value.Text(description) != null;

    /// <summary>
    /// Returns the style of a box, such as "panel", "button-gold" or "cell-blue". Unknown names return a panel.
    /// </summary>
    public static Style Get(string name) =>
        styles.GetOrAdd(name, _ => file.Value.Style(name) ?? Instead("style", name, file.Value.Style("panel")!));

    /// <summary>
    /// The text of that name: "title", "heading", "label", "text", "number", "small", "small-bold" or "smallest", and behind it a
    /// color or an outline: "label gold", "heading outlined", "small over-scene".
    /// </summary>
    public static TextLook Text(string name) =>
        texts.GetOrAdd(name, _ => file.Value.Text(name) ?? Instead("text", name, file.Value.Text("text")!));

    /// <summary>Returns a color by its name.</summary>
    public static SKColor Color(string name) => file.Value.Color(name);

    /// <summary>Lets a paint draw a place in a color or gradient of the theme.</summary>
    internal static void SetPaint(SKPaint paint, string name, SKRect place) => file.Value.Paint(name).Set(paint, place);

    private static T Instead<T>(string kind, string name, T other)
    {
        EngineLog.Warn($"The theme has no {kind} \"{name}\"");
        return other;
    }
}
