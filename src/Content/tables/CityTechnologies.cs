/*
 * Builds the rows for two research trees, one whose bonuses belong to the hero family and one for
 * the city family. Write hands each list to WriteTree, which adds one row per technology and then
 * has WriteLevels add its rows for levels 0 to 10. SetResearchCost fills in costs with the price
 * format and instant-finish formula of the building levels. A technology's position in its list
 * determines its ID and text keys, and prerequisites refer to it, so inserting or moving an entry
 * changes all of these.
 */
using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>
/// The academy's two technology trees. The cost of a technology depends on its level, and on the academy level that unlocks it.
/// </summary>
static class CityTechnologyTables
{
    private const int MaxLevel = 10;
    /// <summary>
    /// First number of the Attribute cell. It also decides whether a technology adds power, which
    /// only the Hero family does.
    /// </summary>
    private const int Hero = 1, City = 2;
    private const int Amount = 0, Rate = 1;

    /// <summary>Technologies for fights. Their prerequisites are positions in this list, starting at 1.</summary>
    private static readonly Technology[] Military =
    [
        new((int)Attack, Rate, .01f, "tech-hero-attack", 1, []),
        new((int)Defense, Rate, .01f, "tech-hero-defence", 1, []),
        new((int)Life, Rate, .01f, "tech-hero-life", 2, [1, 2]),
        new((int)ToRedHarmStrength, Rate, .01f, "tech-mastery-flame", 4, [3]),
        new((int)ToPurpleHarmStrength, Rate, .01f, "tech-mastery-rune", 4, [3]),
        new((int)ToGreenHarmStrength, Rate, .01f, "tech-mastery-leaf", 5, [3]),
        new((int)ToYellowHarmStrength, Rate, .01f, "tech-mastery-sun", 5, [3]),
        new((int)ToBlueHarmStrength, Rate, .01f, "tech-mastery-drop", 5, [3]),
        new((int)ToAllHarmStrength, Rate, .005f, "tech-hero-critical", 7, [4, 5]),
        new((int)BearAllHarmStrength, Rate, -.003f, "tech-armour", 7, [7, 8]),
        new((int)Life, Rate, .01f, "tech-healing", 8, [6]),
        new((int)Attack, Rate, .01f, "tech-soldier-critical", 9, [9]),
        new((int)Attack, Rate, .015f, "tech-soldier-attack", 11, [12]),
        new((int)Defense, Rate, .015f, "tech-soldier-defence", 11, [10]),
        new((int)Life, Rate, .015f, "tech-soldier-life", 13, [13, 14]),
    ];

    /// <summary>Technologies for the city. <see cref="CityBonuses"/> explains the attribute numbers.</summary>
    private static readonly Technology[] Development =
    [
        new(1, Rate, .04f, "tech-farming", 1, []),
        new(3, Rate, .04f, "tech-mining", 1, []),
        new(11, Rate, -.02f, "tech-building-speed", 2, [1, 2]),
        new(5, Rate, .05f, "tech-march-supplies", 3, [1]),
        new(7, Rate, .05f, "tech-trade", 3, [2]),
        new(19, Rate, -.02f, "tech-research-speed", 4, [3]),
        new(9, Rate, .05f, "tech-storage", 5, [4, 5]),
        new(17, Rate, -.02f, "tech-soldier-speed", 6, [6]),
        new(15, Rate, -.02f, "tech-hero-speed", 6, [6]),
        new(8, Rate, .05f, "tech-housing", 7, [7]),
        new(18, Rate, -.02f, "tech-training-speed", 8, [8]),
        new(16, Rate, -.02f, "tech-training-speed", 8, [9]),
        new(12, Rate, -.015f, "tech-alliance-help", 10, [10]),
        new(20, Rate, -.015f, "tech-arena", 11, [11, 12]),
        new(10, Rate, .02f, "tech-protection", 12, [13]),
    ];

