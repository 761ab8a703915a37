namespace VelkGame;

public enum QualityLevel
{
    Low = 0,
    Medium = 1,
    High = 2,
}

/// <summary>Graphics quality. The player's choice is saved on this computer.</summary>
public static class QualityUtil
{
    /// <summary>Frames per second.</summary>
    private const int LowFrameRate = 30, NormalFrameRate = 60;

    public static QualityLevel QualityLevel
    {
        get
        {
            int saved = App.Current.Store.GetInt(PlayerPrefsKey.Quality, (int)QualityLevel.Medium);
            return (QualityLevel)Math.Clamp(saved, (int)QualityLevel.Low, (int)QualityLevel.High);
        }
    }

    public static void SetQualityLevel(QualityLevel level)
    {
        App.Current.Store.SetInt(PlayerPrefsKey.Quality, (int)level);
        // Return to the normal frame rate first. If the new quality is low, the next line reduces the frame rate again.
        App.Current.Host.TargetFrameRate = NormalFrameRate;
        ApplySavedQuality();
    }

    /// <summary>Applies the saved graphics quality. Also called at the start of the game.</summary>
    public static void ApplySavedQuality()
    {
        if (QualityLevel == QualityLevel.Low) App.Current.Host.TargetFrameRate = LowFrameRate;
    }
}
