using System.Globalization;

namespace VelkGame.Engine;

/// <summary>A text that is being written: its caret, its selection, and what keys do to them.</summary>
internal sealed class TextEdit
{
    private int _anchor;

    public string Text { get; private set; } = "";
    public int Caret { get; private set; }
    public int MaxLength { get; set; } = 2000;

    public (int From, int To) Selection => (Math.Min(_anchor, Caret), Math.Max(_anchor, Caret));
    public string Selected => Text[Selection.From..Selection.To];

    public void Set(string text)
    {
        Text = text;
        Caret = _anchor = text.Length;
    }

    /// <summary>Puts the caret somewhere; the selection grows with it or ends.</summary>
    public void MoveTo(int index, bool select)
    {
        Caret = Math.Clamp(index, 0, Text.Length);
        if (!select) _anchor = Caret;
    }

    /// <summary>Moves by letters, or by words.</summary>
    public void Step(int way, bool word, bool select)
    {
        (int from, int to) = Selection;
        if (!select && from != to) MoveTo(way < 0 ? from : to, select: false);
        else MoveTo(Next(way, word), select);
    }

    public void SelectAll()
    {
        _anchor = 0;
        Caret = Text.Length;
    }

    /// <summary>Writes over the selection as much as the greatest length allows.</summary>
    public void Insert(string typed)
    {
        (int from, int to) = Selection;
        int room = Math.Max(MaxLength - (Text.Length - (to - from)), 0);
        if (typed.Length > room) typed = typed[..(room > 0 && char.IsHighSurrogate(typed[room - 1]) ? room - 1 : room)];
        Text = string.Concat(Text.AsSpan(0, from), typed, Text.AsSpan(to));
        MoveTo(from + typed.Length, select: false);
    }

    /// <summary>Takes out the selection, or else what lies before (−1) or behind (1) the caret.</summary>
    public void Delete(int way, bool word)
    {
        if (Caret == _anchor) MoveTo(Next(way, word), select: true);
        Insert("");
    }

    private int Next(int way, bool word)
    {
        int index = Letter(Caret, way);
        while (word && index > 0 && index < Text.Length && !StartsWord(index)) index = Letter(index, way);
        return index;
    }

    private bool StartsWord(int index) => char.IsWhiteSpace(Text[index - 1]) && !char.IsWhiteSpace(Text[index]);

    // A letter may take several characters: surrogates, marks, joined signs.
    private int Letter(int index, int way)
    {
        if (way > 0) return index >= Text.Length ? index : index + StringInfo.GetNextTextElementLength(Text, index);
        int last = 0;
        for (int at = 0; at < index; at += StringInfo.GetNextTextElementLength(Text, at)) last = at;
        return last;
    }
}
