using System.Globalization;
using SkiaSharp;

namespace VelkGame;

/// <summary>The client's half of <see cref="ColorUtil"/>.</summary>
public static class ColorUtilClient
{
    extension(ColorUtil)
    {
        /// <summary>Reads six hexadecimal digits; nothing gives a color that can't be seen.</summary>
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
}
