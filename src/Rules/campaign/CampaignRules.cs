namespace VelkGame;

/// <summary>Looks up chapters, dungeons, nodes and prices of the campaign, for both client and server.</summary>
public static class CampaignRules
{
    /// <summary>ID of the item that a sweep costs.</summary>
    public const int SweepTicket = 1007;

    private const int VigorId = (int)Common.CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;

    /// <summary>Maximum number of stars that a player can earn at a node.</summary>
    public const int StarsPerNode = 3;

    /// <summary>Returns the chapters that appear on the campaign map.</summary>
    public static IEnumerable<NewSceneChapterListConfig> GetChapters(ConfigDataMgr config) =>
        (config.NewSceneChapterListConfigs.Value?.Values ?? []).Where(chapter => chapter.Type != 0);

    /// <summary>Returns all dungeons in the order in which they are unlocked.</summary>
    public static IEnumerable<NewSceneDungeonListConfig> GetDungeons(ConfigDataMgr config) =>
        from chapter in GetChapters(config)
        from dungeon in config.NewSceneDungeonListConfigs.Value?[chapter.ChapterID]?.Values.AsEnumerable() ?? []
        select dungeon;

    public static NewSceneDungeonListConfig? FindDungeon(ConfigDataMgr config, int dungeonId) =>
        GetDungeons(config).FirstOrDefault(dungeon => dungeon.DungeonID == dungeonId);

    /// <summary>Returns the nodes of a dungeon by their number.</summary>
    public static IReadOnlyDictionary<int, NewSceneNodeListConfig> GetNodes(ConfigDataMgr config, int dungeonId) =>
        config.NewSceneNodeListConfigs.Value?[dungeonId] ?? [];

    /// <summary>Returns the vigor that a fight costs.</summary>
    public static int GetVigorCost(NewSceneNodeListConfig node) =>
        CityUtil.GetIntInt(node.Consume).Find(part => part.m_Key == VigorId)?.m_Value ?? 0;

    /// <summary>Returns the price for resetting a node's daily attempts, which is the same each time.</summary>
    public static IntInt GetResetPrice(ConfigDataMgr config) =>
        CityUtil.GetFirstIntInt(config.GetTimeConsumeConfigByTimes(1)?.DungeonResetBuy);

    /// <summary>Returns the number of stars needed for a star chest: a fifth, half, or all of the dungeon's stars.</summary>
    public static int GetStarsForChest(int nodeCount, int chest)
    {
        float share = chest switch { 1 => 0.2f, 2 => 0.5f, _ => 1 };
        return (int)(share * (StarsPerNode * nodeCount));
    }

    /// <summary>Returns the ID of a star chest's content.</summary>
    /// <param name="chest">Number of the chest, from 1 to 3.</param>
    public static int GetStarChestId(NewSceneDungeonListConfig dungeon, int chest)
    {
        string? id = dungeon.StarBox.Split('|').ElementAtOrDefault(chest - 1);
        return int.TryParse(id, out int chestId) ? chestId : 0;
    }
}
