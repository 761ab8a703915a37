using static VelkGame.EMBuildingType;

namespace VelkGame.Content;

/// <summary>The city's plots, buildings and builders.</summary>
static class CityTables
{
    public const int MaxLevel = 20;

    /// <summary>A castle level that can't be reached. Buildings with this level stay locked forever.</summary>
    private const int NeverUnlocked = MaxLevel + 1;

    /// <summary>
    /// All building types, with the castle level that unlocks them and the order in which upgrades are suggested.
    /// </summary>
    private static readonly (EMBuildingType Type, string Picture, int UnlockLevel, int Priority)[] BuildingTypes =
    [
        (MainCastle, "castle", 1, 1),
        (WorkShop, "workshop", NeverUnlocked, 99),
        (Market, "market", 4, 9),
        (AdvBuilding, "skald-stage", 3, 98),
        (Arena, "arena", 5, 10),
        (AllianceHall, "alliance-hall", 6, 11),
        (HeroTrainingCamp, "hero-camp", 2, 4),
        (SoldierTrainingCamp, "soldier-camp", 1, 3),
        (ResearchInstitute, "academy", 3, 5),
        (Warehouse, "warehouse", 1, 2),
        (Farmland, "farmland", 1, 6),
        (Mine, "mine", 1, 7),
        (Citizenhouse, "citizen-house", 1, 8),
    ];

    /// <summary>
    /// Plots for resource buildings, in groups. A shadow covers each group until the castle has the required level.
    /// </summary>
    private static readonly (string Shadow, string[] Places, int UnlockLevel)[] ResourcePlots =
    [
        ("mill-brook", ["brook-1", "brook-2"], 1),
        ("barley-fields", ["barley-1", "barley-2", "barley-3"], 2),
        ("silver-ridge", ["ridge-1", "ridge-2", "ridge-3"], 4),
        ("salt-shore", ["shore-1", "shore-2"], 7),
        ("gull-isles", ["isle-1", "isle-2"], 10),
    ];

    public static void Write(TableSet tables)
    {
        WriteBuildings(tables);
        WriteResourcePlots(tables);
        WriteBuilders(tables);
        CityLevelTables.Write(tables, BuildingTypes.Select(building => (building.Type, building.Picture)));
        CityCampTables.Write(tables);
        CityTechnologyTables.Write(tables);
    }

    /// <summary>Writes the building types, and the plots of buildings that can only be built in one place.</summary>
    private static void WriteBuildings(TableSet tables)
    {
        foreach ((EMBuildingType type, string picture, int unlockLevel, int priority) in BuildingTypes)
        {
            tables.Add(
                new CityBuildingBuildConfig
                {
                    BuildID = (int)type,
                    InitialLv = 1,
                    TopLv = MaxLevel,
                    Name = $"Building{(int)type:00}Name",
                    Describe = $"Building{(int)type:00}Describe",
                    Resource = picture,
                    UnlockLv = unlockLevel,
                    BuildPriority = priority,
                },
                (int)type);
            if (!CityRules.IsResourceBuilding(type)) AddPlot(tables, (int)type, picture, type);
        }
    }

    private static void WriteResourcePlots(TableSet tables)
    {
        int id = 101;
        foreach ((string shadow, string[] places, int unlockLevel) in ResourcePlots)
        {
            foreach (string place in places)
            {
                AddPlot(tables, id, place, None, shadow, unlockLevel);
                id++;
            }
        }
    }

    /// <summary>
    /// Writes the three builders. One is permanent, one can be hired for three days, and one comes with a VIP level.
    /// </summary>
    private static void WriteBuilders(TableSet tables)
    {
        const int hiredBuilder = 3, day = 86400;
        string price = Cell.Pair((int)EMResourcesType.Diamond, 150);
        tables.Add(new CityBuildingQueueConfig { Sort = 1, Type = CityRules.PermanentBuilder }, 1);
        tables.Add(new CityBuildingQueueConfig { Sort = 2, Type = hiredBuilder, UnlockCost = price, UnlockTime = 3 * day }, 2);
        tables.Add(new CityBuildingQueueConfig { Sort = 3, Type = CityRules.VipBuilder }, 3);
    }

    /// <param name="building">The only building that fits on the plot, or None for any resource building.</param>
    private static void AddPlot(
        TableSet tables, int id, string place, EMBuildingType building, string shadow = "", int unlockLevel = 1)
    {
        bool isForResources = building == None;
        tables.Add(
            new CityBuildingBaseConfig
            {
                BaseID = id,
                BaseType = (int)(isForResources ? EMAreaType.ResourcesBuildingArea : EMAreaType.BasicBuildingArea),
                Node = place,
                DefaultBuild = (int)building,
                AllowBuildType = isForResources
                    ? Cell.Numbers((int)Farmland, (int)Mine, (int)Citizenhouse)
                    : $"{(int)building}",
                UnlockLv = unlockLevel,
                Shadow = shadow,
            },
            id);
    }
}
