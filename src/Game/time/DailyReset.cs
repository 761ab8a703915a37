namespace VelkGame;

/// <summary>Counts down to a daily reset, and invokes a callback after each one.</summary>
public sealed class DailyReset
{
    /// <summary>Seconds to wait after the reset, in case the server's clock is slightly behind.</summary>
    private const int ResetDelay = 2;

    private readonly int _afterMidnight;

    /// <summary>Date of the most recent reset.</summary>
    public DateTime LastResetDate { get; private set; }

    /// <param name="afterMidnight">Time of the reset, in seconds after midnight.</param>
    public DailyReset(int afterMidnight, Action onReset)
    {
        _afterMidnight = afterMidnight;
        App.Current.Every(1, CheckForReset, PlayerContext.Instance.Session);

        void CheckForReset()
        {
            // The server time isn't known before login.
            if (!PlayerContext.UserBase.IsReady) return;

            DateTime resetDate = GetResetDate(ResetDelay);
            bool wasReset = LastResetDate != default && LastResetDate != resetDate;
            if (wasReset) onReset();
            LastResetDate = resetDate;
        }
    }

    /// <summary>The current date. When a new day begins, <see cref="LastResetDate"/> changes slightly later.</summary>
    public DateTime Today => GetResetDate(delay: 0);

    /// <summary>
    /// Whether the server sent the message that's being processed before the most recent reset. Messages set the server time, so
    /// this is only valid until the next one arrives.
    /// </summary>
    public bool IsMessageOutdated => Today < LastResetDate;

    /// <summary>Time until the next reset, as hh:mm:ss.</summary>
    public string TimeLeft => Duration.Clock((long)TimeUtils.RefreshCountDown(_afterMidnight));

    private DateTime GetResetDate(int delay) =>
        TimeUtils.GetDateTimeBySeconds(EngineUtil.GetServerTime() - _afterMidnight - delay).Date;
}
