namespace VelkGame;

/// <summary>A bar with the progress to the next level. When levels are gained, it fills up once for each of them.</summary>
internal sealed class LevelStanding(ProgressBar bar, Text words)
{
    private (object? Who, int Level, double Part) _shown;

    /// <param name="who">The hero, soldier or draug. The bar isn't animated if it's a different one than before.</param>
    public void Show(object who, int level, int done, int whole, bool atTop)
    {
        words.Text = atTop ? "MAX" : $"{done}/{whole}";
        words.Color = ColorUtil.StringToColor(atTop ? DevelopTexts.MaxedColor : DevelopTexts.EnoughColor);

        (object? Who, int Level, double Part) now = (who, level, atTop || whole == 0 ? 1 : (double)done / whole);
        // This is called several times for the same gain, and the bar is already moving.
        if (now.Equals(_shown)) return;
        bar.Max = 1;
        if (bar.VisibleInTree && who.Equals(_shown.Who)) bar.AnimateLevels(level - _shown.Level, now.Part);
        else bar.TweenValue(now.Part, 0);
        _shown = now;
    }
}
