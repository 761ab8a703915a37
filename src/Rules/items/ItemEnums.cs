/*
 * Numbers kinds of items in two unrelated ways, so convert between these enums by name, not by a
 * cast: hero experience is 10203 in one and 1 in the other.
 */
namespace VelkGame;

/// <summary>
/// HeroExpProp and HeroFragment share their numbers with ItemType.HeroExpItem and
/// ItemType.HeroPart.
/// </summary>
public enum EMPropType
{
    Others = 0,
    HeroExpProp = 10203,
    PlayerExpProp = 10204,
    PlayerStrengthProp = 10205,
    CommonSpeedupProp = 10206,
    ConstructionSpeedupProp = 10207,
    HeroTrainSpeedupProp = 10208,
    SoldierTrainSpeedupProp = 10209,
    WorkshopSpeedupProp = 10210,
    ResearchSpeedupProp = 10211,
    HeroFragment = 10301,
}

public enum EMPanelPropItemType
{
    None = 0,
    HeroExpItem = 1,
    DraugExpItem = 2,
    PlayerExpItem = 3,
    BuildingSpeedUpItem = 4,
    HeroTrainSpeedUpItem = 5,
    SoldierTrainSpeedUpItem = 6,
    WorkShopSpeedUpItem = 7,
    ResearchSpeedUpItem = 8,
    AllianceTaskSpeedUpItem = 9,
    HeroFragment = 10,
}
