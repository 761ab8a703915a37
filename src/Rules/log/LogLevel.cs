/*
 * Numbers types and levels differently: Warning is type 2 but level 3.
 */
namespace VelkGame;

public enum LogType
{
    Error = 0,
    Assert = 1,
    Warning = 2,
    Log = 3,
    Exception = 4,
}

public enum LogLevel
{
    Exception = 0,
    Error = 1,
    Assert = 2,
    Warning = 3,
    Log = 4,
    Combat = 5,
}
