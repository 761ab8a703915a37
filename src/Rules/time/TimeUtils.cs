namespace VelkGame;

/// <summary>Turns seconds into the short texts and the dates that screens show.</summary>
public static class TimeUtils
{
    private const int Minute = 60;
    private const int Hour = 3600;
    private const int Day = 86400;

    private static readonly DateTime Start = new(1970, 1, 1, 8, 0, 0);

    /// <summary>Two units in plain letters, the largest first.</summary>
    public static string GetTimeByLucky(long s) =>
        s >= Day ? $"{s / Day}d {s % Day / Hour}h"
        : s >= Hour ? $"{s / Hour}h {s % Hour / Minute}m"
        : $"{s / Minute}m {s % Minute}s";

    /// <summary>Hours, minutes and seconds as on a clock; the hours run on past a day.</summary>
    public static string getDate(long s) => $"{s / Hour:00}:{s % Hour / Minute:00}:{s % Minute:00}";

    /// <summary>Minutes and seconds as on a clock, without the hours.</summary>
    public static string getTime(long s) => $"{s % Hour / Minute:00}:{s % Minute:00}";

    /// <summary>The wall clock of UTC+8, which all dates of the server are shown on, whatever the device's zone.</summary>
    public static DateTime GetDateTimeBySeconds(double seconds) => Start.AddSeconds(seconds);
}

public static class TimeUtil
{
    private const int Day = 86400;

    public static string GetLeaveTime2(long s) => s >= Day ? $"{s / Day}d {s % Day / 3600}h" : GetHourMinute(s);

    public static string GetHourMinute(long s) => $"{s / 3600}h {s % 3600 / 60}m";

    public static DateTime GetDateTimeBySeconds(double seconds) => TimeUtils.GetDateTimeBySeconds(seconds);
}
