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
    public static byte[]? GetLevels(string text)
    {
        ReadOnlySpan<char> all = text;
        if (!all.ContainsAnyInRange('\u0590', '\u08FF') && !all.ContainsAnyInRange('\uFB1D', '\uFEFC')) return null;
        var levels = new byte[text.Length];
        for (int start = 0; start < text.Length;)
        {
            int end = text.IndexOf('\n', start);
            if (end < 0) end = text.Length;
            SetParagraphLevels(text.AsSpan(start, end - start), levels.AsSpan(start, end - start));
            start = end + 1;
        }
        return levels;
    }

    private static void SetParagraphLevels(ReadOnlySpan<char> text, Span<byte> levels)
    {
        Kind paragraphKind = Kind.Left;
        for (int i = 0; i < text.Length; i++)
        {
            if (GetKind(text, i) is not (Kind.Left or Kind.Right)) continue;
            paragraphKind = GetKind(text, i);
            break;
        }

        Kind last = paragraphKind;
        for (int i = 0; i < text.Length; i++)
        {
            Kind kind = GetKind(text, i);
            if (kind is Kind.Left or Kind.Right) last = kind;
            if (kind == Kind.Neutral)
            {
                // Spaces and symbols have the direction of their neighbors if these agree, or else that of the paragraph.
                int end = i;
                while (end < text.Length && GetKind(text, end) == Kind.Neutral) end++;
                Kind next = end == text.Length ? paragraphKind : GetKind(text, end);
                kind = next == Kind.Digit || next == last ? last : paragraphKind;
                levels[i..end].Fill(GetLevel(kind));
                i = end - 1;
            }
            else levels[i] = kind == Kind.Digit && last == Kind.Right ? (byte)2 : GetLevel(kind);
        }

        byte GetLevel(Kind kind) => kind == Kind.Right ? (byte)1 : paragraphKind == Kind.Right ? (byte)2 : (byte)0;
    }

    private static Kind GetKind(ReadOnlySpan<char> text, int index)
    {
        Kind kind = GetCharacterKind(text[index]);
        if (kind != Kind.Neutral || !",.:/+-%".Contains(text[index])) return kind;
        bool after = index > 0 && GetCharacterKind(text[index - 1]) == Kind.Digit;
        bool before = index + 1 < text.Length && GetCharacterKind(text[index + 1]) == Kind.Digit;
        return (after && before) || (text[index] == '%' && (after || before)) ? Kind.Digit : Kind.Neutral;
    }

    private static Kind GetCharacterKind(char c)
    {
        if (char.IsAsciiDigit(c) || c is >= '\u0660' and <= '\u0669') return Kind.Digit;
        if (c is >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFC') return Kind.Right;
        bool mark = char.GetUnicodeCategory(c) == UnicodeCategory.SpacingCombiningMark;
        return mark || char.IsLetter(c) || char.IsSurrogate(c) ? Kind.Left : Kind.Neutral;
    }
}
