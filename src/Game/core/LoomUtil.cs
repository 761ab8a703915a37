using System.Collections.Concurrent;
using VelkGame.Engine;

namespace VelkGame;

/// <summary>Runs actions on the game's thread: in the next frame, or when some game time has passed. Any thread may queue.</summary>
public sealed class LoomUtil : BehaviourSingleton<LoomUtil>
{
    private readonly ConcurrentQueue<DelayedQueueItem> _queued = new();
    private readonly List<DelayedQueueItem> _waiting = [];

    private readonly record struct DelayedQueueItem(double Delay, double Time, Action Action);

    public static void QueueOnMainThread(Action action) => QueueOnMainThread(action, 0);

    public static void QueueOnMainThread(float time, Action action) => QueueOnMainThread(action, time);

    public static void QueueOnMainThread(Action action, float time) =>
        Instance._queued.Enqueue(new(time, App.Current.Clock.FrameTime + time, action));

    /// <summary>First what waits for no time, then what has come due, each in the order it was queued.</summary>
    protected override void Update()
    {
        for (int count = _queued.Count; count > 0 && _queued.TryDequeue(out DelayedQueueItem item); count--)
        {
            if (item.Delay == 0) Guard.Call(item.Action, "A queued action");
            else _waiting.Add(item);
        }
        double now = App.Current.Clock.FrameTime;
        foreach (DelayedQueueItem item in _waiting.FindAll(item => item.Time <= now))
        {
            _waiting.Remove(item);
            Guard.Call(item.Action, "A delayed action");
        }
    }
}
