using Common;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>The player's progress in the campaign, by dungeon ID.</summary>
    public Dictionary<int, DungeonProgress> Campaign { get; set; } = [];

    /// <summary>Time until which the player can sweep without tickets, because of a monthly card.</summary>
    public int SweepCardUntil { get; set; }
}

public sealed class DungeonProgress
{
    /// <summary>Best number of stars at each node that the player has won. Nodes can only be won in order.</summary>
    public List<int> Stars { get; set; } = [];

    /// <summary>Nodes whose reward for the first victory has been claimed.</summary>
    public HashSet<int> Awards { get; set; } = [];

    /// <summary>Star chests that have been opened.</summary>
    public HashSet<int> Chests { get; set; } = [];
}

// The player's progress in the campaign.
public sealed partial class GameSession
{
    public DungeonProgress GetDungeonProgress(int dungeonId)
    {
        if (!Save.Campaign.TryGetValue(dungeonId, out DungeonProgress? progress)) Save.Campaign[dungeonId] = progress = new();
        return progress;
    }

    /// <summary>Returns the dungeons that the player can enter, in their order.</summary>
    public List<NewSceneDungeonListConfig> GetUnlockedDungeons()
    {
        List<NewSceneDungeonListConfig> open = [];
        foreach (NewSceneDungeonListConfig dungeon in CampaignRules.GetDungeons(Config))
        {
            open.Add(dungeon);
            if (!IsWon(dungeon.DungeonID)) break;
        }
        return open;
    }

    /// <summary>Returns the next node to win, or the last one if the player has won them all.</summary>
    public NewSceneNodeListConfig GetFarthestNode()
    {
        int dungeon = GetUnlockedDungeons()[^1].DungeonID;
        IReadOnlyDictionary<int, NewSceneNodeListConfig> nodes = CampaignRules.GetNodes(Config, dungeon);
        return nodes[Math.Min(GetNodesWon(dungeon) + 1, nodes.Count)];
    }

    /// <summary>Returns a node's table row, or null if the player hasn't unlocked it.</summary>
    public NewSceneNodeListConfig? FindUnlockedNode(int dungeonId, int nodeId) =>
        GetUnlockedDungeons().Exists(dungeon => dungeon.DungeonID == dungeonId) && nodeId <= GetNodesWon(dungeonId) + 1
            ? CampaignRules.GetNodes(Config, dungeonId).GetValueOrDefault(nodeId)
            : null;

    public int GetNodesWon(int dungeonId) => Save.Campaign.GetValueOrDefault(dungeonId)?.Stars.Count ?? 0;

    private bool IsWon(int dungeonId) => GetNodesWon(dungeonId) >= CampaignRules.GetNodes(Config, dungeonId).Count;

    /// <summary>Returns the best number of stars that the player has won at a node.</summary>
    public int GetNodeStars(int dungeonId, int nodeId) =>
        Save.Campaign.GetValueOrDefault(dungeonId)?.Stars.ElementAtOrDefault(nodeId - 1) ?? 0;

    public int GetDungeonStars(int dungeonId) => Save.Campaign.GetValueOrDefault(dungeonId)?.Stars.Sum() ?? 0;

    public RECEIVE_STATUS GetChestStatus(int dungeonId, int chest) => GetStatus(
        Save.Campaign.GetValueOrDefault(dungeonId)?.Chests.Contains(chest) == true,
        GetDungeonStars(dungeonId) >= CampaignRules.GetStarsForChest(CampaignRules.GetNodes(Config, dungeonId).Count, chest));

    /// <summary>Returns the status of the reward for the first victory at a node.</summary>
    public RECEIVE_STATUS GetFirstVictoryStatus(NewSceneNodeListConfig node) => GetStatus(
        Save.Campaign.GetValueOrDefault(node.DungeonID)?.Awards.Contains(node.Node) == true,
        GetNodesWon(node.DungeonID) >= node.Node);

    private static RECEIVE_STATUS GetStatus(bool isTaken, bool isEarned) =>
        isTaken ? RECEIVE_STATUS.STATUS_RECEIVE : isEarned ? RECEIVE_STATUS.STATUS_RECEIVABLE : RECEIVE_STATUS.STATUS_UNRECEIVE;

    /// <summary>Returns how many fights are left at a node today, or 0 if there's no limit.</summary>
    public int GetAttemptsLeft(NewSceneNodeListConfig node) =>
        Math.Max(node.Time * (1 + GetDailyCount(GetResetsKey(node))) - GetDailyCount(GetFightsKey(node)), 0);

    /// <summary>Subtracts the cost of fights at a node, or returns the reason why that's not possible.</summary>
    public RESULT PayForFights(NewSceneNodeListConfig node, int times)
    {
        if (node.Time > 0 && GetAttemptsLeft(node) < times) return RESULT.RESULT_FAIL_TIMES;
        if (node.Time > 0) AddToDailyCount(GetFightsKey(node), times);
        IEnumerable<IntInt> price = CityUtil.GetIntInt(node.Consume).Select(part => new IntInt(part.m_Key, part.m_Value * times));
        return Pay(price) ? RESULT.RESULT_SUCCESS : RESULT.PAY_FAIL_RESOURCE;
    }

    /// <summary>Gives the player what a victory at a node earns: the guaranteed items, and random ones from each group.</summary>
    public List<Item> GiveDrops(NewSceneNodeListConfig node) =>
    [
        .. Give(CityUtil.GetIntInt(node.InevitableDrop)),
        .. CityUtil.GetIntInt(node.OutputGroupID).SelectMany(group =>
            Enumerable.Range(0, group.m_Value).SelectMany(_ => GiveRandomItem(group.m_Key))),
    ];

    internal static string GetFightsKey(NewSceneNodeListConfig node) => $"node {node.DungeonID}.{node.Node}";

    internal static string GetResetsKey(NewSceneNodeListConfig node) => $"reset {node.DungeonID}.{node.Node}";
}
