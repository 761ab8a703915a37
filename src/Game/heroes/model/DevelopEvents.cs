namespace VelkGame;

/// <summary>What the development model tells open screens besides the changes of the records themselves.</summary>
public static class DevelopEvents
{
    /// <summary>A hero gained levels, a quality or a star.</summary>
    public static readonly GameEvent<HeroImprovement> HeroImproved = new();

    /// <summary>The worn equipment flies into the hero; its quality rises after that.</summary>
    public static readonly GameEvent<HeroDevelopData> PromotionStarted = new();

    /// <summary>A soldier gained experience or a star from others, which are gone.</summary>
    public static readonly GameEvent<SoldierImprovement> SoldierImproved = new();

    /// <summary>A hero put something on.</summary>
    public static readonly GameEvent<(HeroDevelopData Hero, EquipmentData Slot)> EquipmentPutOn = new();

    /// <summary>The item that the player asked for was made, for the hero of this number.</summary>
    public static readonly GameEvent<int> EquipmentComposed = new();

    /// <summary>Universal fragments became fragments of this hero.</summary>
    public static readonly GameEvent<HeroDevelopData> FragmentsExchanged = new();

    /// <summary>The player has a hero more.</summary>
    public static readonly GameEvent<HeroDevelopData> HeroComposed = new();

    /// <summary>This hero took over the growth of another.</summary>
    public static readonly GameEvent<HeroDevelopData> GrowthInherited = new();

    /// <summary>The skill points, so many, or the time until the next one are known anew.</summary>
    public static readonly GameEvent<int> SkillPointsChanged = new();

    /// <summary>A draug answered and waits for the player's decision.</summary>
    public static readonly GameEvent<Common.Draug> DraugOffered = new();

    /// <summary>The draug that was drawn is in its slot.</summary>
    public static readonly GameEvent<HeroDraugData> DraugAccepted = new();
}

public enum HeroImprovementKind
{
    Level = 0,
    Quality = 1,
    Stars = 2,
}

/// <summary>A step of a hero's growth, with the lines of its summary and the gains that float up over the hero.</summary>
public sealed record HeroImprovement(
    HeroDevelopData Hero, HeroImprovementKind Step, List<DevelopInfoChanges> Changes, List<StringString> Gains);

/// <summary>The same of a soldier, with the numbers of those that it took in. Only a star has a summary.</summary>
public sealed record SoldierImprovement(
    SoldierDevelopData Soldier, List<int> Consumed, List<SoldierChange> Changes, List<StringString> Gains);

/// <summary>An attribute bonus of a soldier before and after a star.</summary>
public sealed record SoldierChange(IntIntFloat Before, IntIntFloat After)
{
    public IntIntFloat Gain => new(After.m_Key1, After.m_Key2, After.m_Value - Before.m_Value);
}
