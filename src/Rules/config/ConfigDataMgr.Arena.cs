namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>The bands of the ranking, the best first.</summary>
    public IReadOnlyList<ArenaRankingConfig> GetArenaRankingBands() => [.. Rows(ArenaRankingConfigs)];

    /// <summary>The band of a rank: behind its lower end, up to its upper one. Null without a rank.</summary>
    public ArenaRankingConfig? GetArenaRankingBand(int rank) =>
        GetArenaRankingBands().FirstOrDefault(band => rank > band.RankLow && (band.RankUpper < 0 || rank <= band.RankUpper));
}
