using Common;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>The player's progress in the campaign, by dungeon ID.</summary>
    public Dictionary<int, DungeonProgress> Campaign { get; set; } = [];

    /// <summary>Unix time until which a monthly card lets the player sweep without tickets.</summary>
    public int SweepCardUntil { get; set; }
}

public sealed class DungeonProgress
{
    /// <summary>Best number of stars at each node that the player has won. Nodes can only be won in order.</summary>
    public List<int> Stars { get; set; } = [];

    /// <summary>Nodes whose reward for the first victory has been claimed.</summary>
    public HashSet<int> Awards { get; set; } = [];

    /// <summary>Numbers of the star chests that the player has opened in this dungeon.</summary>
    public HashSet<int> Chests { get; set; } = [];
}

// The player's progress in the campaign.
public sealed partial class GameSession
{
    public DungeonProgress GetDungeonProgress(int dungeonId)
    {
        if (!Save.Campaign.TryGetValue(dungeonId, out DungeonProgress? progress))
        {
            progress = new();
            Save.Campaign[dungeonId] = progress;
        }
        return progress;
    }

    /// <summary>Returns the dungeons that the player can enter, in the order of the campaign.</summary>
    public List<NewSceneDungeonListConfig> GetUnlockedDungeons()
    {
        List<NewSceneDungeonListConfig> unlocked = [];
        foreach (NewSceneDungeonListConfig dungeon in CampaignRules.GetDungeons(Config))
        {
            unlocked.Add(dungeon);
            if (!IsDungeonWon(dungeon.DungeonID)) break;
        }
        return unlocked;
    }

    /// <summary>Returns the next node to win, or the last one if the player has won them all.</summary>
    public NewSceneNodeListConfig GetFarthestNode()
    {
        int dungeon = GetUnlockedDungeons()[^1].DungeonID;
        IReadOnlyDictionary<int, NewSceneNodeListConfig> nodes = CampaignRules.GetNodes(Config, dungeon);
        return nodes[Math.Min(GetNodesWon(dungeon) + 1, nodes.Count)];
    }

    /// <summary>Returns a node's table row, or null if the player hasn't unlocked it.</summary>
    public NewSceneNodeListConfig? FindUnlockedNode(int dungeonId, int nodeId)
    {
        bool isDungeonUnlocked = GetUnlockedDungeons().Exists(dungeon => dungeon.DungeonID == dungeonId);
        bool isNodeUnlocked = isDungeonUnlocked && nodeId <= GetNodesWon(dungeonId) + 1;
        return isNodeUnlocked ? CampaignRules.GetNodes(Config, dungeonId).GetValueOrDefault(nodeId) : null;
    }

    public int GetNodesWon(int dungeonId) => Save.Campaign.GetValueOrDefault(dungeonId)?.Stars.Count ?? 0;

    private bool IsDungeonWon(int dungeonId) => GetNodesWon(dungeonId) >= CampaignRules.GetNodes(Config, dungeonId).Count;

    /// <summary>Returns the best number of stars that the player has won at a node.</summary>
    public int GetNodeStars(int dungeonId, int nodeId) =>
        Save.Campaign.GetValueOrDefault(dungeonId)?.Stars.ElementAtOrDefault(nodeId - 1) ?? 0;

    public int GetDungeonStars(int dungeonId) => Save.Campaign.GetValueOrDefault(dungeonId)?.Stars.Sum() ?? 0;

    /// <param name="chest">Number of the chest, from 1 to 3.</param>
    public RECEIVE_STATUS GetChestStatus(int dungeonId, int chest)
    {
        int nodeCount = CampaignRules.GetNodes(Config, dungeonId).Count;
        bool isEarned = GetDungeonStars(dungeonId) >= CampaignRules.GetStarsForChest(nodeCount, chest);
        bool isClaimed = Save.Campaign.GetValueOrDefault(dungeonId)?.Chests.Contains(chest) == true;
        return GetRewardStatus(isClaimed, isEarned);
    }

    /// <summary>Returns the status of the reward for the first victory at a node.</summary>
    public RECEIVE_STATUS GetFirstVictoryStatus(NewSceneNodeListConfig node)
    {
        bool isEarned = GetNodesWon(node.DungeonID) >= node.Node;
        bool isClaimed = Save.Campaign.GetValueOrDefault(node.DungeonID)?.Awards.Contains(node.Node) == true;
        return GetRewardStatus(isClaimed, isEarned);
    }

    private static RECEIVE_STATUS GetRewardStatus(bool isClaimed, bool isEarned)
    {
        if (isClaimed) return RECEIVE_STATUS.STATUS_RECEIVE;
        return isEarned ? RECEIVE_STATUS.STATUS_RECEIVABLE : RECEIVE_STATUS.STATUS_UNRECEIVE;
    }

    /// <summary>Returns how many fights are left at a node today, or 0 if there's no limit.</summary>
    public int GetAttemptsLeft(NewSceneNodeListConfig node)
    {
        int attempts = node.Time * (1 + GetDailyCount(GetResetsKey(node)));
        return Math.Max(attempts - GetDailyCount(GetFightsKey(node)), 0);
    }

    /// <summary>Subtracts the cost of fights at a node, or returns the reason why that's not possible.</summary>
    public RESULT PayForFights(NewSceneNodeListConfig node, int times)
    {
        bool isLimited = node.Time > 0;
        if (isLimited)
        {
            if (GetAttemptsLeft(node) < times) return RESULT.RESULT_FAIL_TIMES;

            // If the player can't pay the price, refusing the request also undoes this.
            AddToDailyCount(GetFightsKey(node), times);
        }

        IEnumerable<IntInt> price = CityUtil.GetIntInt(node.Consume).Select(part => new IntInt(part.m_Key, part.m_Value * times));
        bool isPaid = Pay(price);
        return isPaid ? RESULT.RESULT_SUCCESS : RESULT.PAY_FAIL_RESOURCE;
    }

    /// <summary>
    /// Gives the player the rewards for a victory at a node: the guaranteed items, and random ones from each group.
    /// </summary>
    public List<Item> GiveDrops(NewSceneNodeListConfig node)
    {
        List<Item> drops = Give(CityUtil.GetIntInt(node.InevitableDrop));
        foreach (IntInt group in CityUtil.GetIntInt(node.OutputGroupID))
        {
            (int outputId, int count) = (group.m_Key, group.m_Value);
            for (int i = 0; i < count; i++) drops.AddRange(GiveRandomItem(outputId));
        }
        return drops;
    }

    internal static string GetFightsKey(NewSceneNodeListConfig node) => $"node {node.DungeonID}.{node.Node}";

    internal static string GetResetsKey(NewSceneNodeListConfig node) => $"reset {node.DungeonID}.{node.Node}";
}
