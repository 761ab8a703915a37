using Common;
using static Common.CURRENCY_TYPE;

namespace VelkGame.Content;

/// <summary>
/// Campaign rewards. Every fight gives coins, experience, and random books and materials that suit the heroes' progress. The last
/// node of each dungeon also drops fragments of one hero.
/// </summary>
static class CampaignLoot
{
    /// <summary>Whether players see a drop before the fight. The featured drop is shown as the most valuable one.</summary>
    private const int Hidden = 0, Shown = 1, Featured = 2;

    /// <summary>An empty drop.</summary>
    private const string Nothing = "0";

    private const int ItemToken = 1001, SoldierToken = 1002, HeroToken = 1003, SpeedUp = 1201;
    private const int FirstBook = 1101, FirstEssence = 1111;
    private const int FirstDropGroup = 500000, SweepTicketGroup = FirstDropGroup, SweepTicketPercent = 10;

    /// <summary>
    /// The first chapter that drops essences. They level up draugs, which players don't have before this chapter.
    /// </summary>
    private const int FirstEssenceChapter = 3;

    /// <summary>The first chapter that drops refined materials. Each is worth three raw ones.</summary>
    private const int FirstRefinedChapter = 5;

    /// <summary>
    /// From this chapter on, a third of the experience from books and essences comes from rare drops of the largest size.
    /// </summary>
    private const int FirstRareDropChapter = 6;

    private static readonly int[] BookSizes = [100, 500, 2500, 12000], EssenceSizes = [50, 250, 1250, 6000];

    /// <summary>For each chapter, the better of the two equipment sets whose materials drop there.</summary>
    private static readonly int[] BetterEquipmentSets = [1, 2, 3, 4, 5, 5, 6, 6, 7, 7];

    private static readonly HeroTables.Hero[] Heroes = [.. HeroTables.Heroes.OrderBy(hero => hero.Rating)];

    public static void Write(TableSet tables)
    {
        string sweepTicket = Cell.Range(CampaignRules.SweepTicket, min: 1, max: 1);
        AddDrop(tables, SweepTicketGroup, sort: 1, sweepTicket, weight: SweepTicketPercent, Hidden);
        AddDrop(tables, SweepTicketGroup, sort: 2, Nothing, weight: 100 - SweepTicketPercent, Hidden);
        // The drop group for a hero's fragments has the same ID as the fragment item.
        foreach (HeroTables.Hero hero in Heroes)
            AddDrop(tables, hero.Fragment, sort: 1, Cell.Range(hero.Fragment, min: 1, max: 2), weight: 1, Featured);

        foreach (CampaignNode firstNode in CampaignTables.Nodes.Where(node => node.Number == 1))
        {
            WriteBooksAndEssences(tables, firstNode);
            WriteMaterials(tables, firstNode);
            WriteStarChests(tables, firstNode);
        }
    }

    /// <summary>
    /// Writes the drops of books and essences in a dungeon. They're the same at all its nodes, so the amount of experience is
    /// calculated for the node in the middle.
    /// </summary>
    private static void WriteBooksAndEssences(TableSet tables, CampaignNode firstNode)
    {
        int vigor = firstNode.Chapter.VigorCost;
        int middleNode = firstNode.Index + firstNode.Chapter.NodesPerDungeon / 2;
        double rareShare = firstNode.Chapter.Number >= FirstRareDropChapter ? 1 / 3.0 : 0;

        // 20 at the beginning of the campaign, and 140 at the end.
        double bookExpPerVigor = 20 + middleNode * middleNode / 2800.0;
        double bookExp = vigor * bookExpPerVigor;
        WriteExpDrops(tables, GetBookDropGroup(firstNode), FirstBook, BookSizes, bookExp, rareShare);
        if (firstNode.Chapter.Number < FirstEssenceChapter) return;

        // 2 in the first chapter with essences, and 6 at the end of the campaign.
        double essenceExpPerVigor = 1.5 + middleNode / 120.0;
        double essenceExp = vigor * essenceExpPerVigor;
        WriteExpDrops(tables, GetEssenceDropGroup(firstNode), FirstEssence, EssenceSizes, essenceExp, rareShare);
    }

    public static string GetFixedRewards(CampaignNode node) => Cell.List(
        Cell.Amount(CURRENCY_TYPE_EXP, (int)Math.Round(node.Chapter.VigorCost * (0.9 + 0.1 * node.Chapter.Number))),
        Cell.Amount(CURRENCY_TYPE_MONEY, GetCoins(node)));

    /// <summary>Returns the groups of random drops at a node. Each victory gives one drop from every group.</summary>
    public static string GetDropGroups(CampaignNode node)
    {
        const int dropsPerGroup = 1;
        List<int> groups = [];
        // The drop group for a hero's fragments has the same ID as the fragment item.
        if (node.IsLast) groups.Add(GetDroppedHero(node).Fragment);
        groups.Add(GetMaterialDropGroup(node));
        groups.Add(GetBookDropGroup(node));
        if (node.Chapter.Number >= FirstEssenceChapter) groups.Add(GetEssenceDropGroup(node));
        groups.Add(SweepTicketGroup);
        return Cell.List(groups.Select(group => Cell.Pair(group, dropsPerGroup)));
    }

