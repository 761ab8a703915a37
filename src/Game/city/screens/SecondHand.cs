namespace VelkGame;

/// <summary>Keeps the parts of a control that show a running job up to date, second by second.</summary>
internal sealed class SecondHand
{
    private TimedJob? _job;
    private int _shown;

    /// <summary>From now on this job is shown; null leaves the parts alone.</summary>
    public void Follow(TimedJob? job) => (_job, _shown) = (job, -1);

    /// <summary>Called once a frame.</summary>
    /// <param name="time">What is left.</param>
    /// <param name="price">The diamonds that end it now.</param>
    /// <param name="done">How much is done, from 0 to 1.</param>
    public void Show(Text time, Text? price = null, ProgressBar? done = null)
    {
        if (_job == null || _job.SecondsLeft == _shown) return;
        _shown = _job.SecondsLeft;
        time.PlainText = Duration.Full(_shown);
        if (price != null) price.Text = CityTexts.Price(_job.Price);
        if (done != null) done.Value = _job.Progress;
    }
}
