namespace VelkGame;

/// <summary>Requests data from the server when it needs to be updated, with a pause between retries.</summary>
public sealed class ThrottledRequest(Action send)
{
    private const int RetryInterval = 10;

    private long _lastRequestTime;

    public void SendIf(bool isDue)
    {
        long now = EngineUtil.GetServerTime();
        bool isTooEarly = now < _lastRequestTime + RetryInterval;
        if (!isDue || isTooEarly) return;

        _lastRequestTime = now;
        send();
    }
}
