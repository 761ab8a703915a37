using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// A kind of particle in an effect. The position of a particle depends only on its number and the time, so effects don't have to
/// store anything and can restart at any time. Angles are in degrees, where 0 is to the right and 90 is down. Lengths are in
/// canvas units.
/// </summary>
internal sealed record Emitter(string Shape, int Count = 1)
{
    /// <summary>Seconds until the first particle appears.</summary>
    public float Start { get; init; }

    /// <summary>Seconds between the first and the last particle.</summary>
    public float EmitTime { get; init; }

    /// <summary>Lifetime of a particle, in seconds.</summary>
    public float Life { get; init; } = .6f;

    /// <summary>Distance from the center at the beginning of a particle's life.</summary>
    public float StartRadius { get; init; }

    /// <summary>Distance from the center at the end of a particle's life.</summary>
    public float EndRadius { get; init; }

    /// <summary>Direction in which the particles fly.</summary>
    public float Angle { get; init; }

    /// <summary>Range of directions around <see cref="Angle"/>, in degrees; 360 for all directions.</summary>
    public float Scatter { get; init; } = 360;

    /// <summary>Whether the directions are distributed evenly and not at random.</summary>
    public bool Even { get; init; }

    /// <summary>How far a particle moves around the center during its life, in degrees.</summary>
    public float Orbit { get; init; }

    /// <summary>Vertical scale of the distances from the center. With 0.4, particles seem to move along the ground.</summary>
    public float ScaleY { get; init; } = 1;

    /// <summary>Width of the area in which particles appear.</summary>
    public float Width { get; init; }
    public float Height { get; init; }
    public float X { get; init; }
    public float Y { get; init; }

    /// <summary>How far particles rise during their life.</summary>
    public float Rise { get; init; }

    /// <summary>How far gravity pulls particles down during their life.</summary>
    public float Fall { get; init; }

    /// <summary>How far particles move to the right during their life.</summary>
    public float Drift { get; init; }

    /// <summary>Width of a particle at the beginning of its life.</summary>
    public float Size { get; init; } = 20;

    /// <summary>Width of a particle at the end of its life; negative if it doesn't change.</summary>
    public float EndSize { get; init; } = -1;

    /// <summary>Whether all particles have the same size and rotation. Otherwise, both vary at random.</summary>
    public bool Uniform { get; init; }

    /// <summary>How far a particle turns during its life, in degrees.</summary>
    public float Spin { get; init; }
    public float Rotation { get; init; }

    /// <summary>Whether particles point in the direction in which they fly.</summary>
    public bool FacesForward { get; init; }

    /// <summary>Colors over a particle's lifetime. White keeps the original colors of the shape.</summary>
    public SKColor[] Colors { get; init; } = [SKColors.White];
    public float Alpha { get; init; } = 1;

    /// <summary>The fraction of its life during which a particle fades in.</summary>
    public float FadeIn { get; init; } = .1f;

    /// <summary>The fraction of its life during which a particle fades out.</summary>
    public float FadeOut { get; init; } = .4f;

    /// <summary>Whether particles brighten what's behind them, like light. Otherwise, they cover it.</summary>
    public bool Glows { get; init; } = true;

    /// <summary>Seconds until the last particle has disappeared.</summary>
    public float End => Start + EmitTime + Life;
}
