namespace VelkGame.Engine;

/// <summary>The source of time for the whole game. Frames advance it, so tests can skip hours.</summary>
public sealed class Clock : TimeProvider
{
    /// <summary>Length of a fixed step, in seconds.</summary>
    public const double FixedStep = 0.02;

    // Long frames, such as after a breakpoint or when the computer wakes up, shouldn't make moving objects jump.
    private const double MaxDelta = 0.25;

    private readonly TimeZoneInfo? _zone;
    private DateTimeOffset? _simulatedStart;
    private double _timeScale = 1;

    /// <param name="simulatedStart">
    /// Start time of a simulated clock, which only advances with the frames, in the player's time zone. If null, the clock uses
    /// real time.
    /// </param>
    public Clock(DateTimeOffset? simulatedStart = null)
    {
        if (simulatedStart == null) return;
        _simulatedStart = simulatedStart.Value.ToUniversalTime();
        _zone = TimeZoneInfo.CreateCustomTimeZone(
            "player", simulatedStart.Value.Offset, displayName: null, standardDisplayName: null);
    }

    public override TimeZoneInfo LocalTimeZone => _zone ?? base.LocalTimeZone;

    /// <summary>Game time in seconds. It doesn't advance while the time scale is 0.</summary>
    public double FrameTime { get; private set; }
    /// <summary>Game time since the last frame, in seconds.</summary>
    public double Delta { get; private set; }
    /// <summary>Real time in seconds, regardless of the time scale.</summary>
    public double UnscaledTime { get; private set; }
    /// <summary>Game time at the last fixed step.</summary>
    public double FixedTime { get; private set; }
    public int FrameCount { get; private set; }

    /// <summary>Speed of game time, from 0 to 9.</summary>
    public double TimeScale
    {
        get => _timeScale;
        set => _timeScale = Math.Clamp(value, 0, 9);
    }

    /// <summary>
    /// Changes the date of a simulated clock, as if the player had set the computer's clock. Timers aren't affected.
    /// </summary>
    public void ShiftDate(TimeSpan change) => _simulatedStart += change;

    public override DateTimeOffset GetUtcNow() => _simulatedStart?.AddSeconds(UnscaledTime) ?? base.GetUtcNow();

    public override long TimestampFrequency => _simulatedStart == null ? base.TimestampFrequency : TimeSpan.TicksPerSecond;

    public override long GetTimestamp() =>
        _simulatedStart == null ? base.GetTimestamp() : (long)(UnscaledTime * TimeSpan.TicksPerSecond);

    internal void Advance(double elapsed)
    {
        UnscaledTime += elapsed;
        Delta = Math.Min(elapsed, MaxDelta) * TimeScale;
        FrameTime += Delta;
        FrameCount++;
    }

    /// <summary>Advances the fixed time by one step. Returns false if no step is due in this frame.</summary>
    internal bool TryTakeFixedStep()
    {
        // Allow for rounding errors, which could delay the step until the next frame.
        if (FixedTime + FixedStep > FrameTime + 1e-9) return false;
        FixedTime += FixedStep;
        return true;
    }
}
