namespace VelkGame.LocalServer;

/// <summary>The server's time, which tests can advance.</summary>
public sealed class ServerClock(TimeProvider time)
{
    /// <summary>Length of a calendar cycle in seconds. After 28 years, dates fall on the same weekdays again.</summary>
    private const long CalendarCycle = 28 * 1461 / 4 * 86400L;

    /// <summary>
    /// Times in the protocol end in January 2038. One year before that, the clock jumps back by whole calendar cycles.
    /// </summary>
    private const long MaxTime = int.MaxValue - 365 * 86400L;

    private long _secondsAdvanced;

    /// <summary>Current time in Unix seconds.</summary>
    public int Now
    {
        get
        {
            long now = time.GetUtcNow().ToUnixTimeSeconds() + Interlocked.Read(ref _secondsAdvanced);
            return (int)(now < MaxTime ? now : MaxTime - CalendarCycle + (now - MaxTime) % CalendarCycle);
        }
    }

    /// <summary>The player's offset from UTC, in seconds.</summary>
    public int PlayerUtcOffset => (int)time.LocalTimeZone.GetUtcOffset(time.GetUtcNow()).TotalSeconds;

    public void Advance(TimeSpan by) => Interlocked.Add(ref _secondsAdvanced, (long)by.TotalSeconds);
}
