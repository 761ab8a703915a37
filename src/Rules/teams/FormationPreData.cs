namespace VelkGame;

/// <summary>A stance at one level: its layout, its bonuses for each slot, and the technology that unlocks it.</summary>
public sealed class FormationPreData
{
    private readonly List<IntIntFloat>[] _bonuses;
    private readonly Func<int, int> _getResearchLevel;

    /// <param name="getResearchLevel">Returns the level to which the player has researched a technology.</param>
    public FormationPreData(EmbattleEffectConfig config, Func<int, int> getResearchLevel)
    {
        this.config = config;
        _getResearchLevel = getResearchLevel;
        string[] attributes = [config.Attribute1, config.Attribute2, config.Attribute3, config.Attribute4, config.Attribute5];
        _bonuses = [.. attributes.Select(CityUtil.GetIntIntFloat)];

        List<int> unlock = CityUtil.GetInt(config.Unlock);
        if (unlock is [_, var technology, var technologyLevel])
        {
            scienceId = technology;
            scienceLevel = technologyLevel;
        }
    }

    public EmbattleEffectConfig config { get; }
    public int embattleID => config.EmbattleID;
    public int level => config.Level;
    public int scienceId { get; }
    public int scienceLevel { get; }

    /// <summary>
    /// Whether three heroes stand in front and two behind them. In the other layout, two stand in front and three behind them.
    /// </summary>
    public bool IsSpearhead => config.FormationID == 12;

    /// <summary>Returns all levels of each stance, lowest first.</summary>
    public static Dictionary<int, List<FormationPreData>> GetLevelsByStance(ConfigDataMgr tables, Func<int, int> getResearchLevel)
    {
        return (tables.EmbattleEffectConfigs.Value?.Values ?? [])
            .SelectMany(levels => levels.Values)
            .Select(row => new FormationPreData(row, getResearchLevel))
            .GroupBy(stance => stance.embattleID)
            .ToDictionary(levels => levels.Key, levels => levels.ToList());
    }

    /// <summary>
    /// Returns the highest level of a stance that the player has unlocked, or the lowest level if none is unlocked. Returns null
    /// if the stance doesn't exist.
    /// </summary>
    public static FormationPreData? FindHighestUnlockedLevel(Dictionary<int, List<FormationPreData>> stances, int stance)
    {
        List<FormationPreData>? levels = stances.GetValueOrDefault(stance);
        if (levels == null) return null;

        return levels.FindLast(level => level.isUnLock) ?? levels[0];
    }

    public bool isUnLock => _getResearchLevel(scienceId) >= scienceLevel;

    /// <summary>Returns the stance's bonuses for a slot. Slots are numbered from 1.</summary>
    public IReadOnlyList<IntIntFloat> GetProp(int slot) =>
        slot is >= 1 and <= FormationData.SlotCount ? _bonuses[slot - 1] : [];

    public float GetPropValue(int slot, FightPropertyType type) => SumBonuses(slot, type, isFlat: true);

    public float GetPropRate(int slot, FightPropertyType type) => SumBonuses(slot, type, isFlat: false);

    private float SumBonuses(int slot, FightPropertyType type, bool isFlat)
    {
        return GetProp(slot).Where(IsMatchingBonus).Sum(bonus => bonus.m_Value);

        bool IsMatchingBonus(IntIntFloat bonus)
        {
            bool isFlatBonus = bonus.m_Key2 == 0;
            return bonus.m_Key1 == (int)type && isFlatBonus == isFlat;
        }
    }
}
