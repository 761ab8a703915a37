namespace VelkGame;

/// <summary>
/// A countdown in whole seconds. Actions bound to a point run once, when the remaining time falls to it or below, in the order
/// the points were bound; update actions run at every count with what remains.
/// </summary>
public sealed class TimeEvent(int key, int time)
{
    private readonly List<(int Point, Action Action)> _timePointActions = [];
    private readonly ListenerList<Action<int>> _updateActions = new();
    private bool _pause;

    public int m_Key { get; } = key;

    /// <summary>The server's time up to which it has counted.</summary>
    internal long CountedTime { get; set; } = EngineUtil.GetServerTime();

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

    /// <summary>Raises the event <paramref name="key"/> at the point.</summary>
    public void AddAction(int timePoint, Enum key) => AddAction(timePoint, () => EventManager.BrocastT(key));
    public void AddAction<T>(int timePoint, Notice<T> key, T value) =>
        AddAction(timePoint, () => EventManager.BrocastT(key, value));

    public void AddAction(int timePoint, Action action) => _timePointActions.Add((timePoint, action));

    public void ClearAction() => _timePointActions.Clear();

    public void AddTime(int seconds)
    {
        // One that has ended begins anew: what went by since doesn't count.
        if (m_Time < 1) CountedTime = EngineUtil.GetServerTime();
        m_Time += seconds;
        UpdateTime(0);
    }

    public void MinusTime(int seconds) => AddTime(-seconds);

    public void SetPauseState(bool pause) => _pause = pause;

    /// <summary>Counts down, or up when the server's clock was set back. A finished or paused countdown does nothing.</summary>
    public void UpdateTime(int seconds)
    {
        if (m_Time < 1 || _pause) return;
        m_Time = Math.Max(0, m_Time - seconds);
        var due = _timePointActions.FindAll(bound => bound.Point >= m_Time);
        _timePointActions.RemoveAll(bound => bound.Point >= m_Time);
        foreach ((int point, Action action) in due) Guard.Call(action, $"Countdown point {point}");
        if (due.Count > 0) UIManager.RefreshSoon();
        foreach (Action<int> action in _updateActions) Guard.Call(action, m_Time, "A countdown's update");
    }
}
