using System.Text;
using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace VelkGame.Engine;

/// <summary>The fonts of all texts: the game's own, and the system's for scripts that it lacks.</summary>
internal static class Fonts
{
    private const int MaxCharactersToCompare = 500;

    private static readonly Dictionary<int, FontFace> OwnFonts = [];
    private static readonly Dictionary<string, FontFace> MatchedFonts = [];
    private static readonly Lazy<List<FontFace>> InstalledFonts = new(LoadInstalled);

    /// <summary>Makes the system load its list of fonts on another thread, before a text needs it.</summary>
    public static void Prepare() => Task.Run(() => SKFontManager.Default.FontFamilyCount);

    /// <param name="weight">500, 700 or 900.</param>
    public static FontFace Get(int weight)
    {
        string name = weight switch { < 600 => "Medium", < 800 => "Bold", _ => "Black" };
        if (OwnFonts.TryGetValue(weight, out FontFace? face)) return face;
        using Stream stream = typeof(Fonts).Assembly.GetManifestResourceStream($"Roboto-{name}.ttf")!;
        return OwnFonts[weight] = new FontFace(SKTypeface.FromStream(stream)!);
    }

    /// <summary>Returns a system font for a character that the game's own font lacks, or null if there's none.</summary>
    public static FontFace? FindSystemFont(int character, string text)
    {
        if (SKFontManager.Default.MatchCharacter(character) is { } match)
            return MatchedFonts.GetValueOrDefault(match.FamilyName) ?? (MatchedFonts[match.FamilyName] = new FontFace(match));

        // Not every system can search for a character. Use the font that has most of the text's characters, so that they match.
        FontFace? best = null;
        int most = 0;
        foreach (FontFace face in InstalledFonts.Value)
        {
            if (!face.Has(character)) continue;
            int count = 0;
            foreach (Rune rune in text.EnumerateRunes().Take(MaxCharactersToCompare))
                if (face.Has(rune.Value)) count++;
            if (count > most) (best, most) = (face, count);
        }
        return best;
    }

    private static List<FontFace> LoadInstalled()
    {
        var fonts = new List<FontFace>();
        foreach (string family in SKFontManager.Default.FontFamilies)
            // A system without fonts reports one without glyphs.
            if (SKFontManager.Default.MatchFamily(family, SKFontStyle.Bold) is { GlyphCount: > 0 } font)
                fonts.Add(new FontFace(font));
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

    public bool Has(int character) => _defaultFont.ContainsGlyph(character);

    public SKFont GetFont(float size)
    {
        if (_sizes.TryGetValue(size, out SKFont? font)) return font;
        return _sizes[size] = new SKFont(_typeface, size)
        {
            Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None, Embolden = _typeface.FontWeight < 500
        };
    }

    /// <summary>Converts characters to glyphs, in their order from left to right.</summary>
    public void Shape(string text, int start, int length, bool rightToLeft, float size, List<Glyph> glyphs)
    {
        Buffer.ClearContents();
        Buffer.AddUtf16(text, start, length);
        Buffer.GuessSegmentProperties();
        Buffer.Direction = rightToLeft ? Direction.RightToLeft : Direction.LeftToRight;
        _shaper.Shape(Buffer);
        ReadOnlySpan<GlyphInfo> infos = Buffer.GetGlyphInfoSpan();
        ReadOnlySpan<GlyphPosition> positions = Buffer.GetGlyphPositionSpan();
        float unit = size / ShaperScale;
        for (int i = 0; i < infos.Length; i++)
        {
            GlyphPosition position = positions[i];
            glyphs.Add(new Glyph((ushort)infos[i].Codepoint, (int)infos[i].Cluster, position.XAdvance * unit,
                position.XOffset * unit, -position.YOffset * unit));
        }
    }
}

/// <param name="Cluster">Index of the first character that the glyph represents.</param>
internal readonly record struct Glyph(ushort Id, int Cluster, float Advance, float X, float Y);
