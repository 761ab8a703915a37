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
            foreach (PveChapter unlocked in reply.chapterList)
            {
                // This list may be the first sign that a victory has unlocked a chapter.
                Chapter? chapter = Map.chapterMap.GetValueOrDefault(unlocked.chapterID);
                if (chapter is { unlocked: false }) chapter.UnlockAsNew();
            }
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
            onFailure: result =>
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
                // The reply contains yesterday's attempts. They couldn't be reloaded while this request was pending.
                if (PlayerContext.Instance.AttemptsReset!.IsMessageOutdated) SendGetPveDungeonNode(chapterId, dungeonId);
            },
            onFailure: _ => RaiseEvents());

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
    /// Reloads the attempts left at nodes after the daily reset, but only for the selected dungeon and the dungeon of the current
    /// fight. Other dungeons are reloaded when the player opens them.
    /// </summary>
    public void ReloadAttempts()
    {
        _loadedDungeons.Clear();
        // The current fight may be in a different dungeon than the one that's selected on the map, because the player can also
        // follow a link to a fight.
        HashSet<int> dungeonIds = [Map.selectedDungeonId, FightUtil.Session.Setup.DungeonId];
        foreach (int id in dungeonIds)
        {
            if (Map.GetDungeonById(id) is { } dungeon) SendGetPveDungeonNode(dungeon.config.ChapterID, id);
        }
    }

    private void UpdateFrom(GetPveDungeonReply reply)
    {
        _loadedChapters.Add(reply.chapterID);
        bool isFarthestChapter = Map.ChapterIdToIndex(reply.chapterID) == Map.farestChapterIndex;
        for (int i = 0; i < reply.dungeonList.Count; i++)
        {
            PveDungeon progress = reply.dungeonList[i];
            if (Map.GetDungeonById(progress.dungeonID) is not { } dungeon) continue;

            // Dungeons are unlocked one after another, so all except the last unlocked one are completed.
            bool isLastUnlocked = isFarthestChapter && i == reply.dungeonList.Count - 1;
            dungeon.unlocked = true;
            dungeon.passed = !isLastUnlocked;

            // No dungeon follows the campaign's last one, so only its nodes tell whether it's completed.
            bool isEndOfCampaign = dungeon == Map.dungeonMap.Values.Last();
            if (isEndOfCampaign) SendGetPveDungeonNode_ex(reply.chapterID, progress.dungeonID);

            dungeon.star = progress.star;
            UpdateChests(dungeon, progress);
        }
    }

    private static void UpdateChests(Dungeon dungeon, PveDungeon progress)
    {
        RECEIVE_STATUS[] chests = dungeon.Chests;
        chests[0] = progress.rewardFirst;
        chests[1] = progress.rewardSecond;
        chests[2] = progress.rewardLast;

        // Some servers leave it to the client to unlock the chests.
        for (int i = 0; i < chests.Length; i++)
        {
            bool hasEnoughStars = progress.star >= Map.GetDungeonBoxStarByRewardId(progress.dungeonID, i + 1);
            if (hasEnoughStars && chests[i] == RECEIVE_STATUS.STATUS_UNRECEIVE) chests[i] = RECEIVE_STATUS.STATUS_RECEIVABLE;
        }
    }

    private void UpdateFrom(GetPveDungeonNodeReply reply)
    {
        // The server sends no nodes for a locked dungeon, so they have to be loaded again after the dungeon is unlocked.
        if (reply.nodeList.Count > 0) _loadedDungeons.Add(reply.dungeonID);
        foreach (PveNode progress in reply.nodeList)
        {
            if (Map.GetNodeById(reply.dungeonID, progress.nodeId) is not { } node) continue;

            // Report to the analytics server that the player has unlocked the node.
            if (!node.unlocked) TrackUtil.LogPixel($"Pve_{reply.dungeonID}_{progress.nodeId}");
            node.unlocked = true;
            node.isPass = progress.isPass;
            node.isReward = progress.isReward;
            node.star = progress.star;
            node.time = progress.dayTimes;
        }
    }
}
