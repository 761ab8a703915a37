namespace VelkGame.Engine;

/// <summary>
/// An animation of a component's parts, as defined in the layout. It continues while the component is invisible. Labels mark
/// certain times in the animation, so that code can react to them.
/// </summary>
public sealed class Transition(string name, Scope owner)
{
    private readonly List<(double Time, string Label)> _labels = [];
    private readonly List<(double Time, Action Action)> _cues = [];
    private readonly List<Track> _tracks = [];
    private readonly Dictionary<string, Action?> _hooks = [];
    private Action? _onComplete;
    private double _time, _start, _end, _delay;
    private int _timesLeft;
    private bool _atStart;

    /// <summary>
    /// Changes whenever the transition starts or stops, so that code can tell whether a callback has started or stopped it.
    /// </summary>
    private int _playId;

    public string Name => name;
    public bool Playing { get; private set; }
    public bool Paused { get; set; }

    /// <summary>Duration of the transition, in seconds.</summary>
    public double TotalTime { get; internal set; }

    /// <summary>Whether to play the transition whenever the component appears.</summary>
    public bool AutoPlay { get; internal set; }

    /// <summary>How many times <see cref="AutoPlay"/> plays the transition; negative to repeat it forever.</summary>
    public int AutoTimes { get; internal set; } = 1;

    /// <summary>Whether <c>onComplete</c> is called even if the transition is started again before it's finished.</summary>
    public bool CallsBackWhenReplaced { get; internal set; }

    /// <summary>Plays the transition from the start.</summary>
    /// <param name="onComplete">
    /// Called when the transition is finished. If it's started again before that, see <see cref="CallsBackWhenReplaced"/>.
    /// </param>
    /// <param name="times">How many times to play the transition; negative to repeat it forever.</param>
    /// <param name="delay">Seconds to wait before the transition starts.</param>
    public void Play(Action? onComplete = null, int times = 1, double delay = 0) =>
        PlayBetween(0, TotalTime, onComplete, times, delay);

    public void PlayReverse(Action? onComplete = null, int times = 1, double delay = 0) =>
        PlayBetween(TotalTime, 0, onComplete, times, delay);

    /// <summary>
    /// Plays a part of the transition. It's played backward if <paramref name="from"/> is later than <paramref name="to"/>.
    /// </summary>
    public void PlayBetween(double from, double to, Action? onComplete = null, int times = 1, double delay = 0)
    {
        Action? replaced = CallsBackWhenReplaced ? _onComplete : null;
        int playId = ++_playId;
        _onComplete = null;
        replaced?.Invoke();
        // The callback may have started the transition again.
        if (playId != _playId) return;

        _start = from;
        _end = to;
        _delay = delay;
        _timesLeft = times;
        _onComplete = onComplete;
        _atStart = true;
        Paused = false;
        Playing = true;

        JumpTo(from);
        if (from == to && delay <= 0) Finish();
        else App.Current.Root.RunTransition(this);
    }

    /// <summary>Stops the transition.</summary>
    /// <param name="toEnd">Whether the parts jump to their final state.</param>
    /// <param name="callBack">Whether to call <c>onComplete</c>.</param>
    public void Stop(bool toEnd = true, bool callBack = false)
    {
        if (!Playing) return;
        if (toEnd) JumpTo(_end);
        Action? onComplete = callBack ? _onComplete : null;
        End();
        onComplete?.Invoke();
    }

    /// <summary>Jumps to a time, in seconds, without triggering labels.</summary>
    public void JumpTo(double time)
    {
        _time = time;
        foreach (Track track in _tracks) track.ShowAt(time);
    }

    /// <summary>
    /// Sets the action that runs whenever the transition passes a label. It replaces the previous action for this label.
    /// </summary>
    public void SetHook(string label, Action? action)
    {
        if (!HasLabel(label)) EngineLog.Warn($"Transition {name} has no label {label}");
        _hooks[label] = action;
    }

    public bool HasLabel(string label) => _labels.Exists(entry => entry.Label == label);

