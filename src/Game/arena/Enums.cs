namespace VelkGame;

public enum EMRankType
{
    Person = 0,
    Alliance = 1,
}

public enum EMRankEvent
{
    ShowHistoryView = 0,
    PreAwardbtnClick = 1,
    AddAllianceClick = 2,
    OnBackController = 3,
}

public enum EmRankSource
{
    Main = 0,
    MoMain = 1,
    Arena = 2,
}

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
