using Common;

namespace VelkGame.Content;

/// <summary>
/// The lucky draw. It has pools of items, soldiers and heroes, and a pool of heroes whose element changes every week. In every
/// tenth draw from a pool, players get one of its best rewards.
/// </summary>
static class LuckyTables
{
    private const int Hour = 3600;

    private static readonly string[] Constellations = ["wolf", "ship", "stag", "eagle", "hammer", "axe", "serpent", "crown"];

    /// <summary>Chances of drawing a complete hero, from the lowest rating to the highest, in hundredths of a percent.</summary>
    private static readonly int[] HeroChances = [450, 300, 180, 70];

    public static void Write(TableSet tables)
    {
        WritePool(tables, LuckyPool.Luck, "pool-luck", element: 0, Goods.ItemToken, price: 30, freeAfter: 8 * Hour);
        WritePool(tables, LuckyPool.Soldiers, "pool-soldiers", element: 0, Goods.SoldierToken, price: 15, freeAfter: 24 * Hour);
        WritePool(tables, LuckyPool.Heroes, "pool-heroes", element: 0, Goods.HeroToken, price: 280, freeAfter: 48 * Hour);
        WriteItemRewards(tables);
        WriteSoldierRewards(tables);
        WriteHeroRewards(tables, GetRewardLists(LuckyPool.Heroes), HeroTables.Heroes);

        for (int element = 1; element <= Elements.Count; element++) WriteWeeklyPool(tables, element);
        WriteFeaturedHeroes(tables);
        WriteConstellations(tables);
    }

    /// <summary>
    /// Adds lucky draw links to all items in the pools, except for those that the shop's main tab sells. Call this after all other
    /// links have been added.
    /// </summary>
    public static void AddDrawLinks(TableSet tables)
    {
        IEnumerable<string> outputs =
            tables.GetRows<LuckyDrawConfig>().SelectMany(pool => new[] { pool.UsualOutput, pool.SpecialOutput });
        HashSet<string> poolOutputs = [.. outputs];
        IEnumerable<CommonItemOutputConfig> draws =
            tables.GetRows<CommonItemOutputConfig>().Where(row => poolOutputs.Contains($"{row.ItemOutputID}"));
        HashSet<string> drawnItems = [.. draws.Select(row => row.ItemNumber.Split(';')[0])];
        foreach (ItemListConfig item in tables.GetRows<ItemListConfig>())
        {
            string[] links = item.Output == "0" ? [] : item.Output.Split('|');
            bool needsLink = !links.Contains(Item.Shop) && !links.Contains(Item.Draw);
            if (needsLink && drawnItems.Contains($"{item.ItemID}")) item.Output = Cell.List([.. links, Item.Draw]);
        }
    }

    /// <summary>Writes the weekly pool for the weeks in which it contains the heroes of the given element.</summary>
    private static void WriteWeeklyPool(TableSet tables, int element)
    {
        WritePool(tables, LuckyPool.Weekly, "pool-special", element, token: 0, price: 280, freeAfter: 0, sort: element);
        IEnumerable<HeroTables.Hero> heroes = HeroTables.Heroes.Where(hero => hero.Element == element);
        WriteHeroRewards(tables, GetWeeklyRewardLists(element), heroes);
    }

    /// <summary>Returns the IDs of a pool's two reward lists: for normal draws, and for every tenth draw.</summary>
    private static (int Normal, int Tenth) GetRewardLists(int pool) => (2700 + pool, 2710 + pool);

    /// <summary>Returns the IDs of the weekly pool's reward lists, which depend on the element of the week.</summary>
    private static (int Normal, int Tenth) GetWeeklyRewardLists(int element) => (2720 + element, 2730 + element);

    /// <param name="element">Element of all heroes in the pool; 0 if it contains several elements.</param>
    /// <param name="token">Item that can pay for a draw instead of diamonds; 0 for none.</param>
    /// <param name="freeAfter">Seconds between free draws; 0 if the pool has no free draws.</param>
    private static void WritePool(
        TableSet tables, int type, string picture, int element, int token, int price, int freeAfter, int sort = 1)
    {
        (int normalRewards, int tenthRewards) =
            type == LuckyPool.Weekly ? GetWeeklyRewardLists(element) : GetRewardLists(type);
        tables.Add(
            new LuckyDrawConfig
            {
                Type = type,
                Sort = sort,
                Element = element,
                Banner = picture,
                BannerEffect = "fx_UI_Lucky",
                Name = $"LuckyPool{type}",
                Describe = $"LuckyPoolText{type}",
                SpecialDescribe = $"LuckyPoolSure{type}",
                TenDescribe = $"LuckyPoolTen{type}",
                PriorityConsume = token == 0 ? "0" : Cell.Pair(token, 1),
                UsualCommon = Cell.Amount(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, price),
                TenDiscount = 9000,
                FreeTime = 1,
                FreeCD = freeAfter,
                UsualOutput = $"{normalRewards}",
                SpecialOutput = $"{tenthRewards}",
                TenOutput = "0",
            },
            type, sort);
    }

