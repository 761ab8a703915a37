namespace VelkGame;

/// <summary>What cups make of a player: his grade, and from some number on a rank in the world.</summary>
public static class ArenaRanks
{
    public const int CupsOfPlayer = 800, CupsOfAlliance = 8000;

    public static bool Counts(int cups) => cups >= CupsOfPlayer;

    /// <summary>The grade that so many cups make.</summary>
    public static ArenaDanGradingConfig Grade(ConfigDataMgr config, int cups) =>
        config.GetArenaLevelConfigList().Last(grade => grade.Integral <= cups);

    /// <summary>The medal of the first three places; null for the others.</summary>
    public static string? Medal(int rank) => rank is >= 1 and <= 3 ? PathUtil.GetCommonIconURL($"top_{rank - 1}") : null;
}
