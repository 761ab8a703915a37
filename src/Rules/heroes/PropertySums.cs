namespace VelkGame;

/// <summary>Attribute bonuses added up, flat ones and rates, in the order in which the attributes first came.</summary>
public sealed class PropertySums
{
    /// <summary>More levels than anybody reaches: a mad number must not stop the game.</summary>
    public const int MostLevels = 1000;

    private readonly OrderedDictionary<FightPropertyType, (float Flat, float Rate)> _sums = [];

    public IReadOnlyList<FightPropertyType> Types => _sums.Keys;

    public float Flat(FightPropertyType type) => _sums.GetValueOrDefault(type).Flat;

    public float Rate(FightPropertyType type) => _sums.GetValueOrDefault(type).Rate;

    /// <summary>Adds entries of (attribute, 0 for flat or 1 for a rate, amount), each as often as asked.</summary>
    public void Add(IEnumerable<IntIntFloat> entries, int times = 1)
    {
        foreach (IntIntFloat entry in entries)
        {
            (float flat, float rate) = _sums.GetValueOrDefault((FightPropertyType)entry.m_Key1);
            // Repeated addition, not a product: the rounding must be that of the hero's own attributes.
            for (int i = 0; i < Math.Min(times, MostLevels); i++)
            {
                if (entry.m_Key2 == 0) flat += entry.m_Value;
                else if (entry.m_Key2 == 1) rate += entry.m_Value;
            }
            _sums[(FightPropertyType)entry.m_Key1] = (flat, rate);
        }
    }
}
