using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Creates the rankings of players and alliances.</summary>
internal static class RankRules
{
    private const int MaxRows = 100;

    /// <summary>Seconds until the client requests a ranking again.</summary>
    private const int UpdateInterval = 600;

    public static void Register(RuleBook rules)
    {
        rules.On<GetWorldRank, GetWorldRankReply>(GetWorldRanking);
        rules.On<GetLocalRank, GetLocalRankReply>((game, _) =>
        {
            var reply = new GetLocalRankReply { result = RESULT.RESULT_SUCCESS };
            int clan = game.Save.User.nationalFlag;
            reply.myRank = FillPlayerRanking(
                reply.rankList, game, game.World, game.Save.Arena.Cups, player => player.Flag == clan);
            return reply;
        });
        rules.On<GetAllianceRank, GetAllianceRankReply>((game, _) => GetAllianceRanking(game));
    }

    /// <summary>Returns the ranking of the current arena season, or of an earlier one if the client requests it.</summary>
    private static GetWorldRankReply GetWorldRanking(GameSession game, GetWorldRank request)
    {
        ArenaSeason currentSeason = ArenaSeason.At(game.Now);
        bool isPast = request.SeasonId != 0 && request.SeasonId < currentSeason.Id;
        ArenaSeason season = isPast ? new ArenaSeason(request.SeasonId) : currentSeason;
        bool isSettling = !isPast && game.Now < currentSeason.Settled;
        var reply = new GetWorldRankReply
        {
            result = RESULT.RESULT_SUCCESS,
            seasonId = season.Id,
            updateTime = UpdateInterval,
            seasonOverline = Math.Max(season.End - game.Now, 0),
            seasonSettlementStatus = isSettling ? 1 : 0,
            seasonSettlementEndtime = currentSeason.Settled,
        };

        // While a season is being settled, the player's current cups are still those from the end of that season.
        ArenaSave arena = game.Save.Arena;
        bool areCupsReset = isPast && arena.Season != season.Id;
        int cups = areCupsReset ? arena.LastCups : arena.Cups;
        int? power = areCupsReset ? arena.LastPower : null;
        World world = isPast ? game.GetWorldAt(season.End, power) : game.World;
        reply.myRank = FillPlayerRanking(reply.rankList, game, world, cups, isIncluded: _ => true);
        // Players with too few cups are unranked, so their best rank stays the same.
        if (!ArenaRanks.HasEnoughCups(cups)) return reply;

        // The player may have been offline at the end of the season, so update the best rank now.
        ArenaRules.UpdateBestArenaRank(game, reply.myRank.rank);
        reply.myRank.BastRank = game.Save.Arena.BestRank;
        return reply;
    }

    /// <summary>Fills a ranking with the best players, and returns the real player's own row.</summary>
    private static RankList FillPlayerRanking(
        List<RankList> ranking, GameSession game, World world, int cups, Func<SimulatedPlayer, bool> isIncluded)
    {
        IEnumerable<SimulatedPlayer> others = world.Players.Where(isIncluded);
        ranking.AddRange(others.Take(MaxRows).Select(CreatePlayerRankingRow));

        RankList ownRow = CreateOwnRankingRow(game, cups);
        int betterPlayers = others.Count(player => player.Cups > cups);
        ownRow.rank = betterPlayers + 1;
        if (ownRow.rank <= MaxRows) ranking.Insert(index: betterPlayers, ownRow);
        // The player's own row may have moved another one out of the ranking.
        if (ranking.Count > MaxRows) ranking.RemoveAt(MaxRows);
        // Only the player's own row has a rank so far, so number all of them.
        for (int i = 0; i < ranking.Count; i++) ranking[i].rank = i + 1;

        // Also calculate the change for the player's own row, which may be too low to be in the ranking.
        Dictionary<int, int> oldRanks = GetYesterdaysRanks(game, world, ownRow, isIncluded);
        foreach (RankList row in ranking.Append(ownRow))
        {
            int oldRank = oldRanks.GetValueOrDefault(row.userId, row.rank);
            row.rankChange = oldRank - row.rank;
        }
        return ownRow;
    }

    /// <summary>Returns the ranks that the players had a day before, by user ID.</summary>
    private static Dictionary<int, int> GetYesterdaysRanks(
        GameSession game, World world, RankList ownRow, Func<SimulatedPlayer, bool> isIncluded)
    {
        World yesterday = game.GetWorldAt(world.Now - GameSession.SecondsPerDay, world.PlayersPower);
        // The world is only updated from time to time, so include the player's fights since the last update.
        int gainedCups = game.Save.Arena.Log
            .Where(fight => fight.createtime > yesterday.Now && fight.createtime < world.Now + UpdateInterval)
            .Sum(fight => fight.addCup);
        int oldCups = ownRow.cupPoint - gainedCups;
        IEnumerable<(int Id, int Cups)> others =
            yesterday.Players.Where(isIncluded).Select(player => (player.Id, player.Cups));
        return GetRanksById(others.Prepend((ownRow.userId, oldCups)));
    }

