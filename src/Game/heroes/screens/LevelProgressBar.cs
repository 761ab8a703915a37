namespace VelkGame;

/// <summary>A bar with the progress to the next level. When levels are gained, it fills up once for each of them.</summary>
internal sealed class LevelProgressBar(ProgressBar bar, Text text)
{
    private (object? Owner, int Level, double Progress) _shownState;

    /// <param name="owner">The hero, soldier or draug. The bar is only animated if the owner is the same as before.</param>
    public void Show(object owner, int level, int exp, int expForLevel, bool isMaxLevel)
    {
        text.Text = isMaxLevel ? "MAX" : $"{exp}/{expForLevel}";
        text.Color = ColorUtil.StringToColor(isMaxLevel ? DevelopTexts.MaxedColor : DevelopTexts.NormalColor);

        double progress = isMaxLevel || expForLevel == 0 ? 1 : (double)exp / expForLevel;
        (object? Owner, int Level, double Progress) state = (owner, level, progress);
        // Screens also call this method when nothing has changed. In that case, don't interrupt the animation.
        if (state.Equals(_shownState)) return;

        bar.Max = 1;
        if (bar.VisibleInTree && owner.Equals(_shownState.Owner)) bar.AnimateLevels(level - _shownState.Level, state.Progress);
        else bar.TweenValue(progress, 0);
        _shownState = state;
    }
}
