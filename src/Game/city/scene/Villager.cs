namespace VelkGame;

/// <summary>A villager who walks back and forth along a path, and rests at both ends.</summary>
/// <param name="start">Starting point within the round trip, from 0 to 1.</param>
public sealed class Villager(string figure, GroundPath path, float start) : CityObject($"{figure}.whole", 0, 0, Size)
{
    private const float Size = 0.24f, UnitsPerSecond = 11, RestDistance = 50, StepsPerUnit = 0.55f;

    protected override void Animate(double time)
    {
        float round = 2 * (path.Length + RestDistance);
        float walked = (float)((time * UnitsPerSecond + start * round) % round);
        bool returns = walked > path.Length + RestDistance;
        if (returns) walked -= path.Length + RestDistance;
        bool rests = walked >= path.Length;
        float before = Position.X;
        Position = path.GetPoint(returns ? path.Length - walked : walked);
        float step = rests ? 0 : MathF.Sin(walked * StepsPerUnit);
        Position += new System.Numerics.Vector3(0, 0.9f * MathF.Abs(step), 0);
        Lean = 0.07f * step;
        if (!rests && Position.X != before) IsMirrored = Position.X < before;
    }
}
