using Common;
using static Common.CURRENCY_TYPE;

namespace VelkGame.Content;

/// <summary>
/// Rewards of the campaign. Every fight brings coins and experience, and books and materials that suit the heroes' progress. The
/// last node of each dungeon drops fragments of a certain hero.
/// </summary>
static class CampaignLoot
{
    private const int Shown = 1, Featured = 2;
    private const int ItemToken = 1001, SoldierToken = 1002, HeroToken = 1003, SpeedUp = 1201;
    private const int FirstBook = 1101, FirstEssence = 1111;
    private const int Extras = 500000, SweepTicketPercent = 10;

    /// <summary>Essences drop from this chapter on, because that's when players get draugs.</summary>
    private const int EssencesFrom = 3;

    /// <summary>Refined materials drop from this chapter on. Each is worth three plain ones.</summary>
    private const int RefinedFrom = 5;

    /// <summary>From this chapter on, a third of all books and essences drop in the largest size, which is rare.</summary>
    private const int RareFindsFrom = 6;

    private static readonly int[] BookSizes = [100, 500, 2500, 12000], EssenceSizes = [50, 250, 1250, 6000];

    /// <summary>The better of the two equipment sets whose materials drop in each chapter.</summary>
    private static readonly int[] EquipmentSets = [1, 2, 3, 4, 5, 5, 6, 6, 7, 7];

    private static readonly HeroTables.Hero[] Heroes = [.. HeroTables.Heroes.OrderBy(hero => hero.Rating)];

    public static void Write(TableSet tables)
    {
        AddDrop(tables, Extras, 1, Cell.Range(CampaignRules.SweepTicket, 1, 1), SweepTicketPercent, shown: 0);
        AddDrop(tables, Extras, 2, "0", 100 - SweepTicketPercent, shown: 0);
        foreach (HeroTables.Hero hero in Heroes) AddDrop(tables, hero.Fragment, 1, Cell.Range(hero.Fragment, 1, 2), 1, Featured);
        foreach (CampaignNode node in CampaignTables.Nodes.Where(node => node.Number == 1))
        {
            int vigor = node.Chapter.VigorCost, n = node.Index + node.Chapter.NodesPerDungeon / 2;
            double finds = node.Chapter.Number >= RareFindsFrom ? 1 / 3.0 : 0;
            WriteDropsWorth(tables, GetBookGroup(node), FirstBook, BookSizes, vigor * (20 + n * n / 2800.0), finds);
            if (node.Chapter.Number >= EssencesFrom)
                WriteDropsWorth(tables, GetEssenceGroup(node), FirstEssence, EssenceSizes, vigor * (1.5 + n / 120.0), finds);
            WriteMaterials(tables, node);
            WriteStarChests(tables, node);
        }
    }

    public static string GetFixedRewards(CampaignNode node) => Cell.List(
        Cell.Amount(CURRENCY_TYPE_EXP, (int)Math.Round(node.Chapter.VigorCost * (0.9 + 0.1 * node.Chapter.Number))),
        Cell.Amount(CURRENCY_TYPE_MONEY, GetCoins(node)));

    public static string GetDrops(CampaignNode node)
    {
        List<int> groups = [GetMaterialGroup(node), GetBookGroup(node), Extras];
        if (node.Chapter.Number >= EssencesFrom) groups.Insert(2, GetEssenceGroup(node));
        if (node.IsLast) groups.Insert(0, GetHero(node).Fragment);
        return Cell.List(groups.Select(group => Cell.Pair(group, 1)));
    }

    public static string GetFirstReward(CampaignNode node)
    {
        string coins = Cell.Amount(CURRENCY_TYPE_MONEY, Cell.Round(node.Power / 5));
        return node.IsBoss ? Cell.List(Cell.Pair(HeroToken, 1), coins)
            : node.IsLast ? Cell.List(Cell.Amount(CURRENCY_TYPE_DIAMOND, 5), coins)
            : coins;
    }

    public static IEnumerable<int> GetStarChests(int dungeon) =>
        Enumerable.Range(1, 3).Select(chest => 600000 + dungeon * 10 + chest);

    /// <summary>
    /// Replaces the general link to the campaign with links to the trials and nodes that drop an item. All items must have been
    /// added before.
    /// </summary>
    public static void LinkItems(TableSet tables)
    {
        const int most = 4;
        ILookup<int, string> items =
            tables.GetRows<CommonItemOutputConfig>().ToLookup(row => row.ItemOutputID, row => row.ItemNumber.Split(';')[0]);
        var ways = (from node in CampaignTables.Nodes
            where node.Number == 1 || node.IsLast
            from drop in CityUtil.GetIntInt(GetDrops(node))
            from item in items[drop.m_Key].Distinct()
            select (item, node)).ToLookup(way => way.item, way => way.node);
        HashSet<int> trials =
            [.. tables.GetRows<DailyRaidConfig>().SelectMany(row => CityUtil.GetIntInt(row.InevitableDrop)).Select(drop => drop.m_Key)];
        // Coins don't need links, because every fight brings them.
        foreach (ItemListConfig item in tables.GetRows<ItemListConfig>()
            .Where(item => item.Type != (int)ItemBase.ItemType.Coin && item.Output.Contains(Item.Campaign)))
        {
            IEnumerable<string> places = ways[$"{item.ItemID}"]
                .DistinctBy(node => item.IsFragment == 1 ? node.Dungeon : node.Chapter.Number)
                .Take(most).Select(node => $"1;{node.DungeonId};{node.Number}");
            if (trials.Contains(item.ItemID)) places = places.Prepend(Item.Trials);
            if (places.Any()) item.Output = item.Output.Replace(Item.Campaign, Cell.List(places));
            else item.Output = item.Output.Replace(Item.Campaign + '|', "");
        }
    }

