namespace VelkGame;

/// <summary>Requests data from the server when it's due, with a pause between retries.</summary>
public sealed class ThrottledRequest(Action send)
{
    private const int AskAgainSeconds = 10;

    private long _asked;

    public void SendIf(bool isDue)
    {
        long now = EngineUtil.GetServerTime();
        if (!isDue || now < _asked + AskAgainSeconds) return;
        _asked = now;
        send();
    }
}
