using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>Returns how many more days sweeps are free because of a monthly card, or 0 if they cost tickets.</summary>
    public Func<int> SweepCardDays { get; set; } = () => 0;

    public int SweepTickets => BackPackData.GetBackPackItemsCountByConfigId(CampaignRules.SweepTicket);

    /// <summary>Countdown to the daily reset of the attempts at nodes.</summary>
    public DailyReset? AttemptsReset { get; private set; }

    [Subscribes]
    private void RegisterCampaign()
    {
        AttemptsReset = new DailyReset(afterMidnight: 0, PVEMessage.Instance.ReloadAttempts);
        ServerMessages.On<GetPveLastLogReply>(WorldMap.Instance.UnlockUpTo, ServerMessages.ShowError);
        CampaignJumps.Register();
    }
}

public sealed partial class WorldMap
{
    /// <summary>Whether the player's progress has been loaded.</summary>
    public bool IsReady { get; private set; }

    /// <summary>
    /// Unlocks all chapters, dungeons and nodes up to the farthest node where the player can fight. Stars and rewards are loaded
    /// separately.
    /// </summary>
    internal void UnlockUpTo(GetPveLastLogReply reply)
    {
        farestChapterIndex = ChapterIdToIndex(reply.chapterId);
        // If the player has started over, the chapter that was selected before may be locked again.
        if (selectedChapterIndex > farestChapterIndex) Select(farestChapterIndex);

        foreach (Chapter chapter in chapterMap.Values)
        {
            if (chapter.config.ChapterID <= reply.chapterId) chapter.unlocked = true;
        }

        foreach (Dungeon dungeon in dungeonMap.Values)
        {
            bool isInEarlierChapter = dungeon.config.ChapterID < reply.chapterId;
            bool isInLastChapter = dungeon.config.ChapterID == reply.chapterId;
            bool isReached = isInLastChapter && dungeon.config.DungeonID <= reply.dungeonId;
            if (isInEarlierChapter || isReached) dungeon.unlocked = true;
        }

        foreach (Node node in nodeyMap.Values)
        {
            bool isInEarlierDungeon = node.config.DungeonID < reply.dungeonId;
            bool isInLastDungeon = node.config.DungeonID == reply.dungeonId;
            bool isReached = isInLastDungeon && node.config.Node <= reply.nodeId;
            if (isInEarlierDungeon || isReached) node.unlocked = true;
        }

        IsReady = true;
        EventManager.Brocast(PVEDefine.OnAwake);
    }
}
