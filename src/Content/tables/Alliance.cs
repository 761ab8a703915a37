using static Common.CURRENCY_TYPE;

namespace VelkGame.Content;

/// <summary>Alliance flags, conditions for joining an alliance, and Titans.</summary>
static class AllianceTables
{
    private const int BackgroundCount = 10, SymbolCount = 14;
    private const int ItemToken = 1001, AnyFragment = 1004, Books = 1102, Essences = 1111, SpeedUp = 1200;

    /// <summary>
    /// Daily value of the rewards that players get from their alliance, by Titan level. Money is the alliance currency.
    /// </summary>
    private static readonly (int Coins, int Money, int Books)[] DailyValues =
        [(4200, 150, 2), (5700, 200, 2), (7200, 250, 2), (11000, 300, 3), (17000, 350, 4)];

    /// <summary>
    /// Rewards for damaging the Titan, by rank: the first rank of each tier, the tier's share of <see cref="DailyValues"/>, and
    /// the number of universal fragments.
    /// </summary>
    private static readonly (int FirstRank, double Share, int Fragments)[] RankTiers =
        [(1, 0.7, 3), (2, 0.6, 2), (3, 0.55, 2), (4, 0.45, 1), (11, 0.35, 1)];

    public static void Write(TableSet tables)
    {
        WriteFlags(tables);
        WriteJoinConditions(tables);
        for (int level = 1; level <= DailyValues.Length; level++) WriteTitan(tables, level, DailyValues[level - 1]);
    }

    private static void WriteFlags(TableSet tables)
    {
        const int background = 1, symbol = 2;
        for (int i = 1; i <= BackgroundCount; i++) Add(background, i, $"alliance-ground-{i}");
        // Players can also choose a flag without a symbol.
        Add(symbol, 0, "0");
        for (int i = 1; i <= SymbolCount; i++) Add(symbol, i, $"alliance-sign-{i}");

        void Add(int type, int sort, string icon) => tables.Add(
            new AllianceHeadListConfig { ID = 100 * type + sort, Type = type, Sort = sort, Icon = icon }, type, sort);
    }

    /// <summary>
    /// Writes the conditions that an alliance can set for new members. The first option of each type lets everybody join.
    /// </summary>
    private static void WriteJoinConditions(TableSet tables)
    {
        const int minCups = 1, minLevel = 2, approval = 3;
        Add(minCups, [0, 200, 500, 800, 1200, 1600, 2200, 3000]);
        Add(minLevel, [0, 10, 15, 20, 25, 30, 40, 50]);
        Add(approval, [(int)Common.ALLIANCE_JOIN_TYPE.PUBLIC_JOIN, (int)Common.ALLIANCE_JOIN_TYPE.PRIVATE_JOIN]);

        void Add(int type, int[] values)
        {
            for (int i = 1; i <= values.Length; i++)
            {
                tables.Add(
                    new AllianceJoinConditionConfig { ID = 100 * type + i, Type = type, Sort = i, Value = values[i - 1] },
                    type, i);
            }
        }
    }

    /// <summary>
    /// Writes the Titan of the given level and the rewards for fighting it. A Titan appears every day and leaves after 22 hours.
    /// </summary>
    private static void WriteTitan(TableSet tables, int level, (int Coins, int Money, int Books) dailyValue)
    {
        const int hour = 3600;
        tables.Add(
            new AllianceBossInfoConfig
            {
                ID = level,
                IDifficulty = level,
                ShowTime = 24 * hour,
                ExistTime = 22 * hour,
                DungeonList = Cell.Numbers(CampaignTables.TitanDungeons),
                KillAward = Cell.List(
                    Cell.Amount(CURRENCY_TYPE_DIAMOND, 5), Cell.Amount(CURRENCY_TYPE_UNION_MONEY, dailyValue.Money / 10),
                    Cell.Pair(Essences, 1 + level), Cell.Pair(SpeedUp, 1 + level / 2), Cell.Pair(ItemToken, 1)),
            },
            level);
        WriteRankRewards(tables, level, dailyValue);
    }

    /// <summary>Writes what players get for damaging the Titan of the given level, depending on their rank.</summary>
    private static void WriteRankRewards(TableSet tables, int level, (int Coins, int Money, int Books) dailyValue)
    {
        foreach ((int firstRank, double share, int fragments) in RankTiers)
        {
            tables.Add(
                new AllianceBossAwardConfig
                {
                    ID = 100 * level + firstRank,
                    Difficulty = level,
                    Ranking = $"{firstRank}",
                    InevitableDrop = Cell.List(
                        Cell.Amount(CURRENCY_TYPE_UNION_MONEY, (int)(dailyValue.Money * share / 2)),
                        Cell.Amount(CURRENCY_TYPE_MONEY, Cell.Round(dailyValue.Coins * share)),
                        Cell.Pair(Books, dailyValue.Books), Cell.Pair(AnyFragment, fragments)),
                },
                level, $"{firstRank}");
        }
    }
}
