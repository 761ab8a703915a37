namespace VelkGame;

/// <summary>The client's half of <see cref="TimeUtils"/>.</summary>
public static class TimeUtilsClient
{
    private const int Minute = 60;
    private const int Hour = 3600;
    private const int Day = 86400;

    extension(TimeUtils)
    {
        /// <summary>Days, hours and minutes with the units of the language; parts that are zero are left out.</summary>
        public static string getDay(long s)
        {
            string[] parts =
                [Part(s / Day, Texts.DayUnit), Part(s % Day / Hour, Texts.HourUnit), Part(s % Hour / Minute, Texts.MinuteUnit)];
            return string.Join(' ', parts.Where(part => part != ""));

            static string Part(long count, string unit) =>
                count == 0 ? "" : $"{count:00}{LocalizationManager.Instance.GetString(unit)}";
        }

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
