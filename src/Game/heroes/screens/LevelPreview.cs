namespace VelkGame;

/// <summary>The controls that preview a level-up.</summary>
/// <param name="Glow">Where an effect is played for each new level.</param>
internal sealed record LevelPreviewControls(ProgressBar Bar, Text Experience, Graph Glow, Text Level, Text Price);

/// <summary>Previews the level that a hero, soldier or draug reaches with more experience, and the price.</summary>
/// <param name="maxLevel">The current maximum level.</param>
/// <param name="currentExp">The current experience, counted from the start of level 1.</param>
internal sealed class LevelPreview(LevelPreviewControls controls, ExpCurve levels, int maxLevel, int currentExp)
{
    private const string AddedColor = "74AC74", MaxColor = "EDD897";

    private readonly int _beforeLevel = Math.Min(levels.LevelAt(currentExp), maxLevel);

    public int CurrentExp => currentExp;

    /// <summary>The experience to add.</summary>
    public int Gain { get; private set; }

    /// <summary>The level after adding the experience.</summary>
    public int Level { get; private set; } = Math.Min(levels.LevelAt(currentExp), maxLevel);

    public int Price { get; private set; }
    public bool IsMaxLevel => Level >= maxLevel;

    /// <summary>Experience that can still be added before the maximum level is reached.</summary>
    public int RemainingExp => Math.Max(levels.GetStartExp(maxLevel) - currentExp - Gain, 0);

    public void Show(int gain)
    {
        bool hasChanged = gain != Gain;
        int previousLevel = Level;
        int exp = levels.AddExp(currentExp, gain, maxLevel);
        Gain = gain;
        Level = Math.Min(levels.LevelAt(exp), maxLevel);
        Price = levels.GetPrice(currentExp, exp);

        int startExp = levels.GetStartExp(Level);
        int expForLevel = levels.GetEndExp(Level) - startExp;
        ShowTexts(expForLevel);

        controls.Bar.Max = 1;
        double progress = IsMaxLevel || expForLevel == 0 ? 1 : (double)(exp - startExp) / expForLevel;
        if (hasChanged) controls.Bar.AnimateLevels(Level - previousLevel, progress, onLevelGained: PlayLevelUpEffect);
        else if (gain == 0) controls.Bar.TweenValue(progress, 0);
    }

    private void ShowTexts(int expForLevel)
    {
        int ownExp = currentExp - levels.GetStartExp(_beforeLevel);
        controls.Experience.Text = IsMaxLevel
            ? ColorUtil.AddColorF("MAX", MaxColor)
            : $"{ownExp}{FormatGain(Gain)}/{expForLevel}";
        controls.Level.Text = $"{DevelopTexts.LevelTitle}{_beforeLevel}{FormatGain(Level - _beforeLevel)}/{maxLevel}";
        controls.Price.Text = DevelopTexts.Price(Price);
    }

    private static string FormatGain(int gain) => gain > 0 ? ColorUtil.AddColorF($"(+{gain})", AddedColor) : "";

    private void PlayLevelUpEffect()
    {
        FXManager.ShowEffectAtPackage("fx_UI_levelEXPMAX", controls.Glow);
        SoundManager.Instance.Play2DSound("ui_experience");
    }
}
