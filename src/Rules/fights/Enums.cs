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

public enum EMGridType
{
    Select = 0,
    Lock = 1,
    Cross = 2,
    Roll = 3,
    Roll_Ing = 4,
    Over = 5,
    ClearIng = 6,
    Exit = 7,
}

public enum EmAutoFightWay
{
    None = 0,
    All = 1,
    Skill = 2,
}

public enum EmFightPlayType
{
    Norm = 0,
    PlayBack = 1,
}

public enum EMEliminateType
{
    Norm = 0,
    Special = 1,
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

public enum EMElementType
{
    None = 0,
    Null = 1,
    Norm = 2,
    Bomb = 3,
    RocketRow = 4,
    RocketColumn = 5,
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

public enum Buff_TriCon
{
    TriConNothing = 0,
    TriConLife = 1,
    TriConBuffType = 2,
    TriConWaitBout = 3,
    TriConBeAttack = 4,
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
    RateA = 2,
    RateB = 3,
}

public enum Buff_Fuction
{
    BuffFucProp = 0,
    BuffFucLife = 1,
    BuffFucEnergy = 2,
    BuffFucHurt = 3,
    BuffFucShield = 4,
    BuffFucBout = 5,
    BuffFucPuniCon = 6,
    BuffFucPoweCon = 7,
    BuffFucSilence = 8,
    BuffFucSneer = 9,
    BuffFucDispel = 10,
    BuffFucImmune = 11,
    BuffFucShare = 12,
    BuffFucRevive = 13,
    BuffFucGod = 14,
    BuffFucCritMark = 15,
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
