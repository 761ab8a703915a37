/*
 * Tells the ranking model and panels which ranking, event or opening screen is meant.
 */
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
