namespace VelkGame;

public static partial class CityUtilClient
{
    private const int Minute = 60;
    private const int Hour = 3600;
    private const int Day = 86400;

    extension(CityUtil)
    {
        /// <summary>A duration in the units that matter: days, hours and minutes, or hours, minutes and seconds.</summary>
        public static string GetFixedTimeAddUnits(int t)
        {
            if (t < 1) return "0s";
            string[] parts =
            [
                Part(t / Day, Texts.DayUnit), Part(t % Day / Hour, Texts.HourUnit), Part(t % Hour / Minute, Texts.MinuteUnit),
                t < Day ? Part(t % Minute, Texts.SecondUnit) : "",
            ];
            return string.Join(' ', parts.Where(part => part != ""));

            static string Part(int count, string unit) => count == 0 ? "" : count + Localized(unit);
        }

        /// <summary>A duration in its largest whole unit.</summary>
        public static string GetWholeNumberTime(long t) =>
            t >= Hour ? t / Hour + Localized(Texts.ShortHourUnit)
            : t >= Minute ? t / Minute + Localized(Texts.ShortMinuteUnit)
            : t + Localized(Texts.ShortSecondUnit);

        /// <summary>The minutes that have begun.</summary>
        public static string GetMinutes(long t) => t / Minute + 1 + Localized(Texts.MinuteUnit);

        /// <summary>A large amount, cut to at most five digits and a letter.</summary>
        public static string GetFixedResourcesNum(long n) => n switch
        {
            >= 100_000_000_000_000_000 => n / 1_000_000_000_000_000 + "P",
            >= 100_000_000_000_000 => n / 1_000_000_000_000 + "T",
            >= 100_000_000_000 => n / 1_000_000_000 + "G",
            >= 100_000_000 => n / 1_000_000 + "M",
            >= 100_000 => n / 1000 + "K",
            _ => $"{n}",
        };

        /// <summary>The text of an attribute's amount: (attribute, 1 for a rate, value).</summary>
        public static string GetFightPropertyShowModel(IntIntFloat d)
        {
            if (ConfigDataMgr.Instance.GetDevelopPropByType(d.m_Key1) is not { } attribute) return "";
            float value = MathF.Abs(d.m_Value);
            return (d.m_Key2, attribute.ValueMode) switch
            {
                (1, _) => $"{d.m_Value * 100:F2}%",
                (_, 0) => $"{(long)value}",
                (_, 1) => $"{value / 10000:F1}",
                (_, 2) => $"{value / 100:F1}%",
                (_, 3) => $"{MathF.Abs(d.m_Value - attribute.Default) / 100:F1}%",
                _ => "",
            };
        }

        private static string Localized(string key) => LocalizationManager.Instance.GetString(key);
    }
}
