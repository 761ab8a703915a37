namespace VelkGame;

/// <summary>Formats durations for display, with units in the player's language.</summary>
public static class Duration
{
    private const int Minute = 60;
    private const int Hour = 3600;
    private const int Day = 86400;

    /// <summary>Formats a duration as "01:05:09". The hours can exceed 24.</summary>
    public static string Clock(long seconds, bool showHours = true)
    {
        string minutesAndSeconds = $"{seconds % Hour / Minute:00}:{seconds % Minute:00}";
        return showHours ? $"{seconds / Hour:00}:{minutesAndSeconds}" : minutesAndSeconds;
    }

    /// <summary>Formats a duration with up to three units, such as "11h 56m 24s" or "2d 5h 10m".</summary>
    public static string Full(long seconds) => Format(seconds, 3);

    /// <summary>Formats a duration with up to two units, such as "2d 5h".</summary>
    public static string Short(long seconds) => Format(seconds, 2);

    private static string Format(long seconds, int maxUnits)
    {
        if (seconds < 1) return FormatUnit(0, Texts.SecondUnit);

        (long Count, string Unit)[] units =
        [
            (seconds / Day, Texts.DayUnit),
            (seconds % Day / Hour, Texts.HourUnit),
            (seconds % Hour / Minute, Texts.MinuteUnit),
            (seconds % Minute, Texts.SecondUnit),
        ];
        // Units without a value count toward the limit, too. With two units, a day and five minutes are just "1d".
        IEnumerable<string> parts = units
            .SkipWhile(unit => unit.Count == 0)
            .Take(maxUnits)
            .Where(unit => unit.Count > 0)
            .Select(unit => FormatUnit(unit.Count, unit.Unit));
        return string.Join(' ', parts);

        static string FormatUnit(long count, string unit) => count + Localize(unit);
    }
}
