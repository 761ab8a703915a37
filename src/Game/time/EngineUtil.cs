namespace VelkGame;

/// <summary>
/// Provides the server time and the device time. Between replies, the server time advances on a monotonic clock, so changing the
/// device's clock doesn't affect countdowns.
/// </summary>
public static class EngineUtil
{
    // Two times count as equal if they differ by at most this many seconds. The server only sends whole seconds, so times rarely
    // match exactly.
    private const double Tolerance = 1;

    private static ClockSample? _lastSample;

    /// <summary>
    /// Whether the server time may be wrong, because the device's clock was changed or the computer slept since the last reply.
    /// </summary>
    public static bool IsServerTimeUncertain
    {
        get
        {
            TimeSpan elapsedOnDevice = Now - LastSample.Device;
            TimeSpan elapsed = Clock.GetElapsedTime(LastSample.Timestamp);
            return Math.Abs((elapsedOnDevice - elapsed).TotalSeconds) > Tolerance;
        }
    }

    private static TimeProvider Clock => App.IsRunning ? App.Current.Clock : TimeProvider.System;

    private static DateTimeOffset Now => Clock.GetUtcNow();

    /// <summary>The last time received from the server, or the device time if the server hasn't sent any yet.</summary>
    private static ClockSample LastSample
    {
        get
        {
            if (_lastSample?.Clock != Clock) _lastSample = new ClockSample(Clock, Now, Now, Clock.GetTimestamp());
            return _lastSample;
        }
    }

    private static DateTimeOffset ServerNow => LastSample.Server + Clock.GetElapsedTime(LastSample.Timestamp);

    public static void SetServerTime(long svr_time)
    {
        DateTimeOffset received = DateTimeOffset.FromUnixTimeSeconds(svr_time);
        DateTimeOffset expected = ServerNow;
        bool isAsExpected = Math.Abs(svr_time - expected.ToUnixTimeSeconds()) <= Tolerance;
        // The server only sends whole seconds. If its time matches the expected one, keep the expected time, because it's more
        // precise.
        DateTimeOffset serverTime = isAsExpected ? expected : received;
        _lastSample = new ClockSample(Clock, serverTime, Now, Clock.GetTimestamp());
    }

    /// <summary>Returns the server time in Unix seconds.</summary>
    public static long GetServerTime() => ServerNow.ToUnixTimeSeconds();

    /// <summary>Returns the device time in Unix seconds.</summary>
    public static long GetSystemTime() => Now.ToUnixTimeSeconds();

    public static long GetMilliseconds() => Now.ToUnixTimeMilliseconds();

    public static long GetUnixTimeStamp(DateTime d) => new DateTimeOffset(d).ToUnixTimeSeconds();

    public static long GetUnixTimeStampMillis(DateTime d) => new DateTimeOffset(d).ToUnixTimeMilliseconds();

    /// <summary>Returns the server time at the last midnight in the device's time zone.</summary>
    public static long getTodayStartTime() => GetUnixTimeStamp(Now.LocalDateTime.Date) + GetServerTime() - GetSystemTime();

    /// <summary>Returns the server time in the device's time zone.</summary>
    public static DateTime getDateTime() => DateTimeOffset.FromUnixTimeSeconds(GetServerTime()).LocalDateTime;

    public static int getYear() => getDateTime().Year;
    public static int getMonth() => getDateTime().Month;
    public static int getDay() => getDateTime().Day;
    public static int getHour() => getDateTime().Hour;
    public static int getMinute() => getDateTime().Minute;

    /// <summary>Returns the day of the week, from 1 (Monday) to 7 (Sunday).</summary>
    public static int getWeekDay()
    {
        DayOfWeek day = getDateTime().DayOfWeek;
        return day == DayOfWeek.Sunday ? 7 : (int)day;
    }

    /// <summary>The server time and device time when a reply arrived, with a monotonic timestamp.</summary>
    private sealed record ClockSample(TimeProvider Clock, DateTimeOffset Server, DateTimeOffset Device, long Timestamp);
}
