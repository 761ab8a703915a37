namespace VelkGame;

public enum EmOperation
{
    None = -1,
    Click = 0,
    Slide = 1,
}

/// <summary>What unlocks a portrait or frame.</summary>
public enum HeadUnlock
{
    Free = 0,
    Hero = 1,
    ArenaGrade = 2,
    VipLevel = 3,
}
