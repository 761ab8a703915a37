using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The placeholder for a missing picture: a tile with an icon that matches a word of the name, if there's one.</summary>
internal sealed class TilePicture(string name) : DrawnPicture
{
    private const float SignSize = 60;

    private static readonly string[] boxes = ["slot-grey", "slot-blue", "slot-orange"];
    private static readonly string[] signs = ["icon-star", "icon-shield", "icon-scroll", "icon-rune", "icon-chest", "icon-crown",
        "icon-potion"];

    public override string Key => "tile " + name;
    public override SKRect Frame => new(0, 0, 84, 84);

    public override void Paint(SKCanvas canvas)
    {
        if (name == "") return;
        uint hash = ArtNames.Hash(name);
        Theme.Get(boxes[hash % boxes.Length]).Paint(canvas, Frame, BoxState.Normal);
        string sign = ArtNames.WordsOf(name).Reverse().Select(SignFor)
            .FirstOrDefault(found => found != null) ?? signs[hash / 7 % signs.Length];
        if (Pictures.Get(sign) is not DrawnPicture picture) return;
        float scale = SignSize / Math.Max(picture.Width, picture.Height);
        canvas.Translate(Frame.MidX, Frame.MidY);
        canvas.Scale(scale);
        canvas.Translate(-picture.Frame.MidX, -picture.Frame.MidY);
        picture.Paint(canvas);
    }

    /// <summary>Returns the name of the picture for a word, such as "icon-star" for "star", or null if there's none.</summary>
    public static string? SignFor(string word) =>
        Pictures.Library.Alias(word) != null ? word : Pictures.Library.Find("icon-" + word) != null ? "icon-" + word : null;
}
