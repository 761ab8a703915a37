namespace VelkGame;

public static partial class CityUtilClient
{
    private const int HeroAttribute = 1;

    /// <summary>Whether the effect of a technology is an amount or a rate.</summary>
    private const int Amount = 0, Rate = 1;

    extension(CityUtil)
    {
        public static string GetEffectValueString(CityBuildingAcademyScienceLevelUpConfig? row)
        {
            if (CityUtil.GetEffectValueIntIntIntFloat(row) is not { } effect) return "";

            float value = MathF.Abs(effect.m_Value);
            if (effect.m_Key3 == Rate) return $"{value * 100:G7}%";
            if (effect.m_Key3 != Amount) return "";

            PanelAttributeShowConfig? attribute = effect.m_Key1 == HeroAttribute
                ? ConfigDataMgr.Instance.GetDevelopPropByType(effect.m_Key2)
                : ConfigDataMgr.Instance.GetCityPropByID(effect.m_Key2);
            return attribute?.ValueMode switch
            {
                0 => $"{(long)value}",
                1 => $"{value / 10000:F0}",
                2 => $"{value / 100:F0}%",
                3 => $"{MathF.Abs(effect.m_Value - attribute.Default) / 100:F0}%",
                _ => "",
            };
        }
    }
}
