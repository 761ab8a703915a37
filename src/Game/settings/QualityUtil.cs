namespace VelkGame;

public enum QualityLevel
{
    Low = 0,
    Medium = 1,
    High = 2,
}

/// <summary>How much the game may ask of the graphics. The player's choice is kept on this device.</summary>
public static class QualityUtil
{
    /// <summary>Frames a second: half of them are half the work.</summary>
    private const int Calm = 30, Smooth = 60;

    public static QualityLevel QualityLevel =>
        (QualityLevel)Math.Clamp(
            App.Current.Store.GetInt(PlayerPrefsKey.Quality, (int)QualityLevel.Medium), 0, (int)QualityLevel.High);

    public static void SetQualityLevel(QualityLevel level)
    {
        App.Current.Store.SetInt(PlayerPrefsKey.Quality, (int)level);
        App.Current.Host.TargetFrameRate = Smooth;
        Apply();
    }

    /// <summary>Draws as the player wished; a start of the game begins with this.</summary>
    public static void Apply()
    {
        if (QualityLevel == QualityLevel.Low) App.Current.Host.TargetFrameRate = Calm;
    }
}
