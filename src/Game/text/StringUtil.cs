using System.Text;

namespace VelkGame;

public static class StringUtil
{
    /// <summary>Returns the name of a campaign difficulty from 1 to 3, or null for other numbers.</summary>
    public static string? GetClassByIndex(int index) => index is >= 1 and <= 3 ? GetDiffByIndex(index) : null;

    /// <summary>Returns the name of a difficulty from 0 to 4, or null for other numbers.</summary>
    public static string? GetDiffByIndex(int index) => index is >= 0 and <= 4 ? Localize($"attack{100002 + index}") : null;

    /// <summary>Translates each part of a string and joins the results. Parts that aren't text keys don't change.</summary>
    public static string Concate(string? origin, char separator) =>
        string.Concat((origin ?? "").Split(separator).Select(Localize));

    /// <summary>Cuts off the end of a string that's longer than a given number of UTF-8 bytes.</summary>
    public static string CutByteString(string? str, int len)
    {
        str ??= "";
        int bytes = 0;
        int end = 0;
        foreach (Rune rune in str.EnumerateRunes())
        {
            bytes += rune.Utf8SequenceLength;
            if (bytes > len) break;
            end += rune.Utf16SequenceLength;
        }
        return str[..end];
    }

    public static string ColorText(string color, string text) => ColorUtil.AddColorU(text, color);

    public static string ColorPackageText(string color, string text) => ColorUtil.AddColorF(text, color);

    /// <summary>Splits a string and returns all parts that are integers.</summary>
    public static List<int> PhraseToIntList(string s, char sp2)
    {
        var numbers = new List<int>();
        foreach (string part in s.Split(sp2))
        {
            if (int.TryParse(part, out int number)) numbers.Add(number);
        }
        return numbers;
    }

    /// <summary>Parses two integers. Missing or invalid ones are 0.</summary>
    public static UVector2 PhraseToVector2Int(string? s, char sp2)
    {
        (int x, int y, _) = PhraseToVector3Int(s, sp2);
        return new(x, y);
    }

    /// <summary>Parses three integers. Missing or invalid ones are 0.</summary>
    public static (int X, int Y, int Z) PhraseToVector3Int(string? s, char sp2)
    {
        string[] parts = (s ?? "").Split(sp2);
        return (ParsePart(0), ParsePart(1), ParsePart(2));

        int ParsePart(int index) => index < parts.Length && int.TryParse(parts[index], out int number) ? number : 0;
    }
}
