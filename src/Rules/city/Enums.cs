/*
 * Gives names to the numbers that stand for kinds of buildings, areas, resources and research in
 * the city, and for the states they pass through. CityRules and CityBonuses compare these values
 * with numbers from the config tables by casting, so a member's number has to keep matching the
 * tables. A cast doesn't check that the number has a name, so code that switches on a value needs
 * a default case.
 */
namespace VelkGame;

public enum EMBuildingType
{
    None = 0,
    MainCastle = 1,
    WorkShop = 2,
    Market = 3,
    AdvBuilding = 4,
    Arena = 5,
    AllianceHall = 6,
    HeroTrainingCamp = 7,
    SoldierTrainingCamp = 8,
    ResearchInstitute = 9,
    Warehouse = 10,
    /// <summary>
    /// CityRules.IsResourceBuilding tests the range from here to Citizenhouse, 11 to 14, so a
    /// resource building numbered 15 would fall outside it.
    /// </summary>
    Farmland = 11,
    Sawmill = 12,
    Mine = 13,
    Citizenhouse = 14,
}

/// <summary>
/// The default value 0 is InPreBuild, not Normal, so a finished building has to be given its state
/// explicitly.
/// </summary>
public enum EMBuildingBuildState
{
    InPreBuild = 0,
    InBuilding = 1,
    InPreUpgrade = 2,
    InUpgrading = 3,
    InPreRemove = 4,
    InRemoving = 5,
    Normal = 6,
}

public enum EMBuildingLockState
{
    Locked = 0,
    NeedUnlock = 1,
    Unlocked = 2,
    NotOpen = 3,
}

public enum EMBuildingProduceState
{
    InProducing = 0,
    InStopProducing = 1,
    Other = 2,
}

public enum EMFunctionBtnType
{
    None = 0,
    Info = 1,
    Upgrade = 2,
    BuildSpeedupByCoin = 3,
    BuildSpeedupByItem = 4,
    UpgradeSpeedupByCoin = 5,
    UpgradeSpeedupByItem = 6,
    RemoveSpeedupByCoin = 7,
    RemoveSpeedupByItem = 8,
    Increase = 9,
    WorkShopTrain = 10,
    WorkShopSpeedupByCoin = 11,
    WorkShopSpeedupByItem = 12,
    HeroCampTrain = 13,
    HeroCampSpeedupByCoin = 14,
    HeroCampSpeedupByItem = 15,
    SoldierCampTrain = 16,
    SoldierCampSpeedupByCoin = 17,
    SoldierCampSpeedupByItem = 18,
    Research = 19,
    ResearchSpeedupByCoin = 20,
    ResearchSpeedupByItem = 21,
    MarketExchange = 22,
    WatchAdv = 23,
    InIncreaseing = 24,
    UpgradeFullLevel = 25,
    InAdvColdDown = 26,
    AllianceHall = 27,
    Arena = 28,
}

public enum EMAreaType
{
    BasicBuildingArea = 0,
    ResourcesBuildingArea = 1,
}

public enum EMAreaState
{
    Locked = 0,
    Empty = 1,
    Constructed = 2,
}

public enum EMCityCameraState
{
    Farthest = 0,
    Near = 1,
}

public enum EMPropSpeedupType
{
    Building = 1,
    Upgrading = 2,
    Removing = 3,
    HeroTraining = 4,
    SoldierTraining = 5,
    Producing = 6,
    Researching = 7,
}

public enum EMConstructionQueueState
{
    HasEmpty = 0,
    NoEmptyHasLocked = 1,
    NoEmptyNoLocked = 2,
}

public enum EMTrainingState
{
    InTraining = 0,
    Other = 1,
}

/// <summary>
/// CityBonuses.GetEffect skips technologies whose Type isn't 2, so Military ones add nothing to its
/// bonuses. No member has the default value 0.
/// </summary>
public enum EMResearchType
{
    Military = 1,
    Development = 2,
}

public enum EMResourcesType
{
    None = 0,
    Diamond = 1,
    Coin = 2,
    PVEStrength = 3,
    PVPStrength = 4,
    Foodstuff = 5,
    Wood = 6,
    Mineral = 7,
    Population = 8,
    Exp = 9,
    VIPExp = 10,
    SkillPoint = 11,
    RinsePoint = 12,
    AllianceCoin = 13,
    ArenaCoin = 14,
}

public enum EMAdvColdDownState
{
    CanWatch = 0,
    InColdDown = 1,
}

public enum EMRequirementType
{
    Resources = 0,
    BuildingLevel = 1,
    TechLevel = 2,
    QueueUsing = 3,
}
