namespace VelkGame.LocalServer;

/// <summary>The server's time. Tests move it to see jobs end and days turn.</summary>
public sealed class ServerClock(TimeProvider time)
{
    /// <summary>After so long each date falls on the same weekday again.</summary>
    private const long Calendar = 28 * 1461 / 4 * 86400L;

    /// <summary>The protocol's times end in January 2038. A year before that the clock goes back to where its calendar began.</summary>
    private const long End = int.MaxValue - 365 * 86400L;

    private long _ahead;

    /// <summary>Unix seconds.</summary>
    public int Now
    {
        get
        {
            long now = time.GetUtcNow().ToUnixTimeSeconds() + Interlocked.Read(ref _ahead);
            return (int)(now < End ? now : End - Calendar + (now - End) % Calendar);
        }
    }

    /// <summary>How many seconds the player's own time is ahead of UTC.</summary>
    public int PlayerUtcOffset => (int)time.LocalTimeZone.GetUtcOffset(time.GetUtcNow()).TotalSeconds;

    public void Advance(TimeSpan by) => Interlocked.Add(ref _ahead, (long)by.TotalSeconds);
}
