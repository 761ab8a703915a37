namespace VelkGame;

/// <summary>The client's half of <see cref="TimeUtils"/>; the forms of <see cref="Duration"/> have other names here.</summary>
public static class TimeUtilsClient
{
    extension(TimeUtils)
    {
        public static string GetTimeByLucky(long s) => Duration.Short(s);

        public static string getDate(long s) => Duration.Clock(s);

        public static string getTime(long s) => Duration.Clock(s, hours: false);

        public static string getDay(long s) => Duration.Full(s);

        /// <summary>A moment as the language writes it.</summary>
        /// <param name="form">The text with its parts, such as <see cref="Texts.DayAndTime"/>.</param>
        public static string GetDate(long s, string form) => TimeUtils.GetDateTimeBySeconds(s).ToString(Words.Of(form));

        /// <summary>
        /// Seconds until the daily reset, which is <paramref name="refreshTime"/> seconds after midnight. At the reset itself
        /// it is a whole day, never 0; callers recognise the reset by that.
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
