using System.Globalization;

namespace VelkGame.Engine;

/// <summary>A text that's being edited, with its caret and selection.</summary>
internal sealed class TextEdit
{
    private int _anchor;

    public string Text { get; private set; } = "";
    public int Caret { get; private set; }
    public int MaxLength { get; set; } = 2000;

    public (int From, int To) Selection => (Math.Min(_anchor, Caret), Math.Max(_anchor, Caret));
    public string Selected => Text[Selection.From..Selection.To];

    public void SetText(string text)
    {
        Text = text;
        Caret = _anchor = text.Length;
    }

    /// <summary>Moves the caret.</summary>
    /// <param name="select">Whether to extend the selection.</param>
    public void MoveCaret(int index, bool select)
    {
        Caret = Math.Clamp(index, 0, Text.Length);
        if (!select) _anchor = Caret;
    }

    /// <summary>Moves the caret by a letter or a word.</summary>
    /// <param name="direction">−1 for backward, 1 for forward.</param>
    public void StepCaret(int direction, bool word, bool select)
    {
        (int from, int to) = Selection;
        // If something is selected, the first step only moves the caret to the edge of the selection.
        if (!select && from != to) MoveCaret(direction < 0 ? from : to, select: false);
        else MoveCaret(FindNextStop(direction, word), select);
    }

    public void SelectAll()
    {
        _anchor = 0;
        Caret = Text.Length;
    }

    /// <summary>Replaces the selection. Whatever exceeds the maximum length is cut off.</summary>
    public void Insert(string typed)
    {
        (int from, int to) = Selection;
        int keptLength = Text.Length - (to - from);
        int maxLength = Math.Max(MaxLength - keptLength, 0);
        if (typed.Length > maxLength)
        {
            // Don't keep only half of an emoji.
            bool splitsCharacter = maxLength > 0 && char.IsHighSurrogate(typed[maxLength - 1]);
            if (splitsCharacter) maxLength--;
            typed = typed[..maxLength];
        }

        Text = string.Concat(Text.AsSpan(0, from), typed, Text.AsSpan(to));
        MoveCaret(from + typed.Length, select: false);
    }

    /// <summary>Deletes the selection or, if there's none, a letter or word next to the caret.</summary>
    /// <param name="direction">−1 to delete what's before the caret, 1 to delete what's after it.</param>
    public void Delete(int direction, bool word)
    {
        if (Caret == _anchor) MoveCaret(FindNextStop(direction, word), select: true);
        DeleteSelection();
    }

    public void DeleteSelection() => Insert("");

    private int FindNextStop(int direction, bool word)
    {
        int index = SkipLetter(Caret, direction);
        while (word && index > 0 && index < Text.Length && !StartsWord(index)) index = SkipLetter(index, direction);
        return index;
    }

    private bool StartsWord(int index) => char.IsWhiteSpace(Text[index - 1]) && !char.IsWhiteSpace(Text[index]);

    // A letter can consist of several characters, such as an emoji or a letter with accents.
    private int SkipLetter(int index, int direction)
    {
        if (direction > 0)
        {
            bool isAtEnd = index >= Text.Length;
            return isAtEnd ? index : index + StringInfo.GetNextTextElementLength(Text, index);
        }

        // Letters have different lengths, so their boundaries can only be found from the beginning of the text.
        int previous = 0;
        for (int start = 0; start < index; start += StringInfo.GetNextTextElementLength(Text, start)) previous = start;
        return previous;
    }
}
