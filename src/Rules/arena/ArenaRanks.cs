namespace VelkGame;

/// <summary>Grades and ranking requirements, based on cups.</summary>
public static class ArenaRanks
{
    public const int MinPlayerCups = 800, MinAllianceCups = 8000;

    public static bool HasRank(int cups) => cups >= MinPlayerCups;

    /// <summary>Returns the grade for a number of cups, or an empty grade with number 0 if there are too few.</summary>
    public static ArenaDanGradingConfig Grade(ConfigDataMgr config, int cups) =>
        config.GetArenaLevelConfigList().LastOrDefault(grade => grade.Integral <= cups) ?? new();

    /// <summary>
    /// Returns the daily gift for a grade, which starts at 1. As an incentive, the gift is the reward for the next grade, if any.
    /// </summary>
    public static string DailyGift(ConfigDataMgr config, int grade)
    {
        List<ArenaDanGradingConfig> grades = config.GetArenaLevelConfigList();
        return grades[Math.Min(grade, grades.Count - 1)].Award;
    }
}
