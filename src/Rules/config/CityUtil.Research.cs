namespace VelkGame;

// The effect of a technology's level: the first item of the row's attributes. The others are for show.
public static partial class CityUtil
{
    public static IntIntIntFloat? GetEffectValueIntIntIntFloat(CityBuildingAcademyScienceLevelUpConfig? row) =>
        GetIntIntIntFloat(row?.Attribute).FirstOrDefault();

    /// <summary>The attribute that the technology changes.</summary>
    public static int GetEffectID(CityBuildingAcademyScienceLevelUpConfig? row) => GetEffectValueIntIntIntFloat(row)?.m_Key2 ?? 0;

    public static float GetEffectValueFloat(CityBuildingAcademyScienceLevelUpConfig? row) =>
        GetEffectValueIntIntIntFloat(row)?.m_Value ?? 0;
}
