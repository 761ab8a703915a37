namespace VelkGame;

/// <summary>One level: the experience at which it starts, how much it takes, and what the levels cost in coins.</summary>
public readonly record struct LevelStep(int TotalExp, int UpExp, int TotalPrice, int UpPrice);

/// <summary>
/// The levels that heroes, soldiers and draugs climb. Experience is counted from the start of level 1; the start of the
/// top level is the most there is.
/// </summary>
public sealed class ExpCurve(IReadOnlyList<LevelStep> steps)
{
    public int MaxLevel => steps.Count;

    public int MaxExp => GetStartExp(MaxLevel);

    /// <summary>The level that holds an amount of experience; 0 if there are no levels.</summary>
    public int LevelAt(int exp)
    {
        for (int level = 1; level < MaxLevel; level++)
        {
            if (exp < GetEndExp(level)) return level;
        }
        return MaxLevel;
    }

    public int GetStartExp(int level) => GetStep(level).TotalExp;

    public int GetEndExp(int level) => GetStep(level).TotalExp + GetStep(level).UpExp;

    /// <summary>Experience after a gain; what would go beyond the top level is lost.</summary>
    /// <param name="maxLevel">A lower level that is the top for now.</param>
    public int AddExp(int exp, int gain, int? maxLevel = null) =>
        (int)Math.Min((long)exp + gain, Math.Max(GetStartExp(maxLevel ?? MaxLevel), exp));

    /// <summary>The coins for getting from one amount of experience to another.</summary>
    public int GetPrice(int from, int to) => GetTotalPrice(to) - GetTotalPrice(from);

    /// <summary>All coins spent on the way; a level begun counts in proportion, rounded up.</summary>
    private int GetTotalPrice(int exp)
    {
        LevelStep step = GetStep(LevelAt(exp));
        if (step.UpExp == 0) return step.TotalPrice;
        return step.TotalPrice + (int)MathF.Ceiling((exp - step.TotalExp) / (float)step.UpExp * step.UpPrice);
    }

    private LevelStep GetStep(int level) => level >= 1 && level <= MaxLevel ? steps[level - 1] : default;
}