    /// <summary>Returns the time of a label, in seconds from the start.</summary>
    public double GetLabelTime(string label) => _labels.Find(entry => entry.Label == label).Time;

    internal void Add(Track track) => _tracks.Add(track);

    /// <summary>Adds an action that runs whenever the transition passes this time.</summary>
    internal void AddCue(double time, Action action)
    {
        int index = _cues.FindIndex(cue => cue.Time > time);
        _cues.Insert(index < 0 ? _cues.Count : index, (time, action));
    }

    internal void AddLabel(double time, string label)
    {
        _labels.Add((time, label));
        AddCue(time, () => _hooks.GetValueOrDefault(label)?.Invoke());
    }

    /// <summary>Advances the transition by a number of seconds. Returns false when it's finished.</summary>
    internal bool Step(double seconds)
    {
        if (owner.Ended) End();
        if (!Playing || Paused) return Playing;

        bool wasDelayed = _delay > 0;
        _delay -= seconds;
        if (_delay > 0) return true;
        // The delay has taken up a part of this frame, so advance only by the rest.
        if (wasDelayed) seconds = -_delay;

        int playId = _playId;
        while (true)
        {
            // A long frame can contain several repetitions.
            double secondsLeft = Advance(seconds, playId);
            // A label's action may have stopped the transition or started it again.
            if (playId != _playId || !Playing) return Playing;

            bool hasReachedEnd = secondsLeft >= 0;
            if (!hasReachedEnd) return true;
            if (!TakeNextRepetition()) break;
            // If the start and end are the same, continue in the next frame. Otherwise, this loop would never end.
            if (_start == _end) return true;

            _time = _start;
            _atStart = true;
            seconds = secondsLeft;
        }
        Finish();
        return Playing;
    }

    /// <summary>Moves toward the end and triggers the labels on the way.</summary>
    /// <returns>The seconds that remain after reaching the end; negative if it hasn't been reached.</returns>
    private double Advance(double seconds, int playId)
    {
        double previousTime = _time;
        double secondsLeft = seconds - Math.Abs(_end - previousTime);
        double change = _end < _start ? -seconds : seconds;
        JumpTo(secondsLeft >= 0 ? _end : previousTime + change);
        RunCues(previousTime, playId);
        return secondsLeft;
    }

    /// <summary>Counts a finished repetition. Returns whether to play the transition again.</summary>
    private bool TakeNextRepetition()
    {
        bool repeatsForever = _timesLeft <= 0;
        if (repeatsForever) return true;

        _timesLeft--;
        return _timesLeft > 0;
    }

    /// <summary>Runs the transition's actions, such as sounds, between the previous time and the current one.</summary>
    /// <param name="playId">The value of <see cref="_playId"/> at the beginning of the step.</param>
    private void RunCues(double previousTime, int playId)
    {
        double currentTime = _time;
        bool includesStart = _atStart;
        _atStart = false;

        // If the time hasn't changed yet, the start and end determine the direction.
        bool isBackward = currentTime < previousTime || (currentTime == previousTime && _end < _start);
        for (int i = 0; i < _cues.Count; i++)
        {
            // An action may stop the transition or start it again.
            if (playId != _playId || !Playing) return;

            int index = isBackward ? _cues.Count - 1 - i : i;
            (double time, Action action) = _cues[index];
            bool isPassed = isBackward
                ? time >= currentTime && time < previousTime
                : time <= currentTime && time > previousTime;
            // The previous step has already run the actions at the previous time, unless this is the first step.
            bool isAtStart = includesStart && time == previousTime;
            if (isPassed || isAtStart) Guard.Call(action, "A transition's label");
        }
    }

    private void Finish()
    {
        Action? onComplete = _onComplete;
        End();
        if (onComplete != null) Guard.Call(onComplete, "A transition's onComplete");
    }

    private void End()
    {
        Playing = false;
        _onComplete = null;
        _playId++;
    }

    /// <summary>Animates one property of a node.</summary>
    internal abstract class Track
    {
        public abstract void ShowAt(double time);
    }
}
