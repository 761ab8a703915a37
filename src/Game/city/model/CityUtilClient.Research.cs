namespace VelkGame;

public static partial class CityUtilClient
{
    private const int HeroAttribute = 1;

    extension(CityUtil)
    {
        public static string GetEffectValueString(CityBuildingAcademyScienceLevelUpConfig? row)
        {
            if (CityUtil.GetEffectValueIntIntIntFloat(row) is not { } effect) return "";
            float value = MathF.Abs(effect.m_Value);
            if (effect.m_Key3 == 1) return $"{value * 100:G7}%";
            PanelAttributeShowConfig? attribute = effect.m_Key1 == HeroAttribute
                ? ConfigDataMgr.Instance.GetDevelopPropByType(effect.m_Key2)
                : ConfigDataMgr.Instance.GetCityPropByID(effect.m_Key2);
            return (effect.m_Key3, attribute?.ValueMode) switch
            {
                (0, 0) => $"{(long)value}",
                (0, 1) => $"{value / 10000:F0}",
                (0, 2) => $"{value / 100:F0}%",
                (0, 3) => $"{MathF.Abs(effect.m_Value - attribute!.Default) / 100:F0}%",
                _ => "",
            };
        }
    }
}
