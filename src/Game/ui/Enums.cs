/*
 * Holds the UI's small enumerations; ResourceLabShowType sets a screen's resource bar through
 * ScreenAttribute, where leaving it out gives None, the zero value.
 */
namespace VelkGame;

public enum ResourceLabShowType
{
    None = 0,
    Hide = 1,
    City = 2,
    Lucky = 3,
    Alliance = 4,
    Arena = 5,
    Shop = 6,
    PVE = 7,
    Hero = 8,
    NewActivity = 9,
    Missions = 10,
}

public enum MouseDirection
{
    Null = 0,
    Left = 1,
    Right = 2,
    Up = 3,
    Down = 4,
}

public enum AxisType
{
    Horizontal = 0,
    Vertical = 1,
}

public enum LoopDirType
{
    RightOrUp = -1,
    LeftOrDown = 1,
}
