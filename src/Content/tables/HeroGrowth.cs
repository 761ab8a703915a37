using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>
/// Hero levels, qualities and stars. Heroes level up to the maximum of their quality, fill six equipment slots, and are promoted
/// to the next quality. They then start again at level 1, but keep the bonuses from their old levels and equipment. Each quality
/// makes them about 50% stronger.
/// </summary>
static class HeroGrowth
{
    public const int MaxQuality = 7;

    /// <summary>Bonus per level at the lowest quality, as a share of the hero's base attributes.</summary>
    private const double LevelShare = 0.02;

    /// <summary>Factor by which the bonus per level increases with each quality.</summary>
    private const double LevelShareGrowth = 1.25;

    /// <summary>
    /// How much helpers strengthen each hero in the team: the share of their own attributes that they add, in hundredths of a
    /// percent, at the lowest and the highest quality.
    /// </summary>
    private const int MinHelp = 100, MaxHelp = 200;

    private const int Ratings = 4;
    private const int CoinsPerExp = 2;

    private static readonly int[] MaxLevels = [10, 15, 20, 25, 32, 40, 50, 60];

    /// <summary>
    /// Cost of each star in fragments and coins, and the total bonus from all stars so far, as a share of the hero's base
    /// attributes.
    /// </summary>
    private static readonly (int Fragments, int Coins, double Share)[] Stars =
    [
        (10, 0, 0), (20, 2000, 0.2), (50, 8000, 0.5), (100, 25000, 1),
        (150, 60000, 1.9), (250, 150000, 3.4), (400, 400000, 6),
    ];

    public static void Write(TableSet tables, HeroTables.Hero hero)
    {
        WriteQualities(tables, hero);
        WriteStars(tables, hero);
    }

    /// <summary>Writes the cost of all levels, for each rating and quality.</summary>
    public static void WriteLevels(TableSet tables)
    {
        for (int rating = 1; rating <= Ratings; rating++)
        {
            for (int quality = 0; quality <= MaxQuality; quality++) WriteLevels(tables, rating, quality);
        }
    }

    private static void WriteLevels(TableSet tables, int rating, int quality)
    {
        int totalExp = 0;
        for (int level = 1; level <= MaxLevels[quality]; level++)
        {
            bool isLast = level == MaxLevels[quality];
            int exp = isLast ? 0 : GetExpForNextLevel(rating, quality, level);
            tables.Add(
                new RoleLevelUpConfig
                {
                    Rating = rating,
                    Quality = quality,
                    Level = level,
                    UpExp = exp,
                    TotalExp = totalExp,
                    UpCurrency = exp * CoinsPerExp,
                    TotalCurrency = totalExp * CoinsPerExp,
                },
                rating, quality, level);
            totalExp += exp;
        }
    }

    private static int GetExpForNextLevel(int rating, int quality, int level)
    {
        double qualityFactor = Math.Pow(1.6, quality);
        double levelFactor = 1 + 0.12 * (level - 1);
        double ratingFactor = 0.8 + 0.2 * rating;
        return Cell.Round(60 * qualityFactor * levelFactor * ratingFactor);
    }

    private static void WriteQualities(TableSet tables, HeroTables.Hero hero)
    {
        const int extraLevels = 4;
        double keptAttack = 0, keptDefense = 0, keptLife = 0;
        for (int quality = 0; quality <= MaxQuality; quality++)
        {
            double levelShare = LevelShare * Math.Pow(LevelShareGrowth, quality);
            int help = MinHelp + (MaxHelp - MinHelp) * quality / MaxQuality;
            tables.Add(
                new RoleQualityUpConfig
                {
                    RoleID = hero.Id,
                    Quality = quality,
                    InheritRatio = help,
                    AttributeGrow = FormatBonuses(hero.Attack * levelShare, hero.Defense * levelShare, hero.Life * levelShare),
                    Attribute = FormatBonuses(keptAttack, keptDefense, keptLife),
                    EquipList = Cell.Numbers(EquipmentTables.GetPieceIds(quality)),
                },
                hero.Id, quality);

            // Promoted heroes keep the bonuses from all levels and equipment of this quality, plus a bonus worth a few extra
            // levels.
            double keptShare = levelShare * (MaxLevels[quality] + extraLevels);
            keptAttack += hero.Attack * keptShare + EquipmentTables.GetTotalBonus(Attack, quality);
            keptDefense += hero.Defense * keptShare + EquipmentTables.GetTotalBonus(Defense, quality);
            keptLife += hero.Life * keptShare + EquipmentTables.GetTotalBonus(Life, quality);
        }
    }

    private static void WriteStars(TableSet tables, HeroTables.Hero hero)
    {
        double initialShare = Stars[hero.FirstStar - 1].Share;
        int totalFragments = 0, totalCoins = 0;
        for (int star = 1; star <= HeroTables.MaxStar; star++)
        {
            (int fragments, int coins, double totalShare) = Stars[star - 1];
            totalFragments += fragments;
            totalCoins += coins;
            if (star < hero.FirstStar) continue;

            double share = totalShare - initialShare;
            tables.Add(
                new RoleStarUpConfig
                {
                    RoleID = hero.Id,
                    Star = star,
                    Attribute = FormatBonuses(hero.Attack * share, hero.Defense * share, hero.Life * share),
                    UpFragment = fragments,
                    TotalFragment = totalFragments,
                    UpConsume = coins,
                    TotalConsume = totalCoins,
                    ConsumeList = Cell.Pair((int)Common.CURRENCY_TYPE.CURRENCY_TYPE_MONEY, coins),
                },
                hero.Id, star);
        }
    }

    private static string FormatBonuses(double attack, double defense, double life) =>
        Cell.List(Cell.Flat(Attack, attack), Cell.Flat(Defense, defense), Cell.Flat(Life, life));
}
