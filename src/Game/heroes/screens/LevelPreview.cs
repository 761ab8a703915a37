namespace VelkGame;

/// <summary>The controls that preview a level-up.</summary>
/// <param name="Glow">Where an effect is played for each new level.</param>
internal sealed record LevelParts(ProgressBar Bar, Text Experience, Graph Glow, Text Level, Text Price);

/// <summary>Previews the level that a hero, soldier or draug reaches with more experience, and the price.</summary>
/// <param name="top">The current maximum level.</param>
/// <param name="before">The current experience, counted from the start of level 1.</param>
internal sealed class LevelPreview(LevelParts parts, ExpCurve levels, int top, int before)
{
    private const string Added = "74AC74", Full = "EDD897";

    private readonly int _beforeLevel = Math.Min(levels.LevelAt(before), top);

    public int Before => before;

    /// <summary>The experience to add.</summary>
    public int Gain { get; private set; }

    /// <summary>The level after adding the experience.</summary>
    public int Level { get; private set; } = Math.Min(levels.LevelAt(before), top);

    public int Price { get; private set; }
    public bool AtTop => Level >= top;

    /// <summary>Experience that can still be added before the maximum level is reached.</summary>
    public int Room => Math.Max(levels.GetStartExp(top) - before - Gain, 0);

    public void Show(int gain)
    {
        bool isOld = gain == Gain;
        Gain = gain;
        int exp = levels.AddExp(before, gain, top), old = Level;
        Level = Math.Min(levels.LevelAt(exp), top);
        Price = levels.GetPrice(before, exp);

        int start = levels.GetStartExp(Level), whole = levels.GetEndExp(Level) - start;
        string added = gain > 0 ? ColorUtil.AddColorF($"(+{gain})", Added) : "";
        parts.Experience.Text = AtTop
            ? ColorUtil.AddColorF("MAX", Full)
            : $"{before - levels.GetStartExp(_beforeLevel)}{added}/{whole}";
        string won = Level > _beforeLevel ? ColorUtil.AddColorF($"(+{Level - _beforeLevel})", Added) : "";
        parts.Level.Text = $"{DevelopTexts.LevelTitle}{_beforeLevel}{won}/{top}";
        parts.Price.Text = DevelopTexts.Price(Price);

        parts.Bar.Max = 1;
        double done = AtTop || whole == 0 ? 1 : (double)(exp - start) / whole;
        if (!isOld) parts.Bar.AnimateLevels(Level - old, done, onLevelGained: Cheer);
        else if (gain == 0) parts.Bar.TweenValue(done, 0);
    }

    private void Cheer()
    {
        FXManager.ShowEffectAtPackage("fx_UI_levelEXPMAX", parts.Glow);
        SoundManager.Instance.Play2DSound("ui_experience");
    }
}
