namespace VelkGame;

/// <summary>Manages all countdowns. They follow the server time, so they don't drift or stop while the computer sleeps.</summary>
public sealed class TimeEventManager : BehaviourSingleton<TimeEventManager>
{
    private readonly Dictionary<int, TimeEvent> _events = [];
    private int _lastKey;
    private long _lastUpdateTime = EngineUtil.GetServerTime();

    public TimeEvent CreateTimeEvent(int time)
    {
        var timeEvent = new TimeEvent(GetKey(), time);
        _events.Add(timeEvent.m_Key, timeEvent);
        return timeEvent;
    }

    /// <summary>Returns a new key. Keys are never reused, so a late removal can't affect a different countdown.</summary>
    public int GetKey() => ++_lastKey;

    public void ReduceTime(int key, int time)
    {
        if (_events.TryGetValue(key, out TimeEvent? timeEvent))
            timeEvent.UpdateTime(time);
        else
            Debug.LogError($"event dic not contains key : {key}");
    }

    public void RemoveEvent(int key)
    {
        if (!_events.Remove(key)) Debug.LogError($"event dic not contains key : {key}");
    }

    protected override void LateUpdate()
    {
        long now = EngineUtil.GetServerTime();
        if (now == _lastUpdateTime) return;

        _lastUpdateTime = now;
        foreach (TimeEvent timeEvent in _events.Values.ToArray())
        {
            // This countdown may have been removed while another one was updated.
            bool isRemoved = !_events.ContainsKey(timeEvent.m_Key);
            int passed = (int)(now - timeEvent.LastUpdateTime);
            if (isRemoved || passed == 0) continue;

            timeEvent.LastUpdateTime = now;
            timeEvent.UpdateTime(passed);
        }
    }
}
