namespace VelkGame;

/// <summary>The measures of a fight that its rules and its screen share.</summary>
public static partial class FightUtil
{
    public const int mapRow = 7;
    public const int mapColumn = 9;
    public const int gridCellSize = 80;

    /// <summary>Seconds in which two items swap, and in which a refused swap moves back.</summary>
    public const float slide = 0.35f;
    public const float slideBack = 0.25f;

    /// <summary>Where a soldier without a target vanishes, in board units above the bottom row.</summary>
    public const float MissHeight = 720;

    public static string GetElementKey(EMElementColor color, EMElementType type) => type switch
    {
        EMElementType.Bomb => $"6_{(int)color}",
        EMElementType.RocketRow => $"7_{(int)color}",
        EMElementType.RocketColumn => $"8_{(int)color}",
        EMElementType.Element => $"9_{(int)color}",
        _ => $"{(int)color}",
    };

    public static int GetDefaultSoldier(EMElementColor color) =>
        104001001 + 100 * (color is >= EMElementColor.Red and <= EMElementColor.Blue ? (int)color : 1);
}
