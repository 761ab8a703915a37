using VelkGame.Engine;

namespace VelkGame;

/// <summary>The server's clock, kept as its distance from the device's, and the device's own.</summary>
public static class EngineUtil
{
    private static long _timeDiff;

    private static DateTimeOffset Now => (App.Running ? App.Current.Clock : TimeProvider.System).GetUtcNow();

    public static void SetServerTime(long svr_time) => _timeDiff = svr_time - GetSystemTime();

    /// <summary>Unix seconds on the server.</summary>
    public static long GetServerTime() => GetSystemTime() + _timeDiff;

    /// <summary>Unix seconds on this device.</summary>
    public static long GetSystemTime() => Now.ToUnixTimeSeconds();

    public static long GetMilliseconds() => Now.ToUnixTimeMilliseconds();

    /// <summary>Server time on this device's wall clock.</summary>
    public static DateTime getDateTime() => DateTimeOffset.FromUnixTimeSeconds(GetServerTime()).LocalDateTime;

    public static int getHour() => getDateTime().Hour;

    /// <summary>1 is Monday, 7 Sunday.</summary>
    public static int getWeekDay() => getDateTime().DayOfWeek is var day and not DayOfWeek.Sunday ? (int)day : 7;
}
