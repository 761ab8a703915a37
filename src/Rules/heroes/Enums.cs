/*
 * Defines the numbers and events that hero and soldier development share. Table rows supply plain
 * integers, which DevelopPropertyItem casts to the attribute, show and value enums, so those
 * members must keep the numbers that the tables use. The events are static and therefore shared by
 * all heroes: a handler has to look at the payload to learn which one changed. HeroDevelopData
 * raises its events through its owner, and only once the hero is initialized.
 */
namespace VelkGame;

public enum FightPropertyType
{
    /// <summary>
    /// Attack, Defense and Life are looked up directly when gains are previewed, so each needs a
    /// table row or the lookup throws. A bonus for any other type without a row is skipped.
    /// </summary>
    Attack = 1,
    Defense = 2,
    Life = 3,
    ToAllHarmStrength = 4,
    ToRedHarmStrength = 5,
    ToPurpleHarmStrength = 6,
    ToGreenHarmStrength = 7,
    ToYellowHarmStrength = 8,
    ToBlueHarmStrength = 9,
    ToWomanHarmStrength = 10,
    ToManHarmStrength = 11,
    ToAttackHarmStrength = 12,
    ToDefenseHarmStrength = 13,
    ToSkillHarmStrength = 14,
    BearAllHarmStrength = 15,
    BearRedHarmStrength = 16,
    BearPurpleHarmStrength = 17,
    BearGreenHarmStrength = 18,
    BearYellowHarmStrength = 19,
    BearBlueHarmStrength = 20,
    BearWomanHarmStrength = 21,
    BearManHarmStrength = 22,
    BearAttackHarmStrength = 23,
    BearDefenseHarmStrength = 24,
    BearSkillHarmStrength = 25,
    Crit = 26,
    AntiCrit = 27,
    CritStrength = 28,
    Block = 29,
    AntiBlock = 30,
    BlockStrength = 31,
    NormalEnergyGatherStrength = 32,
    MissrEnergyGatherStrength = 33,
    EnergyRoundRecover = 34,
    ControlStrength = 35,
    AntiControlStrength = 36,
    EffectHitStrength = 37,
    AntiEffectHitStrength = 38,
    DrainLifeStrength = 39,
    ReboundStrength = 40,
    HealingStrength = 41,
    ByDrainHp = 42,
}

public enum EMPropertyShowType
{
    AlwaysHide = 0,
    AlwaysShow = 1,
    ShowWhenNotDefault = 2,
}

/// <summary>
/// Selects how GetFixedValue prints a value; the sign is always dropped. For 12500, DivideFloat
/// gives 1.25, Divide 125% and DivideF2 125.00, while MinusDivide with a default of 10000 gives
/// 25%. An unlisted number prints like Default.
/// </summary>
public enum EMPropertyValueType
{
    Default = 0,
    DivideFloat = 1,
    Divide = 2,
    MinusDivide = 3,
    DivideF2 = 4,
}

public enum EMDevelopInfoChangeType
{
    Power = 0,
    Atk = 1,
    AtkRate = 2,
    Def = 3,
    DefRate = 4,
    Hp = 5,
    HpRate = 6,
    TopLevel = 7,
    Skill = 8,
    Draug = 9,
}

/// <summary>
/// A hero's own skill list holds only ActiveSkill, unlocked from 0 stars, and PassiveSkill, whose
/// required stars come from the role's row.
/// </summary>
public enum EMSkillType
{
    Attack = 0,
    ActiveSkill = 1,
    AssociationSkill = 2,
    PassiveSkill = 3,
    Others = 4,
}

public enum EMDraugLockState
{
    Locked = 0,
    NeedUnlock = 1,
    Unlocked = 2,
}

public enum EMRelationType
{
    RelationStar = 1,
    DraugStars = 2,
    AwakenUp = 3,
}

public enum EMEquipmentState
{
    HasCompose = 0,
    NoCompose = 1,
    HasEquipment = 2,
    NoEquipment = 3,
    Others = 4,
}

/// <summary>
/// The member names are the numerals themselves, so 4 formats as "IV"; numbers outside 1 to 10
/// format as plain digits.
/// </summary>
public enum EMNumberShow
{
    I = 1,
    II = 2,
    III = 3,
    IV = 4,
    V = 5,
    VI = 6,
    VII = 7,
    VIII = 8,
    IX = 9,
    X = 10,
}

/// <summary>
/// Events about changes to heroes and soldiers. If a skill or draug slot changes, the event contains the hero's ID and that skill
/// or slot.
/// </summary>
public static class EMDevelopEventType
{
    public static readonly GameEvent<HeroDevelopData> OnUpdateHero_Exp = new();
    public static readonly GameEvent<(HeroDevelopData Hero, bool IsNew)> OnUpdateHero_Star = new();
    /// <summary>
    /// On a promotion this follows OnUpdateHero_Level, when the level is already back at 1 and the
    /// equipment slots are new and empty.
    /// </summary>
    public static readonly GameEvent<HeroDevelopData> OnUpdateHero_Quality = new();
    /// <summary>
    /// Also raised by a promotion and by every server update, so it doesn't prove that the level
    /// rose or even changed.
    /// </summary>
    public static readonly GameEvent<HeroDevelopData> OnUpdateHero_Level = new();
    public static readonly GameEvent<(int Hero, HeroSkillData Skill)> OnUpdateHero_SkillLevel = new();
    public static readonly GameEvent<(int Hero, HeroSkillData Skill)> OnUpdateHero_SkillUnlock = new();
    public static readonly GameEvent<int> OnClickDraug = new();
    public static readonly GameEvent<(int Hero, HeroDraugData Slot)> OnUpdateHero_DraugAddExp = new();
    public static readonly GameEvent<(int Hero, HeroDraugData Slot)> OnUpdateHero_DraugLevelUp = new();
    public static readonly GameEvent<(int Hero, HeroDraugData Slot)> OnUpdateHero_DraugUnlock = new();
    public static readonly GameEvent<(int Hero, HeroDraugData Slot)> OnUpdateHero_DraugInfo = new();
    public static readonly GameEvent<SoldierDevelopData> OnUpdateSoldier_Exp = new();
    public static readonly GameEvent<(SoldierDevelopData Soldier, bool IsNew)> OnUpdateSoldier_Star = new();
    public static readonly GameEvent<SoldierDevelopData> OnUpdateSoldier_Level = new();
    public static readonly GameEvent<int> OnSkillPointAdded = new();
    public static readonly GameEvent<int> OnChecKFragmentNum = new();

    /// <summary>Raised when the notification badges of heroes and soldiers may have changed.</summary>
    public const string OnCheckHeroSoldierState = nameof(OnCheckHeroSoldierState);
}
