namespace VelkGame;

// Effects of technologies. A technology can have several attributes, but only the first has an effect. The others are just
// displayed.
public static partial class CityUtil
{
    public static IntIntIntFloat? GetEffectValueIntIntIntFloat(CityBuildingAcademyScienceLevelUpConfig? row) =>
        GetIntIntIntFloat(row?.Attribute).FirstOrDefault();

    /// <summary>Returns the ID of the attribute that a technology improves.</summary>
    public static int GetEffectID(CityBuildingAcademyScienceLevelUpConfig? row) => GetEffectValueIntIntIntFloat(row)?.m_Key2 ?? 0;

    public static float GetEffectValueFloat(CityBuildingAcademyScienceLevelUpConfig? row) =>
        GetEffectValueIntIntIntFloat(row)?.m_Value ?? 0;
}
