using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// The placeholder for a missing picture: a tile with an icon. If possible, the icon matches a word in the picture's name.
/// </summary>
internal sealed class TilePicture(string name) : DrawnPicture
{
    private const float IconSize = 60;

    private static readonly string[] Boxes = ["slot-grey", "slot-blue", "slot-orange"];
    private static readonly string[] Icons =
        ["icon-star", "icon-shield", "icon-scroll", "icon-rune", "icon-chest", "icon-crown", "icon-potion"];

    public override string CacheKey => "tile " + name;
    public override SKRect Frame => new(0, 0, 84, 84);

    public override void Paint(SKCanvas canvas)
    {
        if (name == "") return;

        // A hash of the name selects the box, so that the same name always gets the same picture. If no icon matches the name,
        // the hash also selects the icon.
        uint hash = ArtNames.GetStableHash(name);
        Style box = Theme.Get(Boxes[hash % Boxes.Length]);
        box.Paint(canvas, Frame, BoxState.Normal);

        // The last word usually says what the picture shows.
        string? matchingIcon = ArtNames.GetWords(name).Reverse().Select(FindIcon).FirstOrDefault(icon => icon != null);
        string icon = matchingIcon ?? Icons[hash / 7 % Icons.Length];
        if (Pictures.Get(icon) is not DrawnPicture picture) return;

        canvas.Translate(Frame.MidX, Frame.MidY);
        canvas.Scale(IconSize / Math.Max(picture.Width, picture.Height));
        canvas.Translate(-picture.Frame.MidX, -picture.Frame.MidY);
        picture.Paint(canvas);
    }

    /// <summary>Returns the name of the picture for a word, such as "icon-star" for "star", or null if there's none.</summary>
    public static string? FindIcon(string word)
    {
        if (Pictures.Library.FindAlias(word) != null) return word;

        string icon = "icon-" + word;
        return Pictures.Library.FindDrawing(icon) != null ? icon : null;
    }
}