    /// <summary>Writes the rewards of the first lucky draw pool: useful items, and sometimes a rare one.</summary>
    private static void WriteItemRewards(TableSet tables)
    {
        const int mediumBook = 1102, smallEssence = 1111, mediumEssence = 1112, vigorDrink = 1121, coinPack = 1301;

        (int normalRewards, int tenthRewards) = GetRewardLists(LuckyPool.Luck);

        // The numbers are the minimum and maximum amount, and the chance in hundredths of a percent. For example, 16% of the
        // normal draws give two to four books.
        WriteRewards(tables, normalRewards,
            (Goods.Book, 2, 4, 1600), (mediumBook, 1, 2, 1200), (smallEssence, 2, 4, 1200), (mediumEssence, 1, 2, 800),
            (Goods.FiveMinutes, 2, 4, 1500), (Goods.Hour, 1, 1, 900), (vigorDrink, 1, 1, 600), (coinPack, 1, 2, 900),
            (Goods.SweepTicket, 2, 5, 700), (Goods.AnyFragment, 1, 3, 400), (Goods.SoldierToken, 1, 1, 150),
            (Goods.HeroToken, 1, 1, 50));
        WriteRewards(tables, tenthRewards,
            (Goods.LargeBook, 1, 1, 3000), (Goods.ThreeHours, 1, 1, 2500), (Goods.AnyFragment, 4, 8, 3000),
            (Goods.HeroToken, 1, 1, 1500));
    }

    private static void WriteSoldierRewards(TableSet tables)
    {
        const int coinPack = 1301;
        (int normalRewards, int tenthRewards) = GetRewardLists(LuckyPool.Soldiers);
        WriteRewards(
            tables, normalRewards,
            [
                .. GetSoldiers(rating: 1, weight: 1500), .. GetSoldiers(rating: 2, weight: 300),
                (Goods.ItemToken, Min: 1, Max: 1, Weight: 600), (coinPack, Min: 1, Max: 1, Weight: 400),
            ]);
        WriteRewards(tables, tenthRewards, [.. GetSoldiers(rating: 2, weight: 100)]);

        // Returns a single soldier of each element.
        static IEnumerable<(int Item, int Min, int Max, int Weight)> GetSoldiers(int rating, int weight) =>
            from element in Enumerable.Range(1, Elements.Count)
            select (SoldierTables.GetId(element, rating), Min: 1, Max: 1, weight);
    }

    /// <summary>
    /// Writes the rewards of a lucky draw pool with heroes. One in ten draws gives a complete hero, and most others give
    /// fragments.
    /// </summary>
    private static void WriteHeroRewards(
        TableSet tables, (int Normal, int Tenth) rewardLists, IEnumerable<HeroTables.Hero> heroes)
    {
        // Chances are in hundredths of a percent.
        const int chanceOfFragments = 6000, chanceOfOtherItem = 1000;
        const int largeEssence = 1113;
        List<(int Item, int Min, int Max, int Weight)> completeHeroes = [], fragments = [];
        ILookup<int, HeroTables.Hero> heroesByRating = heroes.ToLookup(hero => hero.Rating);
        int heroCount = heroes.Count();
        foreach (HeroTables.Hero hero in heroes)
        {
            // Heroes with the same rating share the chance for that rating.
            int chance = HeroChances[hero.Rating - 1] / heroesByRating[hero.Rating].Count();
            completeHeroes.Add((hero.Id, Min: 1, Max: 1, chance));
            fragments.Add((hero.Fragment, Min: 8, Max: 16, Weight: chanceOfFragments / heroCount));
        }

        (int Item, int Min, int Max, int Weight)[] otherItems =
        [
            (Goods.AnyFragment, Min: 3, Max: 6, chanceOfOtherItem), (Goods.LargeBook, Min: 1, Max: 1, chanceOfOtherItem),
            (largeEssence, Min: 1, Max: 1, chanceOfOtherItem),
        ];
        WriteRewards(tables, rewardLists.Normal, [.. completeHeroes, .. fragments, .. otherItems]);
        WriteRewards(tables, rewardLists.Tenth, [.. completeHeroes]);
    }

    private static void WriteRewards(TableSet tables, int output, params (int Item, int Min, int Max, int Weight)[] rows)
    {
        for (int sort = 1; sort <= rows.Length; sort++)
        {
            (int item, int min, int max, int weight) = rows[sort - 1];
            tables.Add(
                new CommonItemOutputConfig
                {
                    ItemOutputID = output,
                    Sort = sort,
                    ItemNumber = Cell.Range(item, min, max),
                    Weight = weight,
                    IsMain = 1,
                },
                output, sort);
        }
    }

    /// <summary>Writes the heroes that are shown on the banners of the weekly lucky draw pool.</summary>
    private static void WriteFeaturedHeroes(TableSet tables)
    {
        const int linkToHeroCard = 1;
        foreach (HeroTables.Hero hero in HeroTables.Heroes)
        {
            tables.Add(
                new DynamicLuckyDrawOutputConfig
                {
                    ID = hero.Id,
                    OutputSort = hero.Element,
                    Banner = "draw-featured",
                    ClickFeedback = Cell.Pair(linkToHeroCard, hero.Id),
                },
                hero.Id);
        }
    }

    /// <summary>Writes the constellations in the sky behind the lucky draw. They're spread evenly around the player.</summary>
    private static void WriteConstellations(TableSet tables)
    {
        // Vertical angles, in degrees.
        int[] pitches = [-8, 0, 8];
        for (int i = 0; i < Constellations.Length; i++)
        {
            int pitch = pitches[i % pitches.Length];
            int yaw = i * 360 / Constellations.Length;
            tables.Add(
                new LuckyDrawConstellationConfig
                {
                    ID = i + 1,
                    Name = $"Constellation{i + 1}",
                    Icon = "stars-" + Constellations[i],
                    Positions = "0;0;0",
                    Focus = $"{pitch};{yaw};0",
                },
                i + 1);
        }
    }
}
