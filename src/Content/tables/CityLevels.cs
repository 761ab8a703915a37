using static VelkGame.EMBuildingType;

namespace VelkGame.Content;

/// <summary>
/// Cost and effect of each building level. All buildings follow the same curve, but with different factors. With two builders,
/// the income at one level pays for the next level.
/// </summary>
static class CityLevelTables
{
    /// <summary>Factors for the construction time of each building, and for its cost in food and ore.</summary>
    private static readonly Dictionary<EMBuildingType, (double Time, double Food, double Ore)> Factors = new()
    {
        [MainCastle] = (1, 1.5, 1.5),
        [WorkShop] = (.3, .4, .4),
        [Market] = (.35, .6, .4),
        [AdvBuilding] = (.3, .5, .3),
        [Arena] = (.4, .4, .6),
        [AllianceHall] = (.4, .5, .5),
        [HeroTrainingCamp] = (.5, .8, .7),
        [SoldierTrainingCamp] = (.5, .8, .7),
        [ResearchInstitute] = (.6, .8, 1),
        [Warehouse] = (.4, .8, .8),
        [Farmland] = (.25, .2, .5),
        [Mine] = (.25, .5, .2),
        [Citizenhouse] = (.25, .35, .35),
    };

    public static void Write(TableSet tables, IEnumerable<(EMBuildingType Type, string Picture)> buildingTypes)
    {
        foreach ((EMBuildingType type, string picture) in buildingTypes)
        {
            for (int level = 1; level <= CityTables.MaxLevel; level++)
                tables.Add(CreateRow(type, picture, level), (int)type, level);
        }
    }

    public static string FormatPrice(double food, double ore) => Cell.List(
        Cell.Pair((int)EMResourcesType.Foodstuff, Cell.Round(food)), Cell.Pair((int)EMResourcesType.Mineral, Cell.Round(ore)));

    /// <summary>Returns the price for finishing a job instantly, in diamonds: 20 for an hour, and about 250 for a day.</summary>
    public static int GetFinishPrice(int seconds) => (int)Math.Ceiling(20 * Math.Pow(seconds / 3600.0, .8));

    private static CityBuildingLevelUpConfig CreateRow(EMBuildingType type, string picture, int level)
    {
        (double timeFactor, double foodFactor, double oreFactor) = Factors[type];
        // Without the factors, level 2 costs 200 and takes 45 seconds. Level 10 costs 250,000 and takes eleven hours.
        double price = 60 * level + 2.5 * Math.Pow(level, 5);
        int seconds = Math.Max(10, Cell.Round(timeFactor * 45 * Math.Pow(level - 1, 3.1)));

        const int boostSeconds = 4 * 3600;
        bool canBoostOutput = type is Farmland or Mine;
        return new CityBuildingLevelUpConfig
        {
            BuildID = (int)type,
            BuildLv = level,
            Efficacy = GetEffect(type, level),
            UpConsume = FormatPrice(foodFactor * price, oreFactor * price),
            UpCondition = GetPrerequisites(type, level),
            UpTime = seconds,
            PayFinish = GetFinishPrice(seconds),
            DismantleTime = Math.Max(10, seconds / 2),
            PayDismantle = GetFinishPrice(seconds / 2),
            DoubleEffect = canBoostOutput ? Cell.Pair(boostSeconds, CityRules.BoostUnit) : "",
            DoubleConsume = canBoostOutput ? Cell.Pair((int)EMResourcesType.Diamond, 5 + level) : "",
            Facade = $"{picture}-{level}",
        };
    }

    /// <summary>
    /// Returns the buildings that are required for a level. The castle requires the warehouse, and at higher levels also the
    /// soldiers' camp or the academy, in turns. For example, level 10 of the castle requires level 9 of the warehouse and level 8
    /// of the soldiers' camp. All other buildings require the castle.
    /// </summary>
    private static string GetPrerequisites(EMBuildingType type, int level)
    {
        if (level == 1) return "";
        if (type != MainCastle) return Cell.Pair((int)MainCastle, level);
        if (level == 2) return "";

        string warehouse = Cell.Pair((int)Warehouse, level - 1);
        if (level < 5) return warehouse;

        EMBuildingType other = level % 2 == 0 ? SoldierTrainingCamp : ResearchInstitute;
        return Cell.List(warehouse, Cell.Pair((int)other, level - 2));
    }

    /// <summary>
    /// Returns the effect of a building at a level, as a table cell. For the castle, that's the maximum number of farms, mines
    /// and houses.
    /// </summary>
    private static string GetEffect(EMBuildingType type, int level) => type switch
    {
        MainCastle => Cell.List(
            Cell.Pair((int)Farmland, CountReachedSteps(level, 1, 2, 5, 9, 13)),
            Cell.Pair((int)Mine, CountReachedSteps(level, 1, 3, 7, 13)),
            Cell.Pair((int)Citizenhouse, CountReachedSteps(level, 2, 6, 11))),
        // Capacity of the warehouse, and the share that attackers can't plunder.
        Warehouse => $"{Cell.Round(50000 + 24 * Math.Pow(level + 1, 4.5))};{.2 + .01 * level:0.##}",
        // Amount of resources that players can exchange per day.
        Market => $"{Cell.Round(900 + 100 * level + 2 * Math.Pow(level, 4.2))}",
        // Seconds between two of the skald's songs, the ID of the reward list, and the number of rewards per song.
        AdvBuilding => $"{28800 - 600 * level};{CityCampTables.GetStageRewardsId(level)};1",
        // Number of alliance members who can help with a job, and the seconds that each of them saves. An alliance has 25 members,
        // so no more than 24 can help.
        AllianceHall => $"{Math.Min(5 + level, 24)};{60 + 30 * level}",
        Arena => $"{ArenaTables.GetBonusId(level)}",
        // Production per second, and how much the building can hold.
        Farmland or Mine => $"{level};{GetCapacity(type, level)}",
        Citizenhouse => $"{10 + 10 * level};{10 + 10 * level}",
        _ => "",
    };

    /// <summary>
    /// Returns how much a farm or mine can hold. That's about a third of the warehouse's capacity. Mines hold more than farms,
    /// because there are fewer of them.
    /// </summary>
    public static int GetCapacity(EMBuildingType type, int level) =>
        Cell.Round(level * (1800 + (type == Mine ? 80 : 65) * level * level));

    private static int CountReachedSteps(int level, params int[] steps) => steps.Count(step => level >= step);
}
