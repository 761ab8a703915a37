using System.Collections.Concurrent;

namespace VelkGame.Engine;

/// <summary>Finds pictures by name.</summary>
public static class Pictures
{
    private const int MaxLevel = 30;

    private static readonly ConcurrentDictionary<(string Name, string? Colors), Picture> KnownPictures = new();
    private static readonly Lazy<ArtLibrary> LazyLibrary = new(() => new ArtLibrary(ArtLibrary.Folder));

    internal static ArtLibrary Library => LazyLibrary.Value;

    /// <summary>Names of all drawings.</summary>
    public static IEnumerable<string> Names => Library.Names;

    /// <summary>Whether pictures are still being drawn in the background. Wait for this before showing a new scene.</summary>
    public static bool IsDrawing => Sprites.IsDrawing;

    /// <summary>
    /// Returns whether there's a picture with this name. For other names, <see cref="Get"/> returns a placeholder.
    /// </summary>
    public static bool HasPicture(string name) =>
        Library.FindDrawing(name) != null
        || Library.FindAlias(name) != null
        || Wardrobe.IsFigureName(name)
        || Theme.HasStyle(name);

    /// <summary>
    /// Returns a picture by its name, or a placeholder if there's none. The name can be that of a drawing ("icon-food"), of a
    /// building at a certain level ("castle-7"), of a figure ("hero-2001", optionally followed by ".card", ".medal" or ".whole")
    /// or of a box style ("panel").
    /// </summary>
    /// <param name="colors">Color classes that replace the drawing's own colors, such as "red".</param>
    public static Picture Get(string? name, string? colors = null) =>
        KnownPictures.GetOrAdd((name ?? "", colors), key => CreatePicture(key.Name, key.Colors));

    private static Picture CreatePicture(string name, string? colors)
    {
        // Some drawings have a separate version for each color, such as "bomb-red".
        ArtLibrary.Drawing? version = colors == null ? null : Library.FindDrawing($"{name}-{colors}");
        if (version != null) return new SymbolPicture(version, colors: null);
        if (Library.FindDrawing(name) is { } drawing) return new SymbolPicture(drawing, colors);
        if (Library.FindAlias(name) is { } alias) return GetAliasedPicture(alias, colors);

        // Look for buildings before figures, because "hero-camp-3" is a building and not a hero.
        if (FindBuildingDrawing(name) is { } building) return Get(building, colors);
        if (Wardrobe.IsFigureName(name)) return CreatePortrait(name);
        if (Theme.HasStyle(name)) return Theme.Get(name).AsPicture();

        // "Lock_2" means the picture of a lock. For a name with more words, such as "SkillLock", the placeholder shows a lock on
        // a tile.
        string[] words = [.. ArtNames.GetWords(name)];
        string? icon = words.Length == 1 ? TilePicture.FindIcon(words[0]) : null;
        return icon != null ? Get(icon, colors) : new TilePicture(name);
    }

    private static Picture GetAliasedPicture(string alias, string? colors)
    {
        string[] parts = alias.Split(' ', 2);
        string target = parts[0];
        string? details = parts.ElementAtOrDefault(1);

        if (details is ['"', .. var text, '"']) return new LabelPicture(target, text);
        return Get(target, colors ?? details);
    }

    private static Portrait CreatePortrait(string name)
    {
        int dot = name.IndexOf('.');
        if (dot < 0) return new Portrait(name, PortraitKind.Bust);

        bool isKnownKind = Enum.TryParse(name[(dot + 1)..], ignoreCase: true, out PortraitKind kind);
        return new Portrait(name[..dot], isKnownKind ? kind : PortraitKind.Bust);
    }

    /// <summary>
    /// Finds the drawing for a building's level. If that level has none, the next lower one is used, such as "castle-5" for
    /// "castle-7".
    /// </summary>
    private static string? FindBuildingDrawing(string name)
    {
        int dash = name.LastIndexOf('-');
        if (dash < 0 || !int.TryParse(name.AsSpan(dash + 1), out int wantedLevel)) return null;

        string building = name[..dash];
        for (int level = Math.Min(wantedLevel, MaxLevel); level > 0; level--)
        {
            string drawing = $"{building}-{level}";
            if (Library.FindDrawing(drawing) != null) return drawing;
        }
        return Library.FindDrawing(building) != null ? building : null;
    }
}
