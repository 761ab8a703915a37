namespace VelkGame;

/// <summary>Writes seconds as screens show them, with the units of the player's language.</summary>
public static class Duration
{
    private const int Minute = 60;
    private const int Hour = 3600;
    private const int Day = 86400;

    /// <summary>As on a clock, "01:05:09"; the hours run on past a day.</summary>
    public static string Clock(long s, bool hours = true) =>
        (hours ? $"{s / Hour:00}:" : "") + $"{s % Hour / Minute:00}:{s % Minute:00}";

    /// <summary>All units, "11h 56m 24s"; a day and more without the seconds.</summary>
    public static string Full(long s) => Units(s, 3);

    /// <summary>The largest unit, with the one below it if that counts: "2d 5h".</summary>
    public static string Short(long s) => Units(s, 2);

    private static string Units(long s, int most)
    {
        if (s < 1) return Part(0, Texts.SecondUnit);
        (long Count, string Unit)[] units =
        [
            (s / Day, Texts.DayUnit), (s % Day / Hour, Texts.HourUnit),
            (s % Hour / Minute, Texts.MinuteUnit), (s % Minute, Texts.SecondUnit),
        ];
        return string.Join(' ', units.SkipWhile(unit => unit.Count == 0).Take(most)
            .Where(unit => unit.Count > 0).Select(unit => Part(unit.Count, unit.Unit)));

        static string Part(long count, string unit) => count + Words.Of(unit);
    }
}
