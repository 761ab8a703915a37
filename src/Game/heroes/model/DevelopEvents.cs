namespace VelkGame;

/// <summary>Events that report changes to heroes, soldiers and draugs.</summary>
public static class DevelopEvents
{
    /// <summary>A hero has leveled up, been promoted or received a star.</summary>
    public static readonly GameEvent<HeroImprovement> HeroImproved = new();

    /// <summary>The promotion of a hero has started. The hero's equipment is used up before the quality changes.</summary>
    public static readonly GameEvent<HeroDevelopData> PromotionStarted = new();

    /// <summary>A soldier has gained experience or a star by using up other soldiers.</summary>
    public static readonly GameEvent<SoldierImprovement> SoldierImproved = new();

    /// <summary>A hero was equipped with an item.</summary>
    public static readonly GameEvent<(HeroDevelopData Hero, EquipmentData Slot)> HeroEquipped = new();

    /// <summary>An item was crafted for a hero. The event contains the hero's ID.</summary>
    public static readonly GameEvent<int> ItemCrafted = new();

    /// <summary>Universal fragments were exchanged for fragments of this hero.</summary>
    public static readonly GameEvent<HeroDevelopData> FragmentsExchanged = new();

    /// <summary>The player has received a hero.</summary>
    public static readonly GameEvent<HeroDevelopData> HeroReceived = new();

    /// <summary>This hero has inherited the quality, level and draugs of another hero.</summary>
    public static readonly GameEvent<HeroDevelopData> LevelsInherited = new();

    /// <summary>The number of skill points, or the time until the next one, has changed.</summary>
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

/// <summary>What a hero has gained.</summary>
/// <param name="Changes">The lines of the summary screen.</param>
/// <param name="Gains">The texts that float up above the hero.</param>
public sealed record HeroImprovement(
    HeroDevelopData Hero, HeroImprovementKind Kind, List<DevelopInfoChanges> Changes, List<StringString> Gains);

/// <summary>What a soldier has gained.</summary>
/// <param name="Consumed">IDs of the soldiers that were used up.</param>
/// <param name="Changes">The lines of the summary screen, which only appears after a new star.</param>
/// <param name="Gains">The texts that float up above the soldier.</param>
public sealed record SoldierImprovement(
    SoldierDevelopData Soldier, List<int> Consumed, List<SoldierBonusChange> Changes, List<StringString> Gains);

/// <summary>A soldier's attribute bonus before and after a new star.</summary>
public sealed record SoldierBonusChange(IntIntFloat Before, IntIntFloat After)
{
    public IntIntFloat Gain => new(After.m_Key1, After.m_Key2, After.m_Value - Before.m_Value);
}
