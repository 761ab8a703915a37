namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>Returns the ranges of ranks that get the same reward, best first.</summary>
    public IReadOnlyList<ArenaRankingConfig> GetArenaRankingBands() => [.. GetRows(ArenaRankingConfigs)];

    /// <summary>
    /// Returns the range that a rank belongs to, or null if there's none. A range begins just after its lower limit. If its upper
    /// limit is negative, the range has no end.
    /// </summary>
    public ArenaRankingConfig? GetArenaRankingBand(int rank) =>
        GetArenaRankingBands().FirstOrDefault(band => rank > band.RankLow && (band.RankUpper < 0 || rank <= band.RankUpper));
}
