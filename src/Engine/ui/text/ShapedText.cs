using System.Globalization;
using System.Text;

namespace VelkGame.Engine;

/// <summary>The smallest part of a text that can't be split: a letter with its accents, a ligature or a picture.</summary>
internal readonly record struct Cluster(int Start, int FirstGlyph, int EndGlyph, float Advance, float Size, byte Level,
    FontFace Face, TextStyle Style)
{
    public bool IsRightToLeft => Level % 2 == 1;

    public bool HasSameLook(Cluster other) => Face == other.Face && Size == other.Size && Style.Color == other.Style.Color;
}

/// <summary>A line of text.</summary>
/// <param name="Clusters">The line's clusters from left to right.</param>
/// <param name="SplitsWord">Whether the line ends in the middle of a word.</param>
internal sealed record Line(List<Cluster> Clusters, float Width, float Height, bool RightToLeft, bool SplitsWord);

/// <summary>
/// A text with markup that has been converted to glyphs. It can quickly be broken into lines again for a different width.
/// </summary>
internal sealed class ShapedText
{
    private const int BoldWeight = 900;

    /// <summary>
    /// The height of a line is stored as a font size. For a picture, that's the picture's height divided by this factor.
    /// </summary>
    private const float PictureLineHeight = 1.4f;

    private readonly string _text;
    private readonly List<Cluster> _clusters = [];
    private readonly float _size;
    private readonly Dictionary<int, FontFace> _systemFonts = [];
    private FontFace? _lastSystemFont;

    public ShapedText(Markup markup, float size, int weight)
    {
        _text = markup.Text;
        _size = size;
        byte[]? levels = TextDirection.GetLevels(_text);
        for (int i = 0; i < markup.Pieces.Count; i++)
        {
            (int start, TextStyle style) = markup.Pieces[i];
            int end = i + 1 < markup.Pieces.Count ? markup.Pieces[i + 1].Start : _text.Length;
            float pieceSize = style.Size > 0 ? style.Size : size;
            int pieceWeight = style.Bold ? BoldWeight : weight;
            AddPiece(start, end, style, pieceSize, pieceWeight, levels);
        }
    }

    public List<Glyph> Glyphs { get; } = [];

    /// <summary>
    /// Breaks the text into lines that aren't longer than the width. A word is only split if it doesn't fit on a line.
    /// </summary>
    public List<Line> BreakLines(float width)
    {
        var lines = new List<Line>();
        int start = 0, lastBreak = -1;
        float length = 0;
        for (int i = 0; i < _clusters.Count; i++)
        {
            Cluster cluster = _clusters[i];
            char character = _text[cluster.Start];
            if (character == '\n')
            {
                lines.Add(MakeLine(start, i + 1));
                start = i + 1;
                lastBreak = -1;
                length = 0;
                continue;
            }

            bool isTooLong = length + cluster.Advance > width;
            // Spaces can extend beyond the end of a line, but never begin the next one.
            bool canMoveToNextLine = i > start && !char.IsWhiteSpace(character);
            if (isTooLong && canMoveToNextLine)
            {
                bool splitsWord = lastBreak <= start;
                int end = splitsWord ? i : lastBreak;
                lines.Add(MakeLine(start, end, splitsWord));
                // The beginning of the current word moves to the next line.
                start = end;
                lastBreak = -1;
                length = GetLength(start, i);
            }

            length += cluster.Advance;
            bool isLast = i + 1 == _clusters.Count;
            if (!isLast && CanBreak(character, _text[_clusters[i + 1].Start])) lastBreak = i + 1;
        }
        lines.Add(MakeLine(start, _clusters.Count));
        return lines;
    }

    private float GetLength(int start, int end)
    {
        float length = 0;
        for (int i = start; i < end; i++) length += _clusters[i].Advance;
        return length;
    }

