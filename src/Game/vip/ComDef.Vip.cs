/*
 * Numbers the VIP event types from 0, nested within ComDef.
 */
namespace VelkGame;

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