    public static void Write(TableSet tables)
    {
        WriteTree(tables, EMResearchType.Military, Hero, Military);
        WriteTree(tables, EMResearchType.Development, City, Development);
    }

    private static void WriteTree(TableSet tables, EMResearchType tree, int family, Technology[] technologies)
    {
        // Level that goes with each prerequisite. For example, node 3 of the military tree lists
        // nodes 1 and 2, both at level 3.
        const int prerequisiteLevel = 3;
        for (int node = 1; node <= technologies.Length; node++)
        {
            Technology technology = technologies[node - 1];
            IEnumerable<string> prerequisites =
                technology.Prerequisites.Select(other => Cell.Pair(GetId(tree, other), prerequisiteLevel));
            int id = GetId(tree, node);
            tables.Add(
                new CityBuildingAcademyConfig
                {
                    ScienceID = id,
                    Type = (int)tree,
                    Node = node,
                    PreconditionNode = Cell.List(prerequisites),
                    UnlockLv = technology.AcademyLevel,
                    Name = $"Technology{id}Name",
                    Icon = technology.Icon,
                    TopLevel = MaxLevel,
                },
                id);
            WriteLevels(tables, id, family, technology);
        }
    }

    private static void WriteLevels(TableSet tables, int id, int family, Technology technology)
    {
        // Level 0 needs a row too, because it holds the cost of reaching level 1.
        for (int level = 0; level <= MaxLevel; level++)
        {
            float bonus = technology.Step * level;
            // A total for the level, not an increase: tech-hero-life, with academy level 2, has 80
            // at level 1 and 800 at level 10.
            int addedPower = family == Hero ? 40 * level * technology.AcademyLevel : 0;
            // The invariant format keeps a decimal point whatever the system's culture. Three
            // decimals hide float noise, but would round away steps finer than .001.
            var row = new CityBuildingAcademyScienceLevelUpConfig
            {
                ScienceID = id,
                Level = level,
                Attribute = FormattableString.Invariant($"{family};{technology.Attribute};{technology.Mode};{bonus:0.###}"),
                Describe = $"Technology{id}Describe",
                Fighting = addedPower,
            };
            // Nothing follows the last level, so its cost fields keep their defaults. For
            // tech-hero-attack, the rank runs from 1 to 10, and for tech-soldier-life from 13 to
            // 22.
            if (level < MaxLevel) SetResearchCost(row, rank: technology.AcademyLevel + level);
            tables.Add(row, id, level);
        }
    }

    /// <summary>Sets the cost and duration of the next level, which are stored in the row of the current level.</summary>
    private static void SetResearchCost(CityBuildingAcademyScienceLevelUpConfig row, int rank)
    {
        // Rank 1 gives 201, and rank 10 gives 102,000 with about 4.2 hours of research. The fifth
        // power outweighs the linear part from rank 4 on.
        double price = 200 * rank + Math.Pow(rank, 5);
        row.ResearchTime = Cell.Round(120 * Math.Pow(rank, 2.1));
        // Reads the ResearchTime set just before. In the opposite order, the price would be that
        // of a job of 0 seconds.
        row.MomentFinishConsume = CityLevelTables.GetFinishPrice(row.ResearchTime);
        row.CurrencyConsume = CityLevelTables.FormatPrice(food: price * .6, ore: price);
    }

    /// <summary>
    /// Places must stay below 100, or the IDs of one tree could run into those of another.
    /// </summary>
    public static int GetId(EMResearchType tree, int place) => 100 * (int)tree + place;

    /// <param name="Mode">Whether the technology adds an amount or a percentage to the attribute.</param>
    /// <param name="Step">Bonus per level.</param>
    /// <param name="AcademyLevel">Academy level that unlocks the technology.</param>
    /// <param name="Prerequisites">Positions of the required technologies in the same tree, starting at 1.</param>
    private sealed record Technology(
        int Attribute, int Mode, float Step, string Icon, int AcademyLevel, int[] Prerequisites);
}
