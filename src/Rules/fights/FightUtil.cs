namespace VelkGame;

/// <summary>The size of the board, durations and IDs that the fight rules and the fight screen share.</summary>
public static partial class FightUtil
{
    public const int mapRow = 7;
    public const int mapColumn = 9;
    public const int gridCellSize = 80;

    /// <summary>Duration of a swap, and of moving back after an invalid one, in seconds.</summary>
    public const float slide = 0.35f;
    public const float slideBack = 0.25f;

    /// <summary>Height at which a soldier without a target disappears, in board units above the bottom row.</summary>
    public const float MissHeight = 720;

    public static string GetElementKey(EMElementColor color, EMElementType type) => type switch
    {
        EMElementType.Bomb => $"6_{(int)color}",
        EMElementType.RocketRow => $"7_{(int)color}",
        EMElementType.RocketColumn => $"8_{(int)color}",
        EMElementType.Element => $"9_{(int)color}",
        _ => $"{(int)color}",
    };

    /// <summary>Returns the item ID of the default soldier of a color.</summary>
    public static int GetDefaultSoldier(EMElementColor color)
    {
        bool hasSoldier = color is >= EMElementColor.Red and <= EMElementColor.Blue;
        return 104001001 + 100 * (int)(hasSoldier ? color : EMElementColor.Red);
    }
}
