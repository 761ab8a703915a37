/*
 * Distinguishes close actions and tasks measured by count or by time.
 */
namespace VelkGame;

public enum CloseType
{
    Pause = 0,
    Back = 1,
}

public enum EmActivityType
{
    Progress = 0,
    Time = 1,
}
