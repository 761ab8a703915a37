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

    /// <summary>Days, hours and minutes with the units of the language; parts that are zero are left out.</summary>
    public static string getDay(long s)
    {
        return Part(s / Day, "PrefabText774") + Part(s % Day / Hour, "PrefabText775") + Part(s % Hour / Minute, "PrefabText776");

        static string Part(long count, string unit) =>
            count == 0 ? "" : $"{count:00}{LocalizationManager.Instance.GetString(unit)}";
    }

    /// <summary>The wall clock of UTC+8, which all dates of the server are shown on, whatever the device's zone.</summary>
    public static DateTime GetDateTimeBySeconds(double seconds) => Start.AddSeconds(seconds);

    /// <summary>
    /// Seconds until the daily reset, which is <paramref name="refreshTime"/> seconds after midnight. At the reset itself
    /// it is a whole day, never 0; callers recognise the reset by that.
    /// </summary>
    public static float RefreshCountDown(long refreshTime)
    {
        TimeSpan now = GetDateTimeBySeconds(EngineUtil.GetServerTime() - refreshTime).TimeOfDay;
        return (float)(TimeSpan.FromDays(1) - now).TotalSeconds;
    }
}

public static class TimeUtil
{
    private const int Day = 86400;

    public static string GetLeaveTime2(long s) => s >= Day ? $"{s / Day}d{s % Day / 3600}h" : GetHourMinute(s);

    public static string GetHourMinute(long s) => $"{s / 3600}h{s % 3600 / 60}m";

    public static DateTime GetDateTimeBySeconds(double seconds) => TimeUtils.GetDateTimeBySeconds(seconds);
}
