namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>Returns the ranges of ranks that get the same reward, best first.</summary>
    public IReadOnlyList<ArenaRankingConfig> GetArenaRankingBands() => [.. GetRows(ArenaRankingConfigs)];

    /// <summary>
    /// Returns the range that a rank belongs to, or null if there's none. The lower limit isn't part of the range, and a negative
    /// upper limit means that there's none.
    /// </summary>
    public ArenaRankingConfig? GetArenaRankingBand(int rank) =>
        GetArenaRankingBands().FirstOrDefault(band => rank > band.RankLow && (band.RankUpper < 0 || rank <= band.RankUpper));
}
