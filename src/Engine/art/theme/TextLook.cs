using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>How a text of the theme looks: its size, weight (500, 700 or 900), color and outline.</summary>
public sealed record TextLook(float Size, int Weight, SKColor Color)
{
    /// <summary>The line around the letters, half of it outside; 0 is none.</summary>
    public float Outline { get; init; }
    public SKColor OutlineColor { get; init; } = new(0x0D, 0x11, 0x26);
}
