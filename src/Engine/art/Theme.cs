using System.Collections.Concurrent;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The look of the whole game's screens: boxes and texts by name.</summary>
public static class Theme
{
    static readonly TextLook text = new(24, 500, new SKColor(0xFF, 0xF6, 0xE0));
    static readonly ConcurrentDictionary<string, Style> styles = new();

    /// <summary>The box of that name ("panel", "button-gold", "item-cell"), never null.</summary>
    public static Style Get(string name) => styles.GetOrAdd(name, n => new Style(n, text));

    /// <summary>The text of that name: "title", "heading", "label", "text", "number", "small" or "smallest".</summary>
    public static TextLook Text(string name) => text;
}
