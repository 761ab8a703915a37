namespace VelkGame;

public static partial class CityUtilClient
{
    private const int HeroAttribute = 1;

    /// <summary>The formats of a technology's effect: an amount, such as 120, or a rate, such as 5%.</summary>
    private const int Amount = 0, Rate = 1;

    extension(CityUtil)
    {
        /// <summary>Formats the effect of a technology's level, such as "120" or "5%".</summary>
        public static string GetEffectValueString(CityBuildingAcademyScienceLevelUpConfig? row)
        {
            if (CityUtil.GetEffectValueIntIntIntFloat(row) is not { } effect) return "";

            (int owner, int attributeId, int format) = (effect.m_Key1, effect.m_Key2, effect.m_Key3);
            if (format == Rate) return $"{MathF.Abs(effect.m_Value) * 100:G7}%";

            // Percentages don't need the attribute. If it doesn't exist, looking it up logs an error.
            PanelAttributeShowConfig? attribute = owner == HeroAttribute
                ? ConfigDataMgr.Instance.GetDevelopPropByType(attributeId)
                : ConfigDataMgr.Instance.GetCityPropByID(attributeId);
            return format == Amount && attribute != null ? FormatAmount(effect.m_Value, attribute) : "";
        }
    }

    /// <summary>Formats an amount without its sign, in the unit of the attribute that it changes.</summary>
    private static string FormatAmount(float amount, PanelAttributeShowConfig attribute)
    {
        const int number = 0, tenThousandths = 1, percentage = 2, differenceFromDefault = 3;
        float value = MathF.Abs(amount);
        return attribute.ValueMode switch
        {
            number => $"{(long)value}",
            tenThousandths => $"{value / 10000:F0}",
            percentage => $"{value / 100:F0}%",
            differenceFromDefault => $"{MathF.Abs(amount - attribute.Default) / 100:F0}%",
            _ => "",
        };
    }
}
