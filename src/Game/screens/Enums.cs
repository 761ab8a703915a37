/*
 * Names directions and axes as numbers; LoopDirType's two values are opposite signs.
 */
namespace VelkGame;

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
