using SkiaSharp;

namespace VelkGame;

/// <summary>What the five elements, 1 to 5, look like on cells and cards.</summary>
public static class ElementLook
{
    private static readonly string[] names = ["red", "purple", "green", "yellow", "blue"];

    /// <summary>The frame around a portrait.</summary>
    public static string Frame(int element) => PathUtil.GetCommonIconURL("Element" + element);

    /// <summary>The sign alone.</summary>
    public static string Sign(int element) => PathUtil.GetCommonIconURL("Squart" + element);

    /// <summary>The colour behind a portrait.</summary>
    public static SKColor Ground(int element) =>
        Theme.Colour("ground-" + (element >= 1 && element <= names.Length ? names[element - 1] : "blue"));
}
