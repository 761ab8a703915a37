using System.Numerics;

namespace VelkGame;

/// <summary>A villager who walks back and forth along a path, and rests at both ends.</summary>
/// <param name="start">Starting point within the round trip, from 0 to 1.</param>
public sealed class Villager(string figure, GroundPath path, float start) : CityObject($"{figure}.whole", 0, 0, Size)
{
    private const float Size = 0.24f, UnitsPerSecond = 11, StepsPerUnit = 0.55f;

    /// <summary>Duration of a rest, as the distance that the villager could walk in that time.</summary>
    private const float RestDistance = 50;

    protected override void Animate(double time)
    {
        // The villager rests at both ends of the path. Each rest counts as additional distance.
        float oneWay = path.Length + RestDistance;
        float roundTrip = 2 * oneWay;
        float walked = (float)((time * UnitsPerSecond + start * roundTrip) % roundTrip);
        bool isReturning = walked > oneWay;
        if (isReturning)
            walked -= oneWay;

        bool isResting = walked >= path.Length;
        // With each step, the villager hops a little and sways from side to side.
        float step = isResting ? 0 : MathF.Sin(walked * StepsPerUnit);
        Vector3 hop = new(0, 0.9f * MathF.Abs(step), 0);
        float previousX = Position.X;
        Position = path.GetPoint(isReturning ? path.Length - walked : walked) + hop;
        Lean = 0.07f * step;

        // Face the direction of movement.
        if (!isResting && Position.X != previousX)
            IsMirrored = Position.X < previousX;
    }
}
