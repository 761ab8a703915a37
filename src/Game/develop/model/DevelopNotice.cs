namespace VelkGame;

/// <summary>
/// What the development model tells open screens besides the changes of the records themselves. These are typed events of
/// <see cref="EventManager"/>; each names what it carries.
/// </summary>
public enum DevelopNotice
{
    /// <summary>(<see cref="HeroGrowth"/>) A hero gained levels, a quality or a star.</summary>
    HeroGrown,

    /// <summary>(<see cref="HeroDevelopData"/>) The worn equipment flies into the hero; its quality rises after that.</summary>
    QualityStarts,

    /// <summary>(<see cref="SoldierGrowth"/>) A soldier gained experience or a star from others, which are gone.</summary>
    SoldierGrown,

    /// <summary>(<see cref="HeroDevelopData"/>, <see cref="EquipmentData"/>) A hero put something on.</summary>
    EquipmentWorn,

    /// <summary>() The item that the player asked for was made.</summary>
    EquipmentComposed,

    /// <summary>(<see cref="HeroDevelopData"/>) Universal fragments became fragments of this hero.</summary>
    FragmentsExchanged,

    /// <summary>(<see cref="HeroDevelopData"/>) The player has a hero more.</summary>
    HeroComposed,

    /// <summary>(<see cref="HeroDevelopData"/>) This hero took over the growth of another.</summary>
    HeroExtended,

    /// <summary>() The skill points, or the time until the next one, are known anew.</summary>
    SkillPointsChanged,

    /// <summary>(<see cref="Common.Draug"/>) A draug answered and waits for the player's decision.</summary>
    DraugDrawn,

    /// <summary>(<see cref="HeroDraugData"/>) The draug that was drawn is in its slot.</summary>
    DraugKept,
}

public enum HeroGrowthStep
{
    Level = 0,
    Quality = 1,
    Stars = 2,
}

/// <summary>A step of a hero's growth, with the lines of its summary and the gains that float up over the hero.</summary>
public sealed record HeroGrowth(
    HeroDevelopData Hero, HeroGrowthStep Step, List<DevelopInfoChanges> Changes, List<StringString> Gains);

/// <summary>The same of a soldier, with the numbers of those that it took in. Only a star has a summary.</summary>
public sealed record SoldierGrowth(
    SoldierDevelopData Soldier, List<int> Consumed, List<SoldierChange> Changes, List<StringString> Gains);

/// <summary>An attribute bonus of a soldier before and after a star.</summary>
public sealed record SoldierChange(IntIntFloat Before, IntIntFloat After)
{
    public IntIntFloat Gain => new(After.m_Key1, After.m_Key2, After.m_Value - Before.m_Value);
}
