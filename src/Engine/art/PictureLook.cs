using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Color effects that are applied while a picture is drawn.</summary>
public readonly record struct PictureLook()
{
    public static readonly PictureLook Plain = new();

    /// <summary>The color by which the colors of the picture are multiplied. White doesn't change them.</summary>
    public SKColor Tint { get; init; } = SKColors.White;
    public float Alpha { get; init; } = 1;
    public bool Grayed { get; init; }

    /// <summary>How far the picture is brightened, from 0 to 1 (white).</summary>
    public float Glow { get; init; }

    /// <summary>How far the picture is darkened, from 0 to 1 (night).</summary>
    public float Dim { get; init; }
}
