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

    public static long GetUnixTimeStamp(DateTime d) => new DateTimeOffset(d).ToUnixTimeSeconds();

    public static long GetUnixTimeStampMillis(DateTime d) => new DateTimeOffset(d).ToUnixTimeMilliseconds();

    /// <summary>The last midnight of this device, on the server's clock.</summary>
    public static long getTodayStartTime() => GetUnixTimeStamp(Now.LocalDateTime.Date) + _timeDiff;

    /// <summary>Server time on this device's wall clock.</summary>
    public static DateTime getDateTime() => DateTimeOffset.FromUnixTimeSeconds(GetServerTime()).LocalDateTime;

    public static int getYear() => getDateTime().Year;
    public static int getMonth() => getDateTime().Month;
    public static int getDay() => getDateTime().Day;
    public static int getHour() => getDateTime().Hour;
    public static int getMinute() => getDateTime().Minute;

    /// <summary>1 is Monday, 7 Sunday.</summary>
    public static int getWeekDay() => getDateTime().DayOfWeek is var day and not DayOfWeek.Sunday ? (int)day : 7;
}
