using static Common.CURRENCY_TYPE;
using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>Arena grades, season rewards, and the bonus from the arena building.</summary>
static class ArenaTables
{
    private const int FirstBonus = 4005001;
    private const int Books = 1102, HeroToken = 1003, AnyFragment = 1004;

    /// <summary>
    /// The cups that each arena grade requires, and the daily value of its rewards. Money is the arena currency.
    /// </summary>
    private static readonly (int Cups, int Coins, int Money, int Resources, int HeroExp)[] Grades =
    [
        (0, 7100, 120, 6000, 1100), (100, 8300, 130, 6300, 1175), (250, 9500, 140, 6700, 1250), (450, 12000, 160, 7500, 1400),
        (700, 18000, 200, 15000, 1900), (1000, 23000, 230, 22000, 2600), (1350, 28000, 260, 30000, 3400),
        (1750, 33000, 290, 37000, 4200), (2200, 38000, 320, 44000, 5000), (2700, 43000, 350, 50000, 5800),
    ];

    /// <summary>
    /// Season rewards by final rank: the last rank of each tier (-1 for all remaining ranks), and how many days of normal arena
    /// rewards they're worth.
    /// </summary>
    private static readonly (int LastRank, int Days)[] RankTiers =
        [(1, 14), (2, 11), (3, 9), (10, 7), (100, 5), (1000, 3), (-1, 2)];

    public static void Write(TableSet tables)
    {
        WriteGrades(tables);
        WriteRankRewards(tables);
        WriteBonuses(tables);
    }

    /// <summary>
    /// Returns the ID of the damage bonus for the player's heroes in the arena, which depends on the level of the arena building.
    /// Without the bonus, defeating an equally strong team would take too long.
    /// </summary>
    public static int GetBonusId(int buildingLevel) => FirstBonus + buildingLevel - 1;

    /// <summary>
    /// Writes the arena grades. Players earn half of the daily value in <see cref="Grades"/> with four fights, and the rest as
    /// season rewards.
    /// </summary>
    private static void WriteGrades(TableSet tables)
    {
        // Cups won or lost against an equal opponent, and the limits for stronger and weaker ones.
        const int wonCups = 25, minWonCups = 5, maxWonCups = 45;
        const int lostCups = 20, maxLostCups = 36;
        for (int grade = 1; grade <= Grades.Length; grade++)
        {
            (int cups, int coins, int money, int resources, int heroExp) = Grades[grade - 1];
            bool isFirst = grade == 1;
            int maxCups = grade == Grades.Length ? int.MaxValue : Grades[grade].Cups - 1;
            tables.Add(
                new ArenaDanGradingConfig
                {
                    ID = grade,
                    DanGrading = grade,
                    Name = $"ArenaGrade{grade}",
                    Dungeon = CampaignTables.ArenaDungeon,
                    Integral = cups,
                    IntegralUpper = maxCups,
                    SearchLow = 80,
                    SearchUpper = 110,
                    ChallengeConsume = 2,
                    RefreshConsume = 1,
                    AwardBase = wonCups,
                    AwardLimit = maxWonCups,
                    AwardCoef = minWonCups,
                    PuniBase = isFirst ? 0 : lostCups,
                    PuniLimit = isFirst ? 0 : maxLostCups,
                    PuniCoef = 4,
                    WinGet = money / 6,
                    LoseGet = money / 18,
                    PlunderRatio = resources * 2 / 5,
                    Award = Cell.List(
                        Cell.Amount(CURRENCY_TYPE_DIAMOND, 12), Cell.Amount(CURRENCY_TYPE_MONEY, Cell.Round(coins / 3.0)),
                        Cell.Amount(CURRENCY_TYPE_PVP_MONEY, money / 3), Cell.Pair(Books, (heroExp + 499) / 500)),
                    IsHint = 1,
                },
                grade);
        }
    }

    /// <summary>Writes the season rewards. Each tier of ranks gets the equivalent of several days of normal rewards.</summary>
    private static void WriteRankRewards(TableSet tables)
    {
        const int moneyPerDay = 40;
        int previousLastRank = 0;
        for (int tier = 1; tier <= RankTiers.Length; tier++)
        {
            (int lastRank, int days) = RankTiers[tier - 1];
            // One for every four days, rounded up.
            int heroTokens = (days + 3) / 4;
            tables.Add(
                new ArenaRankingConfig
                {
                    ID = tier,
                    Sort = tier,
                    RankLow = previousLastRank,
                    RankUpper = lastRank,
                    IsHint = 1,
                    Award = Cell.List(
                        Cell.Pair(HeroToken, heroTokens), Cell.Amount(CURRENCY_TYPE_PVP_MONEY, moneyPerDay * days),
                        Cell.Pair(AnyFragment, days)),
                },
                tier);
            previousLastRank = lastRank;
        }
    }

    /// <summary>
    /// Writes the buffs that increase the damage of the player's heroes in the arena. There's one for each level of the arena
    /// building.
    /// </summary>
    /// <remarks>
    /// Each of them applies two others, which increase the damage to women and the damage to men. Bonuses to all damage are
    /// limited to 100% in total, and heroes already get some from research, equipment and draugs.
    /// </remarks>
    private static void WriteBonuses(TableSet tables)
    {
        const int once = 0, forever = 9999;
        const int self = (int)Buff_MouObj.FriendlySelf;
        for (int level = 1; level <= CityTables.MaxLevel; level++)
        {
            int id = GetBonusId(level);
            int womenId = id + CityTables.MaxLevel;
            int menId = womenId + CityTables.MaxLevel;
            int percentage = GetBonusPercentage(level);
            string bothBonuses = $"{(int)Buff_Fuction.BuffFucHatch}|{self};{womenId}|{self};{menId}";
            WriteBuff(tables, id, $"ArenaBlessing{percentage}", once, bothBonuses);
            WriteBuff(tables, womenId, "-", forever, $"{(int)Buff_Fuction.BuffFucProp};{(int)ToWomanHarmStrength}", percentage);
            WriteBuff(tables, menId, "-", forever, $"{(int)Buff_Fuction.BuffFucProp};{(int)ToManHarmStrength}", percentage);
        }
    }

    private static void WriteBuff(
        TableSet tables, int id, string description, int rounds, string function, int percentage = 0) =>
        tables.Add(
            new NewBuffListConfig
            {
                ID = id,
                BuffID = id,
                Describe = description,
                Mark = "-",
                Icon = "0",
                MouCon = "0;0;0",
                TriCon = "0;0;0",
                BasePro = 1,
                LvProSpan = 1,
                LvValSpan = 1,
                MouBout = rounds,
                Fuction = function,
                ValType = "0",
                // In hundredths of a percent.
                BaseVal = 100 * percentage,
                MouEff2D = "0",
                MouEff3D = "0",
                EffectLink = "Head",
                BuffPos = "0;0;0",
            },
            id);

    /// <summary>
    /// Returns the damage bonus at a level of the arena building: 70% at level 1, 90% at level 11, and 99% at level 20. Fights
    /// ignore anything above 100%.
    /// </summary>
    private static int GetBonusPercentage(int buildingLevel)
    {
        int upgrades = buildingLevel - 1;
        // The first ten upgrades add 2% each, and all others 1%.
        return 70 + upgrades + Math.Min(upgrades, 10);
    }
}
