using Common;

namespace VelkGame;

/// <summary>
/// Shows what the player has received: first each new hero and soldier, then all items together. If a pop-up is already open, the
/// next ones wait.
/// </summary>
public sealed class RewardPopups : Singleton<RewardPopups>
{
    private readonly Queue<(string Screen, (string, object?) Content)> _queue = new();
    private UITaskBase? _screen;
    private UIIntent? _shownIntent;

    public static void Show(IReadOnlyList<Item> items) => Instance.Add(items);

    /// <summary>Adds pop-ups for new items to the queue, and opens the first one unless another is still open.</summary>
    private void Add(IReadOnlyList<Item> items)
    {
        List<Item> plainItems = [];
        foreach (Item item in MergeItems(items))
        {
            var card = LuckyTurnData.Create(item, item.isHero);
            if (card.type == EMLuckyItemType.Item)
                plainItems.Add(item);
            else
                _queue.Enqueue((ComDef.LuckyObtainTipsUITask, ("card", card)));
        }
        if (plainItems.Count > 0) _queue.Enqueue((ComDef.ObtainingItems, ("list", plainItems)));

        // A reward pop-up that's still open shows the next one when it closes, unless another feature has reused its screen.
        bool willOpenNext = _screen is { State: TaskBase.TaskState.Running } && _screen.Intent == _shownIntent;
        if (!willOpenNext) ShowNext();
    }

    /// <summary>Combines items that are listed several times, and adds up their counts.</summary>
    private static IEnumerable<Item> MergeItems(IReadOnlyList<Item> items)
    {
        foreach (IGrouping<(int, IS_HERO), Item> sameItems in items.GroupBy(item => (item.configId, item.isHero)))
        {
            Item first = sameItems.First();
            yield return new Item
            {
                instanceId = first.instanceId,
                configId = first.configId,
                isHero = first.isHero,
                count = sameItems.Sum(item => item.count),
            };
        }
    }

    private void ShowNext()
    {
        if (!_queue.TryDequeue(out (string Screen, (string, object?) Content) next)) return;

        _screen = UIManager.Instance.Open(next.Screen, push: false, next.Content, ("closed", (Action)ShowNext));
        _shownIntent = _screen?.Intent;
    }
}
