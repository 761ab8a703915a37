namespace VelkGame;

/// <summary>How much the game may ask of the graphics. The player's choice is kept on this device.</summary>
public static class QualityUtil
{
    private const string StoredLevel = "Quality";

    public static QualityLevel QualityLevel =>
        (QualityLevel)Math.Clamp(App.Current.Store.GetInt(StoredLevel, (int)QualityLevel.Medium), 0, (int)QualityLevel.High);

    public static void SetQualityLevel(QualityLevel level) => App.Current.Store.SetInt(StoredLevel, (int)level);
}
