namespace VelkGame.Content;

/// <summary>The fight board: items, obstacles, layouts, and the chances for new items.</summary>
static class FightBoards
{
    public const int Plain = 101;
    public const int Ice = 102;
    public const int Crates = 103;
    public const int Vines = 104;
    public const int Chains = 105;
    public const int Rocks = 106;
    public const int Lake = 107;
    public const int FirstFight = 108;

    /// <summary>
    /// Weights for the color of a new item in tap mode, by the size of the group that it would join: 2, 3, 4 and so on. Colors
    /// that wouldn't form a group have a weight of 10000. With many groups of three and few larger ones, tap mode and slide mode
    /// are about equally effective.
    /// </summary>
    private static readonly int[] TapWeights = [12000, 16000, 12000, 3000, 500];

    /// <summary>
    /// Weights for the color of a new item in slide mode, by the size of the group that it would join: 2, 3, 4 and so on.
    /// </summary>
    private static readonly int[] SlideWeights = [9000, 7400, 6000, 5000, 4000, 3300, 2700, 2200];

    /// <summary>
    /// Time that a cleared item takes to disappear, in seconds. With 0.29 or less, the clear would end while players can still
    /// continue their combo. If it took much longer, players would have to look at an empty board.
    /// </summary>
    private const float ClearTime = 0.32f;

    public static void Write(TableSet tables)
    {
        WriteItems(tables);
        WriteObstacles(tables);
        WriteDifficultyLevels(tables);
        WriteDifficultyAdjustments(tables);
        WriteBoards(tables);
    }

    /// <summary>
    /// Writes the items on the fight board. Each color has a normal one and four special ones, whose IDs consist of a number for
    /// their kind and the color.
    /// </summary>
    private static void WriteItems(TableSet tables)
    {
        for (int color = 1; color <= Elements.Count; color++)
        {
            // When several special items touch, the game suggests combining those with the highest values.
            AddItem($"{color}", type: 1, Elements.GetName(color), value: 0, showSeconds: 0);
            AddItem($"6_{color}", type: 2, "bomb", value: 2, showSeconds: 0.4f);
            AddItem($"7_{color}", type: 3, "rocket-row", value: 1, showSeconds: 0.3f);
            AddItem($"8_{color}", type: 4, "rocket-column", value: 1, showSeconds: 0.3f);
            AddItem($"9_{color}", type: 5, "orb", value: 3, showSeconds: 0.8f);

            void AddItem(string id, int type, string icon, int value, float showSeconds) => tables.Add(
                new ElementListConfig
                {
                    ElementID = id,
                    Type = type,
                    Attribute = color,
                    Icon = icon,
                    Cost = value,
                    ShowTime = showSeconds,
                    DelTime = ClearTime,
                },
                id);
        }
    }

    private static void WriteObstacles(TableSet tables)
    {
        const int obstacleType = 6;
        const int neighbors = 1, specialItems = 7;
        const int spreads = 1, sendsTroops = 3;

        AddObstacle("ice", hitBy: neighbors, hits: 2, isCover: true);
        AddObstacle("vines", hitBy: neighbors, hits: 1, isCover: true, countdown: 3, effect: spreads);
        AddObstacle("chain", hitBy: neighbors, hits: 2, isCover: true);
        AddObstacle("crate", hitBy: neighbors, hits: 2, countdown: 2, effect: sendsTroops);
        AddObstacle("rock", hitBy: specialItems, hits: 2, isFixed: true, isBlocked: true);

        void AddObstacle(
            string id, int hitBy, int hits, bool isCover = false, bool isFixed = false, bool isBlocked = false,
            int countdown = 0, int effect = 0)
        {
            int countsBeforeRefill = effect == sendsTroops ? 1 : 0;
            tables.Add(
                new ElementListConfig
                {
                    ElementID = id,
                    Type = obstacleType,
                    Icon = id,
                    DelTime = ClearTime,
                    IsCoexistence = isCover ? 1 : 0,
                    IsFixed = isFixed ? 1 : 0,
                    IsBlocked = isBlocked ? 1 : 0,
                    ClearCondition = Cell.Numbers(hitBy, hits),
                    ClearEffect = "0;0;0",
                    BoutCondition = Cell.Numbers(countdown, countsBeforeRefill),
                    BoutEffect = $"{effect};0;0",
                    IconChange = hits > 1 ? $"{id}-cracked;{id}" : "",
                },
                id);
        }
    }

