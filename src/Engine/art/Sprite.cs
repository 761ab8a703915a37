using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A picture drawn once, as pixels, at one size.</summary>
internal sealed class Sprite(float scale)
{
    // Small ones take little room, and a screen that comes back should have its many at once.
    private const int IdleFrames = 600, SmallIdleFrames = 1800;

    // Set last, maybe by another thread: whoever sees the image also sees the rest.
    private volatile SKImage? _image;

    /// <summary>Pixels for a unit of the picture.</summary>
    public float Scale => scale;

    /// <summary>Where the pixels lie, counted from the upper left corner of the picture's frame.</summary>
    public SKRectI Place { get; set; }

    /// <summary>The image that holds the pixels; null until they are drawn.</summary>
    public SKImage? Image { get => _image; set => _image = value; }

    /// <summary>Where in the image they are.</summary>
    public SKPointI At { get; set; }

    public bool InAtlas { get; set; }

    /// <summary>Nobody wants its pixels any more, though another thread may still make them.</summary>
    public bool Dropped { get; private set; }

    /// <summary>The last frame that showed it.</summary>
    public int Seen { get; set; } = Sprites.Frame;

    /// <summary>Takes room of its own, though nobody has seen it for a while.</summary>
    public bool Idle =>
        !InAtlas && _image is { } image && Sprites.Frame - Seen > (Atlas.Takes(image) ? SmallIdleFrames : IdleFrames);

    /// <summary>Frees its pixels. Those in the atlas go with it.</summary>
    public void Drop()
    {
        if (InAtlas) return;
        Dropped = true;
        Image?.Dispose();
        Image = null;
    }

    /// <summary>The place in the image of pixels that are counted like <see cref="Place"/>.</summary>
    public SKRect Source(SKRect pixels)
    {
        pixels.Offset(At.X - Place.Left, At.Y - Place.Top);
        return pixels;
    }
}
