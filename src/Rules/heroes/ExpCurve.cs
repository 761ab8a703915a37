namespace VelkGame;

/// <summary>The experience and price for a level.</summary>
/// <param name="TotalExp">Experience at the start of the level.</param>
/// <param name="UpExp">Experience needed to get from this level to the next one.</param>
/// <param name="TotalPrice">Total price of reaching this level.</param>
/// <param name="UpPrice">Price of getting from this level to the next one.</param>
public readonly record struct LevelStep(int TotalExp, int UpExp, int TotalPrice, int UpPrice);

/// <summary>
/// The experience that heroes, soldiers and draugs need for each level. Experience is counted from the start of level 1 and can't
/// exceed the start of the highest level.
/// </summary>
public sealed class ExpCurve(IReadOnlyList<LevelStep> steps)
{
    public int MaxLevel => steps.Count;

    public int MaxExp => GetLevelStartExp(MaxLevel);

    /// <summary>Returns the level that's reached with the given experience, or 0 if there are no levels.</summary>
    public int GetLevelForExp(int exp)
    {
        for (int level = 1; level < MaxLevel; level++)
        {
            if (exp < GetLevelEndExp(level)) return level;
        }
        return MaxLevel;
    }

    public int GetLevelStartExp(int level) => GetLevelStep(level).TotalExp;

    public int GetLevelEndExp(int level) => GetLevelStep(level).TotalExp + GetLevelStep(level).UpExp;

    /// <summary>Adds experience and returns the new total. Anything beyond the maximum level is lost.</summary>
    /// <param name="maxLevel">The current maximum level; null for the highest level that exists.</param>
    public int AddExp(int exp, int gain, int? maxLevel = null) =>
        (int)Math.Min((long)exp + gain, Math.Max(GetLevelStartExp(maxLevel ?? MaxLevel), exp));

    /// <summary>Returns how many coins it costs to increase the experience.</summary>
    public int GetExpPrice(int oldExp, int newExp) => GetTotalExpPrice(newExp) - GetTotalExpPrice(oldExp);

    /// <summary>
    /// Returns the total price of all experience since level 1. For an incomplete level, the price is proportional to the
    /// progress, rounded up.
    /// </summary>
    private int GetTotalExpPrice(int exp)
    {
        LevelStep step = GetLevelStep(GetLevelForExp(exp));
        if (step.UpExp == 0) return step.TotalPrice;
        return step.TotalPrice + (int)MathF.Ceiling((exp - step.TotalExp) / (float)step.UpExp * step.UpPrice);
    }

    private LevelStep GetLevelStep(int level) => level >= 1 && level <= MaxLevel ? steps[level - 1] : default;
}
