using System.Globalization;

namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>Maximum number of members in an alliance.</summary>
    public int AllianceMemberTop => GetCoefficient("AllianceMemberTop", 25);

    /// <summary>Maximum number of alliance coins per day for helping other members.</summary>
    public int MaxDailyHelpCoins => GetCoefficient("AllianceHelpGetAllianceCurrencyTop", 400);

    /// <summary>
    /// Returns the reward for a rank in the battle against a Titan. Each row of the table applies to its own rank and all ranks
    /// after that, up to the next row.
    /// </summary>
    public string? GetTitanRankReward(int titanLevel, int rank)
    {
        IEnumerable<AllianceBossAwardConfig>? rows = AllianceBossAwardConfigs.Value?[titanLevel]?.Values;
        return rows?.LastOrDefault(AppliesToRank)?.InevitableDrop;

        bool AppliesToRank(AllianceBossAwardConfig row) =>
            int.TryParse(row.Ranking, CultureInfo.InvariantCulture, out int firstRank) && firstRank <= rank;
    }

    /// <summary>
    /// Returns the number of cups or the player level that an alliance requires of new members if its leader selects this option.
    /// This is 0 for the first option, and for options that don't exist.
    /// </summary>
    /// <param name="type">1 for cups, 2 for the player's level.</param>
    public int GetJoinCondition(int type, int option)
    {
        if (option <= 1) return 0;

        return AllianceJoinConditionConfigs.Value?[type]?.GetValueOrDefault(option)?.Value ?? 0;
    }
}
