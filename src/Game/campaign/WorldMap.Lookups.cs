using Common;

namespace VelkGame;

// What screens ask about chapters, dungeons and nodes.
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

    /// <summary>What a fight takes.</summary>
    public static List<Item> GetNodeyConsumeByConfig(NewSceneNodeListConfig node) => CityUtil.GetItems(node.Consume);

    /// <summary>What the first victory brings.</summary>
    public static List<Item> GetNodeyRewardListByConfig(NewSceneNodeListConfig node) => CityUtil.GetItems(node.FirstAward);

    /// <summary>What a victory may bring, as far as it is shown, and then what it always brings beside experience.</summary>
    public static List<Item> GetNodeyOutputByConfig(NewSceneNodeListConfig node) =>
    [
        .. Outputs(node).SelectMany(group => group).Where(row => row.IsMain >= ShownDrop).Select(ItemOf),
        .. CityUtil.GetItems(node.InevitableDrop).Where(item => item.configId != Experience),
    ];

    /// <summary>The drop for which players come to a node; null if it has none.</summary>
    public static Item? GetNodeyHightOutputByConfig(NewSceneNodeListConfig node)
    {
        IEnumerable<CommonItemOutputConfig?> featured =
            Outputs(node).Select(group => group.FirstOrDefault(row => row.IsMain == FeaturedDrop));
        return featured.LastOrDefault(row => row != null) is { } last ? ItemOf(last) : null;
    }

    /// <summary>The kinds of monsters at a node, the strongest first.</summary>
    public static List<SceneDungeonMonsterConfig> GetNodeyMonsterConfigsByConfig(NewSceneNodeListConfig node) =>
    [
        .. Config.GetSceneDungeonMonstersConfig4GroupId(node.MonsterGroupID)
            .DistinctBy(monster => (monster.MonsterID, monster.Grade)).OrderByDescending(monster => monster.Grade),
    ];

    /// <summary>Name and picture of the strongest monster.</summary>
    public static ItemListConfig? GetNodeyMonsterItemByConfig(NewSceneNodeListConfig node)
    {
        IEnumerable<SceneDungeonMonsterConfig> monsters = Config.GetSceneDungeonMonstersConfig4GroupId(node.MonsterGroupID);
        return monsters.Reverse().MaxBy(monster => monster.Grade) is { } best ? Config.GetItemListConfig(best.MonsterID) : null;
    }

    public static string GetNodeyMonsterNameByConfig(NewSceneNodeListConfig node) =>
        StringUtil.Concate(GetNodeyMonsterItemByConfig(node)?.Name, '|');

    /// <summary>The stars that a star chest (1 to 3) of a dungeon asks for.</summary>
    public int GetDungeonBoxStarByRewardId(int dungeonId, int chest) =>
        CampaignRules.GetStarsForChest(GetNodeyListByDungeonId(dungeonId).Count, chest);

    public static List<Item> GetDungeonBoxItemsByRewardId(Dungeon dungeon, int chest) =>
        [.. ChestOf(dungeon, chest).Select(ItemOf)];

    /// <summary>The item that a star chest shows on its outside; null if it shows none.</summary>
    public static Item? GetDungeonHintItemByRewardId(Dungeon dungeon, int chest) =>
        ChestOf(dungeon, chest).FirstOrDefault(row => row.IsHint == 1) is { } row ? ItemOf(row) : null;

    public static string GetChapterNameByConfig(NewSceneChapterListConfig chapter) => StringUtil.Concate(chapter.Name, '|');

    public static string GetDungeonNameByConfig(NewSceneDungeonListConfig dungeon) => StringUtil.Concate(dungeon.Name, '|');

    private static IEnumerable<IEnumerable<CommonItemOutputConfig>> Outputs(NewSceneNodeListConfig node) =>
        CityUtil.GetIntInt(node.OutputGroupID).Select(group => Config.GetCommonItemOutputListByID(group.m_Key).Values);

    private static IEnumerable<CommonChestOutputConfig> ChestOf(Dungeon dungeon, int chest) =>
        Config.GetChestOutputByItemID(CampaignRules.GetStarChestId(dungeon.config, chest)).Values;

    private static Item ItemOf(CommonItemOutputConfig row)
    {
        IntIntInt drop = CityUtil.GetIntIntInt(row.ItemNumber)[0];
        return new Item { configId = drop.m_Key1, count = drop.m_Value };
    }

    private static Item ItemOf(CommonChestOutputConfig row)
    {
        IntInt item = CityUtil.GetFirstIntInt(row.ItemID);
        return new Item { configId = item.m_Key, count = item.m_Value };
    }
}
