using System.Collections.Concurrent;

namespace VelkGame.Engine;

/// <summary>Finds pictures by name.</summary>
public static class Pictures
{
    private const int MaxLevel = 30;

    private static readonly ConcurrentDictionary<(string, string?), Picture> KnownPictures = new();
    private static readonly Lazy<ArtLibrary> LazyLibrary = new(() => new ArtLibrary(ArtLibrary.Folder));

    internal static ArtLibrary Library => LazyLibrary.Value;

    /// <summary>Names of all drawings.</summary>
    public static IEnumerable<string> Names => Library.Names;

    /// <summary>Whether pictures are still being drawn in the background. Wait for this before showing a new scene.</summary>
    public static bool IsDrawing => Sprites.IsDrawing;

    /// <summary>Whether there's a picture with this name. For other names, <see cref="Get"/> returns a placeholder.</summary>
    public static bool Has(string name) =>
        Library.Find(name) != null || Library.FindAlias(name) != null || Wardrobe.HasOutfit(name) || Theme.Has(name);

    /// <summary>
    /// Returns a picture by its name, or a placeholder if there's none. The name can be that of a drawing ("icon-food"), of a
    /// building at a certain level ("castle-7"), of a figure ("hero-2001", optionally followed by ".card", ".medal" or ".whole")
    /// or of a box style ("panel").
    /// </summary>
    /// <param name="colors">Color classes that replace the drawing's own colors, such as "red".</param>
    public static Picture Get(string? name, string? colors = null) =>
        KnownPictures.GetOrAdd((name ?? "", colors), key => Create(key.Item1, key.Item2));

    private static Picture Create(string name, string? colors)
    {
        // Some drawings have a separate version for each color, such as "bomb-red".
        if (colors != null && Library.Find($"{name}-{colors}") is { } own) return new SymbolPicture(own, null);
        if (Library.Find(name) is { } drawing) return new SymbolPicture(drawing, colors);
        if (Library.FindAlias(name) is { } alias)
        {
            string[] parts = alias.Split(' ', 2);
            return parts.ElementAtOrDefault(1) is ['"', .. var text, '"']
                ? new LabelPicture(parts[0], text)
                : Get(parts[0], colors ?? parts.ElementAtOrDefault(1));
        }
        // Check this before figures, because "hero-camp-3" is a building and not a hero.
        if (FindLevel(name) is { } stage) return Get(stage, colors);
        if (Wardrobe.HasOutfit(name))
        {
            int dot = name.IndexOf('.');
            if (dot < 0) return new Portrait(name, PortraitKind.Bust);
            bool named = Enum.TryParse(name[(dot + 1)..], ignoreCase: true, out PortraitKind kind);
            return new Portrait(name[..dot], named ? kind : PortraitKind.Bust);
        }
        if (Theme.Has(name)) return Theme.Get(name).AsPicture();
        // "Lock_2" means the picture of a lock. For a name with more words, such as "SkillLock", the placeholder shows a lock on
        // a tile.
        return ArtNames.GetWords(name).ToArray() is [var word] && TilePicture.FindIcon(word) is { } sign
            ? Get(sign, colors)
            : new TilePicture(name);
    }

    /// <summary>
    /// Finds the drawing for a building's level. If that level has none, the next lower one is used, such as "castle-5" for
    /// "castle-7".
    /// </summary>
    private static string? FindLevel(string name)
    {
        int dash = name.LastIndexOf('-');
        if (dash < 0 || !int.TryParse(name.AsSpan(dash + 1), out int level)) return null;
        for (level = Math.Min(level, MaxLevel); level > 0; level--)
            if (Library.Find($"{name[..dash]}-{level}") != null) return $"{name[..dash]}-{level}";
        return Library.Find(name[..dash]) != null ? name[..dash] : null;
    }
}
