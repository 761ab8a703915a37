namespace VelkGame;

public static partial class CityUtilClient
{
    extension(CityUtil)
    {
        public static string GetFixedTimeAddUnits(int t) => Duration.Full(t);

        public static string GetWholeNumberTime(long t) => Duration.Short(t);

        /// <summary>
        /// Formats a duration without seconds. It's always rounded up to the next minute, so 60 seconds become two minutes.
        /// </summary>
        public static string GetMinutes(long t) => Duration.Short((t / 60 + 1) * 60);

        /// <summary>Shortens a large amount to at most five digits and a unit, such as "99999K".</summary>
        public static string GetFixedResourcesNum(long n) => n switch
        {
            >= 100_000_000_000_000_000 => n / 1_000_000_000_000_000 + "P",
            >= 100_000_000_000_000 => n / 1_000_000_000_000 + "T",
            >= 100_000_000_000 => n / 1_000_000_000 + "G",
            >= 100_000_000 => n / 1_000_000 + "M",
            >= 100_000 => n / 1000 + "K",
            _ => $"{n}",
        };

        /// <summary>Formats an attribute's value for display.</summary>
        /// <param name="d">
        /// The attribute's ID, the number format and the value. Format 1 is a percentage. With format 0, the attribute determines
        /// the unit.
        /// </param>
        public static string GetFightPropertyShowModel(IntIntFloat d)
        {
            // A possible value of the number format.
            const int percentage = 1;
            // The possible units of an attribute.
            const int wholeNumber = 0, tenThousandths = 1, hundredthsOfPercent = 2, percentAboveDefault = 3;
            (int attributeId, int format, float amount) = (d.m_Key1, d.m_Key2, d.m_Value);
            PanelAttributeShowConfig? attribute = ConfigDataMgr.Instance.GetDevelopPropByType(attributeId);
            if (attribute == null) return "";
            if (format == percentage) return $"{amount * 100:F2}%";

            float value = MathF.Abs(amount);
            return attribute.ValueMode switch
            {
                wholeNumber => $"{(long)value}",
                tenThousandths => $"{value / 10000:F1}",
                hundredthsOfPercent => $"{value / 100:F1}%",
                percentAboveDefault => $"{MathF.Abs(amount - attribute.Default) / 100:F1}%",
                _ => "",
            };
        }
    }
}
