using SkiaSharp;

namespace VelkGame;

/// <summary>What the five elements, 1 to 5, look like on cells and cards.</summary>
public static class ElementLook
{
    private const string CardColors = "红紫绿金蓝";

    private static readonly string[] names = ["red", "purple", "green", "yellow", "blue"];

    /// <summary>The frame around a portrait.</summary>
    public static string GetFrame(int element) => PathUtil.GetCommonIconURL("Element" + element);

    /// <summary>The sign alone.</summary>
    public static string GetIcon(int element) => PathUtil.GetCommonIconURL("Squart" + element);

    /// <summary>The colour's word in the names of the pictures that cards are made of.</summary>
    public static char GetCardColorName(int element) => CardColors[Math.Clamp(element, 1, CardColors.Length) - 1];

    /// <summary>What recolours a picture for an element; null for none.</summary>
    public static string? GetPalette(int element) => names.ElementAtOrDefault(element - 1);

    /// <summary>The colour in which something shines for an element; white for none.</summary>
    public static SKColor GetLightColor(int element) =>
        StaticUtil.elementColor.ElementAtOrDefault(element - 1) is { } color ? SKColor.Parse(color) : SKColors.White;

    /// <summary>The colour behind a portrait.</summary>
    public static SKColor GetBackgroundColor(int element) => Theme.Color("ground-" + (GetPalette(element) ?? "blue"));
}
