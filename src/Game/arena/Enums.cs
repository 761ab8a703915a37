/*
 * Event IDs that the arena's request code broadcasts with EventManager.BrocastT, so that screens
 * can react without being called directly.
 */
namespace VelkGame;

public static partial class ComDef
{
    public enum EMArenaEventType
    {
        CloseArena = 0,
        RefreshArena = 1,
        OpenMain = 2,
        OpenFightBattle = 3,
        OpenWarLog = 4,
        ChangeTarget = 5,
        ChangeTargetRevenge = 6,
        ChangeBtnAlpha = 7,
        PopQueue = 8,
        RefreshWarLogRedpoint = 9,
        GetMatchTargetOver = 10,
    }
}
