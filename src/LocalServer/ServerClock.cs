namespace VelkGame.LocalServer;

/// <summary>The server's time. Tests move it to see jobs end and days turn.</summary>
public sealed class ServerClock(TimeProvider time)
{
    private long _ahead;

    /// <summary>Unix seconds.</summary>
    public int Now => (int)(time.GetUtcNow().ToUnixTimeSeconds() + Interlocked.Read(ref _ahead));

    public void Advance(TimeSpan by) => Interlocked.Add(ref _ahead, (long)by.TotalSeconds);
}
