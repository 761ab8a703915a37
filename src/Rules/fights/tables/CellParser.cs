using System.Globalization;

namespace VelkGame;

/// <summary>Parses the cells of the fight tables.</summary>
internal static class CellParser
{
    /// <summary>Splits a list. "0", "-", "[]" and an empty cell stand for an empty list.</summary>
    public static string[] SplitCell(string? cell, char separator) =>
        cell is null or "" or "0" or "-" or "[]" ? [] : cell.Split(separator);

    public static int[] ParseInts(string? cell, char separator = ';') =>
        string.IsNullOrEmpty(cell) ? [] : Array.ConvertAll(cell.Split(separator), ParseInt);

    /// <summary>Returns the numbers in a cell, followed by zeros if there are fewer than <paramref name="count"/>.</summary>
    public static int[] ParseInts(string? cell, int count)
    {
        int[] found = ParseInts(cell);
        if (found.Length < count) Array.Resize(ref found, count);
        return found;
    }

    public static int ParseInt(string text) => int.TryParse(text, CultureInfo.InvariantCulture, out int value) ? value : 0;

    public static float ParseFloat(string text) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out float value) ? value : 0;
}
