namespace VelkGame;

public static class TimeUtils
{
    private static readonly DateTime Start = new(1970, 1, 1, 8, 0, 0);

    /// <summary>Converts Unix time to UTC+8. All dates in the game use this time zone, regardless of the device's.</summary>
    public static DateTime GetDateTimeBySeconds(double seconds) => Start.AddSeconds(seconds);
}
