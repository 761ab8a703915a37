namespace VelkGame;

/// <summary>The player's progress in the chapters, dungeons and nodes of the campaign, and what's selected on the map.</summary>
public sealed partial class WorldMap : Singleton<WorldMap>
{
    public const string SAVE_CHAPTERINDEX = "SelectedChapterIndex";

    private bool _isInitialized;

    /// <summary>Chapters by ID, in map order.</summary>
    public Dictionary<int, Chapter> chapterMap { get; } = [];

    /// <summary>Dungeons by the ID of their table row.</summary>
    public Dictionary<int, Dungeon> dungeonMap { get; } = [];

    /// <summary>Nodes by the ID of their table row, including those that aren't on the campaign map.</summary>
    public Dictionary<int, Node> nodeyMap { get; } = [];

    /// <summary>Index of the farthest unlocked chapter.</summary>
    public int farestChapterIndex { get; set; }

    /// <summary>Index of the open chapter, or −1 while the whole map is visible.</summary>
    public int selectedChapterIndex { get; private set; } = -1;

    /// <summary>ID of the open chapter, or of the last one that was open.</summary>
    public int selectedChapterId { get; private set; }

    /// <summary>ID of the dungeon whose list of nodes was opened last.</summary>
    public int selectedDungeonId { get; set; }

    private string SaveKey => SAVE_CHAPTERINDEX + PlayerContext.UserBase.UserID;

    /// <summary>
    /// Creates all chapters, dungeons and nodes at the first login, and selects the chapter that was open last. The player's
    /// progress is loaded later.
    /// </summary>
    public void Initialize()
    {
        if (_isInitialized) return;

        _isInitialized = true;
        CreateChapters(ConfigDataMgr.Instance);
        RestoreSelectedChapter();
    }

    /// <summary>Creates all chapters with their dungeons and nodes.</summary>
    private void CreateChapters(ConfigDataMgr config)
    {
        foreach (NewSceneChapterListConfig row in CampaignRules.GetChapters(config))
            chapterMap.Add(row.ChapterID, new Chapter(row));

        foreach (NewSceneDungeonListConfig row in CampaignRules.GetDungeons(config))
            dungeonMap.Add(row.ID, new Dungeon(row));

        IEnumerable<Dictionary<int, NewSceneNodeListConfig>> nodesByDungeon = config.NewSceneNodeListConfigs.Value?.Values ?? [];
        foreach (NewSceneNodeListConfig row in nodesByDungeon.SelectMany(nodes => nodes.Values))
            nodeyMap.Add(row.ID, new Node(row));
    }

    private void RestoreSelectedChapter()
    {
        // Selecting the whole map below doesn't change this ID, so start with the first chapter.
        selectedChapterId = IndexToChapterId(0);

        const int wholeMap = -1;
        int savedIndex = App.Current.Store.GetInt(SaveKey, 0);
        // The saved chapter may not exist anymore if the tables have been updated.
        bool isValid = savedIndex < chapterMap.Count;
        Select(isValid ? savedIndex : wholeMap);
    }

    /// <summary>
    /// Selects a chapter, or the whole map if the index is −1, and saves the selection for the next start of the game.
    /// </summary>
    public void SaveChapterIndexToLocal(int index)
    {
        Select(index);
        App.Current.Store.SetInt(SaveKey, index);
    }

    /// <summary>Selects a chapter by ID, or the whole map if there's no chapter with this ID.</summary>
    public void SetSelectChapterID(int chapterId)
    {
        Select(ChapterIdToIndex(chapterId));
        if (selectedChapterIndex < 0) Debug.LogError($"-- pve SetSelectChapterID {chapterId} 对应章节序列号不存在！");
    }

    public int IndexToChapterId(int index) => chapterMap.Keys.ElementAtOrDefault(index);

    /// <summary>Returns the index of a chapter, or −1 if there's none with this ID.</summary>
    public int ChapterIdToIndex(int chapterId) => chapterMap.Keys.ToList().IndexOf(chapterId);

    private void Select(int index)
    {
        selectedChapterIndex = index;
        if (index >= 0) selectedChapterId = IndexToChapterId(index);
    }
}
