using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The placeholder for a missing picture: a tile with an icon that matches a word of the name, if there's one.</summary>
internal sealed class TilePicture(string name) : DrawnPicture
{
    private const float IconSize = 60;

    private static readonly string[] Boxes = ["slot-grey", "slot-blue", "slot-orange"];
    private static readonly string[] Icons = ["icon-star", "icon-shield", "icon-scroll", "icon-rune", "icon-chest", "icon-crown",
        "icon-potion"];

    public override string CacheKey => "tile " + name;
    public override SKRect Frame => new(0, 0, 84, 84);

    public override void Paint(SKCanvas canvas)
    {
        if (name == "") return;
        uint hash = ArtNames.Hash(name);
        Theme.Get(Boxes[hash % Boxes.Length]).Paint(canvas, Frame, BoxState.Normal);
        string sign = ArtNames.GetWords(name).Reverse().Select(FindIcon)
            .FirstOrDefault(found => found != null) ?? Icons[hash / 7 % Icons.Length];
        if (Pictures.Get(sign) is not DrawnPicture picture) return;
        float scale = IconSize / Math.Max(picture.Width, picture.Height);
        canvas.Translate(Frame.MidX, Frame.MidY);
        canvas.Scale(scale);
        canvas.Translate(-picture.Frame.MidX, -picture.Frame.MidY);
        picture.Paint(canvas);
    }

    /// <summary>Returns the name of the picture for a word, such as "icon-star" for "star", or null if there's none.</summary>
    public static string? FindIcon(string word) =>
        Pictures.Library.FindAlias(word) != null ? word : Pictures.Library.Find("icon-" + word) != null ? "icon-" + word : null;
}
