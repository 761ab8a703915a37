/*
 * Connects links to the campaign by registering handlers in JumpTable and ItemSources, which
 * PlayerContext.RegisterCampaign triggers. A jump handler checks the target against WorldMap or
 * the player's level, and either goes there or shows a tip and returns false. Item sources use the
 * same unlock state, but only describe a place. Node data comes through PVEMessage, which fills
 * the shared WorldMap when the server replies.
 */
namespace VelkGame;

/// <summary>
/// Handles links to chapters, dungeons, nodes and the Daily Trials. Also describes nodes and trials in lists of places where
/// players can get an item.
/// </summary>
internal static class CampaignJumps
{
    private static WorldMap Map => WorldMap.Instance;
    private static bool AreTrialsUnlocked => PlayerContext.UserBase.Level >= TrialStatus.UnlockLevel;

    public static void Register()
    {
        JumpTable links = JumpTable.Instance;
        // The order of the numbers in a node link matters: dungeon first, then node.
        links.Register(JumpType.Node, (target, _) => GoToNode(dungeonId: target[0], nodeId: target[1]));
        links.Register(JumpType.Chapter, (target, _) => GoToChapter(target[0]));
        links.Register(JumpType.Dungeon, (target, _) => GoToDungeon(target[0]));
        links.Register(JumpType.Trials, (_, _) => GoToTrials());

        ItemSources sources = ItemSources.Instance;
        sources.Register(
            JumpType.Node,
            link => CreateItemSourceForNode(dungeonId: link.m_Key2, nodeId: link.m_Value),
            link => LoadNodes(dungeonId: link.m_Key2));
        sources.Register(JumpType.Trials, _ => CreateItemSourceForTrials());
    }

    private static bool GoToNode(int dungeonId, int nodeId)
    {
        // An unknown node fails this pattern just like a locked one, so both get the same tip.
        if (Map.GetNodeById(dungeonId, nodeId) is not { unlocked: true } node)
        {
            TipsUtil.OpenTips(Texts.StageLocked);
            return false;
        }

        // The details also show the stars and the attempts left, which may not have been loaded yet.
        LoadNodes(dungeonId);
        // LoadNodes only sends the request, so the details can open before the reply; PVEMessage
        // broadcasts Refresh once it has updated the node.
        NodeDetails.Open(PveFights.ForNode(node.config, isJump: true));
        return true;
    }

    /// <summary>Opens a chapter on the map. If the ID is 0, opens the farthest unlocked chapter.</summary>
    private static bool GoToChapter(int chapterId)
    {
        if (chapterId <= 0) chapterId = Map.IndexToChapterId(Map.farestChapterIndex);
        bool isUnlocked = Map.chapterMap.GetValueOrDefault(chapterId) is { unlocked: true };
        return GoToMap(isUnlocked, chapterId, dungeonId: -1);
    }

    private static bool GoToDungeon(int dungeonId)
    {
        Dungeon? dungeon = Map.GetDungeonById(dungeonId);
        // For an unknown dungeon, the chapter falls back to 0, which GoToMap doesn't use because
        // isUnlocked is false.
        return GoToMap(dungeon is { unlocked: true }, dungeon?.config.ChapterID ?? 0, dungeonId);
    }

    private static bool GoToMap(bool isUnlocked, int chapterId, int dungeonId)
    {
        if (isUnlocked)
            UIManager.Instance.MainUITask?.GoToMap(chapterId, dungeonId);
        else
            TipsUtil.OpenTips(Texts.AreaLocked);
        return isUnlocked;
    }

    private static bool GoToTrials()
    {
        if (!AreTrialsUnlocked)
        {
            TipsUtil.OpenTips(Localize(Texts.ReachPlayerLevel, TrialStatus.UnlockLevel));
            return false;
        }

        // Comparing with true turns a missing MainUITask into false.
        return UIManager.Instance.MainUITask?.GoTo(MainUITask.Trials) == true;
    }

    private static void LoadNodes(int dungeonId)
    {
        int chapterId = Map.GetDungeonById(dungeonId)?.config.ChapterID ?? 0;
        // Sends nothing if the dungeon's nodes are already loaded, so repeated calls are cheap.
        PVEMessage.Instance.SendGetPveDungeonNode_ex(chapterId, dungeonId);
    }

    private static ItemSource? CreateItemSourceForNode(int dungeonId, int nodeId)
    {
        WorldMap.Node? node = Map.GetNodeById(dungeonId, nodeId);
        Dungeon? dungeon = Map.GetDungeonById(dungeonId);
        // This check must come before the chapterMap indexer below, which throws if the key is
        // missing.
        if (node == null || dungeon == null) return null;

        string chapterName = WorldMap.GetChapterNameByConfig(Map.chapterMap[dungeon.config.ChapterID].config);
        string nodeName = $"{WorldMap.GetDungeonNameByConfig(dungeon.config)} {nodeId}";
        const string red = "#F4180C", green = "#18E558";
        string color = node.time < 1 ? red : green;
        // With 0 of 3 attempts left, this gives "[color=#F4180C]0[/color]/3"; only the first
        // number is colored.
        string attempts = $"[color={color}]{node.time}[/color]/{node.config.Time}";
        // A node whose configured Time is 0 gets no text about attempts.
        return new ItemSource(chapterName, nodeName, dungeon.config.Icon)
        {
            IsOpen = node.unlocked,
            AttemptsLeft = node.config.Time > 0 ? Localize(Texts.AttemptsLeftN, attempts) : "",
        };
    }

    private static ItemSource CreateItemSourceForTrials() =>
        new(Texts.MainDailyTrials, Texts.TrialsOpenTwice, "TrialsChannel") { IsOpen = AreTrialsUnlocked };
}
