using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>
/// How heroes grow. A hero climbs the levels of its quality, fills six equipment slots and rises to the next quality, where
/// it starts again at level 1 but keeps all it had: levels and equipment melt into it. Each quality makes a hero about half
/// again as strong as the one before.
/// </summary>
static class HeroGrowth
{
    public const int TopQuality = 7;

    /// <summary>What a level adds at first, as a share of the hero's own attributes.</summary>
    private const double LevelShare = 0.02;

    /// <summary>How much more a level adds with each quality.</summary>
    private const double Steeper = 1.25;

    /// <summary>What a hero passes on as a helper, in ten-thousandths of what he can do.</summary>
    private const int LeastHelp = 100, MostHelp = 200;

    private const int Ratings = 4;

    private static readonly int[] TopLevels = [10, 15, 20, 25, 32, 40, 50, 60];

    /// <summary>Fragments for each star, and what the stars make of the hero's own attributes.</summary>
    private static readonly (int Fragments, int Coins, double Share)[] Stars =
    [
        (10, 0, 0), (20, 2000, 0.2), (50, 8000, 0.5), (100, 25000, 1),
        (150, 60000, 1.9), (250, 150000, 3.4), (400, 400000, 6),
    ];

    public static void Write(TableSet t, HeroTables.Hero hero)
    {
        WriteQualities(t, hero);
        WriteStars(t, hero);
    }

    /// <summary>The levels of every rating and quality.</summary>
    public static void WriteLevels(TableSet t)
    {
        for (int rating = 1; rating <= Ratings; rating++)
        {
            for (int quality = 0; quality <= TopQuality; quality++)
            {
                int exp = 0, coins = 0;
                for (int level = 1; level <= TopLevels[quality]; level++)
                {
                    bool isTop = level == TopLevels[quality];
                    int upExp = isTop
                        ? 0
                        : Cell.Neat(60 * Math.Pow(1.6, quality) * (1 + 0.12 * (level - 1)) * (0.8 + 0.2 * rating));
                    t.Add(
                        new RoleLevelUpConfig
                        {
                            Rating = rating, Quality = quality, Level = level,
                            UpExp = upExp, TotalExp = exp, UpCurrency = upExp * 2, TotalCurrency = coins,
                        },
                        rating, quality, level);
                    exp += upExp;
                    coins += upExp * 2;
                }
            }
        }
    }

    private static void WriteQualities(TableSet t, HeroTables.Hero hero)
    {
        double attack = 0, defense = 0, life = 0;
        for (int quality = 0; quality <= TopQuality; quality++)
        {
            double level = LevelShare * Math.Pow(Steeper, quality);
            t.Add(
                new RoleQualityUpConfig
                {
                    RoleID = hero.Id,
                    Quality = quality,
                    InheritRatio = LeastHelp + (MostHelp - LeastHelp) * quality / TopQuality,
                    AttributeGrow = Bonuses(hero.Attack * level, hero.Defense * level, hero.Life * level),
                    Attribute = Bonuses(attack, defense, life),
                    EquipList = Cell.Numbers(EquipmentTables.Set(quality)),
                },
                hero.Id, quality);

            // What the hero had at its best stays, and a little more comes on top.
            double kept = level * (TopLevels[quality] + 4);
            attack += hero.Attack * kept + EquipmentTables.Total(Attack, quality);
            defense += hero.Defense * kept + EquipmentTables.Total(Defense, quality);
            life += hero.Life * kept + EquipmentTables.Total(Life, quality);
        }
    }

    private static void WriteStars(TableSet t, HeroTables.Hero hero)
    {
        int fragments = 0, coins = 0;
        for (int star = 1; star <= HeroTables.TopStar; star++)
        {
            (int upFragments, int upCoins, double share) = Stars[star - 1];
            fragments += upFragments;
            coins += upCoins;
            share -= Stars[hero.FirstStar - 1].Share;
            if (star < hero.FirstStar) continue;
            t.Add(
                new RoleStarUpConfig
                {
                    RoleID = hero.Id, Star = star,
                    Attribute = Bonuses(hero.Attack * share, hero.Defense * share, hero.Life * share),
                    UpFragment = upFragments, TotalFragment = fragments, UpConsume = upCoins, TotalConsume = coins,
                    ConsumeList = Cell.Pair((int)Common.CURRENCY_TYPE.CURRENCY_TYPE_MONEY, upCoins),
                },
                hero.Id, star);
        }
    }

    private static string Bonuses(double attack, double defense, double life) =>
        Cell.List(Cell.Flat(Attack, attack), Cell.Flat(Defense, defense), Cell.Flat(Life, life));
}
