namespace VelkGame;

/// <summary>Who has a rank in the world: fewer cups don't count for it.</summary>
public static class ArenaRanks
{
    public const int CupsOfPlayer = 800, CupsOfAlliance = 8000;

    public static bool Counts(int cups) => cups >= CupsOfPlayer;

    /// <summary>The medal of the first three places; null for the others.</summary>
    public static string? Medal(int rank) => rank is >= 1 and <= 3 ? PathUtil.GetCommonIconURL($"top_{rank - 1}") : null;
}
