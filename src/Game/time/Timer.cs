namespace VelkGame;

public delegate void TimerEvent(Timer timer);

/// <summary>
/// Invokes a callback every <see cref="delay"/> seconds of game time, and a second callback after the last repetition. With a
/// repeat count of 0, the timer runs until it's stopped.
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

    /// <summary>Starts the timer. If it's already running, the current interval starts over.</summary>
    public void start()
    {
        _lastUpdateTime = TimerController.Now;
        _endless = repeatCount == 0;
        isRuning = true;
    }

    /// <summary>Stops the timer and clears its delay and repeat count, so it can't be resumed.</summary>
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
        bool isLastRepetition = !_endless && repeatCount <= 1;
        if (!_endless) repeatCount--;

        Guard.Call(() => _onTimer?.Invoke(this), "A timer");
        if (!isLastRepetition) return;

        Guard.Call(() => _onTimerComplete?.Invoke(this), "A timer's end");
        TimerController.getInstance().deleteTimer(this);
    }
}
