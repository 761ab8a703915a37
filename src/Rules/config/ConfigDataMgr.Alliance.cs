using System.Globalization;

namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>The most members of an alliance.</summary>
    public int AllianceMemberTop => GetCoefficient("AllianceMemberTop", 25);

    /// <summary>The most alliance coins that helping brings in a day.</summary>
    public int MaxDailyHelpCoins => GetCoefficient("AllianceHelpGetAllianceCurrencyTop", 400);

    /// <summary>
    /// What a Titan's level gives to a place in the ranking: the row with the highest start that isn't behind it.
    /// </summary>
    public string? GetTitanRankReward(int titanLevel, int rank) =>
        AllianceBossAwardConfigs.Value?[titanLevel]?.Values
            .LastOrDefault(row => int.TryParse(row.Ranking, CultureInfo.InvariantCulture, out int from) && from <= rank)
            ?.InevitableDrop;

    /// <summary>What a condition of alliances asks for: 0 for its first choice, and for one that doesn't exist.</summary>
    /// <param name="type">1 for cups, 2 for the player's level.</param>
    public int GetJoinCondition(int type, int option) =>
        option > 1 ? AllianceJoinConditionConfigs.Value?[type]?.GetValueOrDefault(option)?.Value ?? 0 : 0;
}
