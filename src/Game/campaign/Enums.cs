/*
 * Signals campaign changes through EventManager; PVEMessage raises Refresh before either reply
 * event.
 */
namespace VelkGame;

public static partial class ComDef
{
    public enum EMPveEventType
    {
        Close = 0,
        Refresh = 1,
        EventClose = 2,
        EventOpenDungeon = 3,
        DungeonNodeReply = 4,
        DungeonReply = 5,
    }
}
