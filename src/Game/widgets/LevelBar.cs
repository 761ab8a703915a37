namespace VelkGame;

public static class LevelBar
{
    private const double SecondsPerLevel = 0.25;

    private const int MaxAnimatedLevels = 5;

    /// <summary>Animates a progress bar through all levels that were gained or lost.</summary>
    /// <param name="levels">Number of levels; negative if they were lost.</param>
    /// <param name="progress">Progress within the final level, from 0 to 1.</param>
    /// <param name="onLevelGained">Called for each level gained.</param>
    public static void AnimateLevels(
        this ProgressBar bar, int levels, double progress, Action? onEnd = null, Action? onLevelGained = null)
    {
        levels = Math.Clamp(levels, -MaxAnimatedLevels, MaxAnimatedLevels);
        if (levels == 0)
        {
            double length = bar.Max - bar.Min;
            bar.TweenValue(bar.Min + length * progress, SecondsPerLevel, onEnd);
        }
        else if (levels > 0)
        {
            bar.TweenValue(bar.Max, SecondsPerLevel, () =>
            {
                bar.Value = bar.Min;
                onLevelGained?.Invoke();
                bar.AnimateLevels(levels - 1, progress, onEnd, onLevelGained);
            });
        }
        else
        {
            bar.TweenValue(bar.Min, SecondsPerLevel, () =>
            {
                bar.Value = bar.Max;
                bar.AnimateLevels(levels + 1, progress, onEnd, onLevelGained);
            });
        }
    }
}
