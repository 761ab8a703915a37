using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A text style of the theme. The weight is 500, 700 or 900.</summary>
public sealed record TextLook(float Size, int Weight, SKColor Color)
{
    /// <summary>Width of the line around the letters; 0 for none. Only its outer half is visible.</summary>
    public float Outline { get; init; }
    public SKColor OutlineColor { get; init; } = new(0x0D, 0x11, 0x26);
}
