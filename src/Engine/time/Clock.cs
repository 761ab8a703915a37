namespace VelkGame.Engine;

/// <summary>
/// The one source of time. Frames advance it; everything that waits or counts asks it, so a test can step through hours at once.
/// </summary>
public sealed class Clock : TimeProvider
{
    /// <summary>Length of a fixed step in seconds.</summary>
    public const double FixedStep = 0.02;

    // A frame that took longer (a sleeping computer, a breakpoint) doesn't throw moving things across the screen.
    private const double LongestDelta = 0.25;

    private readonly TimeZoneInfo? _zone;
    private DateTimeOffset? _steppedFrom;
    private double _timeScale = 1;

    /// <param name="steppedFrom">
    /// The date at which a clock starts that only frames move, in the zone of its player; the real time without it.
    /// </param>
    public Clock(DateTimeOffset? steppedFrom = null)
    {
        _steppedFrom = steppedFrom?.ToUniversalTime();
        if (steppedFrom is { Offset: var offset }) _zone = TimeZoneInfo.CreateCustomTimeZone("player", offset, null, null);
    }

    public override TimeZoneInfo LocalTimeZone => _zone ?? base.LocalTimeZone;

    /// <summary>Game time in seconds: stands still at time scale 0.</summary>
    public double FrameTime { get; private set; }
    public double Delta { get; private set; }
    public double UnscaledTime { get; private set; }
    /// <summary>Game time that passed in whole fixed steps.</summary>
    public double FixedTime { get; private set; }
    public int FrameCount { get; private set; }

    /// <summary>How fast game time runs, 0 to 9.</summary>
    public double TimeScale
    {
        get => _timeScale;
        set => _timeScale = Math.Clamp(value, 0, 9);
    }

    /// <summary>Sets a stepped clock forward or back, as players do with their computer's. Nothing that runs notices.</summary>
    public void Shift(TimeSpan change) => _steppedFrom += change;

    public override DateTimeOffset GetUtcNow() => _steppedFrom?.AddSeconds(UnscaledTime) ?? base.GetUtcNow();

    public override long TimestampFrequency => _steppedFrom == null ? base.TimestampFrequency : TimeSpan.TicksPerSecond;

    public override long GetTimestamp() =>
        _steppedFrom == null ? base.GetTimestamp() : (long)(UnscaledTime * TimeSpan.TicksPerSecond);

    internal void Advance(double elapsed)
    {
        UnscaledTime += elapsed;
        Delta = Math.Min(elapsed, LongestDelta) * TimeScale;
        FrameTime += Delta;
        FrameCount++;
    }

    internal bool TakeFixedStep()
    {
        // The margin keeps rounding from moving a step that is due into the next frame.
        if (FixedTime + FixedStep > FrameTime + 1e-9) return false;
        FixedTime += FixedStep;
        return true;
    }
}
