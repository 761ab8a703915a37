using System.Numerics;

namespace VelkGame.Engine;

/// <summary>Where a swipe went; each direction takes 45° to both sides.</summary>
public enum SwipeDirection { None, Left, Right, Up, Down }

/// <summary>A moment of a touch on a scene, in canvas units.</summary>
/// <param name="Fingers">How many fingers are on the scene.</param>
/// <param name="Position">The finger, or the middle between two.</param>
/// <param name="Delta">How far it moved since the last frame.</param>
/// <param name="Target">The node on which the press began; null for the ground of the scene.</param>
public readonly record struct Gesture(int Fingers, Vector2 Position, Vector2 Delta, Node? Target)
{
    public SwipeDirection Direction { get; init; }

    /// <summary>The distance between two fingers. The wheel moves fingers of its own.</summary>
    public float Spread { get; init; }

    /// <summary>How much the distance grew since the last frame.</summary>
    public float SpreadDelta { get; init; }
}
