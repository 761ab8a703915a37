namespace VelkGame;

/// <summary>
/// Sums of attribute bonuses, both amounts and rates. Attributes are in the order in which they were first added.
/// </summary>
public sealed class PropertySums
{
    /// <summary>
    /// Maximum number of times that a bonus is added. Nobody can reach this many levels, but without a maximum, an invalid level
    /// could freeze the game.
    /// </summary>
    public const int MaxLevels = 1000;

    private readonly OrderedDictionary<FightPropertyType, (float Flat, float Rate)> _sums = [];

    public IReadOnlyList<FightPropertyType> Types => _sums.Keys;

    public float GetBonusAmount(FightPropertyType type) => _sums.GetValueOrDefault(type).Flat;

    public float GetBonusRate(FightPropertyType type) => _sums.GetValueOrDefault(type).Rate;

    /// <summary>Adds bonuses. Each entry consists of an attribute, a 0 for an amount or a 1 for a rate, and the value.</summary>
    /// <param name="times">How many times to add each entry.</param>
    public void Add(IEnumerable<IntIntFloat> entries, int times = 1)
    {
        foreach (IntIntFloat entry in entries)
        {
            var type = (FightPropertyType)entry.m_Key1;
            bool isAmount = entry.m_Key2 == 0;
            bool isRate = entry.m_Key2 == 1;
            (float flat, float rate) = _sums.GetValueOrDefault(type);
            // Add repeatedly instead of multiplying, so that the rounding matches that of the hero's attributes.
            for (int i = 0; i < Math.Min(times, MaxLevels); i++)
            {
                if (isAmount) flat += entry.m_Value;
                else if (isRate) rate += entry.m_Value;
            }
            _sums[type] = (flat, rate);
        }
    }
}
