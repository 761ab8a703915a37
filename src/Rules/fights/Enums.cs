namespace VelkGame;

public enum EmItemType
{
    Hero = 0,
    Assist = 1,
}

public enum EMFightSource
{
    WorldMap = 0,
    WorldBoss = 1,
    Arena = 2,
    Guide = 3,
    DailyCopy = 4,
}

/// <summary>The state of a fight and its board.</summary>
public enum EMGridType
{
    /// <summary>The board accepts input.</summary>
    Select = 0,

    /// <summary>A move, its effects or the monsters' turn is in progress.</summary>
    Lock = 1,

    /// <summary>The wave is over, or all heroes are dead.</summary>
    Cross = 2,

    /// <summary>The next wave is about to arrive.</summary>
    Roll = 3,

    /// <summary>The next wave is arriving.</summary>
    Roll_Ing = 4,

    /// <summary>The fight is over.</summary>
    Over = 5,

    /// <summary>The result has been determined.</summary>
    ClearIng = 6,

    /// <summary>The fight hasn't started, or it was aborted.</summary>
    Exit = 7,
}

public enum EmAutoFightWay
{
    None = 0,

    /// <summary>Auto-battle makes moves and uses skills.</summary>
    All = 1,

    /// <summary>Auto-battle only uses skills.</summary>
    Skill = 2,
}

public enum EmFightPlayType
{
    Norm = 0,
    PlayBack = 1,
}

/// <summary>The ways to clear items from the board.</summary>
public enum EMEliminateType
{
    /// <summary>A group that was tapped, or a line.</summary>
    Norm = 0,

    /// <summary>One or more special items.</summary>
    Special = 1,

    /// <summary>The fusion of two special items.</summary>
    SpecialFuse = 2,
}

public enum EmFightEvent
{
    Change_Ok = 0,
    Special_Click_OK = 1,
    BoutEnd = 2,
    SoldierAtkOver = 3,
}

public enum EMOperate
{
    Click = 0,
    Slide = 1,
}

/// <summary>What is on a square of the board.</summary>
public enum EMElementType
{
    /// <summary>A hole in the board.</summary>
    None = 0,

    /// <summary>An empty square.</summary>
    Null = 1,

    /// <summary>A plain item.</summary>
    Norm = 2,
    Bomb = 3,
    RocketRow = 4,
    RocketColumn = 5,

    /// <summary>An orb, which clears all items of its color.</summary>
    Element = 6,
    Obstacle = 7,
}

public enum EMElementColor
{
    None = 0,
    Red = 1,
    Purple = 2,
    Green = 3,
    Yellow = 4,
    Blue = 5,
}

public enum EMItemActive
{
    Norm = 0,

    /// <summary>The item has been cleared. The next refill replaces it.</summary>
    Del = 1,
    Move = 2,
}

public enum EMFuseType
{
    Bomb_Bomb = 0,
    Rocket_Rocket = 1,
    Element_Element = 2,
    Bomb_Element = 3,
    Rocket_Element = 4,
    Bomb_RocketRow = 5,
    Bomb_RocketColumn = 6,
}

public enum EMElementInitType
{
    None = 0,
    InitNone = 1,
    InitNorm = 2,
    Norm = 3,
    Obstacle = 4,
}

public enum EMAtkType
{
    Norm = 0,
    Skill = 1,
}

public enum EMSoldierType
{
    None = 0,
    Norm = 1,
    Special = 2,
}

public enum EMDamageType
{
    Attack = 0,
    Skill = 1,
    AddHP = 2,
    DrainLife = 3,
    Rebound = 4,
    Crit = 5,
    Parry = 6,
    AddMP = 7,
    Revive = 8,
    Immune = 9,
    Shield = 10,
    Dispel = 11,
    Buff = 12,
    PowControl = 13,
}

public enum EMRestrainType
{
    None = 0,
    Strong = 1,
    Weak = 2,
}

/// <summary>Who gets a buff, relative to its caster.</summary>
public enum Buff_MouObj
{
    FriendlySelf = 0,
    FriendlyAll = 1,
    FriendlyFront = 2,
    FriendlyBack = 3,
    EnemyAll = 4,
    EnemyFront = 5,
    EnemyBack = 6,
    SkillTarget = 7,

    /// <summary>The fighter that triggered the buff.</summary>
    TriggerMan = 8,
}

public enum Buff_MouCon
{
    MouConNothing = 0,
    MouConLife = 1,
    MouConElement = 2,
    MouConGender = 3,
    MouConProfession = 4,
    MouConBuffType = 5,
}

/// <summary>What triggers a buff.</summary>
public enum Buff_TriCon
{
    TriConNothing = 0,

    /// <summary>The fighter's hit points change.</summary>
    TriConLife = 1,
    TriConBuffType = 2,

    /// <summary>A certain number of rounds has passed.</summary>
    TriConWaitBout = 3,

    /// <summary>The fighter is hit.</summary>
    TriConBeAttack = 4,

    /// <summary>The fighter hits another one.</summary>
    TriConStartAttack = 5,
    TriConKillTarget = 6,
    TriConDeath = 7,
    TriConCrit = 8,
    TriConBlock = 9,
}

public enum Buff_ValType
{
    ValueA = 0,
    ValueB = 1,

    /// <summary>Relative to a property of the fighter with the buff.</summary>
    RateA = 2,

    /// <summary>Relative to a property of the caster.</summary>
    RateB = 3,
}

/// <summary>What a buff does.</summary>
public enum Buff_Fuction
{
    /// <summary>Changes a property.</summary>
    BuffFucProp = 0,

    /// <summary>Adds or removes hit points.</summary>
    BuffFucLife = 1,
    BuffFucEnergy = 2,

    /// <summary>Deals damage like an attack.</summary>
    BuffFucHurt = 3,
    BuffFucShield = 4,

    /// <summary>Delays the fighter's next attack.</summary>
    BuffFucBout = 5,

    /// <summary>Prevents a fighter from acting until it's hit.</summary>
    BuffFucPuniCon = 6,

    /// <summary>Freezes or stuns a fighter.</summary>
    BuffFucPoweCon = 7,

    /// <summary>Prevents a fighter from using skills.</summary>
    BuffFucSilence = 8,

    /// <summary>Taunts a fighter.</summary>
    BuffFucSneer = 9,
    BuffFucDispel = 10,
    BuffFucImmune = 11,

    /// <summary>Shares damage among a group.</summary>
    BuffFucShare = 12,
    BuffFucRevive = 13,

    /// <summary>Makes a fighter invincible.</summary>
    BuffFucGod = 14,

    /// <summary>Makes every hit on the fighter critical.</summary>
    BuffFucCritMark = 15,

    /// <summary>Applies other buffs when it's triggered.</summary>
    BuffFucHatch = 16,
}

public enum EMBehavio
{
    Click_Item = 0,
    Click_Skill = 1,
    Click_Resurgence = 2,
    PointFire = 3,
    RunAwary = 4,
}

public enum EmSliderType
{
    Norm = 0,
    HeroHp = 1,
    HeroMp = 2,
}

public enum EMBody
{
    Head = 0,
    Body = 1,
    Body_F = 2,
    Foot = 3,
    Foot_F = 4,
}
