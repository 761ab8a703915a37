using System.Numerics;

namespace VelkGame.Engine;

public enum SwipeDirection { None, Left, Right, Up, Down }

/// <summary>State of a touch on a scene in the current frame. Positions and distances are in canvas units.</summary>
/// <param name="Fingers">Number of fingers on the scene.</param>
/// <param name="Position">Position of the finger, or the center between two fingers.</param>
/// <param name="Delta">Movement since the last frame.</param>
/// <param name="Target">The node where the touch began, or null for the scene's background.</param>
public readonly record struct Gesture(int Fingers, Vector2 Position, Vector2 Delta, Node? Target)
{
    public SwipeDirection Direction { get; init; }

    /// <summary>Distance between two fingers. The mouse wheel simulates two fingers.</summary>
    public float Spread { get; init; }

    /// <summary>Change in the distance between the fingers since the last frame.</summary>
    public float SpreadDelta { get; init; }
}