    /// <summary>
    /// Adds a piece of text that has the same style. Glyphs can only be created for one font and writing direction at a time, so
    /// the piece is split wherever these change.
    /// </summary>
    /// <param name="levels">Writing direction of each character, as returned by <see cref="TextDirection.GetLevels"/>.</param>
    private void AddPiece(int start, int end, TextStyle style, float size, int weight, byte[]? levels)
    {
        while (start < end)
        {
            byte level = GetLevel(levels, start);
            bool hasGlyphs = _text[start] != '\n' && style.Picture == null;
            if (!hasGlyphs)
            {
                AddPlaceholder(start, style, size, weight, level);
                start++;
                continue;
            }

            FontFace face = GetFont(GetCharacter(start, out int length), weight);
            int runEnd = FindRunEnd(start + length, end, face, weight, level, levels);
            AddRun(start, runEnd, face, level, size, style);
            start = runEnd;
        }
    }

    /// <summary>Adds a cluster without glyphs for a picture or a line break.</summary>
    private void AddPlaceholder(int index, TextStyle style, float size, int weight, byte level)
    {
        float width = style.Picture?.Width ?? 0;
        FontFace ownFont = Fonts.GetOwnFont(weight);
        _clusters.Add(new Cluster(index, FirstGlyph: 0, EndGlyph: 0, width, size, level, ownFont, style));
    }

    /// <summary>Returns the index of the first character that needs a different font or writing direction.</summary>
    private int FindRunEnd(int index, int end, FontFace face, int weight, byte level, byte[]? levels)
    {
        while (index < end && _text[index] != '\n' && GetLevel(levels, index) == level)
        {
            int character = GetCharacter(index, out int length);
            if (!SharesFont(face, character, weight)) break;
            index += length;
        }
        return index;
    }

    private static byte GetLevel(byte[]? levels, int index) => levels == null ? (byte)0 : levels[index];

    private int GetCharacter(int index, out int length)
    {
        Rune.DecodeFromUtf16(_text.AsSpan(index), out Rune rune, out length);
        return rune.Value;
    }

    // Spaces, accents and joiners use the same font as the character before them.
    private bool SharesFont(FontFace face, int character, int weight) =>
        character == ' '
        || CharUnicodeInfo.GetUnicodeCategory(character) is UnicodeCategory.NonSpacingMark or UnicodeCategory.Format
        || GetFont(character, weight) == face;

    private FontFace GetFont(int character, int weight)
    {
        FontFace ownFont = Fonts.GetOwnFont(weight);
        if (ownFont.HasGlyph(character)) return ownFont;
        // If possible, use the same system font as for the last character, so that all letters look similar.
        if (_lastSystemFont?.HasGlyph(character) == true) return _lastSystemFont;

        if (!_systemFonts.TryGetValue(character, out FontFace? face))
        {
            face = Fonts.FindSystemFont(character, _text) ?? ownFont;
            _systemFonts[character] = face;
        }
        _lastSystemFont = face;
        return face;
    }

    /// <summary>
    /// Adds text that has the same font and direction. Glyphs that can't be separated, such as a letter and its accent, form a
    /// cluster.
    /// </summary>
    private void AddRun(int start, int end, FontFace face, byte level, float size, TextStyle style)
    {
        bool isRightToLeft = level % 2 == 1;
        int firstCluster = _clusters.Count;
        int glyph = Glyphs.Count;
        face.Shape(_text, start, end - start, isRightToLeft, size, Glyphs);

        while (glyph < Glyphs.Count)
        {
            int clusterStart = Glyphs[glyph].Cluster;
            int endGlyph = glyph;
            float advance = 0;
            while (endGlyph < Glyphs.Count && Glyphs[endGlyph].Cluster == clusterStart)
            {
                advance += Glyphs[endGlyph].Advance;
                endGlyph++;
            }
            _clusters.Add(new Cluster(clusterStart, glyph, endGlyph, advance, size, level, face, style));
            glyph = endGlyph;
        }
        // The clusters were added from left to right, but they have to be in reading order until the text is broken into lines.
        if (isRightToLeft) _clusters.Reverse(firstCluster, _clusters.Count - firstCluster);
    }

