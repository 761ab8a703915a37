namespace VelkGame;

public static class ColorUtil
{
    public static string AddColor(object? str, string color, bool isWidget) =>
        isWidget ? AddColorU(str, color) : AddColorF(str, color);

    /// <summary>Adds a color tag in angle brackets.</summary>
    public static string AddColorU(object? str, string color) => $"<color=#{color}>{str}</color>";

    /// <summary>Adds a color tag in square brackets.</summary>
    public static string AddColorF(object? str, string color) => $"[color=#{color}]{str}[/color]";
}
