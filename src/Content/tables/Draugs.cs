using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>
/// Draugs, the spirits of old warriors who serve heroes. There's one kind for each bonus, with one to five stars.
/// </summary>
static class DraugTables
{
    private const int MaxStar = 5;
    private const int MaxLevel = 60;

    /// <summary>The attribute that each kind of draug improves, and the bonus for each of the draug's stars at level 1.</summary>
    private static readonly (FightPropertyType Bonus, bool IsRate, double Amount)[] Kinds =
    [
        (Attack, true, 0.012), (Defense, true, 0.014), (Life, true, 0.012), (ToAllHarmStrength, true, 0.004),
        (ReboundStrength, false, 20), (MissrEnergyGatherStrength, true, 0.05), (DrainLifeStrength, false, 30),
        (BearAllHarmStrength, true, -0.004),
    ];

    /// <summary>
    /// How likely a new draug is to have one, two, three, four or five stars. Only the ratio of these numbers matters.
    /// </summary>
    private static readonly int[] StarWeights = [500, 300, 140, 50, 10];

    public static void Write(TableSet tables)
    {
        for (int kind = 1; kind <= Kinds.Length; kind++)
        {
            for (int star = 1; star <= MaxStar; star++) WriteDraug(tables, kind, star);
        }
        WriteLevels(tables);
        WriteReplacements(tables);
    }

    /// <summary>
    /// Returns a hero's draug slots, as table cells. The first slot contains a draug that suits the hero's role. The others are
    /// empty at first, and unlocked by the hero's quality.
    /// </summary>
    public static IEnumerable<string> GetSlots(HeroTables.Hero hero)
    {
        int kind = hero.Role switch { HeroRole.Attacker => 1, HeroRole.Guardian => 2, HeroRole.Healer => 3, _ => 8 };
        int draug = GetId(kind, Math.Min(hero.Rating + 1, MaxStar));
        yield return $"{kind};{draug};{HeroDraugData.UnlockedFromStart};0";

        int[] unlockingQualities = [1, 3, 5];
        foreach (int quality in unlockingQualities) yield return $"0;0;{HeroDraugData.UnlockedByQuality};{quality}";
    }

    private static int GetId(int kind, int star) => kind * 10 + star;

    private static void WriteDraug(TableSet tables, int kind, int star)
    {
        int id = GetId(kind, star);
        tables.Add(
            new RoleDraugListConfig
            {
                DraugID = id,
                Type = kind,
                Star = star,
                Weight = 100,
                Name = $"DraugName{kind}",
                Describe = $"DraugDescribe{kind}",
                Icon = $"draug-{kind}",
                BaseAttribute = FormatBonus(kind, star, 1),
            },
            id);
        for (int level = 1; level <= MaxLevel; level++)
        {
            string attribute = FormatBonus(kind, star, level);
            tables.Add(new RoleDraugLevelConfig { DraugID = id, Level = level, Attribute = attribute }, id, level);
        }
    }

    private static string FormatBonus(int kind, int star, int level)
    {
        (FightPropertyType bonus, bool isRate, double amount) = Kinds[kind - 1];
        double value = amount * star * (1 + 0.05 * (level - 1));
        return isRate ? Cell.Rate(bonus, value) : Cell.Flat(bonus, Math.Round(value));
    }

    private static void WriteLevels(TableSet tables)
    {
        const int coinsPerExp = 5;
        int exp = 0;
        for (int level = 1; level <= MaxLevel; level++)
        {
            // 52 at level 1, 64 at level 2, and so on.
            int upExp = level == MaxLevel ? 0 : 40 + 12 * level;
            tables.Add(
                new RoleDraugFrameUpConfig
                {
                    Level = level,
                    UpExp = upExp,
                    TotalExp = exp,
                    UpGold = upExp * coinsPerExp,
                    TotalGold = exp * coinsPerExp,
                },
                level);
            exp += upExp;
        }
    }

    /// <summary>
    /// Writes how likely each number of stars is when a player replaces a draug. The more stars the old draug has, the more
    /// likely the new one has at least as many.
    /// </summary>
    private static void WriteReplacements(TableSet tables)
    {
        for (int currentStar = 0; currentStar <= MaxStar; currentStar++)
        {
            for (int newStar = 1; newStar <= MaxStar; newStar++)
            {
                // For example, if the old draug has five stars, the weight for another one with five stars is doubled.
                int factor = newStar >= currentStar ? 10 + 2 * currentStar : 10;
                int weight = StarWeights[newStar - 1] * factor;
                tables.Add(
                    new RoleDraugRinseConfig { NowStar = currentStar, FutureStar = newStar, Weight = weight },
                    currentStar, newStar);
            }
        }
    }
}
