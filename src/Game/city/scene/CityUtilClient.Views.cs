using System.Numerics;
using static VelkGame.EMBuildingType;

namespace VelkGame;

// How the city displays each type of building. Offsets are relative to the building: x to the right, y up, z away from the
// viewer.
public static partial class CityUtilClient
{
    /// <summary>Height of the camera after it has zoomed in on a building or a plot.</summary>
    public const float ObserveHeight = 225;

    private const float ObserveDistance = 250;

    extension(CityUtil)
    {
        /// <summary>Returns how high a building's title floats above it.</summary>
        public static float GetBuildingFloatHeightByType(EMBuildingType type) => type switch
        {
            MainCastle => 400,
            ResearchInstitute => 150,
            Farmland or Sawmill or Mine or Citizenhouse => 40,
            _ => 100,
        };

        public static float GetBuildingObserveHeightByType(EMBuildingType type) => ObserveHeight;

        public static float GetBuildingObserveDistanceByType(EMBuildingType type) => ObserveDistance;

        /// <summary>Returns the offset and scale of a building's smoke.</summary>
        public static List<Vector3> GetSmokeFXPosScaleByType(EMBuildingType type) => type switch
        {
            MainCastle => Effect(0, 0, 0, scale: 10),
            Market => Effect(0, 0, 0, scale: 3),
            AdvBuilding => Effect(0, 2.2f, 0, scale: 3),
            Arena or HeroTrainingCamp or ResearchInstitute => Effect(0, 0, 0, scale: 4),
            AllianceHall or Warehouse => Effect(0, 0, 0, scale: 3.5f),
            SoldierTrainingCamp => Effect(-3.76f, 0, 1, scale: 4.5f),
            Farmland or Mine or Citizenhouse => Effect(0, 0, 0, scale: 2.5f),
            _ => Effect(0, 0, 0, scale: 1),
        };

        /// <summary>Returns the offset and scale of the construction effect.</summary>
        public static List<Vector3> GetFireFXPosScaleByType(EMBuildingType type) => type switch
        {
            MainCastle => Effect(0, 0, 10, scale: 4),
            Market or AllianceHall => Effect(0, 0, 9, scale: 1.4f),
            AdvBuilding => Effect(0, 0, 6, scale: 1.2f),
            Arena => Effect(0, 0, 6, scale: 1.4f),
            HeroTrainingCamp => Effect(1, 0, 8, scale: 1.2f),
            SoldierTrainingCamp => Effect(-3, 0, 7, scale: 1.4f),
            ResearchInstitute => Effect(0.9f, 0, 5, scale: 1.2f),
            Warehouse => Effect(0, 0, 6, scale: 1.3f),
            Farmland => Effect(-1.1f, 0, 2.5f, scale: 1),
            Mine => Effect(0, 0, 2.8f, scale: 1),
            Citizenhouse => Effect(-0.5f, 0, 5, scale: 1),
            _ => Effect(0, 0, 0, scale: 1),
        };

        /// <summary>Returns the offset and scale of the effect above an idle building.</summary>
        public static List<Vector3> GetFreeFXPosScaleByType(EMBuildingType type) =>
            Effect(0, 0, type is >= MainCastle and <= ResearchInstitute ? 10 : 0, scale: 1);

        /// <summary>Returns the offset and scale of the glow around a boosted building.</summary>
        public static List<Vector3> GetIncreasingFXPosScaleByType(EMBuildingType type) => type switch
        {
            Mine => Effect(0.5f, 0, -2, scale: 8),
            Farmland => Effect(-1.4f, 0, -2, scale: 8),
            _ => Effect(0, 0, 0, scale: 1),
        };

        /// <summary>Returns the effect that only this type of building has; empty if there's none.</summary>
        public static string GetSpecialFXNameByType(EMBuildingType type) => type switch
        {
            MainCastle => "fx_building_build1",
            AdvBuilding => "fx_building_build4",
            Arena => "fx_building_build5",
            ResearchInstitute => "fx_building_build9",
            _ => "",
        };

        public static string GetBuildingMaterialNameByType(EMBuildingType type) =>
            Enum.IsDefined(type) && type > 0 ? $"{type}" : "";

        /// <summary>Returns the glow behind a chest on the VIP screen, depending on the chest's picture.</summary>
        public static string GetVIPChestEffectNameByIcon(string icon) => icon switch
        {
            "Box1_Open" or "Box4_Open" => "fx_UI_BoxGlow01",
            "Box5_Open" => "fx_UI_BoxGlow03",
            "Box2_Open" => "fx_UI_BoxGlow04",
            "Box3_Open" or "Box6_Open" => "fx_UI_BoxGlow05",
            _ => "",
        };

        private static List<Vector3> Effect(float x, float y, float z, float scale) => [new(x, y, z), new(scale)];
    }
}
