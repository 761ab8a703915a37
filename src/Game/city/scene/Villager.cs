namespace VelkGame;

/// <summary>A villager who walks back and forth along a path, and rests at both ends.</summary>
/// <param name="ahead">Starting point within the round trip, from 0 to 1.</param>
public sealed class Villager(string figure, Way way, float ahead) : CityObject($"{figure}.whole", 0, 0, Size)
{
    private const float Size = 0.24f, UnitsPerSecond = 11, Rest = 50, StepsPerUnit = 0.55f;

    protected override void Live(double time)
    {
        float round = 2 * (way.Length + Rest);
        float walked = (float)((time * UnitsPerSecond + ahead * round) % round);
        bool returns = walked > way.Length + Rest;
        if (returns) walked -= way.Length + Rest;
        bool rests = walked >= way.Length;
        float before = Place.X;
        Place = way.At(returns ? way.Length - walked : walked);
        float step = rests ? 0 : MathF.Sin(walked * StepsPerUnit);
        Place += new System.Numerics.Vector3(0, 0.9f * MathF.Abs(step), 0);
        Lean = 0.07f * step;
        if (!rests && Place.X != before) Turned = Place.X < before;
    }
}
