using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// One kind of particle of an effect. Where a particle is follows from its number and the time alone, so effects keep nothing and
/// can start anew at any moment. Angles in degrees, 0 to the right and 90 down; lengths in canvas units.
/// </summary>
internal sealed record Emitter(string Shape, int Count = 1)
{
    /// <summary>Seconds until the first comes, between the first and the last, and of each one's life.</summary>
    public float Start { get; init; }
    public float EmitTime { get; init; }
    public float Life { get; init; } = .6f;

    /// <summary>Distance from the middle at birth and at death.</summary>
    public float StartRadius { get; init; }
    public float EndRadius { get; init; }

    /// <summary>The direction in which they fly, and how far they scatter around it.</summary>
    public float Angle { get; init; }
    public float Scatter { get; init; } = 360;

    /// <summary>Spreads them evenly over the scatter instead of by chance.</summary>
    public bool Even { get; init; }

    /// <summary>Degrees that they travel around the middle in their life.</summary>
    public float Orbit { get; init; }

    /// <summary>Squeezes all distances upright: .4 lies on the ground.</summary>
    public float ScaleY { get; init; } = 1;

    /// <summary>A box around the middle in which they are born.</summary>
    public float Width { get; init; }
    public float Height { get; init; }
    public float X { get; init; }
    public float Y { get; init; }

    /// <summary>How far they rise in their life, and how far weight pulls them down.</summary>
    public float Rise { get; init; }
    public float Fall { get; init; }
    public float Drift { get; init; }

    /// <summary>Width at birth and at death; up to a third less by chance.</summary>
    public float Size { get; init; } = 20;
    public float EndSize { get; init; } = -1;
    public bool Uniform { get; init; }

    /// <summary>How they turn in their life; those that point fly head first.</summary>
    public float Spin { get; init; }
    public float Rotation { get; init; }
    public bool FacesForward { get; init; }

    /// <summary>Colors over the particle's lifetime. White leaves the shape as it was drawn.</summary>
    public SKColor[] Colors { get; init; } = [SKColors.White];
    public float Alpha { get; init; } = 1;

    /// <summary>The part of the life in which they appear and vanish.</summary>
    public float FadeIn { get; init; } = .1f;
    public float FadeOut { get; init; } = .4f;

    /// <summary>Adds its light to what is below; without it covers.</summary>
    public bool Glows { get; init; } = true;

    public float End => Start + EmitTime + Life;
}
