namespace VelkGame;

/// <summary>The clock of a fight. It counts ticks of 1/60 s and runs scheduled actions.</summary>
public sealed class FightClock
{
    public const int TicksPerSecond = 60;

    private readonly PriorityQueue<Action, (long Tick, long Order)> _scheduled = new();
    private long _nextOrder;

    public long Tick { get; private set; }
    public double Now => (double)Tick / TicksPerSecond;

    /// <summary>
    /// Runs an action after a delay, which is rounded up to whole ticks. Actions for the same tick run in the order of their
    /// calls.
    /// </summary>
    public void After(double seconds, Action action)
    {
        // Without this tolerance, rounding errors could add a tick.
        long ticks = Math.Max(1, (long)Math.Ceiling(seconds * TicksPerSecond - 1e-6));
        _scheduled.Enqueue(action, (Tick + ticks, _nextOrder++));
    }

    public void Advance() => Tick++;

    public void RunDueActions()
    {
        while (_scheduled.TryPeek(out Action? action, out (long Tick, long Order) due) && due.Tick <= Tick)
        {
            _scheduled.Dequeue();
            action();
        }
    }

    public void Clear() => _scheduled.Clear();
}
