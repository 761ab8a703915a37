namespace VelkGame;

public static class ColorUtil
{
    public static string AddColor(object? str, string color, bool isWidget) =>
        isWidget ? AddColorU(str, color) : AddColorF(str, color);

    /// <summary>Colors a text of a view template.</summary>
    public static string AddColorU(object? str, string color) => $"<color=#{color}>{str}</color>";

    /// <summary>Colors a text of a packaged panel.</summary>
    public static string AddColorF(object? str, string color) => $"[color=#{color}]{str}[/color]";
}