    public static string GetFirstVictoryReward(CampaignNode node)
    {
        string coins = Cell.Amount(CURRENCY_TYPE_MONEY, Cell.Round(node.Power / 5));
        if (node.IsBoss) return Cell.List(Cell.Pair(HeroToken, 1), coins);
        return node.IsLast ? Cell.List(Cell.Amount(CURRENCY_TYPE_DIAMOND, 5), coins) : coins;
    }

    public static IEnumerable<int> GetStarChestIds(int dungeon) =>
        Enumerable.Range(1, 3).Select(chest => 600000 + dungeon * 10 + chest);

    /// <summary>
    /// Replaces items' links to the campaign map with links to the exact nodes and trials that drop the item. Call this after all
    /// items have been added.
    /// </summary>
    public static void ReplaceCampaignLinks(TableSet tables)
    {
        ILookup<string, CampaignNode> nodesByItem = FindDroppingNodes(tables);
        IEnumerable<IntInt> trialRewards =
            tables.GetRows<DailyRaidConfig>().SelectMany(row => CityUtil.GetIntInt(row.InevitableDrop));
        HashSet<int> trialItems = [.. trialRewards.Select(reward => reward.m_Key)];
        foreach (ItemListConfig item in tables.GetRows<ItemListConfig>().Where(item => item.Output.Contains(Item.Campaign)))
        {
            // Coins don't need links to nodes, because every fight gives coins.
            if (item.Type == (int)ItemBase.ItemType.Coin) continue;

            List<string> links = [];
            if (trialItems.Contains(item.ItemID)) links.Add(Item.Trials);
            links.AddRange(GetNodeLinks(item, nodesByItem[$"{item.ItemID}"]));

            // If nothing drops the item, remove the link together with the separator after it.
            item.Output = links.Count > 0
                ? item.Output.Replace(Item.Campaign, Cell.List(links))
                : item.Output.Replace(Item.Campaign + '|', "");
        }
    }

    /// <summary>
    /// Returns links to the first nodes that drop an item: at most one per dungeon for hero fragments, and at most one per
    /// chapter for other items.
    /// </summary>
    private static IEnumerable<string> GetNodeLinks(ItemListConfig item, IEnumerable<CampaignNode> nodes)
    {
        const int maxLinks = 4, linkToNode = 1;
        bool isFragment = item.IsFragment == 1;
        return nodes
            .DistinctBy(node => isFragment ? node.Dungeon : node.Chapter.Number)
            .Take(maxLinks)
            .Select(node => Cell.Numbers(linkToNode, node.DungeonId, node.Number));
    }

    /// <summary>
    /// Returns the nodes that drop each item, by item ID. Only looks at the first and last node of each dungeon, because all
    /// others drop the same items as the first.
    /// </summary>
    private static ILookup<string, CampaignNode> FindDroppingNodes(TableSet tables)
    {
        ILookup<int, string> itemsByGroup =
            tables.GetRows<CommonItemOutputConfig>().ToLookup(row => row.ItemOutputID, row => row.ItemNumber.Split(';')[0]);
        var drops =
            from node in CampaignTables.Nodes
            where node.Number == 1 || node.IsLast
            from dropGroup in CityUtil.GetIntInt(GetDropGroups(node))
            from item in itemsByGroup[dropGroup.m_Key].Distinct()
            select (Item: item, Node: node);
        return drops.ToLookup(drop => drop.Item, drop => drop.Node);
    }

    private static int GetCoins(CampaignNode node) => Cell.Round(node.Chapter.VigorCost * (20 + 0.8 * node.Index));

    private static int GetDropGroup(CampaignNode node, int kind) => FirstDropGroup + node.Dungeon * 10 + kind;

    private static int GetBookDropGroup(CampaignNode node) => GetDropGroup(node, 1);

    private static int GetEssenceDropGroup(CampaignNode node) => GetDropGroup(node, 2);

    private static int GetMaterialDropGroup(CampaignNode node) => GetDropGroup(node, 3);

    private static HeroTables.Hero GetDroppedHero(CampaignNode node) => Heroes[(node.Dungeon - 1) % Heroes.Length];

