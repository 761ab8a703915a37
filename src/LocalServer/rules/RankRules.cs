using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Rankings of players and alliances.</summary>
internal static class RankRules
{
    private const int MaxRows = 100, UpdateInterval = 600;

    public static void Register(RuleBook rules)
    {
        rules.On<GetWorldRank, GetWorldRankReply>(GetWorldRanking);
        rules.On<GetLocalRank, GetLocalRankReply>((game, _) =>
        {
            var reply = new GetLocalRankReply { result = RESULT.RESULT_SUCCESS };
            int clan = game.Save.User.nationalFlag;
            reply.myRank = FillRanking(reply.rankList, game, game.World, game.Save.Arena.Cups, player => player.Flag == clan);
            return reply;
        });
        rules.On<GetAllianceRank, GetAllianceRankReply>((game, _) => GetAllianceRanking(game));
    }

    private static GetWorldRankReply GetWorldRanking(GameSession game, GetWorldRank request)
    {
        var now = ArenaSeason.At(game.Now);
        bool isPast = request.SeasonId != 0 && request.SeasonId < now.Id;
        var season = new ArenaSeason(isPast ? request.SeasonId : now.Id);
        var reply = new GetWorldRankReply
        {
            result = RESULT.RESULT_SUCCESS, seasonId = season.Id, updateTime = UpdateInterval,
            seasonOverline = Math.Max(season.End - game.Now, 0),
            seasonSettlementStatus = !isPast && game.Now < now.Settled ? 1 : 0, seasonSettlementEndtime = now.Settled,
        };
        World world = isPast ? game.WorldAt(season.End) : game.World;
        // Until the season is settled, the player still has the cups from its end.
        int cups = isPast && game.Save.Arena.Season != season.Id ? game.Save.Arena.LastCups : game.Save.Arena.Cups;
        reply.myRank = FillRanking(reply.rankList, game, world, cups, _ => true);
        // The player may have been offline at the end of the season, so the best rank may be outdated.
        if (!ArenaRanks.HasRank(cups)) return reply;
        ArenaRules.UpdateBestRank(game, reply.myRank.rank);
        reply.myRank.BastRank = game.Save.Arena.BestRank;
        return reply;
    }

    /// <summary>Fills a ranking with the best players, and returns the real player's own row.</summary>
    private static RankList FillRanking(
        List<RankList> ranks, GameSession game, World world, int cups, Func<SimulatedPlayer, bool> counts)
    {
        User user = game.Save.User;
        var me = new RankList
        {
            userId = user.userId, playerName = user.nickname, playerLevel = user.level, cupPoint = cups,
            flagId = user.nationalFlag, playerAvatar = user.avatar, playerAvatarFrame = user.avatarFrame,
            allianceName = game.Save.Alliance.Own?.allianceName ?? "",
            rank = 1 + world.Players.Count(player => player.Cups > cups && counts(player)),
            BastCupPoint = game.Save.Arena.BestCups, BastRank = game.Save.Arena.BestRank,
        };
        foreach (SimulatedPlayer player in world.Players.Where(counts).Take(MaxRows))
            ranks.Add(new RankList
            {
                userId = player.Id, playerName = player.Name, playerLevel = player.Level, cupPoint = player.Cups,
                allianceName = player.Alliance?.Name ?? "", flagId = player.Flag, playerAvatar = player.Avatar,
                playerAvatarFrame = player.AvatarFrame,
            });
        if (me.rank <= MaxRows) ranks.Insert(me.rank - 1, me);
        for (int i = 0; i < ranks.Count; i++) ranks[i].rank = i + 1;

        World before = game.WorldAt(world.Now - GameSession.SecondsPerDay);
        int gained = game.Save.Arena.Log.Where(fight => fight.createtime > before.Now && fight.createtime < world.Now + UpdateInterval)
            .Sum(fight => fight.addCup);
        Dictionary<int, int> old = GetRanks(
            before.Players.Where(counts).Select(player => (player.Id, player.Cups))
                .Prepend((me.userId, cups - gained)));
        foreach (RankList row in ranks.Append(me)) row.rankChange = old.GetValueOrDefault(row.userId, row.rank) - row.rank;
        return me;
    }

    private static GetAllianceRankReply GetAllianceRanking(GameSession game)
    {
        World world = game.World, before = game.WorldAt(world.Now - GameSession.SecondsPerDay);
        var reply = new GetAllianceRankReply
        {
            result = RESULT.RESULT_SUCCESS, seasonId = ArenaSeason.At(game.Now).Id, updateTime = UpdateInterval,
            seasonOverline = ArenaSeason.At(game.Now).End - game.Now,
        };
        Alliance? own = AllianceMembers.Own(game);
        SimulatedAlliance[] others = [.. world.Alliances.Where(alliance => alliance.Id != own?.allianceId)];
        List<AllianceRankList> ranks = reply.rankList;
        ranks.AddRange(others.Take(MaxRows).Select(alliance => new AllianceRankList
        {
            allianceId = alliance.Id, allianceName = alliance.Name, playerName = alliance.Leader.Name, cupPoint = alliance.Cups,
            alliancePeople = alliance.Members.Count, flagId = alliance.Leader.Flag,
            flagBG = alliance.FlagBackground, flagDP = alliance.FlagSymbol,
        }));
        IEnumerable<(int Id, int Cups)> standings = before.Alliances.Select(alliance => (alliance.Id, alliance.Cups));
        if (own != null)
        {
            reply.myAllianceRank = new AllianceRankList
            {
                rank = 1 + others.Count(alliance => alliance.Cups > own.allianceCup),
                allianceId = own.allianceId, allianceName = own.allianceName, playerName = own.adminName,
                cupPoint = own.allianceCup, alliancePeople = own.alliancePeople, flagId = game.Save.User.nationalFlag,
                flagBG = own.flagBG, flagDP = own.flagDP,
            };
            if (reply.myAllianceRank.rank <= MaxRows) ranks.Insert(reply.myAllianceRank.rank - 1, reply.myAllianceRank);
            int cups = (before.FindAlliance(own.allianceId)?.Cups ?? 0) + game.Save.Arena.Cups;
            standings = standings.Where(alliance => alliance.Id != own.allianceId).Prepend((own.allianceId, cups));
        }
        Dictionary<int, int> old = GetRanks(standings);
        for (int i = 0; i < ranks.Count; i++) ranks[i].rank = i + 1;
        foreach (AllianceRankList row in own == null ? ranks : ranks.Append(reply.myAllianceRank!))
            row.rankChange = old.GetValueOrDefault(row.allianceId, row.rank) - row.rank;
        return reply;
    }

    /// <summary>Returns the rank of each ID by cups, from 1.</summary>
    private static Dictionary<int, int> GetRanks(IEnumerable<(int Id, int Cups)> standings) =>
        standings.OrderByDescending(one => one.Cups).Index().ToDictionary(place => place.Item.Id, place => place.Index + 1);
}