    private static RankList CreatePlayerRankingRow(SimulatedPlayer player) => new()
    {
        userId = player.Id,
        playerName = player.Name,
        playerLevel = player.Level,
        cupPoint = player.Cups,
        allianceName = player.Alliance?.Name ?? "",
        flagId = player.Flag,
        playerAvatar = player.Avatar,
        playerAvatarFrame = player.AvatarFrame,
    };

    private static RankList CreateOwnRankingRow(GameSession game, int cups)
    {
        User user = game.Save.User;
        return new()
        {
            userId = user.userId,
            playerName = user.nickname,
            playerLevel = user.level,
            cupPoint = cups,
            allianceName = game.Save.Alliance.Own?.allianceName ?? "",
            flagId = user.nationalFlag,
            playerAvatar = user.avatar,
            playerAvatarFrame = user.avatarFrame,
            BastCupPoint = game.Save.Arena.BestCups,
            BastRank = game.Save.Arena.BestRank,
        };
    }

    private static GetAllianceRankReply GetAllianceRanking(GameSession game)
    {
        var season = ArenaSeason.At(game.Now);
        var reply = new GetAllianceRankReply
        {
            result = RESULT.RESULT_SUCCESS,
            seasonId = season.Id,
            updateTime = UpdateInterval,
            seasonOverline = season.End - game.Now,
        };

        Alliance? own = AllianceMembers.GetOwnAlliance(game);
        SimulatedAlliance[] others = [.. game.World.Alliances.Where(alliance => alliance.Id != own?.allianceId)];
        List<AllianceRankList> ranking = reply.rankList;
        ranking.AddRange(others.Take(MaxRows).Select(CreateAllianceRankingRow));
        if (own != null)
        {
            AllianceRankList ownRow = CreateOwnAllianceRankingRow(game, own);
            int betterAlliances = others.Count(alliance => alliance.Cups > own.allianceCup);
            ownRow.rank = betterAlliances + 1;
            if (ownRow.rank <= MaxRows) ranking.Insert(index: betterAlliances, ownRow);
            reply.myAllianceRank = ownRow;
        }
        if (ranking.Count > MaxRows) ranking.RemoveAt(MaxRows);
        // Only the player's own row has a rank so far, so number all of them.
        for (int i = 0; i < ranking.Count; i++) ranking[i].rank = i + 1;

        AddAllianceRankChanges(game, reply, own);
        return reply;
    }

    /// <summary>Adds the number of ranks that each alliance has gained since yesterday to its row.</summary>
    private static void AddAllianceRankChanges(GameSession game, GetAllianceRankReply reply, Alliance? own)
    {
        // Include the row of the player's alliance even if it's too low to be in the ranking.
        IEnumerable<AllianceRankList> rows = reply.rankList;
        if (reply.myAllianceRank != null) rows = rows.Append(reply.myAllianceRank);

        Dictionary<int, int> oldRanks = GetRanksById(GetYesterdaysAllianceCups(game, own));
        foreach (AllianceRankList row in rows)
        {
            int oldRank = oldRanks.GetValueOrDefault(row.allianceId, row.rank);
            row.rankChange = oldRank - row.rank;
        }
    }

    private static AllianceRankList CreateAllianceRankingRow(SimulatedAlliance alliance) => new()
    {
        allianceId = alliance.Id,
        allianceName = alliance.Name,
        playerName = alliance.Leader.Name,
        cupPoint = alliance.Cups,
        alliancePeople = alliance.Members.Count,
        flagId = alliance.Leader.Flag,
        flagBG = alliance.FlagBackground,
        flagDP = alliance.FlagSymbol,
    };

    private static AllianceRankList CreateOwnAllianceRankingRow(GameSession game, Alliance own) => new()
    {
        allianceId = own.allianceId,
        allianceName = own.allianceName,
        playerName = own.adminName,
        cupPoint = own.allianceCup,
        alliancePeople = own.alliancePeople,
        flagId = AllianceMembers.FindLeader(game)?.nationalFlag ?? 0,
        flagBG = own.flagBG,
        flagDP = own.flagDP,
    };

    /// <summary>
    /// Returns the cups that each alliance had a day ago. For the player's alliance, this includes the player's current cups.
    /// </summary>
    private static IEnumerable<(int Id, int Cups)> GetYesterdaysAllianceCups(GameSession game, Alliance? own)
    {
        World yesterday = game.GetWorldAt(game.World.Now - GameSession.SecondsPerDay);
        IEnumerable<(int Id, int Cups)> alliances = yesterday.Alliances.Select(alliance => (alliance.Id, alliance.Cups));
        if (own == null) return alliances;

        int membersCups = yesterday.FindAlliance(own.allianceId)?.Cups ?? 0;
        return alliances
            .Where(alliance => alliance.Id != own.allianceId)
            .Prepend((own.allianceId, membersCups + game.Save.Arena.Cups));
    }

    /// <summary>Ranks players or alliances by cups. Returns the rank of each ID, starting at 1.</summary>
    private static Dictionary<int, int> GetRanksById(IEnumerable<(int Id, int Cups)> standings)
    {
        Dictionary<int, int> ranks = [];
        foreach ((int id, _) in standings.OrderByDescending(entry => entry.Cups)) ranks.Add(id, ranks.Count + 1);
        return ranks;
    }
}
