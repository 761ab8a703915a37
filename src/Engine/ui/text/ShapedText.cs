using System.Globalization;
using System.Text;

namespace VelkGame.Engine;

/// <summary>The smallest part of a text that can't be split: a letter with its accents, a ligature or a picture.</summary>
internal readonly record struct Cluster(int Start, int FirstGlyph, int EndGlyph, float Advance, float Size, byte Level,
    FontFace Face, TextStyle Style)
{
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
        for (int piece = 0; piece < markup.Pieces.Count; piece++)
        {
            (int start, TextStyle style) = markup.Pieces[piece];
            int end = piece + 1 < markup.Pieces.Count ? markup.Pieces[piece + 1].Start : _text.Length;
            AddPiece(start, end, style, style.Size > 0 ? style.Size : size, style.Bold ? 900 : weight, levels);
        }
    }

    public List<Glyph> Glyphs { get; } = [];

    /// <summary>
    /// Breaks the text into lines that aren't longer than the width. A word is only split if it doesn't fit on a line.
    /// </summary>
    public List<Line> Break(float width)
    {
        var lines = new List<Line>();
        int start = 0, lastBreak = -1;
        float used = 0;
        for (int i = 0; i < _clusters.Count; i++)
        {
            Cluster cluster = _clusters[i];
            char c = _text[cluster.Start];
            if (c == '\n')
            {
                lines.Add(MakeLine(start, i + 1));
                (start, lastBreak, used) = (i + 1, -1, 0);
                continue;
            }
            if (used + cluster.Advance > width && i > start && !char.IsWhiteSpace(c))
            {
                int end = lastBreak > start ? lastBreak : i;
                lines.Add(MakeLine(start, end, splitsWord: end != lastBreak));
                (start, lastBreak, used) = (end, -1, 0);
                for (int moved = end; moved < i; moved++) used += _clusters[moved].Advance;
            }
            used += cluster.Advance;
            if (i + 1 < _clusters.Count && CanBreak(c, _text[_clusters[i + 1].Start])) lastBreak = i + 1;
        }
        lines.Add(MakeLine(start, _clusters.Count));
        return lines;
    }

    private void AddPiece(int start, int end, TextStyle style, float size, int weight, byte[]? levels)
    {
        while (start < end)
        {
            if (_text[start] == '\n' || style.Picture != null)
            {
                float width = style.Picture?.Width ?? 0;
                _clusters.Add(new Cluster(start, 0, 0, width, size, levels?[start] ?? 0, Fonts.Get(weight), style));
                start++;
                continue;
            }
            FontFace face = GetFont(GetCharacter(start, out int length), weight);
            byte level = levels?[start] ?? 0;
            int stop = start + length;
            while (stop < end && _text[stop] != '\n' && (levels?[stop] ?? 0) == level
                && SharesFont(face, GetCharacter(stop, out length), weight)) stop += length;
            AddRun(start, stop, face, level, size, style);
            start = stop;
        }
    }

    private int GetCharacter(int index, out int length)
    {
        Rune.DecodeFromUtf16(_text.AsSpan(index), out Rune rune, out length);
        return rune.Value;
    }

    // Accents and joiners have to use the same font as the letter before them.
    private bool SharesFont(FontFace face, int character, int weight) =>
        character == ' '
        || CharUnicodeInfo.GetUnicodeCategory(character) is UnicodeCategory.NonSpacingMark or UnicodeCategory.Format
        || GetFont(character, weight) == face;

    private FontFace GetFont(int character, int weight)
    {
        FontFace own = Fonts.Get(weight);
        if (own.Has(character)) return own;
        if (_lastSystemFont?.Has(character) == true) return _lastSystemFont;
        if (!_systemFonts.TryGetValue(character, out FontFace? face))
            _systemFonts[character] = face = Fonts.FindSystemFont(character, _text) ?? own;
        return _lastSystemFont = face;
    }

    private void AddRun(int start, int end, FontFace face, byte level, float size, TextStyle style)
    {
        int first = Glyphs.Count, firstCluster = _clusters.Count;
        face.Shape(_text, start, end - start, level % 2 == 1, size, Glyphs);
        for (int i = first; i < Glyphs.Count;)
        {
            int next = i;
            float advance = 0;
            while (next < Glyphs.Count && Glyphs[next].Cluster == Glyphs[i].Cluster) advance += Glyphs[next++].Advance;
            _clusters.Add(new Cluster(Glyphs[i].Cluster, i, next, advance, size, level, face, style));
            i = next;
        }
        if (level % 2 == 1) _clusters.Reverse(firstCluster, _clusters.Count - firstCluster);
    }

    private Line MakeLine(int start, int end, bool splitsWord = false)
    {
        int visible = end;
        while (visible > start && char.IsWhiteSpace(_text[_clusters[visible - 1].Start])) visible--;
        var clusters = _clusters.GetRange(start, end - start);
        float width = 0, height = 0;
        byte highest = 0;
        for (int i = 0; i < clusters.Count; i++)
        {
            if (start + i < visible) width += clusters[i].Advance;
            height = Math.Max(height, clusters[i].Style.Picture?.Height / 1.4f ?? clusters[i].Size);
            highest = Math.Max(highest, clusters[i].Level);
        }
        bool rightToLeft = highest > 0
            && clusters.Find(cluster => cluster.Level > 0 || char.IsLetter(_text[cluster.Start])).Level > 0;
        if (rightToLeft && visible < end) clusters.RemoveRange(visible - start, end - visible);
        for (int level = highest; level > 0; level--) ReverseFrom(clusters, level);
        return new Line(clusters, width, height == 0 ? _size : height, rightToLeft, splitsWord);
    }

    private static void ReverseFrom(List<Cluster> clusters, int level)
    {
        for (int i = 0; i < clusters.Count; i++)
        {
            int end = i;
            while (end < clusters.Count && clusters[end].Level >= level) end++;
            if (end > i) clusters.Reverse(i, end - i);
            i = end;
        }
    }

    private static bool CanBreak(char before, char after)
    {
        if (char.IsWhiteSpace(after) || before == '\u00A0') return false;
        if (char.IsWhiteSpace(before) || before is '-' or Markup.PictureMark || after == Markup.PictureMark) return true;
        // Scripts without spaces, such as Chinese, allow line breaks between all characters, except next to some punctuation and
        // accents.
        if (!HasNoSpaces(before) && !HasNoSpaces(after)) return false;
        return char.GetUnicodeCategory(after) is not (UnicodeCategory.NonSpacingMark or UnicodeCategory.ClosePunctuation
                or UnicodeCategory.FinalQuotePunctuation or UnicodeCategory.OtherPunctuation)
            && char.GetUnicodeCategory(before) is not (UnicodeCategory.OpenPunctuation
                or UnicodeCategory.InitialQuotePunctuation);
    }

    private static bool HasNoSpaces(char c) =>
        c is >= '\u2E80' and <= '\uA4CF' or >= '\uF900' and <= '\uFAFF' or >= '\uFF00' and <= '\uFFEF';
}