    /// <summary>
    /// Writes the weights for the colors of new items at each difficulty. Harder fights have smaller groups of the same color.
    /// </summary>
    private static void WriteDifficultyLevels(TableSet tables)
    {
        for (int level = -FightEntry.MaxDifficulty; level <= FightEntry.MaxDifficulty; level++)
        {
            tables.Add(
                new SceneDifficultyLevelConfig
                {
                    ID = level,
                    Integral = level,
                    ModPro_1 = FormatWeights(TapWeights, level),
                    ModPro_2 = FormatWeights(SlideWeights, level),
                },
                level);
        }

        // At level 1, the weight for groups of two is 6% lower than normal, for groups of three 12%, for groups of four 17%.
        static string FormatWeights(int[] normalWeights, int level)
        {
            double factor = 1 - 0.06 * level;
            return string.Join(';', normalWeights.Select((weight, i) => (int)(weight * Math.Pow(factor, i + 1))));
        }
    }

    /// <summary>
    /// Writes how the difficulty adapts to the team's power. Teams that are too weak for a node get an easier board, and teams
    /// that are too strong get a harder one.
    /// </summary>
    private static void WriteDifficultyAdjustments(TableSet tables)
    {
        const int powerEvent = 4;
        // A power ratio of 10000 means that the team has exactly the recommended power.
        (int MaxPowerRatio, int Change)[] steps =
            [(6000, -3), (7500, -2), (9000, -1), (11500, 0), (14000, 1), (18000, 2), (1000000, 3)];
        for (int step = 1; step <= steps.Length; step++)
        {
            (int maxPowerRatio, int change) = steps[step - 1];
            tables.Add(
                new SceneDifficultyControlConfig { Event = powerEvent, Value = maxPowerRatio, Integral = change },
                powerEvent, step);
        }
    }

    /// <summary>
    /// Writes the basic boards. In their rows, "i" stands for ice, "c" for a crate, "v" for vines, "h" for a chain, "r" for a
    /// rock and "#" for a hole.
    /// </summary>
    private static void WriteBoards(TableSet tables)
    {
        AddBoard(Plain);
        // Each refill can add up to two more items with ice.
        AddBoard(
            Ice, refill: "1;ice;350;0;2",
            rows: [".........", ".........", "..i...i..", "..i...i..", ".........", "i.......i", "ii.....ii"]);
        AddBoard(Crates, rows: [".........", ".........", ".........", "....c....", "c.......c", ".........", "...c.c..."]);
        AddBoard(Vines, rows: [".........", ".........", ".........", "....v....", "...v.v...", ".........", "........."]);
        AddBoard(Chains, rows: [".........", ".h.....h.", ".........", "...h.h...", ".........", ".h.....h.", "........."]);
        AddBoard(Rocks, rows: [".........", ".r.....r.", "....r....", ".........", ".........", ".........", "........."]);
        AddBoard(Lake, rows: [".........", ".........", "...###...", "...###...", ".........", "....i....", "..i.i.i.."]);
        // The first refill adds three green items. The second one adds a bomb, and gives all heroes full energy.
        AddBoard(
            FirstFight,
            rows: ["533444115", "125534412", "413225351", "334112543", "551333224", "214455132", "342251143"],
            scripted: "0_3=3|0_4=3|0_5=3;0_4=6_3",
            energy: "2=a>1&2&3&4&5");

        void AddBoard(int id, string[]? rows = null, string refill = "0;0;0;0;0", string scripted = "0", string energy = "0") =>
            FightBoards.AddBoard(tables, id, rows, refill, scripted, energy);
    }

    /// <summary>
    /// Writes a board, from the top row to the bottom row. "." stands for a random item, "#" for a hole, and a digit for an item
    /// of that color. Letters are obstacles.
    /// </summary>
    /// <param name="refill">An obstacle that refills can add, its weight, and the minimum and maximum number per refill.</param>
    /// <param name="scripted">Items that the first refills put on certain squares.</param>
    /// <param name="energy">Refills that give fighters full energy.</param>
    public static void AddBoard(
        TableSet tables, int id, string[]? rows = null, string refill = "0;0;0;0;0", string scripted = "0", string energy = "0")
    {
        rows ??= [.. Enumerable.Repeat(".........", 7)];
        IEnumerable<string> cells = rows.Reverse().Select(row => string.Join(';', row.Select(GetCode)));
        string content = string.Join('|', cells);
        tables.Add(
            new SceneDungeonChessboardConfig
            {
                ID = id,
                ChessboardID = id,
                Content = content,
                Replenishment = refill,
                ReplenishChess = scripted,
                ReplenishSpecial = energy,
            },
            id);

        static string GetCode(char square) => square switch
        {
            '.' => "0",
            '#' => "-2",
            'i' => "ice",
            'c' => "crate",
            'v' => "vines",
            'h' => "chain",
            'r' => "rock",
            _ => $"{square}",
        };
    }
}
