namespace VelkGame;

/// <summary>The arena's grades and daily gifts, and the number of cups required for the rankings.</summary>
public static class ArenaRanks
{
    public const int MinPlayerCups = 800, MinAllianceCups = 8000;

    public static bool HasEnoughCups(int cups) => cups >= MinPlayerCups;

    /// <summary>
    /// Returns the grade for a number of cups. If there are too few cups for any grade, returns an empty grade with number 0.
    /// </summary>
    public static ArenaDanGradingConfig GetGrade(ConfigDataMgr config, int cups) =>
        config.GetArenaLevelConfigList().LastOrDefault(grade => grade.Integral <= cups) ?? new();

    /// <summary>
    /// Returns the daily gift for a grade. As an incentive, it's the reward for the next higher grade, if there is one.
    /// </summary>
    /// <param name="grade">Number of the player's grade, starting at 1.</param>
    public static string GetDailyGift(ConfigDataMgr config, int grade)
    {
        List<ArenaDanGradingConfig> grades = config.GetArenaLevelConfigList();
        return grades[Math.Min(grade, grades.Count - 1)].Award;
    }
}
