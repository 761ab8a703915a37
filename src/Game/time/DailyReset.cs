namespace VelkGame;

/// <summary>
/// Counts down to the moment of the day at which something begins anew, and asks for it once, when that has passed: also while no
/// screen shows it.
/// </summary>
public sealed class DailyReset
{
    /// <summary>The server's clock may be a little behind.</summary>
    private const int Patience = 2;

    private readonly int _afterMidnight;

    /// <summary>The day that has begun with the last such moment.</summary>
    public DateTime Day { get; private set; }

    /// <param name="afterMidnight">When it happens, in seconds.</param>
    public DailyReset(int afterMidnight, Action ask)
    {
        _afterMidnight = afterMidnight;
        App.Current.Every(1, () =>
        {
            // Before the login nobody knows the server's clock.
            if (!PlayerContext.UserBase.IsReady) return;
            DateTime day = TimeUtils.GetDateTimeBySeconds(EngineUtil.GetServerTime() - afterMidnight - Patience).Date;
            if (Day != default && day != Day) ask();
            Day = day;
        }, PlayerContext.Instance.Session);
    }

    /// <summary>The time that is left, as on a clock.</summary>
    public string Left => Duration.Clock((long)TimeUtils.RefreshCountDown(_afterMidnight));
}