    /// <summary>
    /// Writes random drops that give the specified amount of experience on average. Most of them consist of the largest item that
    /// isn't worth more than this amount. For example, if a fight should give 250 experience and the smallest book is worth 100,
    /// half of the drops are two books, and the other half three.
    /// </summary>
    /// <param name="sizes">Experience that each item gives, from the smallest to the largest.</param>
    /// <param name="amount">Average experience per fight.</param>
    /// <param name="rareShare">Share of the experience that comes from rare drops of the largest item.</param>
    private static void WriteExpDrops(
        TableSet tables, int group, int firstItem, int[] sizes, double amount, double rareShare)
    {
        // The weight of a drop is how often it occurs in this number of fights.
        const int fights = 10_000;
        double totalAmount = fights * amount;

        int largestSize = sizes[^1];
        int rareDrops = (int)Math.Round(totalAmount * rareShare / largestSize);
        int normalDrops = fights - rareDrops;
        double normalAmount = totalAmount - rareDrops * largestSize;

        // If the items can't be divided evenly among the normal drops, some of the drops contain an extra item.
        int sizeIndex = Math.Max(Array.FindLastIndex(sizes, size => size <= amount), 0);
        double averageCount = normalAmount / normalDrops / sizes[sizeIndex];
        int count = (int)averageCount;
        int dropsWithExtraItem = (int)Math.Round((averageCount - count) * normalDrops);

        int item = firstItem + sizeIndex;
        int rareItem = firstItem + sizes.Length - 1;
        string normalDrop = count == 0 ? Nothing : Cell.Range(item, count, count);
        string dropWithExtraItem = Cell.Range(item, count + 1, count + 1);
        AddDrop(tables, group, sort: 1, dropWithExtraItem, weight: dropsWithExtraItem, Shown);
        AddDrop(tables, group, sort: 2, normalDrop, weight: normalDrops - dropsWithExtraItem, Hidden);
        if (rareDrops > 0) AddDrop(tables, group, sort: 3, Cell.Range(rareItem, min: 1, max: 1), weight: rareDrops, Shown);
    }

    /// <summary>
    /// Writes the materials that a dungeon drops: three raw ones, and in later chapters also a refined one. In early chapters,
    /// players get more of each raw material.
    /// </summary>
    private static void WriteMaterials(TableSet tables, CampaignNode node)
    {
        const int materialsPerDungeon = 3;
        int chapter = node.Chapter.Number;
        int betterSet = BetterEquipmentSets[chapter - 1];
        string[] all = [.. EquipmentTables.GetMaterials(betterSet - 1).Union(EquipmentTables.GetMaterials(betterSet))];
        string[] raw = [.. all.SelectMany(EquipmentTables.GetRawMaterials).Distinct()];
        (int minRaw, int maxRaw) = chapter switch { <= 2 => (3, 3), <= 4 => (2, 3), _ => (1, 2) };

        // Each dungeon drops the next three raw materials of the chapter.
        int firstMaterial = (node.Sort - 1) * materialsPerDungeon;
        for (int i = 0; i < materialsPerDungeon; i++)
            AddMaterial(sort: i + 1, raw[(firstMaterial + i) % raw.Length], minRaw, maxRaw, weight: 20);
        if (chapter < FirstRefinedChapter) return;

        // The chapter's refined materials take turns from dungeon to dungeon.
        string[] refined = [.. all.Except(raw)];
        AddMaterial(sort: 4, refined[node.Sort % refined.Length], min: 1, max: 1, weight: 45);
        int weightOfNothing = chapter <= 6 ? 5 : 25;
        AddDrop(tables, GetMaterialDropGroup(node), sort: 5, Nothing, weightOfNothing, Hidden);

        void AddMaterial(int sort, string material, int min, int max, int weight) => AddDrop(
            tables, GetMaterialDropGroup(node), sort,
            Cell.Range(EquipmentTables.GetMaterialId(material), min, max), weight, Shown);
    }

    /// <summary>
    /// Writes the contents of a dungeon's three star chests. The first contains coins, the second a token or a speed-up item, and
    /// the third hero fragments and diamonds.
    /// </summary>
    private static void WriteStarChests(TableSet tables, CampaignNode node)
    {
        // The dungeons take turns, so that one in seven gives a hero token.
        int[] secondRewards = [ItemToken, SoldierToken, SpeedUp, ItemToken, SoldierToken, SpeedUp, HeroToken];
        string[][] chests =
        [
            [Cell.Amount(CURRENCY_TYPE_MONEY, 5 * GetCoins(node))],
            [Cell.Pair(secondRewards[node.Dungeon % secondRewards.Length], 1)],
            [Cell.Pair(GetDroppedHero(node).Fragment, 5), Cell.Amount(CURRENCY_TYPE_DIAMOND, 10)],
        ];
        foreach ((int chest, string[] items) in GetStarChestIds(node.Dungeon).Zip(chests))
        {
            for (int sort = 1; sort <= items.Length; sort++)
            {
                tables.Add(
                    new CommonChestOutputConfig
                    {
                        ChestOutputID = chest,
                        Sort = sort,
                        ItemID = items[sort - 1],
                        Weight = 1,
                        IsHint = sort == 1 ? 1 : 0,
                    },
                    chest, sort);
            }
        }
    }

    /// <summary>Adds a possible drop to a drop group. A fight gives one random drop from each of its groups.</summary>
    private static void AddDrop(TableSet tables, int group, int sort, string item, int weight, int visibility) => tables.Add(
        new CommonItemOutputConfig { ItemOutputID = group, Sort = sort, ItemNumber = item, Weight = weight, IsMain = visibility },
        group, sort);
}
