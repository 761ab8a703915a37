namespace VelkGame;

/// <summary>Asks the server for what is due, but doesn't press one that has no news yet.</summary>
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
