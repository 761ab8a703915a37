using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The pixels of a picture at a certain scale.</summary>
internal sealed class Sprite(float scale)
{
    // Keep small sprites longer. They need little memory, and there are many of them when a screen opens again.
    private const int IdleFrames = 600, SmallIdleFrames = 1800;

    // Other threads can set this. It's set last, so that the other properties are valid once there's an image.
    private volatile SKImage? _image;

    /// <summary>Pixels per picture unit.</summary>
    public float Scale => scale;

    /// <summary>The area that the pixels cover, relative to the upper left corner of the picture's frame.</summary>
    public SKRectI Place { get; set; }

    /// <summary>The image that contains the pixels; null until they have been rendered.</summary>
    public SKImage? Image { get => _image; set => _image = value; }

    /// <summary>Position of the pixels in the image.</summary>
    public SKPointI At { get; set; }

    public bool InAtlas { get; set; }

    /// <summary>Whether the sprite is no longer needed. Another thread may still be rendering it.</summary>
    public bool Dropped { get; private set; }

    /// <summary>The last frame in which the sprite was used.</summary>
    public int Seen { get; set; } = Sprites.Frame;

    /// <summary>Whether the sprite hasn't been used for a while and dropping it would free memory.</summary>
    public bool Idle =>
        !InAtlas && _image is { } image && Sprites.Frame - Seen > (Atlas.Takes(image) ? SmallIdleFrames : IdleFrames);

    /// <summary>Frees the pixels, unless they are in the atlas, which is freed as a whole.</summary>
    public void Drop()
    {
        if (InAtlas) return;
        Dropped = true;
        Image?.Dispose();
        Image = null;
    }

    /// <summary>Converts an area with the same origin as <see cref="Place"/> to one in the image.</summary>
    public SKRect Source(SKRect pixels)
    {
        pixels.Offset(At.X - Place.Left, At.Y - Place.Top);
        return pixels;
    }
}
