using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>Soldiers, which strengthen the hero they're assigned to. There are two for each element.</summary>
static class SoldierTables
{
    private const int FirstSoldier = 104001101;
    private const int Ratings = 2;
    private const int MaxStar = 5;
    private const int MaxLevel = 60;

    /// <summary>Cost of each star: a number of soldiers of the same type, and coins.</summary>
    private static readonly (int Soldiers, int Coins)[] Stars = [(0, 0), (1, 1500), (2, 6000), (3, 20000), (5, 60000)];

    public static void Write(TableSet tables)
    {
        for (int element = 1; element <= Elements.Count; element++)
        {
            for (int rating = 1; rating <= Ratings; rating++) WriteSoldier(tables, element, rating);
        }
        for (int rating = 1; rating <= Ratings; rating++) WriteLevels(tables, rating);
    }

    /// <summary>
    /// Returns the ID of a soldier. Heroes without an assigned soldier use the one with a rating of 1 for their element.
    /// </summary>
    public static int GetId(int element, int rating) => FirstSoldier + 100 * (element - 1) + rating - 1;

    private static void WriteSoldier(TableSet tables, int element, int rating)
    {
        int id = GetId(element, rating);
        string figure = $"soldier-{id}";
        FightPropertyType mainAttribute = element switch { 1 or 2 => Attack, 3 or 5 => Life, _ => Defense };
        // 4% for soldiers with a rating of 1, and 6% for those with a rating of 2.
        double mainBonus = 0.02 + 0.02 * rating;
        const int male = 1, female = 2;
        tables.Add(
            new SoldierListConfig
            {
                SoldierID = id,
                BigIcon = figure,
                Rating = rating,
                InitialStar = 1,
                Element = element,
                TopStar = MaxStar,
                Gender = (element + rating) % 2 == 0 ? male : female,
                BaseAttribute = Cell.List(Cell.Rate(mainAttribute, mainBonus), Cell.Flat(Life, 40 * rating)),
                UpAttribute = Cell.List(Cell.Rate(mainAttribute, 0.0015 * rating), Cell.Flat(Life, 6 * rating)),
            },
            id);
        new Item(id, ItemBase.ItemType.Soldier, figure)
        {
            Star = rating,
            Bag = ItemBase.BagType.Soldier,
            Price = 50,
            Sources = [Item.SoldierCamp, Item.Draw],
        }.AddTo(tables);

        WriteStars(tables, id, rating, mainAttribute);
    }

    private static void WriteStars(TableSet tables, int id, int rating, FightPropertyType mainAttribute)
    {
        int totalSoldiers = 0;
        for (int star = 1; star <= MaxStar; star++)
        {
            (int soldiers, int coins) = Stars[star - 1];
            totalSoldiers += soldiers;
            string attribute = mainAttribute == Life
                ? Cell.Rate(Life, 0.03 * rating * star)
                : Cell.List(Cell.Rate(mainAttribute, 0.02 * rating * star), Cell.Rate(Life, 0.01 * rating * star));
            tables.Add(
                new SoldierStarUpConfig
                {
                    SoldierID = id,
                    Star = star,
                    SoldierConsume = soldiers,
                    TotalSoldier = totalSoldiers,
                    Attribute = attribute,
                    ConsumeList = Cell.Pair((int)Common.CURRENCY_TYPE.CURRENCY_TYPE_MONEY, coins),
                    Consume = coins,
                    FurnishExp = 60 * rating * star * star,
                },
                id, star);
        }
    }

    private static void WriteLevels(TableSet tables, int rating)
    {
        const int coinsPerExp = 2;
        int totalExp = 0;
        for (int level = 1; level <= MaxLevel; level++)
        {
            // For a rating of 1: 60 at level 1, 80 at level 2, and so on. A rating of 2 needs twice as much.
            int upExp = level == MaxLevel ? 0 : 20 * rating * (level + 2);
            tables.Add(
                new SoldierLevelUpConfig
                {
                    Rating = rating,
                    Level = level,
                    UpExp = upExp,
                    TotalExp = totalExp,
                    UpCurrency = upExp * coinsPerExp,
                    TotalCurrency = totalExp * coinsPerExp,
                    // A soldier that absorbs this one gets 80% of its experience, and a little extra.
                    FurnishExp = 50 * rating + totalExp * 8 / 10,
                },
                rating, level);
            totalExp += upExp;
        }
    }
}
