using System.Globalization;

namespace VelkGame.Engine;

/// <summary>
/// Determines the writing direction of each character. Text with an even level runs from left to right, with an odd one from
/// right to left. Higher levels are nested in lower ones, such as a number in an Arabic sentence.
/// </summary>
internal static class TextDirection
{
    private enum Kind : byte { Neutral, Left, Right, Digit }

    /// <summary>Returns the level of each character, or null if all run from left to right.</summary>
    public static byte[]? Levels(string text)
    {
        ReadOnlySpan<char> all = text;
        if (!all.ContainsAnyInRange('\u0590', '\u08FF') && !all.ContainsAnyInRange('\uFB1D', '\uFEFC')) return null;
        var levels = new byte[text.Length];
        for (int start = 0; start < text.Length;)
        {
            int end = text.IndexOf('\n', start);
            if (end < 0) end = text.Length;
            Paragraph(text.AsSpan(start, end - start), levels.AsSpan(start, end - start));
            start = end + 1;
        }
        return levels;
    }

    private static void Paragraph(ReadOnlySpan<char> text, Span<byte> levels)
    {
        Kind main = Kind.Left;
        for (int i = 0; i < text.Length; i++)
        {
            if (KindAt(text, i) is not (Kind.Left or Kind.Right)) continue;
            main = KindAt(text, i);
            break;
        }

        Kind last = main;
        for (int i = 0; i < text.Length; i++)
        {
            Kind kind = KindAt(text, i);
            if (kind is Kind.Left or Kind.Right) last = kind;
            if (kind == Kind.Neutral)
            {
                // Spaces and symbols have the direction of their neighbors if these agree, or else that of the paragraph.
                int end = i;
                while (end < text.Length && KindAt(text, end) == Kind.Neutral) end++;
                Kind next = end == text.Length ? main : KindAt(text, end);
                kind = next == Kind.Digit || next == last ? last : main;
                levels[i..end].Fill(Level(kind));
                i = end - 1;
            }
            else levels[i] = kind == Kind.Digit && last == Kind.Right ? (byte)2 : Level(kind);
        }

        byte Level(Kind kind) => kind == Kind.Right ? (byte)1 : main == Kind.Right ? (byte)2 : (byte)0;
    }

    private static Kind KindAt(ReadOnlySpan<char> text, int index)
    {
        Kind kind = KindOf(text[index]);
        if (kind != Kind.Neutral || !",.:/+-%".Contains(text[index])) return kind;
        bool after = index > 0 && KindOf(text[index - 1]) == Kind.Digit;
        bool before = index + 1 < text.Length && KindOf(text[index + 1]) == Kind.Digit;
        return (after && before) || (text[index] == '%' && (after || before)) ? Kind.Digit : Kind.Neutral;
    }

    private static Kind KindOf(char c)
    {
        if (char.IsAsciiDigit(c) || c is >= '\u0660' and <= '\u0669') return Kind.Digit;
        if (c is >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFC') return Kind.Right;
        bool mark = char.GetUnicodeCategory(c) == UnicodeCategory.SpacingCombiningMark;
        return mark || char.IsLetter(c) || char.IsSurrogate(c) ? Kind.Left : Kind.Neutral;
    }
}
