namespace VelkGame;

/// <summary>
/// The server's clock, and the device's own. The server's runs on from its last word, so setting the device's clock neither
/// ends nor stretches a countdown.
/// </summary>
public static class EngineUtil
{
    // The server counts whole seconds, which turn at another moment than this side's.
    private const double Tolerance = 1;

    private static Word? _lastWord;

    /// <summary>
    /// The device's clock was set since the server's last word, or the computer slept: how late it is only the server knows.
    /// </summary>
    public static bool IsServerTimeDoubtful =>
        Math.Abs((Now - LastWord.Device - Clock.GetElapsedTime(LastWord.Timestamp)).TotalSeconds) > Tolerance;

    private static TimeProvider Clock => App.Running ? App.Current.Clock : TimeProvider.System;

    private static DateTimeOffset Now => Clock.GetUtcNow();

    /// <summary>Before the server has said anything, its time is the device's.</summary>
    private static Word LastWord =>
        _lastWord?.Clock == Clock ? _lastWord : _lastWord = new Word(Clock, Now, Now, Clock.GetTimestamp());

    private static DateTimeOffset ServerNow => LastWord.Server + Clock.GetElapsedTime(LastWord.Timestamp);

    public static void SetServerTime(long svr_time)
    {
        DateTimeOffset told = DateTimeOffset.FromUnixTimeSeconds(svr_time), counted = ServerNow;
        bool agrees = Math.Abs(svr_time - counted.ToUnixTimeSeconds()) <= Tolerance;
        _lastWord = new Word(Clock, agrees ? counted : told, Now, Clock.GetTimestamp());
    }

    /// <summary>Unix seconds on the server.</summary>
    public static long GetServerTime() => ServerNow.ToUnixTimeSeconds();

    /// <summary>Unix seconds on this device.</summary>
    public static long GetSystemTime() => Now.ToUnixTimeSeconds();

    public static long GetMilliseconds() => Now.ToUnixTimeMilliseconds();

    public static long GetUnixTimeStamp(DateTime d) => new DateTimeOffset(d).ToUnixTimeSeconds();

    public static long GetUnixTimeStampMillis(DateTime d) => new DateTimeOffset(d).ToUnixTimeMilliseconds();

    /// <summary>The last midnight of this device, on the server's clock.</summary>
    public static long getTodayStartTime() => GetUnixTimeStamp(Now.LocalDateTime.Date) + GetServerTime() - GetSystemTime();

    /// <summary>Server time on this device's wall clock.</summary>
    public static DateTime getDateTime() => DateTimeOffset.FromUnixTimeSeconds(GetServerTime()).LocalDateTime;

    public static int getYear() => getDateTime().Year;
    public static int getMonth() => getDateTime().Month;
    public static int getDay() => getDateTime().Day;
    public static int getHour() => getDateTime().Hour;
    public static int getMinute() => getDateTime().Minute;

    /// <summary>1 is Monday, 7 Sunday.</summary>
    public static int getWeekDay() => getDateTime().DayOfWeek is var day and not DayOfWeek.Sunday ? (int)day : 7;

    /// <summary>What both clocks showed when the server last told the time, and the moment on one that nobody can set.</summary>
    private sealed record Word(TimeProvider Clock, DateTimeOffset Server, DateTimeOffset Device, long Timestamp);
}
