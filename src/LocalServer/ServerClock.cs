namespace VelkGame.LocalServer;

/// <summary>The server's time, which tests can advance.</summary>
public sealed class ServerClock(TimeProvider time)
{
    /// <summary>Number of seconds after which dates fall on the same weekdays again.</summary>
    private const long Calendar = 28 * 1461 / 4 * 86400L;

    /// <summary>
    /// Times in the protocol end in January 2038. One year before that, the clock jumps back by whole calendar cycles.
    /// </summary>
    private const long End = int.MaxValue - 365 * 86400L;

    private long _ahead;

    /// <summary>Current time in Unix seconds.</summary>
    public int Now
    {
        get
        {
            long now = time.GetUtcNow().ToUnixTimeSeconds() + Interlocked.Read(ref _ahead);
            return (int)(now < End ? now : End - Calendar + (now - End) % Calendar);
        }
    }

    /// <summary>The player's offset from UTC, in seconds.</summary>
    public int PlayerUtcOffset => (int)time.LocalTimeZone.GetUtcOffset(time.GetUtcNow()).TotalSeconds;

    public void Advance(TimeSpan by) => Interlocked.Add(ref _ahead, (long)by.TotalSeconds);
}
