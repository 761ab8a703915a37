using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>The rankings of players and alliances.</summary>
public sealed class RankModel
{
    private const int PlaceholderCount = 3, UnknownCups = -1;

    /// <summary>The ranking that the screen shows.</summary>
    public EMRankType currType { get; set; }

    /// <summary>ID of the current season; 0 until loaded.</summary>
    public int seasonId { get; private set; }

    /// <summary>Whether the season is over, but its results aren't final yet.</summary>
    public bool IsSettling { get; private set; }

    /// <summary>Server time at which the season's results are final, in seconds.</summary>
    public int seasonSettlementEndtime { get; private set; }

    /// <summary>Server time at which the season ends, in seconds.</summary>
    public long SeasonEnd { get; private set; }

    /// <summary>Server time of the ranking's next update, in seconds.</summary>
    public long UpdateTime { get; private set; }

    public IReadOnlyList<RankList> globalPersonDatas { get; private set; } = [];
    public IReadOnlyList<RankList> localPersonDatas { get; private set; } = [];
    public IReadOnlyList<RankList> upGlobalPersonDatas { get; private set; } = [];

    /// <summary>The alliance ranking; null until loaded.</summary>
    public IReadOnlyList<AllianceRankList>? allianceDatas { get; private set; }

    /// <summary>The player's entry in the world ranking; null until loaded.</summary>
    public RankList? myPersonData { get; private set; }

    /// <summary>The player's entry in the clan ranking; null until loaded.</summary>
    public RankList? myLocalData { get; private set; }

    /// <summary>The player's entry in last season's ranking; null until loaded.</summary>
    public RankList? upMyPersonData { get; private set; }

    /// <summary>The entry of the player's alliance in the alliance ranking; null if the player has no alliance.</summary>
    public AllianceRankList? myAllianeData { get; private set; }

    /// <param name="season">ID of the season; 0 or less for the current one.</param>
    public void GetWorldRank(int season) => NetworkManager.Instance.Send<GetWorldRankReply>(
        new ClientMessage { getWorldRank = new() { SeasonId = Math.Max(season, 0) } },
        reply =>
        {
            // If the client has learned of a new season since it sent this request, a later season is the last one now.
            bool isOutdated = season > 0 && season != seasonId - 1;
            if (isOutdated)
                GetWorldRank(seasonId - 1);
            else
                SetWorldRankReply(reply);
        },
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
        bool isLastSeason = reply.seasonId == seasonId - 1;
        if (isLastSeason)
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

        // There are no ranks until the results of the season are final.
        globalPersonDatas = IsSettling ? CreatePlaceholders() : reply.rankList;
        myPersonData = reply.myRank ?? new();
    }

    /// <summary>Creates entries for the first three ranks that show dashes instead of a player.</summary>
    private static List<RankList> CreatePlaceholders()
    {
        List<RankList> placeholders = [];
        for (int rank = 1; rank <= PlaceholderCount; rank++)
            placeholders.Add(new RankList { rank = rank, playerName = "---", cupPoint = UnknownCups });
        return placeholders;
    }
}