    private static int GetCoins(CampaignNode node) => Cell.Round(node.Chapter.VigorCost * (20 + 0.8 * node.Index));

    private static int GetGroup(CampaignNode node, int kind) => Extras + node.Dungeon * 10 + kind;

    private static int GetBookGroup(CampaignNode node) => GetGroup(node, 1);

    private static int GetEssenceGroup(CampaignNode node) => GetGroup(node, 2);

    private static int GetMaterialGroup(CampaignNode node) => GetGroup(node, 3);

    private static HeroTables.Hero GetHero(CampaignNode node) => Heroes[(node.Dungeon - 1) % Heroes.Length];

    /// <summary>
    /// Writes drops that are worth a certain amount on average. They have the largest size that isn't too much.
    /// </summary>
    /// <param name="finds">Share of the amount that drops in the largest size of all.</param>
    private static void WriteDropsWorth(TableSet tables, int group, int firstItem, int[] sizes, double amount, double finds)
    {
        const int fights = 10_000;
        int size = Math.Max(Array.FindLastIndex(sizes, size => size <= amount), 0);
        int found = (int)Math.Round(fights * amount * finds / sizes[^1]), others = fights - found;
        double count = (fights * amount - found * sizes[^1]) / others / sizes[size];
        int least = (int)count, more = (int)Math.Round((count - least) * others);
        AddDrop(tables, group, 1, Cell.Range(firstItem + size, least + 1, least + 1), more, Shown);
        AddDrop(tables, group, 2, least == 0 ? "0" : Cell.Range(firstItem + size, least, least), others - more, shown: 0);
        if (found > 0) AddDrop(tables, group, 3, Cell.Range(firstItem + sizes.Length - 1, 1, 1), found, Shown);
    }

    /// <summary>
    /// Writes three materials for each dungeon. Early fights drop more of them, and later ones also refined materials.
    /// </summary>
    private static void WriteMaterials(TableSet tables, CampaignNode node)
    {
        int chapter = node.Chapter.Number, set = EquipmentSets[chapter - 1];
        string[] wanted = [.. EquipmentTables.GetMaterials(set - 1).Union(EquipmentTables.GetMaterials(set))];
        string[] raw = [.. wanted.SelectMany(EquipmentTables.GetRawMaterials).Distinct()];
        string[] refined = [.. wanted.Except(raw)];
        int group = GetMaterialGroup(node), sort = 0;
        (int least, int most) = chapter switch { <= 2 => (3, 3), <= 4 => (2, 3), _ => (1, 2) };
        for (int i = 0; i < 3; i++) AddMaterial(raw[((node.Sort - 1) * 3 + i) % raw.Length], least, most, weight: 20);
        if (chapter < RefinedFrom) return;
        AddMaterial(refined[node.Sort % refined.Length], 1, 1, weight: 45);
        AddDrop(tables, group, ++sort, "0", chapter <= 6 ? 5 : 25, shown: 0);

        void AddMaterial(string material, int least, int most, int weight) =>
            AddDrop(tables, group, ++sort, Cell.Range(EquipmentTables.GetMaterialId(material), least, most), weight, Shown);
    }

    /// <summary>
    /// Writes the contents of the three star chests: coins, a token or a speed-up item, and fragments with diamonds.
    /// </summary>
    private static void WriteStarChests(TableSet tables, CampaignNode node)
    {
        int[] middle = [ItemToken, SoldierToken, SpeedUp, ItemToken, SoldierToken, SpeedUp, HeroToken];
        string[][] chests =
        [
            [Cell.Amount(CURRENCY_TYPE_MONEY, 5 * GetCoins(node))],
            [Cell.Pair(middle[node.Dungeon % middle.Length], 1)],
            [Cell.Pair(GetHero(node).Fragment, 5), Cell.Amount(CURRENCY_TYPE_DIAMOND, 10)],
        ];
        foreach ((int chest, string[] items) in GetStarChests(node.Dungeon).Zip(chests))
        {
            for (int sort = 1; sort <= items.Length; sort++)
            {
                tables.Add(
                    new CommonChestOutputConfig
                    {
                        ChestOutputID = chest, Sort = sort, ItemID = items[sort - 1], Weight = 1, IsHint = sort == 1 ? 1 : 0,
                    },
                    chest, sort);
            }
        }
    }

    private static void AddDrop(TableSet tables, int group, int sort, string item, int weight, int shown) => tables.Add(
        new CommonItemOutputConfig { ItemOutputID = group, Sort = sort, ItemNumber = item, Weight = weight, IsMain = shown },
        group, sort);
}
