namespace VelkGame;

/// <summary>
/// The bar of a page that tells how far somebody has come within his level. It runs through the levels that he wins.
/// </summary>
internal sealed class LevelStanding(ProgressBar bar, Text words)
{
    private (object? Who, int Level, double Part) _shown;

    /// <param name="who">Somebody else's bar stands at once where he is.</param>
    public void Show(object who, int level, int done, int whole, bool atTop)
    {
        words.Text = atTop ? "MAX" : $"{done}/{whole}";
        words.Color = ColorUtil.StringToColor(atTop ? DevelopTexts.MaxedColor : DevelopTexts.EnoughColor);

        (object? Who, int Level, double Part) now = (who, level, atTop || whole == 0 ? 1 : (double)done / whole);
        // A gain is told more than once, and the bar is on its way already.
        if (now.Equals(_shown)) return;
        bar.Max = 1;
        if (bar.VisibleInTree && who.Equals(_shown.Who)) bar.AnimateLevels(level - _shown.Level, now.Part);
        else bar.TweenValue(now.Part, 0);
        _shown = now;
    }
}
