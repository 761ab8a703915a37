namespace VelkGame;

/// <summary>How the camera of a flat map responds to touches. Lengths are in world units.</summary>
public sealed class CameraTouchInfo
{
    /// <summary>Maximum speed of a glide after a drag, in units per second.</summary>
    public float maxSpeed { get; init; } = 50;

    /// <summary>How quickly a glide slows down: at 4, it loses 4% of its speed every hundredth of a second.</summary>
    public float speedFriction { get; init; } = 4;

    /// <summary>How far a finger has to move before a tap becomes a drag, in canvas units.</summary>
    public int tapThreshold { get; init; } = 10;

    /// <summary>Number of frames without movement after which a drag ends without a glide.</summary>
    public int maxIdleCount { get; init; } = 5;

    /// <summary>
    /// While the camera springs back to an inner depth limit, this fraction of the distance is left after each frame.
    /// </summary>
    public float zFriction { get; init; } = 0.85f;

    /// <summary>
    /// Camera depths, from far to near: outer limit, inner limit, default, inner limit, outer limit. The camera can't go beyond
    /// the outer limits, and springs back to the inner ones.
    /// </summary>
    public float[] cameraZ_Area { get; init; } = [-16, -13.5f, -11, -9, -7];

    /// <summary>The part of the map that the camera may show.</summary>
    public Border border { get; init; }

    public readonly record struct Border(float top, float left, float right, float bottom);
}
