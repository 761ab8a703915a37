namespace VelkGame;

/// <summary>The controls that preview a level-up.</summary>
/// <param name="Glow">Where an effect is played for each new level.</param>
internal sealed record LevelPreviewControls(ProgressBar Bar, Text Experience, Graph Glow, Text Level, Text Price);

/// <summary>Previews which level a hero, soldier or draug will reach with additional experience, and what that costs.</summary>
/// <param name="maxLevel">The current maximum level.</param>
/// <param name="currentExp">The current experience, counted from the start of level 1.</param>
internal sealed class LevelPreview(LevelPreviewControls controls, ExpCurve levels, int maxLevel, int currentExp)
{
    private const string AddedColor = "74AC74", MaxColor = "EDD897";

    private readonly int _beforeLevel = Math.Min(levels.GetLevelForExp(currentExp), maxLevel);

    public int CurrentExp => currentExp;

    /// <summary>Experience that would be added.</summary>
    public int AddedExp { get; private set; }

    /// <summary>Level that would be reached with the added experience.</summary>
    public int ReachedLevel { get; private set; } = Math.Min(levels.GetLevelForExp(currentExp), maxLevel);

    public int Price { get; private set; }
    public bool IsMaxLevel => ReachedLevel >= maxLevel;

    /// <summary>Experience that can still be added before the maximum level is reached.</summary>
    public int RemainingExp => Math.Max(levels.GetLevelStartExp(maxLevel) - currentExp - AddedExp, 0);

    /// <summary>How much experience it takes to get from the reached level to the next one.</summary>
    private int ExpForLevel => levels.GetLevelEndExp(ReachedLevel) - levels.GetLevelStartExp(ReachedLevel);

    public void Show(int addedExp)
    {
        bool hasChanged = addedExp != AddedExp;
        int previousLevel = ReachedLevel;
        int newExp = levels.AddExp(currentExp, addedExp, maxLevel);
        AddedExp = addedExp;
        ReachedLevel = Math.Min(levels.GetLevelForExp(newExp), maxLevel);
        Price = levels.GetExpPrice(currentExp, newExp);
        ShowLevelAndExp();

        controls.Bar.Max = 1;
        double progress = GetLevelProgress(newExp);
        if (hasChanged) controls.Bar.AnimateLevels(ReachedLevel - previousLevel, progress, onLevelGained: PlayLevelUpEffect);
        // Nothing is selected yet, so show the current progress without an animation.
        else if (addedExp == 0) controls.Bar.TweenValue(progress, 0);
    }

    /// <summary>Returns how much of the reached level is complete, from 0 to 1.</summary>
    private double GetLevelProgress(int exp)
    {
        if (IsMaxLevel || ExpForLevel == 0) return 1;
        return (double)(exp - levels.GetLevelStartExp(ReachedLevel)) / ExpForLevel;
    }

    private void ShowLevelAndExp()
    {
        // The gains are in parentheses. For example, the texts are "20(+150)/300" and "Level 4(+1)/30".
        int expSinceLevelStart = currentExp - levels.GetLevelStartExp(_beforeLevel);
        controls.Experience.Text = IsMaxLevel
            ? ColorUtil.AddColorF("MAX", MaxColor)
            : $"{expSinceLevelStart}{FormatGain(AddedExp)}/{ExpForLevel}";

        string levelGain = FormatGain(ReachedLevel - _beforeLevel);
        controls.Level.Text = $"{DevelopTexts.LevelLabel}{_beforeLevel}{levelGain}/{maxLevel}";
        controls.Price.Text = DevelopTexts.FormatPrice(Price);
    }

    private static string FormatGain(int gain) => gain > 0 ? ColorUtil.AddColorF($"(+{gain})", AddedColor) : "";

    private void PlayLevelUpEffect()
    {
        FXManager.ShowEffectAtPackage("fx_UI_levelEXPMAX", controls.Glow);
        SoundManager.Instance.Play2DSound("ui_experience");
    }
}
