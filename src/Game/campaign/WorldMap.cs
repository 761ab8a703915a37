namespace VelkGame;

/// <summary>
/// The campaign as the player knows it: chapters with dungeons with nodes, how far he is, and where on the map he stands.
/// </summary>
public sealed partial class WorldMap : Singleton<WorldMap>
{
    public const string SAVE_CHAPTERINDEX = "SelectedChapterIndex";

    private bool _built;

    /// <summary>The chapters by id, in the order of the map.</summary>
    public Dictionary<int, Chapter> chapterMap { get; } = [];

    /// <summary>The dungeons by the id of their row.</summary>
    public Dictionary<int, Dungeon> dungeonMap { get; } = [];

    /// <summary>The nodes by the id of their row; also those of places that lie outside the campaign.</summary>
    public Dictionary<int, Node> nodeyMap { get; } = [];

    /// <summary>The place of the farthest open chapter in the order of the map.</summary>
    public int farestChapterIndex { get; set; }

    /// <summary>The chapter that is open on the map; −1 while the map shows the whole world.</summary>
    public int selectedChapterIndex { get; private set; } = -1;

    /// <summary>The chapter that is open, or was the last one.</summary>
    public int selectedChapterId { get; private set; }

    /// <summary>The dungeon whose nodes are looked at, or were the last ones.</summary>
    public int selectedDungeonId { get; set; }

    private string SaveKey => SAVE_CHAPTERINDEX + PlayerContext.UserBase.UserID;

    /// <summary>Builds the map at the first login. The server then tells how far the player is.</summary>
    public void Initialize()
    {
        if (_built) return;
        _built = true;
        ConfigDataMgr config = ConfigDataMgr.Instance;
        foreach (NewSceneChapterListConfig row in CampaignRules.GetChapters(config))
            chapterMap.Add(row.ChapterID, new Chapter(row));
        foreach (NewSceneDungeonListConfig row in CampaignRules.GetDungeons(config)) dungeonMap.Add(row.ID, new Dungeon(row));
        foreach (Dictionary<int, NewSceneNodeListConfig> rows in config.NewSceneNodeListConfigs.Value?.Values ?? [])
            foreach (NewSceneNodeListConfig row in rows.Values) nodeyMap.Add(row.ID, new Node(row));

        selectedChapterId = IndexToChapterId(0);
        // The tables may have become shorter since it was saved.
        int saved = App.Current.Store.GetInt(SaveKey, 0);
        Select(saved < chapterMap.Count ? saved : -1);
    }

    /// <summary>Opens a chapter, or with −1 the whole map, and remembers it for the next start.</summary>
    public void SaveChapterIndexToLocal(int index)
    {
        Select(index);
        App.Current.Store.SetInt(SaveKey, index);
    }

    /// <summary>Opens a chapter by id; one that doesn't exist leaves the whole map.</summary>
    public void SetSelectChapterID(int chapterId)
    {
        Select(ChapterIdToIndex(chapterId));
        if (selectedChapterIndex < 0) Debug.LogError($"-- pve SetSelectChapterID {chapterId} 对应章节序列号不存在！");
    }

    public int IndexToChapterId(int index) => chapterMap.Keys.ElementAtOrDefault(index);

    /// <summary>The place of a chapter on the map; −1 if there is none of this id.</summary>
    public int ChapterIdToIndex(int chapterId) => chapterMap.Keys.ToList().IndexOf(chapterId);

    private void Select(int index)
    {
        selectedChapterIndex = index;
        if (index >= 0) selectedChapterId = IndexToChapterId(index);
    }
}
