using System.Globalization;
using SkiaSharp;

namespace VelkGame;

public static class ColorUtil
{
    public static string AddColor(object? str, string color, bool isWidget) =>
        isWidget ? AddColorU(str, color) : AddColorF(str, color);

    /// <summary>Colours a text of a view template.</summary>
    public static string AddColorU(object? str, string color) => $"<color=#{color}>{str}</color>";

    /// <summary>Colours a text of a packaged panel.</summary>
    public static string AddColorF(object? str, string color) => $"[color=#{color}]{str}[/color]";

    /// <summary>Reads six hexadecimal digits; nothing gives a colour that can't be seen.</summary>
    public static SKColor StringToColor(string? colorStr) =>
        string.IsNullOrEmpty(colorStr) ? SKColors.Empty : IntToColor(int.Parse(colorStr, NumberStyles.AllowHexSpecifier));

    public static SKColor IntToColor(int colorInt) => new((uint)colorInt | 0xFF000000);

    public static SKColor GetSoldierEffColorByElement(int element) => StringToColor(element switch
    {
        1 => "FF0000",
        2 => "FF33CC",
        3 => "669900",
        4 => "FFCC00",
        5 => "0099FF",
        _ => "FFFFFF",
    });
}
