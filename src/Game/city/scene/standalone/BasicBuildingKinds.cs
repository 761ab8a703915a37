/*
 * Gives eight building types a class of their own, and chooses the class from the type in the
 * building's data. The classes only pass their arguments on, so their behavior comes entirely from
 * BasicBuildingItem, and only their runtime type tells them apart.
 */
namespace VelkGame;

public sealed class MainCastleItem(BuildingData building, AreaItem area) : BasicBuildingItem(building, area);
public sealed class WorkShopItem(BuildingData building, AreaItem area) : BasicBuildingItem(building, area);
public sealed class MarketItem(BuildingData building, AreaItem area) : BasicBuildingItem(building, area);
public sealed class AdvBuildingItem(BuildingData building, AreaItem area) : BasicBuildingItem(building, area);
public sealed class HeroTrainingCampItem(BuildingData building, AreaItem area) : BasicBuildingItem(building, area);
public sealed class SoldierTrainingCampItem(BuildingData building, AreaItem area) : BasicBuildingItem(building, area);
public sealed class ResearchInstituteItem(BuildingData building, AreaItem area) : BasicBuildingItem(building, area);
public sealed class WarehouseItem(BuildingData building, AreaItem area) : BasicBuildingItem(building, area);

/// <summary>
/// The caller gets a new item from each call, as nothing is kept here. A type without an arm yields
/// a plain BasicBuildingItem, so the switch doesn't throw for unlisted types. A new class needs its
/// own arm, or its buildings silently become plain ones.
/// </summary>
public static class CityCacheUtil
{
    /// <summary>Creates a building of the right class on a plot, for scenes that control their buildings themselves.</summary>
    public static BasicBuildingItem GetBasicBuildingByType(BuildingData building, AreaItem area) => building.m_BuildingType switch
    {
        EMBuildingType.MainCastle => new MainCastleItem(building, area),
        EMBuildingType.WorkShop => new WorkShopItem(building, area),
        EMBuildingType.Market => new MarketItem(building, area),
        EMBuildingType.AdvBuilding => new AdvBuildingItem(building, area),
        EMBuildingType.HeroTrainingCamp => new HeroTrainingCampItem(building, area),
        EMBuildingType.SoldierTrainingCamp => new SoldierTrainingCampItem(building, area),
        EMBuildingType.ResearchInstitute => new ResearchInstituteItem(building, area),
        EMBuildingType.Warehouse => new WarehouseItem(building, area),
        _ => new BasicBuildingItem(building, area),
    };
}
