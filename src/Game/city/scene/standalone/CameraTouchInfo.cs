namespace VelkGame;

/// <summary>How the camera over a flat map answers to fingers. Lengths are units of the world.</summary>
public sealed class CameraTouchInfo
{
    /// <summary>The fastest glide after a drag, per second.</summary>
    public float maxSpeed { get; init; } = 50;

    /// <summary>The share of its speed that a glide loses in a second.</summary>
    public float speedFriction { get; init; } = 4;

    /// <summary>How far a finger moves on the canvas before a tap becomes a drag.</summary>
    public int tapThreshold { get; init; } = 10;

    /// <summary>After so many still frames a drag ends without a glide.</summary>
    public int maxIdleCount { get; init; } = 5;

    /// <summary>What is left in each frame of the way beyond an inner depth.</summary>
    public float zFriction { get; init; } = 0.85f;

    /// <summary>Depths, from far to near: two far limits, the usual one, two near limits. The outer ones are hard.</summary>
    public float[] cameraZ_Area { get; init; } = [-16, -13.5f, -11, -9, -7];

    /// <summary>What the camera may show.</summary>
    public Border border { get; init; }

    public readonly record struct Border(float top, float left, float right, float bottom);
}
