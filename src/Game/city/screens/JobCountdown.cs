namespace VelkGame;

/// <summary>Updates the texts and progress bar of a running job every second.</summary>
internal sealed class JobCountdown
{
    /// <summary>Value of <see cref="_shownSeconds"/> if the job's time hasn't been shown yet.</summary>
    private const int NotShownYet = -1;

    private TimedJob? _job;
    private int _shownSeconds;

    /// <summary>Sets the job to show. If it's null, nothing is updated.</summary>
    public void SetJob(TimedJob? job)
    {
        _job = job;
        _shownSeconds = NotShownYet;
    }

    /// <summary>Updates the given controls if the time left has changed. Call it once per frame.</summary>
    public void Update(Text time, Text? price = null, ProgressBar? progress = null)
    {
        if (_job == null || _job.SecondsLeft == _shownSeconds) return;

        _shownSeconds = _job.SecondsLeft;
        time.PlainText = Duration.Full(_shownSeconds);
        if (price != null)
            price.Text = CityTexts.FormatPrice(_job.Price);
        if (progress != null)
            progress.Value = _job.Progress;
    }
}
