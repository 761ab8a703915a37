using SkiaSharp;

namespace VelkGame;

/// <summary>Pictures and colors of the five elements, which are numbered 1 to 5.</summary>
public static class ElementLook
{
    private const string CardColors = "红紫绿金蓝";

    private static readonly string[] paletteNames = ["red", "purple", "green", "yellow", "blue"];

    /// <summary>Returns the portrait frame in the element's color.</summary>
    public static string GetFrame(int element) => PathUtil.GetCommonIconURL("Element" + element);

    /// <summary>Returns the element's icon.</summary>
    public static string GetIcon(int element) => PathUtil.GetCommonIconURL("Squart" + element);

    /// <summary>Returns the Chinese character for the element's color, which is part of the names of card pictures.</summary>
    public static char GetCardColorName(int element) => CardColors[Math.Clamp(element, 1, CardColors.Length) - 1];

    /// <summary>Returns an element's palette for <see cref="Image.Colors"/>, or null if there's no such element.</summary>
    public static string? GetPalette(int element) => paletteNames.ElementAtOrDefault(element - 1);

    /// <summary>Returns the color of an element's light effects, or white if there's no such element.</summary>
    public static SKColor GetLightColor(int element) =>
        StaticUtil.elementColor.ElementAtOrDefault(element - 1) is { } color ? SKColor.Parse(color) : SKColors.White;

    /// <summary>Returns the color behind the portraits of heroes and soldiers with this element.</summary>
    public static SKColor GetBackgroundColor(int element) => Theme.Color("ground-" + (GetPalette(element) ?? "blue"));
}
