using Common;

namespace VelkGame;

// Lookups of chapters, dungeons, nodes and their rewards.
public sealed partial class WorldMap
{
    private const int ShownDrop = 1, FeaturedDrop = 2;

    private static ConfigDataMgr Config => ConfigDataMgr.Instance;

    public List<Dungeon> GetDungeonListByChapterId(int chapterId) =>
        [.. dungeonMap.Values.Where(dungeon => dungeon.config.ChapterID == chapterId)];

    public Dungeon? GetDungeonById(int dungeonId) =>
        dungeonMap.Values.FirstOrDefault(dungeon => dungeon.config.DungeonID == dungeonId);

    public List<Node> GetNodeyListByDungeonId(int dungeonId) =>
        [.. nodeyMap.Values.Where(node => node.config.DungeonID == dungeonId)];

    public Node? GetNodeById(int dungeonId, int nodeId) =>
        nodeyMap.Values.FirstOrDefault(node => node.config.DungeonID == dungeonId && node.config.Node == nodeId);

    public bool IsNodeyUnlocked(int dungeonId, int nodeId) => GetNodeById(dungeonId, nodeId) is { unlocked: true };

    public static List<Item> GetNodeyConsumeByConfig(NewSceneNodeListConfig node) => CityUtil.GetItems(node.Consume);

    /// <summary>Returns the rewards for the first victory at a node.</summary>
    public static List<Item> GetNodeyRewardListByConfig(NewSceneNodeListConfig node) => CityUtil.GetItems(node.FirstAward);

    /// <summary>
    /// Returns the drops that are listed for a node: the random drops that players should see, followed by all guaranteed drops
    /// except for experience.
    /// </summary>
    public static List<Item> GetNodeyOutputByConfig(NewSceneNodeListConfig node)
    {
        IEnumerable<CommonItemOutputConfig> randomDrops = GetDropGroups(node).SelectMany(group => group);
        IEnumerable<CommonItemOutputConfig> shownDrops = randomDrops.Where(row => row.IsMain >= ShownDrop);
        List<Item> guaranteedDrops = CityUtil.GetItems(node.InevitableDrop).FindAll(item => item.configId != Experience);
        return [.. shownDrops.Select(ToItem), .. guaranteedDrops];
    }

    /// <summary>Returns the most valuable drop of a node, or null if there's none.</summary>
    public static Item? GetNodeyHightOutputByConfig(NewSceneNodeListConfig node)
    {
        IEnumerable<CommonItemOutputConfig?> featuredDrops =
            GetDropGroups(node).Select(group => group.FirstOrDefault(row => row.IsMain == FeaturedDrop));
        CommonItemOutputConfig? bestDrop = featuredDrops.LastOrDefault(row => row != null);
        return bestDrop == null ? null : ToItem(bestDrop);
    }

    /// <summary>Returns the types of monsters at a node, strongest first.</summary>
    public static List<SceneDungeonMonsterConfig> GetNodeyMonsterConfigsByConfig(NewSceneNodeListConfig node) =>
    [
        .. Config.GetSceneDungeonMonstersConfig4GroupId(node.MonsterGroupID)
            .DistinctBy(monster => (monster.MonsterID, monster.Grade))
            .OrderByDescending(monster => monster.Grade),
    ];

    /// <summary>Returns the table row with the name and icon of the strongest monster at a node.</summary>
    public static ItemListConfig? GetNodeyMonsterItemByConfig(NewSceneNodeListConfig node)
    {
        IEnumerable<SceneDungeonMonsterConfig> monsters = Config.GetSceneDungeonMonstersConfig4GroupId(node.MonsterGroupID);
        // If several monsters are equally strong, use the last one.
        SceneDungeonMonsterConfig? strongest = monsters.Reverse().MaxBy(monster => monster.Grade);
        return strongest == null ? null : Config.GetItemListConfig(strongest.MonsterID);
    }

    public static string GetNodeyMonsterNameByConfig(NewSceneNodeListConfig node) =>
        StringUtil.Concate(GetNodeyMonsterItemByConfig(node)?.Name, '|');

    /// <summary>Returns the number of stars needed for a star chest. <paramref name="chest"/> is 1, 2 or 3.</summary>
    public int GetDungeonBoxStarByRewardId(int dungeonId, int chest) =>
        CampaignRules.GetStarsForChest(GetNodeyListByDungeonId(dungeonId).Count, chest);

    public static List<Item> GetDungeonBoxItemsByRewardId(Dungeon dungeon, int chest) =>
        [.. GetChestContent(dungeon, chest).Select(ToItem)];

    /// <summary>Returns the item that's shown above a star chest, or null if there's none.</summary>
    public static Item? GetDungeonHintItemByRewardId(Dungeon dungeon, int chest)
    {
        CommonChestOutputConfig? row = GetChestContent(dungeon, chest).FirstOrDefault(row => row.IsHint == 1);
        return row == null ? null : ToItem(row);
    }

    public static string GetChapterNameByConfig(NewSceneChapterListConfig chapter) => StringUtil.Concate(chapter.Name, '|');

    public static string GetDungeonNameByConfig(NewSceneDungeonListConfig dungeon) => StringUtil.Concate(dungeon.Name, '|');

    private static IEnumerable<IEnumerable<CommonItemOutputConfig>> GetDropGroups(NewSceneNodeListConfig node) =>
        CityUtil.GetIntInt(node.OutputGroupID).Select(group => Config.GetCommonItemOutputListByID(group.m_Key).Values);

    private static IEnumerable<CommonChestOutputConfig> GetChestContent(Dungeon dungeon, int chest) =>
        Config.GetChestOutputByItemID(CampaignRules.GetStarChestId(dungeon.config, chest)).Values;

    private static Item ToItem(CommonItemOutputConfig row)
    {
        IntIntInt drop = CityUtil.GetIntIntInt(row.ItemNumber)[0];
        return new Item { configId = drop.m_Key1, count = drop.m_Value };
    }

    private static Item ToItem(CommonChestOutputConfig row)
    {
        IntInt item = CityUtil.GetFirstIntInt(row.ItemID);
        return new Item { configId = item.m_Key, count = item.m_Value };
    }
}
