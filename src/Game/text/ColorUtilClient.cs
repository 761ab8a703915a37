using System.Globalization;
using SkiaSharp;

namespace VelkGame;

/// <summary>Client-only members of <see cref="ColorUtil"/>.</summary>
public static class ColorUtilClient
{
    extension(ColorUtil)
    {
        /// <summary>Parses a color from six hexadecimal digits. Returns a transparent color if the text is empty.</summary>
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
