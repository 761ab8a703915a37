namespace VelkGame;

/// <summary>The time of one fight: ticks of 1/60 s, and the actions that wait for theirs.</summary>
public sealed class FightClock
{
    public const int TicksPerSecond = 60;

    private readonly PriorityQueue<Action, (long Tick, long Order)> _waiting = new();
    private long _order;

    public long Tick { get; private set; }
    public double Now => (double)Tick / TicksPerSecond;

    /// <summary>
    /// Runs the action at the first tick at or past its time; actions of one tick run in the order of their calls.
    /// </summary>
    public void After(double seconds, Action action)
    {
        // A third of a tenth is not quite 2 ticks in binary; the small allowance keeps such sums on their tick.
        long ticks = Math.Max(1, (long)Math.Ceiling(seconds * TicksPerSecond - 1e-6));
        _waiting.Enqueue(action, (Tick + ticks, _order++));
    }

    public void Advance() => Tick++;

    public void RunDue()
    {
        while (_waiting.TryPeek(out _, out (long Tick, long Order) due) && due.Tick <= Tick) _waiting.Dequeue()();
    }

    public void Clear() => _waiting.Clear();
}
