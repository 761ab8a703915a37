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
    private const int FindsFrom = 6;

    private static readonly int[] BookSizes = [100, 500, 2500, 12000], EssenceSizes = [50, 250, 1250, 6000];

    /// <summary>The better of the two equipment sets whose materials drop in each chapter.</summary>
    private static readonly int[] Sets = [1, 2, 3, 4, 5, 5, 6, 6, 7, 7];

    private static readonly HeroTables.Hero[] Heroes = [.. HeroTables.Heroes.OrderBy(hero => hero.Rating)];

    public static void Write(TableSet t)
    {
        Row(t, Extras, 1, Cell.Range(CampaignRules.SweepTicket, 1, 1), SweepTicketPercent, shown: 0);
        Row(t, Extras, 2, "0", 100 - SweepTicketPercent, shown: 0);
        foreach (HeroTables.Hero hero in Heroes) Row(t, hero.Fragment, 1, Cell.Range(hero.Fragment, 1, 2), 1, Featured);
        foreach (CampaignNode node in CampaignTables.Nodes.Where(node => node.Number == 1))
        {
            int vigor = node.Chapter.Vigor, n = node.Index + node.Chapter.NodesOfDungeon / 2;
            double finds = node.Chapter.Number >= FindsFrom ? 1 / 3.0 : 0;
            WriteShare(t, Books(node), FirstBook, BookSizes, vigor * (20 + n * n / 2800.0), finds);
            if (node.Chapter.Number >= EssencesFrom)
                WriteShare(t, Essences(node), FirstEssence, EssenceSizes, vigor * (1.5 + n / 120.0), finds);
            WriteMaterials(t, node);
            WriteStarChests(t, node);
        }
    }

    public static string Certain(CampaignNode node) => Cell.List(
        Cell.Amount(CURRENCY_TYPE_EXP, (int)Math.Round(node.Chapter.Vigor * (0.9 + 0.1 * node.Chapter.Number))),
        Cell.Amount(CURRENCY_TYPE_MONEY, Coins(node)));

    public static string Drops(CampaignNode node)
    {
        List<int> groups = [Materials(node), Books(node), Extras];
        if (node.Chapter.Number >= EssencesFrom) groups.Insert(2, Essences(node));
        if (node.IsLast) groups.Insert(0, HeroOf(node).Fragment);
        return Cell.List(groups.Select(group => Cell.Pair(group, 1)));
    }

    public static string FirstAward(CampaignNode node)
    {
        string coins = Cell.Amount(CURRENCY_TYPE_MONEY, Cell.Neat(node.Power / 5));
        return node.IsBoss ? Cell.List(Cell.Pair(HeroToken, 1), coins)
            : node.IsLast ? Cell.List(Cell.Amount(CURRENCY_TYPE_DIAMOND, 5), coins)
            : coins;
    }

    public static IEnumerable<int> StarChests(int dungeon) =>
        Enumerable.Range(1, 3).Select(chest => 600000 + dungeon * 10 + chest);

    /// <summary>
    /// Replaces the general link to the campaign with links to the trials and nodes that drop an item. All items must have been
    /// added before.
    /// </summary>
    public static void TellWays(TableSet t)
    {
        const int most = 4;
        ILookup<int, string> items =
            t.Rows<CommonItemOutputConfig>().ToLookup(row => row.ItemOutputID, row => row.ItemNumber.Split(';')[0]);
        var ways = (from node in CampaignTables.Nodes
            where node.Number == 1 || node.IsLast
            from drop in CityUtil.GetIntInt(Drops(node))
            from item in items[drop.m_Key].Distinct()
            select (item, node)).ToLookup(way => way.item, way => way.node);
        HashSet<int> trials =
            [.. t.Rows<DailyRaidConfig>().SelectMany(row => CityUtil.GetIntInt(row.InevitableDrop)).Select(drop => drop.m_Key)];
        // Coins don't need links, because every fight brings them.
        foreach (ItemListConfig item in t.Rows<ItemListConfig>()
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

    private static int Coins(CampaignNode node) => Cell.Neat(node.Chapter.Vigor * (20 + 0.8 * node.Index));

    private static int Group(CampaignNode node, int kind) => Extras + node.Dungeon * 10 + kind;

    private static int Books(CampaignNode node) => Group(node, 1);

    private static int Essences(CampaignNode node) => Group(node, 2);

    private static int Materials(CampaignNode node) => Group(node, 3);

    private static HeroTables.Hero HeroOf(CampaignNode node) => Heroes[(node.Dungeon - 1) % Heroes.Length];

    /// <summary>
    /// Writes drops that are worth a certain amount on average. They have the largest size that isn't too much.
    /// </summary>
    /// <param name="finds">Share of the amount that drops in the largest size of all.</param>
    private static void WriteShare(TableSet t, int group, int firstItem, int[] sizes, double amount, double finds)
    {
        const int fights = 10_000;
        int size = Math.Max(Array.FindLastIndex(sizes, size => size <= amount), 0);
        int found = (int)Math.Round(fights * amount * finds / sizes[^1]), others = fights - found;
        double count = (fights * amount - found * sizes[^1]) / others / sizes[size];
        int least = (int)count, more = (int)Math.Round((count - least) * others);
        Row(t, group, 1, Cell.Range(firstItem + size, least + 1, least + 1), more, Shown);
        Row(t, group, 2, least == 0 ? "0" : Cell.Range(firstItem + size, least, least), others - more, shown: 0);
        if (found > 0) Row(t, group, 3, Cell.Range(firstItem + sizes.Length - 1, 1, 1), found, Shown);
    }

    /// <summary>
    /// Writes three materials for each dungeon. Early fights drop more of them, and later ones also refined materials.
    /// </summary>
    private static void WriteMaterials(TableSet t, CampaignNode node)
    {
        int chapter = node.Chapter.Number, set = Sets[chapter - 1];
        string[] wanted = [.. EquipmentTables.MaterialsOf(set - 1).Union(EquipmentTables.MaterialsOf(set))];
        string[] raw = [.. wanted.SelectMany(EquipmentTables.RawOf).Distinct()];
        string[] refined = [.. wanted.Except(raw)];
        int group = Materials(node), sort = 0;
        (int least, int most) = chapter switch { <= 2 => (3, 3), <= 4 => (2, 3), _ => (1, 2) };
        for (int i = 0; i < 3; i++) Add(raw[((node.Sort - 1) * 3 + i) % raw.Length], least, most, weight: 20);
        if (chapter < RefinedFrom) return;
        Add(refined[node.Sort % refined.Length], 1, 1, weight: 45);
        Row(t, group, ++sort, "0", chapter <= 6 ? 5 : 25, shown: 0);

        void Add(string material, int least, int most, int weight) =>
            Row(t, group, ++sort, Cell.Range(EquipmentTables.Material(material), least, most), weight, Shown);
    }

    /// <summary>
    /// Writes the contents of the three star chests: coins, a token or a speed-up item, and fragments with diamonds.
    /// </summary>
    private static void WriteStarChests(TableSet t, CampaignNode node)
    {
        int[] middle = [ItemToken, SoldierToken, SpeedUp, ItemToken, SoldierToken, SpeedUp, HeroToken];
        string[][] chests =
        [
            [Cell.Amount(CURRENCY_TYPE_MONEY, 5 * Coins(node))],
            [Cell.Pair(middle[node.Dungeon % middle.Length], 1)],
            [Cell.Pair(HeroOf(node).Fragment, 5), Cell.Amount(CURRENCY_TYPE_DIAMOND, 10)],
        ];
        foreach ((int chest, string[] items) in StarChests(node.Dungeon).Zip(chests))
        {
            for (int sort = 1; sort <= items.Length; sort++)
            {
                t.Add(
                    new CommonChestOutputConfig
                    {
                        ChestOutputID = chest, Sort = sort, ItemID = items[sort - 1], Weight = 1, IsHint = sort == 1 ? 1 : 0,
                    },
                    chest, sort);
            }
        }
    }

    private static void Row(TableSet t, int group, int sort, string item, int weight, int shown) => t.Add(
        new CommonItemOutputConfig { ItemOutputID = group, Sort = sort, ItemNumber = item, Weight = weight, IsMain = shown },
        group, sort);
}
