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

    public static IEnumerable<string> StyleNames => Source.StyleNames;

    private static ThemeFile Source => LazyFile.Value;

    public static bool HasStyle(string name) => Source.HasStyle(name);

    /// <summary>Returns whether this is a valid text style, such as "label gold".</summary>
    internal static bool HasTextStyle(string description) => Source.FindTextLook(description) != null;

    /// <summary>
    /// Returns the style of a box, such as "panel", "button-gold" or "cell-blue". If the name is unknown, returns the style of a
    /// panel.
    /// </summary>
    public static Style Get(string name) => Styles.GetOrAdd(name, FindStyle);

    /// <summary>
    /// Returns a text style, such as "label gold" or "small over-scene". The first word is the size: "title", "heading", "label",
    /// "text", "number", "small", "small-bold" or "smallest". A color and an outline can follow. If the name is unknown, returns
    /// the style "text".
    /// </summary>
    public static TextLook Text(string name) => TextLooks.GetOrAdd(name, FindTextLook);

    /// <summary>Returns a color by its name.</summary>
    public static SKColor Color(string name) => Source.GetColor(name);

    /// <summary>Sets up a paint to fill an area with one of the theme's colors or gradients.</summary>
    internal static void SetPaint(SKPaint paint, string name, SKRect area) => Source.GetPaint(name).ApplyTo(paint, area);

    private static Style FindStyle(string name)
    {
        if (Source.FindStyle(name) is { } style) return style;
        EngineLog.Warn($"The theme has no style \"{name}\"");
        return Source.FindStyle("panel")!;
    }

    private static TextLook FindTextLook(string name)
    {
        if (Source.FindTextLook(name) is { } look) return look;
        EngineLog.Warn($"The theme has no text \"{name}\"");
        return Source.FindTextLook("text")!;
    }
}
