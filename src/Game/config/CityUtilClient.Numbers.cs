namespace VelkGame;

public static partial class CityUtilClient
{
    extension(CityUtil)
    {
        public static string GetFixedTimeAddUnits(int t) => Duration.Full(t);

        public static string GetWholeNumberTime(long t) => Duration.Short(t);

        /// <summary>The minutes that have begun.</summary>
        public static string GetMinutes(long t) => Duration.Short((t / 60 + 1) * 60);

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
    }
}
