using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The pixels of a picture at a certain scale.</summary>
internal sealed class Sprite(float scale)
{
    // Keep small sprites longer, because they need little memory and reopening a screen needs many of them at once.
    private const int IdleFrames = 600, SmallIdleFrames = 1800;

    // Other threads can set the image. They set it last, so that the other properties are valid once there's an image.
    private volatile SKImage? _image;

    /// <summary>Pixels per picture unit.</summary>
    public float Scale => scale;

    /// <summary>The area that the pixels cover, relative to the upper left corner of the picture's frame.</summary>
    public SKRectI Area { get; set; }

    /// <summary>The image that contains the pixels; null until they have been rendered.</summary>
    public SKImage? Image { get => _image; set => _image = value; }

    /// <summary>Position of the pixels in the image.</summary>
    public SKPointI ImagePosition { get; set; }

    public bool IsInAtlas { get; set; }

    /// <summary>Whether the sprite is no longer needed. Another thread may still be rendering it.</summary>
    public bool IsDropped { get; private set; }

    /// <summary>The last frame in which the sprite was used.</summary>
    public int LastUsedFrame { get; set; } = Sprites.Frame;

    /// <summary>Whether the sprite hasn't been used for a while and dropping it would free memory.</summary>
    public bool IsIdle
    {
        get
        {
            if (IsInAtlas || _image is not { } image) return false;
            int maxUnusedFrames = Atlas.IsSmallEnough(image) ? SmallIdleFrames : IdleFrames;
            return Sprites.Frame - LastUsedFrame > maxUnusedFrames;
        }
    }

    /// <summary>Frees the pixels, unless they are in the atlas, which is freed as a whole.</summary>
    public void Drop()
    {
        if (IsInAtlas) return;
        IsDropped = true;
        Image?.Dispose();
        Image = null;
    }

    /// <summary>Converts an area of the picture, in pixels, to the matching area of the image.</summary>
    public SKRect GetImageArea(SKRect pixels)
    {
        pixels.Offset(ImagePosition.X - Area.Left, ImagePosition.Y - Area.Top);
        return pixels;
    }
}
