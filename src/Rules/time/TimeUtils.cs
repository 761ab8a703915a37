namespace VelkGame;

public static class TimeUtils
{
    private static readonly DateTime Start = new(1970, 1, 1, 8, 0, 0);

    /// <summary>The wall clock of UTC+8, which all dates of the server are shown on, whatever the device's zone.</summary>
    public static DateTime GetDateTimeBySeconds(double seconds) => Start.AddSeconds(seconds);
}
