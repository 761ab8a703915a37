namespace VelkGame.Engine;

/// <summary>A prepared movement of a component's children: a pose for each moment, with labels that code can wait for.</summary>
public sealed class Transition(string name)
{
    private readonly Dictionary<string, Action?> _hooks = [];
    private readonly SortedList<double, string> _labels = [];
    private Action? _onComplete;
    private double _time, _end, _delay;
    private int _timesLeft;
    private bool _backwards;

    public string Name => name;
    public bool Playing { get; private set; }
    public bool Paused { get; set; }

    /// <summary>Length in seconds.</summary>
    public double TotalTime { get; internal set; }

    /// <summary>Plays from the start. A new play takes the place of a running one.</summary>
    /// <param name="times">How often; below 0 is endless.</param>
    public void Play(Action? onComplete = null, int times = 1, double delay = 0) =>
        Start(onComplete, times, delay, 0, TotalTime, backwards: false);

    public void PlayBetween(double from, double to, Action? onComplete = null, int times = 1, double delay = 0) =>
        Start(onComplete, times, delay, from, to, backwards: false);

    public void PlayReverse(Action? onComplete = null, int times = 1, double delay = 0) =>
        Start(onComplete, times, delay, TotalTime, 0, backwards: true);

    /// <summary>Ends the play; with <paramref name="toEnd"/> in its last pose, otherwise where it stands.</summary>
    public void Stop(bool toEnd = true, bool callBack = false)
    {
        if (!Playing) return;
        Playing = false;
        if (toEnd) SetPose(_end);
        Action? done = _onComplete;
        _onComplete = null;
        if (callBack) done?.Invoke();
    }

    /// <summary>Takes the pose of a moment at once, without playing.</summary>
    public void SetPose(double time) => _time = time;

    /// <summary>Runs an action whenever the play passes a label; replaces the one that was there.</summary>
    public void SetHook(string label, Action? action) => _hooks[label] = action;

    public double LabelTime(string label)
    {
        int index = _labels.IndexOfValue(label);
        return index < 0 ? 0 : _labels.Keys[index];
    }

    internal void AddLabel(string label, double time) => _labels[time] = label;

    internal void Step(float seconds)
    {
        if (!Playing || Paused) return;
        if (_delay > 0)
        {
            _delay -= seconds;
            return;
        }
        double before = _time;
        _time = _backwards ? Math.Max(_time - seconds, _end) : Math.Min(_time + seconds, _end);
        SetPose(_time);
        foreach ((double time, string label) in _labels)
            if (_backwards ? time < before && time >= _time : time > before && time <= _time) _hooks.GetValueOrDefault(label)?.Invoke();
        if (_time == _end && Playing) Stop(callBack: true);
    }

    private void Start(Action? onComplete, int times, double delay, double from, double to, bool backwards)
    {
        _timesLeft = times;
        _delay = delay;
        _onComplete = onComplete;
        _backwards = backwards;
        _end = to;
        Playing = true;
        SetPose(from);
    }
}
