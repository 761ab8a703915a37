namespace VelkGame;

/// <summary>Client-only members of <see cref="TimeUtils"/>, with aliases for the formats in <see cref="Duration"/>.</summary>
public static class TimeUtilsClient
{
    extension(TimeUtils)
    {
        public static string GetTimeByLucky(long s) => Duration.Short(s);

        public static string getDate(long s) => Duration.Clock(s);

        public static string getTime(long s) => Duration.Clock(s, showHours: false);

        public static string getDay(long s) => Duration.Full(s);

        /// <summary>Formats a timestamp in the player's language.</summary>
        /// <param name="format">Text key of the date format, such as <see cref="Texts.DayAndTime"/>.</param>
        public static string GetDate(long s, string format) => TimeUtils.GetDateTimeBySeconds(s).ToString(Localize(format));

        /// <summary>
        /// Returns the seconds until the next daily reset, which is <paramref name="refreshTime"/> seconds after midnight. At the
        /// reset itself, this is a full day and not 0.
        /// </summary>
        public static float RefreshCountDown(long refreshTime)
        {
            TimeSpan now = TimeUtils.GetDateTimeBySeconds(EngineUtil.GetServerTime() - refreshTime).TimeOfDay;
            return (float)(TimeSpan.FromDays(1) - now).TotalSeconds;
        }
    }
}

public static class TimeUtil
{
    public static string GetLeaveTime2(long s) => Duration.Short(s);

    public static string GetHourMinute(long s) => Duration.Short(s);

    public static DateTime GetDateTimeBySeconds(double seconds) => TimeUtils.GetDateTimeBySeconds(seconds);
}
