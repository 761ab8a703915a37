using System.Text;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The style that markup gives to a piece of text. What isn't set here comes from the style of the whole text.</summary>
internal sealed record TextStyle(SKColor? Color = null, float Size = 0, bool Bold = false, string? Link = null)
{
    public InlinePicture? Picture { get; init; }
}

internal sealed record InlinePicture(Picture Picture, float Width, float Height);

/// <summary>
/// A text whose markup has been parsed. Tags can have square or angle brackets and don't need to be closed. Unknown tags are
/// treated as text.
/// </summary>
public sealed class Markup
{
    /// <summary>Character that stands for a picture in the text.</summary>
    internal const char PictureMark = '\uFFFC';

    /// <summary>Marks the next character as text, not markup.</summary>
    private const char EscapeMark = '\u001B';

    private readonly StringBuilder _text = new();
    private readonly List<(int Start, TextStyle Style)> _pieces = [];
    private readonly Stack<(string Tag, TextStyle Before)> _openTags = new();
    private TextStyle _style = new();

    private Markup(string source, bool plain)
    {
        _pieces.Add((0, _style));
        if (plain) _text.Append(source);
        else ParseTags(source);
        Text = _text.ToString();
    }

    internal string Text { get; }

    /// <summary>The styles in the text, each with the index of its first character.</summary>
    internal IReadOnlyList<(int Start, TextStyle Style)> Pieces => _pieces;

    internal static Markup Parse(string source, bool plain = false) => new(source, plain);

    /// <summary>Escapes something that a player has typed, so that it can be part of a text with markup.</summary>
    public static string Escape(string text)
    {
        text = text.Replace($"{EscapeMark}", "").Replace("[", $"{EscapeMark}[").Replace("<", $"{EscapeMark}<");
        return text.StartsWith(EscapeMark) ? text : $"{EscapeMark}{text}";
    }

    /// <summary>Applies tags such as "[b]" and removes them from the text. Unknown tags remain in the text.</summary>
    private void ParseTags(string source)
    {
        int position = 0;
        while (position < source.Length)
        {
            int plainLength = source.AsSpan(position).IndexOfAny('[', '<', EscapeMark);
            if (plainLength < 0) break;
            _text.Append(source, position, plainLength);
            position += plainLength;

            if (source[position] == EscapeMark)
            {
                // The next character is text, even if it looks like the beginning of a tag.
                position++;
                if (position == source.Length) break;
                _text.Append(source[position]);
                position++;
                continue;
            }

            ReadOnlySpan<char> rest = source.AsSpan(position + 1);
            int tagLength = GetTagLength(source[position], rest);
            if (tagLength >= 0 && TryApplyTag(rest[..tagLength]))
            {
                const int brackets = 2;
                position += tagLength + brackets;
            }
            else
            {
                _text.Append(source[position]);
                position++;
            }
        }
        _text.Append(source, position, source.Length - position);
    }

    /// <summary>Returns the length of a tag without its brackets, or −1 if there's no closing bracket.</summary>
    private static int GetTagLength(char openingBracket, ReadOnlySpan<char> rest)
    {
        // Search only until the next tag begins. Otherwise, texts with many opening brackets would take forever.
        int length = openingBracket == '[' ? rest.IndexOfAny('[', ']') : rest.IndexOfAny('<', '>');
        bool isClosed = length >= 0 && rest[length] is ']' or '>';
        return isClosed ? length : -1;
    }

    /// <summary>Applies a tag, such as "b" or "color=red". Returns false if it's unknown or invalid.</summary>
    private bool TryApplyTag(ReadOnlySpan<char> tag)
    {
        bool isClosing = tag.StartsWith("/");
        if (isClosing) tag = tag[1..];
        int nameEnd = tag.IndexOfAny(" =/");
        string name = (nameEnd < 0 ? tag : tag[..nameEnd]).ToString().ToLowerInvariant();
        if (isClosing) return TryCloseTag(name);

        ReadOnlySpan<char> rest = nameEnd < 0 ? "" : tag[nameEnd..].TrimStart(" =");
        switch (name)
        {
            case "color" when ParseColor(rest) is { } color: OpenTag(name, _style with { Color = color }); break;
            case "size" when float.TryParse(Unquote(rest), Invariant, out float size):
                OpenTag(name, _style with { Size = size });
                break;
            case "b": OpenTag(name, _style with { Bold = true }); break;
            case "a": OpenTag(name, _style with { Link = GetAttribute(rest, "href") }); break;
            case "br": _text.Append('\n'); break;
            case "img": return TryAddPicture(rest);
            default: return false;
        }
        return true;
    }

    private void OpenTag(string tag, TextStyle style)
    {
        _openTags.Push((tag, _style));
        ChangeStyle(style);
    }

    /// <summary>
    /// Closes a tag and all tags that were opened after it. Returns false if tags with this name can't be closed.
    /// </summary>
    private bool TryCloseTag(string tag)
    {
        if (tag is not ("color" or "size" or "b" or "a")) return false;

        // Ignore closing tags without an opening one.
        bool isOpen = _openTags.Any(open => open.Tag == tag);
        if (!isOpen) return true;

        (string Tag, TextStyle Before) closed = _openTags.Pop();
        while (closed.Tag != tag) closed = _openTags.Pop();
        ChangeStyle(closed.Before);
        return true;
    }

    private void ChangeStyle(TextStyle style)
    {
        _style = style;
        if (_pieces[^1].Start == _text.Length) _pieces.RemoveAt(_pieces.Count - 1);
        _pieces.Add((_text.Length, style));
    }

    private bool TryAddPicture(ReadOnlySpan<char> attributes)
    {
        if (GetAttribute(attributes, "src") is not { } source) return false;

        Picture picture = Pictures.Get(Loader.GetName(source));
        // If the tag contains only a width or only a height, the picture is square.
        float.TryParse(GetAttribute(attributes, "width"), Invariant, out float width);
        float.TryParse(GetAttribute(attributes, "height"), Invariant, out float height);
        if (height == 0) height = width == 0 ? picture.Height : width;
        if (width == 0) width = height;

        TextStyle before = _style;
        ChangeStyle(before with { Picture = new InlinePicture(picture, width, height) });
        _text.Append(PictureMark);
        ChangeStyle(before);
        return true;
    }

    private static SKColor? ParseColor(ReadOnlySpan<char> text)
    {
        ReadOnlySpan<char> value = Unquote(text);
        if (value.TrimStart('#').Length is not (6 or 8)) return null;
        try { return AttributeParser.ParseColor(value.ToString()); }
        catch (FormatException) { return null; }
    }

    private static string? GetAttribute(ReadOnlySpan<char> text, string name)
    {
        int nameStart = text.IndexOf(name + "=");
        if (nameStart < 0) return null;
        text = text[(nameStart + name.Length + 1)..];
        if (text.IsEmpty) return null;

        // The value ends at the second quotation mark. Without quotation marks, it ends at the next space.
        bool isQuoted = text[0] is '\'' or '"';
        int end = isQuoted ? text[1..].IndexOf(text[0]) + 1 : text.IndexOf(' ');
        return Unquote(end > 0 ? text[..end] : text).ToString();
    }

    private static ReadOnlySpan<char> Unquote(ReadOnlySpan<char> text) => text.Trim(" '\"");

    private static System.Globalization.CultureInfo Invariant => System.Globalization.CultureInfo.InvariantCulture;
}
