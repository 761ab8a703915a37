namespace VelkGame;

/// <summary>
/// A countdown in whole seconds. Update actions are called whenever the remaining time changes. Each of the other actions is
/// called once, when a certain number of seconds is left.
/// </summary>
public sealed class TimeEvent(int key, int time)
{
    private readonly List<(int Point, Action Action)> _timePointActions = [];
    private readonly ListenerList<Action<int>> _updateActions = new();
    private bool _pause;

    public int m_Key { get; } = key;

    /// <summary>Server time of the last update.</summary>
    internal long LastUpdateTime { get; set; } = EngineUtil.GetServerTime();

    /// <summary>Remaining seconds.</summary>
    public int m_Time { get; private set; } = time;

    public void AddUpdateAction(Action<int> action, Scope? owner = null)
    {
        if (_updateActions.Contains(action))
        {
            Debug.LogError("update action is existed");
            return;
        }
        _updateActions.Add(action);
        owner?.OnEnd(() => _updateActions.Remove(action));
    }

    public void RemoveUpdateAction(Action<int> action)
    {
        if (!_updateActions.Remove(action)) Debug.LogError("update action is not existed");
    }

    /// <summary>Raises an event as soon as only <paramref name="timePoint"/> seconds are left.</summary>
    public void AddAction(int timePoint, Enum key) => AddAction(timePoint, () => EventManager.BrocastT(key));
    public void AddAction<T>(int timePoint, GameEvent<T> key, T value) =>
        AddAction(timePoint, () => EventManager.BrocastT(key, value));

    public void AddAction(int timePoint, Action action) => _timePointActions.Add((timePoint, action));

    public void ClearAction() => _timePointActions.Clear();

    public void AddTime(int seconds)
    {
        // When restarting a finished countdown, ignore the time since it ended.
        if (m_Time < 1) LastUpdateTime = EngineUtil.GetServerTime();
        m_Time += seconds;
        // No time has elapsed, but this calls the actions for the new remaining time.
        UpdateTime(0);
    }

    public void MinusTime(int seconds) => AddTime(-seconds);

    public void SetPauseState(bool pause) => _pause = pause;

    /// <summary>
    /// Subtracts elapsed seconds from the remaining time. Does nothing while the countdown is paused or once it has finished.
    /// </summary>
    /// <param name="seconds">Number of seconds; negative to extend the countdown.</param>
    public void UpdateTime(int seconds)
    {
        if (m_Time < 1 || _pause) return;

        m_Time = Math.Max(0, m_Time - seconds);
        List<(int Point, Action Action)> due = _timePointActions.FindAll(entry => entry.Point >= m_Time);
        _timePointActions.RemoveAll(entry => entry.Point >= m_Time);
        foreach ((int point, Action action) in due) Guard.Call(action, $"Countdown point {point}");
        if (due.Count > 0) UIManager.ScheduleRefresh();

        foreach (Action<int> action in _updateActions) Guard.Call(action, m_Time, "A countdown's update");
    }
}
