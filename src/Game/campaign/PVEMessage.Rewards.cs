using Client;
using Common;
using Server;
using static VelkGame.ComDef;

namespace VelkGame;

// Requests for star chests, rewards for first victories, additional attempts and sweeps.
public sealed partial class PVEMessage
{
    /// <summary>
    /// Whether a sweep is in progress or its results are still open. A new player level isn't announced until all results have
    /// been shown.
    /// </summary>
    public bool IsSweeping { get; internal set; }

    /// <summary>Claims a star chest. <paramref name="chest"/> is 1, 2 or 3.</summary>
    public void SendGetPveStarReward(Dungeon dungeon, int chest)
    {
        var request = new GetPveStarReward
        {
            chapterId = dungeon.config.ChapterID, dungeonId = dungeon.config.DungeonID, rewardId = chest,
        };
        NetworkManager.Instance.Send<GetPveStarRewardReply>(
            new ClientMessage { getPveStarReward = request },
            reply =>
            {
                dungeon.Chests[chest - 1] = RECEIVE_STATUS.STATUS_RECEIVE;
                ShowRewards(reply.itemList);
            });
    }

    /// <summary>Claims the reward for the first victory at a node.</summary>
    public void SendGetPveNodeReward(WorldMap.Node node)
    {
        var request = new GetPveNodeReward
        {
            chapterId = GetChapterId(node), dungeonId = node.config.DungeonID, nodeId = node.config.Node,
        };
        NetworkManager.Instance.Send<GetPveNodeRewardReply>(
            new ClientMessage { getPveNodeReward = request },
            reply =>
            {
                node.isReward = RECEIVE_STATUS.STATUS_RECEIVE;
                ShowRewards(reply.itemList);
            });
    }

    /// <summary>Buys new attempts at a node for today.</summary>
    public void SendResetNode(WorldMap.Node node)
    {
        var request = new SetPveDungeonNodeReset
        {
            chapterId = GetChapterId(node), dungeonId = node.config.DungeonID, nodeId = node.config.Node,
        };
        NetworkManager.Instance.Send<SetPveDungeonNodeResetReply>(
            new ClientMessage { setPveDungeonNodeReset = request },
            reply =>
            {
                node.time = reply.dayTimes;
                EventManager.BrocastT(EMPveEventType.Refresh);
            });
    }

    /// <summary>Sweeps a node one or more times and opens a screen with the loot.</summary>
    public void SendGetPveFastReward(WorldMap.Node node, int times)
    {
        var request = new GetPveFastReward
        {
            chapterId = GetChapterId(node),
            dungeonId = node.config.DungeonID,
            nodeId = node.config.Node,
            times = times,
        };
        // If the sweep succeeds, this is reset when the player closes the screen with the loot.
        IsSweeping = true;
        NetworkManager.Instance.Send<GetPveFastRewardReply>(
            new ClientMessage { getPveFastReward = request },
            reply =>
            {
                node.time = reply.dayTimes;
                UIManager.Instance.Open(ComDef.SweepAway, push: false, ("itemlist", GetLoot(reply)));
                EventManager.BrocastT(EMPveEventType.Refresh);
            },
            onFailure: result =>
            {
                IsSweeping = false;
                ServerMessages.ShowError(result);
            });
    }

    /// <summary>Adds up the items of each type, in the order in which the types first appear.</summary>
    public static List<Item> UnionItemList(IEnumerable<Item> items)
    {
        IEnumerable<IGrouping<int, Item>> itemsByType = items.GroupBy(item => item.configId);
        return [.. itemsByType.Select(type => new Item { configId = type.Key, count = type.Sum(item => item.count) })];
    }

    /// <summary>Returns the loot of each sweep. If there were several sweeps, the total loot follows at the end.</summary>
    internal static List<List<Item>> GetLoot(GetPveFastRewardReply reply)
    {
        List<List<Item>> loot = [];
        for (int i = 0; i < reply.allItemList.Count; i++)
        {
            List<Currency> currencies = reply.allCurrencyList.ElementAtOrDefault(i)?.currency ?? [];
            List<Item> sweepLoot = [.. reply.allItemList[i].item];
            sweepLoot.AddRange(currencies.Select(currency => new Item { configId = (int)currency.type, count = currency.num }));
            loot.Add(sweepLoot);
        }

        if (loot.Count > 1) loot.Add(UnionItemList(loot.SelectMany(sweep => sweep)));
        return loot;
    }

    private static int GetChapterId(WorldMap.Node node) => Map.GetDungeonById(node.config.DungeonID)?.config.ChapterID ?? 0;

    private static void ShowRewards(ItemManager? rewards)
    {
        RewardPopups.Show(rewards?.item ?? []);
        EventManager.BrocastT(EMPveEventType.Refresh);
    }
}
