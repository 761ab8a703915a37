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

    private void Add(IReadOnlyList<Item> items)
    {
        IEnumerable<Item> kinds = items.GroupBy(item => (item.configId, item.isHero), (kind, parts) => new Item
        {
            instanceId = parts.First().instanceId, configId = kind.configId, isHero = kind.isHero,
            count = parts.Sum(part => part.count),
        });
        ILookup<bool, LuckyTurnData> cards = kinds.Select(item => LuckyTurnData.Create(item, item.isHero))
            .ToLookup(card => card.type == EMLuckyItemType.Item);
        foreach (LuckyTurnData somebody in cards[false]) _queue.Enqueue((ComDef.LuckyObtainTipsUITask, ("card", somebody)));
        List<Item> things = [.. cards[true].Select(card => card.serverItem)];
        if (things.Count > 0) _queue.Enqueue((ComDef.ObtainingItems, ("list", things)));
        if (_screen is not { State: TaskBase.TaskState.Running } || _screen.Intent != _shownIntent) ShowNext();
    }

    private void ShowNext()
    {
        if (!_queue.TryDequeue(out (string Screen, (string, object?) Content) next)) return;
        _screen = UIManager.Instance.Open(next.Screen, push: false, next.Content, ("closed", (Action)ShowNext));
        _shownIntent = _screen?.Intent;
    }
}
