using System.Text;
using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace VelkGame.Engine;

/// <summary>The fonts for all texts: the game's own font, and system fonts for characters that it lacks.</summary>
internal static class Fonts
{
    private const int MaxCharactersToCompare = 500;

    private static readonly Dictionary<int, FontFace> OwnFonts = [];
    private static readonly Dictionary<string, FontFace> MatchedFonts = [];
    private static readonly Lazy<List<FontFace>> InstalledFonts = new(LoadInstalledFonts);

    /// <summary>Makes the system load its list of fonts on another thread, before a text needs it.</summary>
    public static void PrepareSystemFonts() => Task.Run(() => SKFontManager.Default.FontFamilyCount);

    /// <param name="weight">Thickness of the letters: 500 for medium, 700 for bold, 900 for black.</param>
    public static FontFace GetOwnFont(int weight)
    {
        if (OwnFonts.TryGetValue(weight, out FontFace? face)) return face;

        string name = weight switch { < 600 => "Medium", < 800 => "Bold", _ => "Black" };
        using Stream stream = typeof(Fonts).Assembly.GetManifestResourceStream($"Roboto-{name}.ttf")!;
        face = new FontFace(SKTypeface.FromStream(stream)!);
        OwnFonts[weight] = face;
        return face;
    }

    /// <summary>Returns a system font for a character that the game's own font lacks, or null if there's none.</summary>
    public static FontFace? FindSystemFont(int character, string text)
    {
        SKTypeface? match = SKFontManager.Default.MatchCharacter(character);
        // Not every system can find a font for a character, so search the installed fonts.
        if (match == null) return FindInstalledFont(character, text);

        if (!MatchedFonts.TryGetValue(match.FamilyName, out FontFace? face))
        {
            face = new FontFace(match);
            MatchedFonts[match.FamilyName] = face;
        }
        return face;
    }

    /// <summary>
    /// Returns the installed font that has this character and the most other characters of the text, so that all letters look
    /// similar.
    /// </summary>
    private static FontFace? FindInstalledFont(int character, string text)
    {
        FontFace? best = null;
        int highestCount = 0;
        foreach (FontFace face in InstalledFonts.Value)
        {
            if (!face.HasGlyph(character)) continue;
            int count = text.EnumerateRunes().Take(MaxCharactersToCompare).Count(rune => face.HasGlyph(rune.Value));
            if (count <= highestCount) continue;
            best = face;
            highestCount = count;
        }
        return best;
    }

    private static List<FontFace> LoadInstalledFonts()
    {
        var fonts = new List<FontFace>();
        foreach (string family in SKFontManager.Default.FontFamilies)
        {
            SKTypeface? typeface = SKFontManager.Default.MatchFamily(family, SKFontStyle.Bold);
            // A system without fonts reports a font without glyphs.
            if (typeface is { GlyphCount: > 0 }) fonts.Add(new FontFace(typeface));
        }
        return fonts;
    }
}

/// <summary>A font file, for drawing text and converting it to glyphs.</summary>
internal sealed class FontFace
{
    private const int ShaperScale = 1 << 16;

    private static readonly HarfBuzzSharp.Buffer Buffer = new();

    private readonly SKTypeface _typeface;
    private readonly Font _shaper;
    private readonly Dictionary<float, SKFont> _sizes = [];
    private readonly SKFont _defaultFont;

    public FontFace(SKTypeface typeface)
    {
        _typeface = typeface;
        _defaultFont = GetFont(16);
        using Blob blob = typeface.OpenStream(out int index).ToHarfBuzzBlob();
        using var face = new Face(blob, index) { Index = index, UnitsPerEm = typeface.UnitsPerEm };
        _shaper = new Font(face);
        _shaper.SetScale(ShaperScale, ShaperScale);
        _shaper.SetFunctionsOpenType();
    }

    public bool HasGlyph(int character) => _defaultFont.ContainsGlyph(character);

    public SKFont GetFont(float size)
    {
        if (_sizes.TryGetValue(size, out SKFont? font)) return font;

        font = new SKFont(_typeface, size)
        {
            Subpixel = true,
            Edging = SKFontEdging.Antialias,
            Hinting = SKFontHinting.None,
            // Thicken system fonts that are thinner than the game's own.
            Embolden = _typeface.FontWeight < 500
        };
        _sizes[size] = font;
        return font;
    }

    /// <summary>Converts a part of a text to glyphs, and adds them to the list in their order from left to right.</summary>
    public void Shape(string text, int start, int length, bool rightToLeft, float size, List<Glyph> glyphs)
    {
        Buffer.ClearContents();
        Buffer.AddUtf16(text, start, length);
        // Detect the script, such as Latin or Arabic.
        Buffer.GuessSegmentProperties();
        Buffer.Direction = rightToLeft ? Direction.RightToLeft : Direction.LeftToRight;
        _shaper.Shape(Buffer);

        ReadOnlySpan<GlyphInfo> infos = Buffer.GetGlyphInfoSpan();
        ReadOnlySpan<GlyphPosition> positions = Buffer.GetGlyphPositionSpan();
        float unit = size / ShaperScale;
        for (int i = 0; i < infos.Length; i++)
        {
            GlyphPosition position = positions[i];
            float x = position.XOffset * unit;
            // The shaper's y axis points up.
            float y = -position.YOffset * unit;
            // The shaper has replaced the code points with glyph IDs.
            glyphs.Add(new Glyph((ushort)infos[i].Codepoint, (int)infos[i].Cluster, position.XAdvance * unit, x, y));
        }
    }
}

/// <param name="Cluster">Index of the first character that the glyph represents.</param>
internal readonly record struct Glyph(ushort Id, int Cluster, float Advance, float X, float Y);
