namespace VelkGame;

/// <summary>Handles links to nodes, chapters, dungeons and the Daily Trials, and describes them as sources of items.</summary>
internal static class CampaignJumps
{
    private static WorldMap Map => WorldMap.Instance;
    private static bool AreTrialsUnlocked => PlayerContext.UserBase.Level >= TrialWindow.UnlockLevel;

    public static void Register()
    {
        JumpTable jumps = JumpTable.Instance;
        jumps.Register(JumpType.Node, (to, _) => GoToNode(to[0], to[1]));
        jumps.Register(JumpType.Trials, (_, _) => GoToTrials());
        // Without a chapter, the link leads to the farthest unlocked one.
        jumps.Register(JumpType.Chapter, (to, _) =>
        {
            int chapter = to[0] > 0 ? to[0] : Map.IndexToChapterId(Map.farestChapterIndex);
            return GoToMap(Map.chapterMap.GetValueOrDefault(chapter) is { unlocked: true }, chapter, -1);
        });
        jumps.Register(JumpType.Dungeon, (to, _) =>
        {
            Dungeon? dungeon = Map.GetDungeonById(to[0]);
            return GoToMap(dungeon is { unlocked: true }, dungeon?.config.ChapterID ?? 0, to[0]);
        });
        ItemSources.Instance.Register(JumpType.Node, way => CreateItemSource(way.m_Key2, way.m_Value), way => LoadNodes(way.m_Key2));
        ItemSources.Instance.Register(
            JumpType.Trials, _ => new ItemSource(Texts.MainDailyTrials, Texts.TrialsOpenTwice, "TrialsChannel")
        {
            IsOpen = AreTrialsUnlocked,
        });
    }

    private static bool GoToNode(int dungeonId, int nodeId)
    {
        if (Map.GetNodeById(dungeonId, nodeId) is not { unlocked: true } node)
        {
            TipsUtil.OpenTips(Texts.StageLocked);
            return false;
        }
        LoadNodes(dungeonId);
        NodeDetails.Open(PveFights.ForNode(node.config, isJump: true));
        return true;
    }

    private static bool GoToMap(bool isUnlocked, int chapterId, int dungeonId)
    {
        if (!isUnlocked) TipsUtil.OpenTips(Texts.AreaLocked);
        else UIManager.Instance.MainUITask?.GoToMap(chapterId, dungeonId);
        return isUnlocked;
    }

    private static bool GoToTrials()
    {
        if (AreTrialsUnlocked) return UIManager.Instance.MainUITask?.GoTo(MainUITask.Trials) == true;
        TipsUtil.OpenTips(Localize(Texts.ReachPlayerLevel, TrialWindow.UnlockLevel));
        return false;
    }

    private static void LoadNodes(int dungeonId) =>
        PVEMessage.Instance.SendGetPveDungeonNode_ex(Map.GetDungeonById(dungeonId)?.config.ChapterID ?? 0, dungeonId);

    private static ItemSource? CreateItemSource(int dungeonId, int nodeId)
    {
        if (Map.GetNodeById(dungeonId, nodeId) is not { } node || Map.GetDungeonById(dungeonId) is not { } dungeon) return null;
        Chapter chapter = Map.chapterMap[dungeon.config.ChapterID];
        string left = $"[color={(node.time < 1 ? "#F4180C" : "#18E558")}]{node.time}[/color]/{node.config.Time}";
        return new ItemSource(
            WorldMap.GetChapterNameByConfig(chapter.config), $"{WorldMap.GetDungeonNameByConfig(dungeon.config)} {nodeId}",
            dungeon.config.Icon)
        {
            IsOpen = node.unlocked,
            AttemptsLeft = node.config.Time > 0 ? Localize(Texts.AttemptsLeftN, left) : "",
        };
    }
}