    /// <summary>Creates a line from a range of clusters, and changes their order from reading order to left to right.</summary>
    private Line MakeLine(int start, int end, bool splitsWord = false)
    {
        // Spaces at the end don't count for the alignment.
        int visibleEnd = end;
        while (visibleEnd > start && char.IsWhiteSpace(_text[_clusters[visibleEnd - 1].Start])) visibleEnd--;
        float width = GetLength(start, visibleEnd);

        List<Cluster> clusters = _clusters.GetRange(start, end - start);
        float height = 0;
        byte highestLevel = 0;
        foreach (Cluster cluster in clusters)
        {
            // A line's height is given as a font size, so convert the height of pictures.
            float clusterHeight = cluster.Style.Picture is { } picture ? picture.Height / PictureLineHeight : cluster.Size;
            height = Math.Max(height, clusterHeight);
            highestLevel = Math.Max(highestLevel, cluster.Level);
        }
        if (height == 0) height = _size;

        bool isRightToLeft = highestLevel > 0 && StartsRightToLeft(clusters);
        // In a line from right to left, the spaces at the end would be on the left side and shift the text.
        if (isRightToLeft && visibleEnd < end) clusters.RemoveRange(visibleEnd - start, end - visibleEnd);
        // Arrange the clusters from left to right, beginning with the most deeply nested ones.
        for (int level = highestLevel; level > 0; level--) ReverseLevel(clusters, level);
        return new Line(clusters, width, height, isRightToLeft, splitsWord);
    }

    /// <summary>Returns whether a line begins with text that's written from right to left.</summary>
    private bool StartsRightToLeft(List<Cluster> clusters)
    {
        Cluster first = clusters.Find(cluster => cluster.Level > 0 || char.IsLetter(_text[cluster.Start]));
        return first.Level > 0;
    }

    /// <summary>
    /// Reverses each group of adjacent clusters that have at least this level. Numbers in an Arabic sentence are reversed once on
    /// their own and once with the sentence, so they remain readable.
    /// </summary>
    private static void ReverseLevel(List<Cluster> clusters, int level)
    {
        int start = 0;
        while (start < clusters.Count)
        {
            int end = start;
            while (end < clusters.Count && clusters[end].Level >= level) end++;
            if (end > start) clusters.Reverse(start, end - start);
            start = end + 1;
        }
    }

    /// <summary>Returns whether a line can end between two characters.</summary>
    private static bool CanBreak(char before, char after)
    {
        const char nonBreakingSpace = '\u00A0';
        // If there are several spaces, only the last one can end the line.
        if (char.IsWhiteSpace(after) || before == nonBreakingSpace) return false;
        if (char.IsWhiteSpace(before) || before is '-' or Markup.PictureMark || after == Markup.PictureMark) return true;
        if (!IsWrittenWithoutSpaces(before) && !IsWrittenWithoutSpaces(after)) return false;

        // Scripts without spaces, such as Chinese, allow line breaks between all characters, except next to some punctuation and
        // accents.
        bool canEndLine = char.GetUnicodeCategory(before)
            is not (UnicodeCategory.OpenPunctuation or UnicodeCategory.InitialQuotePunctuation);
        bool canStartLine = char.GetUnicodeCategory(after)
            is not (UnicodeCategory.NonSpacingMark or UnicodeCategory.ClosePunctuation
                or UnicodeCategory.FinalQuotePunctuation or UnicodeCategory.OtherPunctuation);
        return canEndLine && canStartLine;
    }

    private static bool IsWrittenWithoutSpaces(char c) =>
        c is >= '\u2E80' and <= '\uA4CF' or >= '\uF900' and <= '\uFAFF' or >= '\uFF00' and <= '\uFFEF';
}
