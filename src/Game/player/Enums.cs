/*
 * Defines keys for VIP events and an operation enum whose default is Click, not None.
 */
namespace VelkGame;

public enum EmOperation
{
    None = -1,
    Click = 0,
    Slide = 1,
}

public static partial class ComDef
{
    public enum EMVIPEventType
    {
        OnUpdateExp = 0,
        OnCheckVIPLogin = 1,
        OnVIPExpChanged = 2,
        OnVIPLevelChanged = 3,
    }
}
