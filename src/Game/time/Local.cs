namespace VelkGame;

/// <summary>Stores the server's time zone, as an offset from UTC in seconds.</summary>
public static class Local
{
    private static long _serverTimeZone;

    public static void SetServerTimeZone(long svr_time_zone) => _serverTimeZone = svr_time_zone;

    public static long GetServerTimeZone() => _serverTimeZone;
}
