using System.Collections.Concurrent;

namespace VelkGame.Engine;

/// <summary>Finds pictures by name: drawings of the art files, or other names for them.</summary>
public static class Pictures
{
    private static readonly ConcurrentDictionary<(string, string?), Picture> known = new();
    private static readonly Lazy<ArtLibrary> library = new(() => new ArtLibrary(ArtLibrary.Folder));

    internal static ArtLibrary Library => library.Value;

    /// <summary>The names of all drawings.</summary>
    public static IEnumerable<string> Names => Library.Names;

    /// <summary>Whether there is a picture behind a name; any other name gets a tile made from it.</summary>
    public static bool Has(string name) =>
        Library.Find(name) != null || Library.Alias(name) != null || Wardrobe.Knows(name) || Theme.Has(name);

    /// <summary>
    /// The picture of that name, never null: a drawing, a figure's portrait ("hero-2001"; with ".card", ".medal" or ".whole" behind it on
    /// a ground, in a ring, or standing), or a box of the theme at its own size.
    /// </summary>
    /// <param name="colours">Recolours it: "red", "purple", "green", "yellow" or "blue".</param>
    public static Picture Get(string? name, string? colours = null) => known.GetOrAdd((name ?? "", colours), key => Make(key.Item1, key.Item2));

    private static Picture Make(string name, string? colours)
    {
        if (Library.Find(name) is { } drawing) return new SymbolPicture(drawing, colours);
        if (Library.Alias(name) is { } alias)
        {
            // "icon-shield" or "icon-shield blue"
            string[] parts = alias.Split(' ', 2);
            return Get(parts[0], colours ?? parts.ElementAtOrDefault(1));
        }
        if (Wardrobe.Knows(name))
        {
            int dot = name.IndexOf('.');
            return dot < 0
                ? new Portrait(name, PortraitKind.Bust)
                : new Portrait(name[..dot], Enum.TryParse(name[(dot + 1)..], true, out PortraitKind kind) ? kind : PortraitKind.Bust);
        }
        if (Theme.Has(name)) return Theme.Get(name).AsPicture();
        return new TilePicture(name);
    }
}
