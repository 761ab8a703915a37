namespace VelkGame;

/// <summary>
/// The order of the campaign, and what its nodes ask for. The map, the fights and the server read the same rows with it.
/// </summary>
public static class CampaignRules
{
    /// <summary>The item that a sweep takes.</summary>
    public const int SweepTicket = 1007;

    private const int Vigor = (int)Common.CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;
    private const int StarsOfNode = 3;

    /// <summary>The chapters that the map shows.</summary>
    public static IEnumerable<NewSceneChapterListConfig> GetChapters(ConfigDataMgr config) =>
        (config.NewSceneChapterListConfigs.Value?.Values ?? []).Where(chapter => chapter.Type != 0);

    /// <summary>All dungeons in the order in which they open.</summary>
    public static IEnumerable<NewSceneDungeonListConfig> GetDungeons(ConfigDataMgr config) =>
        from chapter in GetChapters(config)
        from dungeon in config.NewSceneDungeonListConfigs.Value?[chapter.ChapterID]?.Values.AsEnumerable() ?? []
        select dungeon;

    public static NewSceneDungeonListConfig? FindDungeon(ConfigDataMgr config, int dungeonId) =>
        GetDungeons(config).FirstOrDefault(dungeon => dungeon.DungeonID == dungeonId);

    /// <summary>The nodes of a dungeon by number.</summary>
    public static IReadOnlyDictionary<int, NewSceneNodeListConfig> GetNodes(ConfigDataMgr config, int dungeonId) =>
        config.NewSceneNodeListConfigs.Value?[dungeonId] ?? [];

    /// <summary>The vigor that a fight takes.</summary>
    public static int GetVigorCost(NewSceneNodeListConfig node) =>
        CityUtil.GetIntInt(node.Consume).Find(part => part.m_Key == Vigor)?.m_Value ?? 0;

    /// <summary>What new attempts at a node cost. The player reads it before he buys, so it is the same each time.</summary>
    public static IntInt GetResetPrice(ConfigDataMgr config) =>
        CityUtil.GetFirstIntInt(config.GetTimeConsumeConfigByTimes(1)?.DungeonResetBuy);

    /// <summary>The stars that a star chest of a dungeon asks for: a fifth, half, and all of them.</summary>
    public static int GetStarsForChest(int nodes, int chest) =>
        (int)(chest switch { 1 => 0.2f, 2 => 0.5f, _ => 1 } * (StarsOfNode * nodes));

    /// <summary>The chest group that a star chest (1 to 3) of a dungeon opens.</summary>
    public static int GetStarChestId(NewSceneDungeonListConfig dungeon, int chest) =>
        int.TryParse(dungeon.StarBox.Split('|').ElementAtOrDefault(chest - 1), out int group) ? group : 0;
}
