using Client;
using Common;
using Server;
using static VelkGame.ComDef;

namespace VelkGame;

/// <summary>Sends the campaign's requests and updates the <see cref="WorldMap"/> from the replies.</summary>
public sealed partial class PVEMessage : Singleton<PVEMessage>
{
    private readonly HashSet<int> _loadedChapters = [], _loadedDungeons = [];

    private static WorldMap Map => WorldMap.Instance;

    /// <summary>Loads the list of unlocked chapters.</summary>
    public void SendGetPveChapter() => NetworkManager.Instance.Send<GetPveChapterReply>(
        new ClientMessage { getPveChapter = new() },
        reply =>
        {
            Map.farestChapterIndex = reply.chapterList.Count - 1;
            // The reply to a victory doesn't always name the chapter that it unlocked.
            foreach (PveChapter told in reply.chapterList)
                if (Map.chapterMap.TryGetValue(told.chapterID, out Chapter? chapter) && !chapter.unlocked)
                    chapter.isNew = chapter.unlocked = true;
        });

    /// <summary>
    /// Loads the dungeons of a chapter and raises <see cref="EMPveEventType.DungeonReply"/>, even if the request fails.
    /// </summary>
    public void SendGetPveDungeon(int chapterId)
    {
        NetworkManager.Instance.Send<GetPveDungeonReply>(
            new ClientMessage { getPveDungeon = new() { chapterId = chapterId } },
            reply =>
            {
                UpdateFrom(reply);
                RaiseEvents();
            },
            result =>
            {
                ServerMessages.ShowError(result);
                RaiseEvents();
            });

        static void RaiseEvents()
        {
            EventManager.BrocastT(EMPveEventType.Refresh);
            EventManager.BrocastT(EMPveEventType.DungeonReply);
        }
    }

    /// <summary>Loads the dungeons of a chapter unless they're already known. Returns whether a request was sent.</summary>
    public bool SendGetPveDungeon_ex(int chapterId)
    {
        if (_loadedChapters.Contains(chapterId)) return false;
        SendGetPveDungeon(chapterId);
        return true;
    }

    /// <summary>
    /// Loads the nodes of a dungeon and raises <see cref="EMPveEventType.DungeonNodeReply"/>, even if the request fails.
    /// </summary>
    public void SendGetPveDungeonNode(int chapterId, int dungeonId)
    {
        NetworkManager.Instance.Send<GetPveDungeonNodeReply>(
            new ClientMessage { getPveDungeonNode = new() { chapterId = chapterId, dungeonId = dungeonId } },
            reply =>
            {
                UpdateFrom(reply);
                RaiseEvents();
            },
            _ => RaiseEvents());

        static void RaiseEvents()
        {
            EventManager.BrocastT(EMPveEventType.Refresh);
            EventManager.BrocastT(EMPveEventType.DungeonNodeReply);
        }
    }

    /// <summary>Loads the nodes of a dungeon unless they're already known. Returns whether a request was sent.</summary>
    public bool SendGetPveDungeonNode_ex(int chapterId, int dungeonId)
    {
        if (_loadedDungeons.Contains(dungeonId)) return false;
        SendGetPveDungeonNode(chapterId, dungeonId);
        return true;
    }

    /// <summary>
    /// Discards the attempts left at all nodes after the daily reset. Dungeons are reloaded when they're opened again.
    /// </summary>
    public void ReloadAttempts()
    {
        _loadedDungeons.Clear();
        // Reload the dungeon of the current fight, too. After following a link, it isn't the one that's selected on the map.
        foreach (int id in new HashSet<int> { Map.selectedDungeonId, FightUtil.Session.Setup.DungeonId })
            if (Map.GetDungeonById(id) is { } dungeon) SendGetPveDungeonNode(dungeon.config.ChapterID, id);
    }

    private void UpdateFrom(GetPveDungeonReply reply)
    {
        _loadedChapters.Add(reply.chapterID);
        bool isFarthest = Map.ChapterIdToIndex(reply.chapterID) == Map.farestChapterIndex;
        for (int i = 0; i < reply.dungeonList.Count; i++)
        {
            PveDungeon told = reply.dungeonList[i];
            if (Map.GetDungeonById(told.dungeonID) is not { } dungeon) continue;
            dungeon.unlocked = true;
            dungeon.passed = i < reply.dungeonList.Count - 1 || !isFarthest;
            // There's no next dungeon to unlock after the last one, so only its nodes show whether it's completed.
            if (dungeon == Map.dungeonMap.Values.Last()) SendGetPveDungeonNode_ex(reply.chapterID, told.dungeonID);
            dungeon.star = told.star;
            dungeon.Chests[0] = told.rewardFirst;
            dungeon.Chests[1] = told.rewardSecond;
            dungeon.Chests[2] = told.rewardLast;
            for (int chest = 1; chest <= dungeon.Chests.Length; chest++)
                if (dungeon.Chests[chest - 1] == RECEIVE_STATUS.STATUS_UNRECEIVE
                    && told.star >= Map.GetDungeonBoxStarByRewardId(told.dungeonID, chest))
                    dungeon.Chests[chest - 1] = RECEIVE_STATUS.STATUS_RECEIVABLE;
        }
    }

    private void UpdateFrom(GetPveDungeonNodeReply reply)
    {
        // A locked dungeon has no nodes yet. Load them again after it's unlocked.
        if (reply.nodeList.Count > 0) _loadedDungeons.Add(reply.dungeonID);
        foreach (PveNode told in reply.nodeList)
        {
            if (Map.GetNodeById(reply.dungeonID, told.nodeId) is not { } node) continue;
            if (!node.unlocked) TrackUtil.LogPixel($"Pve_{reply.dungeonID}_{told.nodeId}");
            node.unlocked = true;
            node.isPass = told.isPass;
            node.isReward = told.isReward;
            node.star = told.star;
            node.time = told.dayTimes;
        }
    }
}
