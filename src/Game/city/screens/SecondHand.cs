namespace VelkGame;

/// <summary>Updates the texts and progress bar of a running job every second.</summary>
internal sealed class SecondHand
{
    private TimedJob? _job;
    private int _shown;

    /// <summary>Sets the job to show. If it's null, nothing is updated.</summary>
    public void Follow(TimedJob? job) => (_job, _shown) = (job, -1);

    /// <summary>Updates these controls if a second has passed. Call it once per frame.</summary>
    /// <param name="time">Shows the time left.</param>
    /// <param name="price">Shows the price in diamonds for finishing instantly.</param>
    /// <param name="done">Shows the progress.</param>
    public void Show(Text time, Text? price = null, ProgressBar? done = null)
    {
        if (_job == null || _job.SecondsLeft == _shown) return;
        _shown = _job.SecondsLeft;
        time.PlainText = Duration.Full(_shown);
        if (price != null) price.Text = CityTexts.Price(_job.Price);
        if (done != null) done.Value = _job.Progress;
    }
}
