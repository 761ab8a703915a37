namespace VelkGame;

public static class ColorUtil
{
    public static string AddColor(object? str, string color, bool isWidget) =>
        isWidget ? AddColorU(str, color) : AddColorF(str, color);

    /// <summary>Adds color markup for texts in view templates.</summary>
    public static string AddColorU(object? str, string color) => $"<color=#{color}>{str}</color>";

    /// <summary>Adds color markup for texts in packaged panels.</summary>
    public static string AddColorF(object? str, string color) => $"[color=#{color}]{str}[/color]";
}
