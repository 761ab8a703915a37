namespace VelkGame.LocalServer;

/// <summary>The server's time. Tests move it to see jobs end and days turn.</summary>
public sealed class ServerClock(TimeProvider time)
{
    private long _ahead;

    /// <summary>Unix seconds.</summary>
    public int Now => (int)(time.GetUtcNow().ToUnixTimeSeconds() + Interlocked.Read(ref _ahead));

    /// <summary>How many seconds the player's own time is ahead of UTC.</summary>
    public int PlayersZone => (int)time.LocalTimeZone.GetUtcOffset(time.GetUtcNow()).TotalSeconds;

    public void Advance(TimeSpan by) => Interlocked.Add(ref _ahead, (long)by.TotalSeconds);
}
