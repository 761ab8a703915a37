using System.Text;

namespace VelkGame;

public static class StringUtil
{
    /// <summary>Returns the name of a campaign difficulty from 1 to 3, or null for other numbers.</summary>
    public static string? GetClassByIndex(int index) => index is >= 1 and <= 3 ? GetDiffByIndex(index) : null;

    /// <summary>Returns the name of a difficulty from 0 to 4, or null for other numbers.</summary>
    public static string? GetDiffByIndex(int index) => index is >= 0 and <= 4 ? Localize($"attack{100002 + index}") : null;

    /// <summary>Translates several keys and joins them. Parts that aren't keys don't change.</summary>
    public static string Concate(string? origin, char separator) =>
        string.Concat((origin ?? "").Split(separator).Select(Localize));

    /// <summary>Cuts off the end of a text so that it fits into a number of UTF-8 bytes.</summary>
    public static string CutByteString(string? str, int len)
    {
        int bytes = 0;
        int end = 0;
        foreach (Rune rune in (str ?? "").EnumerateRunes())
        {
            bytes += rune.Utf8SequenceLength;
            if (bytes > len) break;
            end += rune.Utf16SequenceLength;
        }
        return (str ?? "")[..end];
    }

    public static string ColorText(string color, string text) => ColorUtil.AddColorU(text, color);

    public static string ColorPackageText(string color, string text) => ColorUtil.AddColorF(text, color);

    /// <summary>Returns all parts that are integers.</summary>
    public static List<int> PhraseToIntList(string s, char sp2)
    {
        var numbers = new List<int>();
        foreach (string piece in s.Split(sp2))
            if (int.TryParse(piece, out int number))
                numbers.Add(number);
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
        string[] pieces = (s ?? "").Split(sp2);
        return (Piece(0), Piece(1), Piece(2));

        int Piece(int index) => index < pieces.Length && int.TryParse(pieces[index], out int number) ? number : 0;
    }
}
