namespace VelkGame;

public static class LevelBar
{
    private const double LevelSeconds = 0.25;

    // Who wins more levels at once sees only so many.
    private const int MostLevels = 5;

    /// <summary>Runs a bar through every level that was won, or lost, and then to where it stands now.</summary>
    /// <param name="levels">Below zero for lost ones.</param>
    /// <param name="part">How much of the present level is done, 0 to 1.</param>
    /// <param name="full">Runs with each level that was won.</param>
    public static void AnimateLevels(this ProgressBar bar, int levels, double part, Action? ended = null, Action? full = null)
    {
        levels = Math.Clamp(levels, -MostLevels, MostLevels);
        double whole = bar.Max - bar.Min;
        if (levels == 0)
        {
            bar.TweenValue(bar.Min + whole * part, LevelSeconds, ended);
            return;
        }
        bool up = levels > 0;
        bar.TweenValue(up ? bar.Max : bar.Min, LevelSeconds, () =>
        {
            bar.Value = up ? bar.Min : bar.Max;
            if (up) full?.Invoke();
            bar.AnimateLevels(up ? levels - 1 : levels + 1, part, ended, full);
        });
    }
}
