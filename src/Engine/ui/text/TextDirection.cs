using System.Globalization;

namespace VelkGame.Engine;

/// <summary>
/// Determines the writing direction of each character. It's stored as a level: characters with an even level run from left to
/// right, those with an odd level from right to left. Higher levels are nested in lower ones, such as a number in an Arabic
/// sentence.
/// </summary>
internal static class TextDirection
{
    private enum Kind : byte { Neutral, Left, Right, Digit }

    /// <summary>
    /// Returns the level of each character, which is odd for characters that run from right to left. Returns null if there are
    /// none.
    /// </summary>
    public static byte[]? GetLevels(string text)
    {
        // Only Hebrew, Arabic and related scripts run from right to left.
        ReadOnlySpan<char> characters = text;
        bool canBeRightToLeft = characters.ContainsAnyInRange('\u0590', '\u08FF')
            || characters.ContainsAnyInRange('\uFB1D', '\uFEFC');
        if (!canBeRightToLeft) return null;

        var levels = new byte[text.Length];
        int start = 0;
        while (start < text.Length)
        {
            int end = text.IndexOf('\n', start);
            if (end < 0) end = text.Length;
            CalculateLevels(text.AsSpan(start, end - start), levels.AsSpan(start, end - start));
            start = end + 1;
        }
        return levels;
    }

    /// <summary>
    /// Sets the level of each character: 0 for text from left to right, 1 for text from right to left, and 2 for numbers and
    /// words from left to right within it.
    /// </summary>
    private static void CalculateLevels(ReadOnlySpan<char> paragraph, Span<byte> levels)
    {
        Kind paragraphKind = GetParagraphKind(paragraph);
        Kind lastKind = paragraphKind;
        int i = 0;
        while (i < paragraph.Length)
        {
            Kind kind = GetKind(paragraph, i);
            if (kind == Kind.Neutral)
            {
                // The direction of spaces and symbols depends on the text before and after them.
                int end = i + 1;
                while (end < paragraph.Length && GetKind(paragraph, end) == Kind.Neutral) end++;

                Kind nextKind = end == paragraph.Length ? paragraphKind : GetKind(paragraph, end);
                Kind direction = GetNeutralDirection(lastKind, nextKind, paragraphKind);
                levels[i..end].Fill(GetLevel(direction, paragraphKind));
                i = end;
                continue;
            }

            if (kind is Kind.Left or Kind.Right) lastKind = kind;
            // Even within text from right to left, numbers run from left to right.
            bool isNestedNumber = kind == Kind.Digit && lastKind == Kind.Right;
            levels[i] = isNestedNumber ? (byte)2 : GetLevel(kind, paragraphKind);
            i++;
        }
    }

    /// <summary>
    /// Returns the direction of spaces and symbols: that of their neighbors if these agree, or else that of the paragraph.
    /// </summary>
    private static Kind GetNeutralDirection(Kind previous, Kind next, Kind paragraph)
    {
        bool neighborsAgree = next == Kind.Digit || next == previous;
        return neighborsAgree ? previous : paragraph;
    }

    /// <summary>Returns the direction of the first letter, or left to right if there's none.</summary>
    private static Kind GetParagraphKind(ReadOnlySpan<char> text)
    {
        for (int i = 0; i < text.Length; i++)
        {
            Kind kind = GetKind(text, i);
            if (kind is Kind.Left or Kind.Right) return kind;
        }
        return Kind.Left;
    }

    private static byte GetLevel(Kind kind, Kind paragraphKind)
    {
        if (kind == Kind.Right) return 1;
        return paragraphKind == Kind.Right ? (byte)2 : (byte)0;
    }

    /// <summary>
    /// Returns whether a character belongs to left-to-right text, right-to-left text, a number or none of these.
    /// </summary>
    private static Kind GetKind(ReadOnlySpan<char> text, int index)
    {
        char character = text[index];
        Kind kind = GetCharacterKind(character);
        if (kind != Kind.Neutral || !",.:/+-%".Contains(character)) return kind;

        // A symbol next to digits can be part of a number, such as "1.5" or "20%".
        bool isAfterDigit = index > 0 && GetCharacterKind(text[index - 1]) == Kind.Digit;
        bool isBeforeDigit = index + 1 < text.Length && GetCharacterKind(text[index + 1]) == Kind.Digit;
        bool isInNumber = character == '%' ? isAfterDigit || isBeforeDigit : isAfterDigit && isBeforeDigit;
        return isInNumber ? Kind.Digit : Kind.Neutral;
    }

    private static Kind GetCharacterKind(char c)
    {
        if (char.IsAsciiDigit(c) || c is >= '\u0660' and <= '\u0669') return Kind.Digit;
        if (c is >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFC') return Kind.Right;
        bool isAccent = char.GetUnicodeCategory(c) == UnicodeCategory.SpacingCombiningMark;
        return isAccent || char.IsLetter(c) || char.IsSurrogate(c) ? Kind.Left : Kind.Neutral;
    }
}
