namespace VelkGame;

/// <summary>The server's time zone: its distance from UTC in seconds, as every reply carries it.</summary>
public static class Local
{
    private static long _serverTimeZone;

    public static void SetServerTimeZone(long svr_time_zone) => _serverTimeZone = svr_time_zone;

    public static long GetServerTimeZone() => _serverTimeZone;
}
