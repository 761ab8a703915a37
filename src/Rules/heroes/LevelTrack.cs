namespace VelkGame;

/// <summary>One level: the experience at which it starts, how much it takes, and what the levels cost in coins.</summary>
public readonly record struct LevelStep(int TotalExp, int UpExp, int TotalPrice, int UpPrice);

/// <summary>
/// The levels that heroes, soldiers and draugs climb. Experience is counted from the start of level 1; the start of the
/// top level is the most there is.
/// </summary>
public sealed class LevelTrack(IReadOnlyList<LevelStep> steps)
{
    public int Top => steps.Count;

    public int TopExp => StartOf(Top);

    /// <summary>The level that holds an amount of experience; 0 if there are no levels.</summary>
    public int LevelAt(int exp)
    {
        for (int level = 1; level < Top; level++)
        {
            if (exp < EndOf(level)) return level;
        }
        return Top;
    }

    public int StartOf(int level) => Step(level).TotalExp;

    public int EndOf(int level) => Step(level).TotalExp + Step(level).UpExp;

    /// <summary>Experience after a gain; what would go beyond the top level is lost.</summary>
    /// <param name="top">A lower level that is the top for now.</param>
    public int Add(int exp, int gain, int? top = null) => (int)Math.Min((long)exp + gain, Math.Max(StartOf(top ?? Top), exp));

    /// <summary>The coins for getting from one amount of experience to another.</summary>
    public int Price(int from, int to) => Spent(to) - Spent(from);

    /// <summary>All coins spent on the way; a level begun counts in proportion, rounded up.</summary>
    private int Spent(int exp)
    {
        LevelStep step = Step(LevelAt(exp));
        if (step.UpExp == 0) return step.TotalPrice;
        return step.TotalPrice + (int)MathF.Ceiling((exp - step.TotalExp) / (float)step.UpExp * step.UpPrice);
    }

    private LevelStep Step(int level) => level >= 1 && level <= Top ? steps[level - 1] : default;
}
