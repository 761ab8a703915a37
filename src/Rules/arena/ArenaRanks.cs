namespace VelkGame;

/// <summary>What cups make of a player: his grade, and from some number on a rank in the world.</summary>
public static class ArenaRanks
{
    public const int CupsOfPlayer = 800, CupsOfAlliance = 8000;

    public static bool Counts(int cups) => cups >= CupsOfPlayer;

    /// <summary>The grade that so many cups make; an empty one, with the number 0, before the first.</summary>
    public static ArenaDanGradingConfig Grade(ConfigDataMgr config, int cups) =>
        config.GetArenaLevelConfigList().LastOrDefault(grade => grade.Integral <= cups) ?? new();

    /// <summary>
    /// What a player of a grade, from 1 on, gets each day: the gift of the next grade, so that he looks forward. At the top it is
    /// his own.
    /// </summary>
    public static string DailyGift(ConfigDataMgr config, int grade)
    {
        List<ArenaDanGradingConfig> grades = config.GetArenaLevelConfigList();
        return grades[Math.Min(grade, grades.Count - 1)].Award;
    }
}
