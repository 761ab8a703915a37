namespace VelkGame;

public delegate void TimerEvent(Timer timer);

/// <summary>
/// Calls a procedure every <see cref="delay"/> seconds of game time, a number of times or, with a count of 0, for ever;
/// and a second one after the last time.
/// </summary>
public sealed class Timer(float delay, int repeatCount)
{
    private TimerEvent? _onTimer;
    private TimerEvent? _onTimerComplete;
    private double _lastUpdateTime;
    private bool _endless;

    public int id { get; internal set; } = -1;
    public string name { get; set; } = "";
    public object?[]? param { get; set; }
    public float delay { get; private set; } = delay;
    public int repeatCount { get; private set; } = repeatCount;
    public bool isRuning { get; private set; }

    public void addTimerEventListener(TimerEvent onTimer) => _onTimer = onTimer;

    public void addTimerCompleteEventListener(TimerEvent onTimerComplete) => _onTimerComplete = onTimerComplete;

    /// <summary>Starts, or begins the interval anew.</summary>
    public void start()
    {
        _lastUpdateTime = TimerController.Now;
        _endless = repeatCount == 0;
        isRuning = true;
    }

    /// <summary>Stops for good: the interval and the count are gone too.</summary>
    public void stop()
    {
        repeatCount = 0;
        delay = 0;
        isRuning = false;
    }

    internal void update()
    {
        double now = TimerController.Now;
        if (!isRuning || now - _lastUpdateTime < delay) return;
        _lastUpdateTime = now;
        bool last = !_endless && repeatCount-- <= 1;
        Guard.Call(() => _onTimer?.Invoke(this), "A timer");
        if (!last) return;
        Guard.Call(() => _onTimerComplete?.Invoke(this), "A timer's end");
        TimerController.getInstance().deleteTimer(this);
    }
}
