using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>The rankings of fighters and of alliances, as the server told them last.</summary>
public sealed class RankModel
{
    private const int Places = 3, NoCups = -1;

    /// <summary>Which ranking the screen shows.</summary>
    public EMRankType currType { get; set; }

    /// <summary>The present season; 0 before the first reply.</summary>
    public int seasonId { get; private set; }

    /// <summary>The season is over and its ranks are being settled, until <see cref="seasonSettlementEndtime"/>.</summary>
    public bool IsSettling { get; private set; }

    /// <summary>On the server's clock.</summary>
    public int seasonSettlementEndtime { get; private set; }

    /// <summary>When the present season ends, on the server's clock.</summary>
    public long SeasonEnd { get; private set; }

    /// <summary>When the ranking is worked out anew, on the server's clock.</summary>
    public long UpdateTime { get; private set; }

    public IReadOnlyList<RankList> globalPersonDatas { get; private set; } = [];
    public IReadOnlyList<RankList> localPersonDatas { get; private set; } = [];
    public IReadOnlyList<RankList> upGlobalPersonDatas { get; private set; } = [];

    /// <summary>Null until they come.</summary>
    public IReadOnlyList<AllianceRankList>? allianceDatas { get; private set; }

    /// <summary>
    /// The player among the fighters of the world, of his clan, and of the season before; null until that list comes.
    /// </summary>
    public RankList? myPersonData { get; private set; }
    public RankList? myLocalData { get; private set; }
    public RankList? upMyPersonData { get; private set; }

    /// <summary>The player's alliance; null without one.</summary>
    public AllianceRankList? myAllianeData { get; private set; }

    /// <param name="season">0 or less for the present one.</param>
    public void GetWorldRank(int season) => NetworkManager.Instance.Send<GetWorldRankReply>(
        new ClientMessage { getWorldRank = new() { SeasonId = Math.Max(season, 0) } }, SetWorldRankReply,
        ServerMessages.LogError);

    public void GetLocalRank() => NetworkManager.Instance.Send<GetLocalRankReply>(
        new ClientMessage { getLocalRank = new() },
        reply =>
        {
            localPersonDatas = reply.rankList;
            myLocalData = reply.myRank ?? new();
        },
        ServerMessages.LogError);

    public void GetAllianceRank() => NetworkManager.Instance.Send<GetAllianceRankReply>(
        new ClientMessage { getAllianceRank = new() },
        reply =>
        {
            allianceDatas = reply.rankList;
            myAllianeData = reply.myAllianceRank;
        },
        ServerMessages.LogError);

    private void SetWorldRankReply(GetWorldRankReply reply)
    {
        if (reply.seasonId == seasonId - 1)
        {
            upGlobalPersonDatas = reply.rankList;
            upMyPersonData = reply.myRank ?? new();
            return;
        }
        long now = EngineUtil.GetServerTime();
        seasonId = reply.seasonId;
        IsSettling = reply.seasonSettlementStatus > 0;
        seasonSettlementEndtime = reply.seasonSettlementEndtime;
        SeasonEnd = now + reply.seasonOverline;
        UpdateTime = now + reply.updateTime;
        // Until the ranks are settled nobody knows who will stand on the first places.
        globalPersonDatas = IsSettling
            ? [.. Enumerable.Range(1, Places).Select(rank => new RankList { rank = rank, playerName = "---", cupPoint = NoCups })]
            : reply.rankList;
        myPersonData = reply.myRank ?? new();
    }
}
