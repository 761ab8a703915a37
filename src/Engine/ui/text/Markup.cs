using System.Text;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The style that markup gives to a piece of text. Everything else comes from the text's own style.</summary>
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
    /// <summary>Placeholder for a picture in the text.</summary>
    internal const char PictureMark = '\uFFFC';

    /// <summary>Marks the next character as text, not markup.</summary>
    private const char EscapeMark = '\u001B';

    private readonly StringBuilder _text = new();
    private readonly List<(int Start, TextStyle Style)> _pieces = [];
    private readonly Stack<(string Tag, TextStyle Before)> _open = new();
    private TextStyle _style = new();

    private Markup(string source, bool plain)
    {
        _pieces.Add((0, _style));
        if (plain) _text.Append(source);
        else Read(source);
        Text = _text.ToString();
    }

    internal string Text { get; }

    /// <summary>The start index of each style.</summary>
    internal IReadOnlyList<(int Start, TextStyle Style)> Pieces => _pieces;

    internal static Markup Parse(string source, bool plain = false) => new(source, plain);

    /// <summary>Escapes something that a player has typed, so that it can be part of a text with markup.</summary>
    public static string Escape(string words)
    {
        words = words.Replace($"{EscapeMark}", "").Replace("[", $"{EscapeMark}[").Replace("<", $"{EscapeMark}<");
        return words.StartsWith(EscapeMark) ? words : $"{EscapeMark}{words}";
    }

    private void Read(string source)
    {
        int at = 0;
        while (at < source.Length)
        {
            int tag = source.AsSpan(at).IndexOfAny('[', '<', EscapeMark);
            if (tag < 0) break;
            _text.Append(source, at, tag);
            at += tag;
            if (source[at] == EscapeMark)
            {
                if (++at < source.Length) _text.Append(source[at++]);
                continue;
            }
            // Look for the end of a tag only until the next one begins. Otherwise, texts with many open brackets would take
            // forever.
            ReadOnlySpan<char> rest = source.AsSpan(at + 1);
            int length = source[at] == '[' ? rest.IndexOfAny('[', ']') : rest.IndexOfAny('<', '>');
            if (length >= 0 && rest[length] is ']' or '>' && Apply(rest[..length])) at += length + 2;
            else _text.Append(source[at++]);
        }
        _text.Append(source, at, source.Length - at);
    }

    private bool Apply(ReadOnlySpan<char> tag)
    {
        bool closes = tag.StartsWith("/");
        if (closes) tag = tag[1..];
        int nameEnd = tag.IndexOfAny(" =/");
        string name = (nameEnd < 0 ? tag : tag[..nameEnd]).ToString().ToLowerInvariant();
        ReadOnlySpan<char> rest = nameEnd < 0 ? "" : tag[nameEnd..].TrimStart(" =");
        if (closes) return Close(name);
        switch (name)
        {
            case "color" when Color(rest) is { } color: return Open(name, _style with { Color = color });
            case "size" when float.TryParse(Unquoted(rest), Invariant, out float size):
                return Open(name, _style with { Size = size });
            case "b": return Open(name, _style with { Bold = true });
            case "a": return Open(name, _style with { Link = Attribute(rest, "href") });
            case "img": return AddPicture(rest);
            case "br":
                _text.Append('\n');
                return true;
            default: return false;
        }
    }

    private bool Open(string tag, TextStyle style)
    {
        _open.Push((tag, _style));
        Switch(style);
        return true;
    }

    private bool Close(string tag)
    {
        if (tag is not ("color" or "size" or "b" or "a")) return false;
        if (_open.Any(open => open.Tag == tag))
        {
            (string Tag, TextStyle Before) open;
            do open = _open.Pop(); while (open.Tag != tag);
            Switch(open.Before);
        }
        return true;
    }

    private void Switch(TextStyle style)
    {
        _style = style;
        if (_pieces[^1].Start == _text.Length) _pieces.RemoveAt(_pieces.Count - 1);
        _pieces.Add((_text.Length, style));
    }

    private bool AddPicture(ReadOnlySpan<char> attributes)
    {
        if (Attribute(attributes, "src") is not { } source) return false;
        Picture picture = Pictures.Get(Loader.GetName(source));
        float.TryParse(Attribute(attributes, "width"), Invariant, out float width);
        float.TryParse(Attribute(attributes, "height"), Invariant, out float height);
        if (height == 0) height = width == 0 ? picture.Height : width;
        if (width == 0) width = height;
        TextStyle before = _style;
        Switch(before with { Picture = new InlinePicture(picture, width, height) });
        _text.Append(PictureMark);
        Switch(before);
        return true;
    }

    private static SKColor? Color(ReadOnlySpan<char> text)
    {
        ReadOnlySpan<char> value = Unquoted(text);
        if (value.TrimStart('#').Length is not (6 or 8)) return null;
        try { return AttributeParser.Color(value.ToString()); }
        catch (FormatException) { return null; }
    }

    private static string? Attribute(ReadOnlySpan<char> text, string name)
    {
        int at = text.IndexOf(name + "=");
        if (at < 0) return null;
        text = text[(at + name.Length + 1)..];
        if (text.IsEmpty) return null;
        int end = text[0] is '\'' or '"' ? text[1..].IndexOf(text[0]) + 1 : text.IndexOf(' ');
        return Unquoted(end > 0 ? text[..end] : text).ToString();
    }

    private static ReadOnlySpan<char> Unquoted(ReadOnlySpan<char> text) => text.Trim(" '\"");

    private static System.Globalization.CultureInfo Invariant => System.Globalization.CultureInfo.InvariantCulture;
}
