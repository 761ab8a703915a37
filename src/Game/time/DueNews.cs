namespace VelkGame;

/// <summary>Requests data from the server when it's due, with a pause between retries.</summary>
public sealed class DueNews(Action ask)
{
    private const int AskAgainSeconds = 10;

    private long _asked;

    public void AskIf(bool isDue)
    {
        long now = EngineUtil.GetServerTime();
        if (!isDue || now < _asked + AskAgainSeconds) return;
        _asked = now;
        ask();
    }
}
