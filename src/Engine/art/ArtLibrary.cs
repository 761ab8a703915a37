using System.Text.RegularExpressions;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Finds drawings in the art files by name. A file is only parsed when one of its drawings is needed.</summary>
internal sealed partial class ArtLibrary
{
    private readonly Dictionary<string, Drawing> _drawings = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, string> _aliases = new(StringComparer.OrdinalIgnoreCase);

    public ArtLibrary(string folder)
    {
        if (!Directory.Exists(folder))
        {
            EngineLog.Warn($"There are no pictures in {folder}");
            return;
        }

        foreach (string path in Directory.EnumerateFiles(folder, "*.svg").Order(StringComparer.Ordinal))
            IndexDrawings(File.ReadAllText(path));

        string aliases = Path.Combine(folder, "aliases.txt");
        if (!File.Exists(aliases)) return;
        foreach ((string name, string target) in ArtNames.ReadLines(aliases)) _aliases[name] = target;
    }

    public static string Folder { get; } = Path.Combine(AppContext.BaseDirectory, "content", "art");

    public IEnumerable<string> Names => _drawings.Keys;

    public Drawing? FindDrawing(string name) => _drawings.GetValueOrDefault(name);

    /// <summary>
    /// Returns what an alias stands for, such as <c>orb red</c> (a drawing and its color) or <c>badge-green "C"</c> (a box style
    /// and the text on it). Returns null if there's no such alias.
    /// </summary>
    public string? FindAlias(string name) => _aliases.GetValueOrDefault(name);

    private void IndexDrawings(string text)
    {
        // Only search the text for now. The file is parsed when one of its drawings is needed.
        var file = new Lazy<SvgFile>(() => new SvgFile(text));
        foreach (Match symbol in Symbols().Matches(text))
        {
            string id = symbol.Groups[1].Value;
            string attributes = symbol.Groups[2].Value;
            Match viewBox = ViewBox().Match(attributes);
            SKRect frame = viewBox.Success ? SvgFile.ParseViewBox(viewBox.Groups[1].Value) : SKRect.Empty;
            bool hasOverflow = attributes.Contains("overflow=\"visible\"");
            _drawings[id] = new Drawing(file, id, frame, hasOverflow);
        }
    }

    [GeneratedRegex("<symbol id=\"([^\"]+)\"([^>]*)>")]
    private static partial Regex Symbols();

    [GeneratedRegex("viewBox=\"([^\"]+)\"")]
    private static partial Regex ViewBox();

    /// <summary>A drawing in an art file. If it has no frame, it touches the ground at 0, 0.</summary>
    internal sealed record Drawing(Lazy<SvgFile> File, string Id, SKRect Frame, bool HasOverflow);
}
