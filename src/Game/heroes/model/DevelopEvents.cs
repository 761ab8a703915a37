namespace VelkGame;

/// <summary>Events of heroes, soldiers and draugs.</summary>
public static class DevelopEvents
{
    /// <summary>A hero has leveled up, was promoted or got a star.</summary>
    public static readonly GameEvent<HeroImprovement> HeroImproved = new();

    /// <summary>A promotion begins. The hero's equipment is used up before the quality changes.</summary>
    public static readonly GameEvent<HeroDevelopData> PromotionStarted = new();

    /// <summary>A soldier has gained experience or a star by using up other soldiers.</summary>
    public static readonly GameEvent<SoldierImprovement> SoldierImproved = new();

    /// <summary>A hero was equipped with an item.</summary>
    public static readonly GameEvent<(HeroDevelopData Hero, EquipmentData Slot)> HeroEquipped = new();

    /// <summary>The requested item was crafted. Carries the hero's ID.</summary>
    public static readonly GameEvent<int> ItemCrafted = new();

    /// <summary>Universal fragments were exchanged for fragments of this hero.</summary>
    public static readonly GameEvent<HeroDevelopData> FragmentsExchanged = new();

    /// <summary>The player has received a hero.</summary>
    public static readonly GameEvent<HeroDevelopData> HeroReceived = new();

    /// <summary>This hero has inherited the levels of another one.</summary>
    public static readonly GameEvent<HeroDevelopData> LevelsInherited = new();

    /// <summary>The number of skill points has changed, or the time until the next one.</summary>
    public static readonly GameEvent<int> SkillPointsChanged = new();

    /// <summary>A new draug is waiting for the player's decision.</summary>
    public static readonly GameEvent<Common.Draug> DraugOffered = new();

    /// <summary>The player has kept the new draug.</summary>
    public static readonly GameEvent<HeroDraugData> DraugAccepted = new();
}

public enum HeroImprovementKind
{
    Level = 0,
    Quality = 1,
    Stars = 2,
}

/// <summary>What a hero has gained: the lines for the summary screen, and the texts that float up above the hero.</summary>
public sealed record HeroImprovement(
    HeroDevelopData Hero, HeroImprovementKind Kind, List<DevelopInfoChanges> Changes, List<StringString> Gains);

/// <summary>
/// What a soldier has gained, and the IDs of the soldiers that were used up. Only a new star has lines for the summary screen.
/// </summary>
public sealed record SoldierImprovement(
    SoldierDevelopData Soldier, List<int> Consumed, List<SoldierChange> Changes, List<StringString> Gains);

/// <summary>A soldier's attribute bonus before and after a new star.</summary>
public sealed record SoldierChange(IntIntFloat Before, IntIntFloat After)
{
    public IntIntFloat Gain => new(After.m_Key1, After.m_Key2, After.m_Value - Before.m_Value);
}
