using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// How a picture's pixels are changed while they are drawn. All of it is paint: no second copy of the picture is kept.
/// </summary>
public readonly record struct PictureLook()
{
    public static readonly PictureLook Plain = new();

    /// <summary>Multiplied with the picture; white leaves it as it is.</summary>
    public SKColor Tint { get; init; } = SKColors.White;
    public float Alpha { get; init; } = 1;
    public bool Grayed { get; init; }

    /// <summary>0 to 1: how far the picture is lit toward white (a hit, a mouse over).</summary>
    public float Glow { get; init; }

    /// <summary>0 to 1: how far the picture sinks into the night.</summary>
    public float Dim { get; init; }
}
