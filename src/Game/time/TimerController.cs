namespace VelkGame;

/// <summary>Manages all timers and updates them, either every frame or every fixed step.</summary>
public sealed class TimerController : BehaviourSingleton<TimerController>
{
    private readonly List<Timer> _timers = [];
    private readonly List<Timer> _fixedTimers = [];
    private int _guid = 10001;

    internal static double Now => App.Current.Clock.FixedTime;

    public static TimerController getInstance() => Instance;

    /// <summary>Creates and starts a timer that's updated every frame. It stops when its owner is disposed.</summary>
    public Timer createTimer(float delay, int repeatCount, Scope? owner = null) => StartTimer(_timers, delay, repeatCount, owner);

    /// <summary>Creates and starts a timer that's updated every fixed step. It stops when its owner is disposed.</summary>
    public Timer createFixedTimer(float delay, int repeatCount, Scope? owner = null) =>
        StartTimer(_fixedTimers, delay, repeatCount, owner);

    public void deleteTimer(Timer? timer)
    {
        if (timer == null) return;
        timer.stop();
        _timers.Remove(timer);
        _fixedTimers.Remove(timer);
    }

    protected override void Update() => Tick(_timers);

    protected override void FixedUpdate() => Tick(_fixedTimers);

    private static void Tick(List<Timer> timers)
    {
        foreach (Timer timer in timers.ToArray()) timer.update();
    }

    private Timer StartTimer(List<Timer> timers, float delay, int repeatCount, Scope? owner)
    {
        var timer = new Timer(delay, repeatCount) { id = _guid++ };
        timer.start();
        timers.Add(timer);
        owner?.OnEnd(() => deleteTimer(timer));
        return timer;
    }
}
