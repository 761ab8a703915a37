namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>Returns the ranges of arena ranks that get the same reward, beginning with the best ranks.</summary>
    public IReadOnlyList<ArenaRankingConfig> GetArenaRankingBands() => [.. GetRows(ArenaRankingConfigs)];

    /// <summary>
    /// Returns the reward range that an arena rank belongs to, or null if it doesn't belong to any. A range begins just after its
    /// lower limit. If its upper limit is negative, the range has no end.
    /// </summary>
    public ArenaRankingConfig? GetArenaRankingBand(int rank) =>
        GetArenaRankingBands().FirstOrDefault(band => rank > band.RankLow && (band.RankUpper < 0 || rank <= band.RankUpper));
}
