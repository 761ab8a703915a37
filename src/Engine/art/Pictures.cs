using System.Collections.Concurrent;

namespace VelkGame.Engine;

/// <summary>Finds pictures by name.</summary>
public static class Pictures
{
    private const int HighestStage = 30;

    private static readonly ConcurrentDictionary<(string, string?), Picture> known = new();
    private static readonly Lazy<ArtLibrary> library = new(() => new ArtLibrary(ArtLibrary.Folder));

    internal static ArtLibrary Library => library.Value;

    /// <summary>Names of all drawings.</summary>
    public static IEnumerable<string> Names => Library.Names;

    /// <summary>Whether pictures are still being drawn in the background. Wait for this before showing a new scene.</summary>
    public static bool IsDrawing => Sprites.IsDrawing;

    /// <summary>Whether there's a picture with this name. For other names, <see cref="Get"/> returns a placeholder.</summary>
    public static bool Has(string name) =>
        Library.Find(name) != null || Library.Alias(name) != null || Wardrobe.HasOutfit(name) || Theme.Has(name);

    /// <summary>
    /// The picture of that name, never null: a drawing (a building as it looks at a level: "castle-7"), a figure's portrait
    /// ("hero-2001"; with ".card", ".medal" or ".whole" behind it on a ground, in a ring, or standing), or a box of the theme.
    /// </summary>
    /// <param name="colors">Changes the colors: "red", "purple", "green", "yellow" or "blue".</param>
    public static Picture Get(string? name, string? colors = null) =>
        known.GetOrAdd((name ?? "", colors), key => Make(key.Item1, key.Item2));

    private static Picture Make(string name, string? colors)
    {
        // Some drawings have a form of their own in each color: "bomb-red".
        if (colors != null && Library.Find($"{name}-{colors}") is { } own) return new SymbolPicture(own, null);
        if (Library.Find(name) is { } drawing) return new SymbolPicture(drawing, colors);
        if (Library.Alias(name) is { } alias)
        {
            string[] parts = alias.Split(' ', 2);
            return parts.ElementAtOrDefault(1) is ['"', .. var text, '"']
                ? new LabelPicture(parts[0], text)
                : Get(parts[0], colors ?? parts.ElementAtOrDefault(1));
        }
        // Before the figures: "hero-camp-3" is no hero.
        if (Stage(name) is { } stage) return Get(stage, colors);
        if (Wardrobe.HasOutfit(name))
        {
            int dot = name.IndexOf('.');
            if (dot < 0) return new Portrait(name, PortraitKind.Bust);
            bool named = Enum.TryParse(name[(dot + 1)..], ignoreCase: true, out PortraitKind kind);
            return new Portrait(name[..dot], named ? kind : PortraitKind.Bust);
        }
        if (Theme.Has(name)) return Theme.Get(name).AsPicture();
        // "Lock_2" is a lock; "SkillLock" is something with a lock on it.
        return ArtNames.WordsOf(name).ToArray() is [var word] && TilePicture.SignFor(word) is { } sign
            ? Get(sign, colors)
            : new TilePicture(name);
    }

    /// <summary>"castle-7" looks as castles do from level 5 on.</summary>
    private static string? Stage(string name)
    {
        int dash = name.LastIndexOf('-');
        if (dash < 0 || !int.TryParse(name.AsSpan(dash + 1), out int level)) return null;
        for (level = Math.Min(level, HighestStage); level > 0; level--)
            if (Library.Find($"{name[..dash]}-{level}") != null) return $"{name[..dash]}-{level}";
        return Library.Find(name[..dash]) != null ? name[..dash] : null;
    }
}
