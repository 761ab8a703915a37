using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>The rankings of fighters and alliances.</summary>
internal static class RankRules
{
    private const int Shown = 100, Update = 600;

    public static void Register(RuleBook rules)
    {
        rules.On<GetWorldRank, GetWorldRankReply>(TellWorld);
        rules.On<GetLocalRank, GetLocalRankReply>((game, _) =>
        {
            var reply = new GetLocalRankReply { result = RESULT.RESULT_SUCCESS };
            int clan = game.Save.User.nationalFlag;
            reply.myRank = Fill(reply.rankList, game, game.World, game.Save.Arena.Cups, neighbour => neighbour.Flag == clan);
            return reply;
        });
        rules.On<GetAllianceRank, GetAllianceRankReply>((game, _) => TellAlliances(game));
    }

    private static GetWorldRankReply TellWorld(GameSession game, GetWorldRank request)
    {
        var now = ArenaSeason.At(game.Now);
        bool isPast = request.SeasonId != 0 && request.SeasonId < now.Id;
        var season = new ArenaSeason(isPast ? request.SeasonId : now.Id);
        var reply = new GetWorldRankReply
        {
            result = RESULT.RESULT_SUCCESS, seasonId = season.Id, updateTime = Update,
            seasonOverline = Math.Max(season.End - game.Now, 0),
            seasonSettlementStatus = !isPast && game.Now < now.Settled ? 1 : 0, seasonSettlementEndtime = now.Settled,
        };
        World world = isPast ? game.WorldAt(season.End) : game.World;
        int cups = isPast ? game.Save.Arena.LastCups : game.Save.Arena.Cups;
        reply.myRank = Fill(reply.rankList, game, world, cups, _ => true);
        return reply;
    }

    /// <summary>Lists the first ones, with the player at his place, and gives the player's own row.</summary>
    private static RankList Fill(List<RankList> ranks, GameSession game, World world, int cups, Func<Neighbour, bool> counts)
    {
        User user = game.Save.User;
        var me = new RankList
        {
            userId = user.userId, playerName = user.nickname, playerLevel = user.level, cupPoint = cups,
            flagId = user.nationalFlag, playerAvatar = user.avatar, playerAvatarFrame = user.avatarFrame,
            allianceName = game.Save.Alliance.Own?.allianceName ?? "",
            rank = 1 + world.Neighbours.Count(neighbour => neighbour.Cups > cups && counts(neighbour)),
            BastCupPoint = game.Save.Arena.BestCups, BastRank = game.Save.Arena.BestRank,
        };
        World before = game.WorldAt(world.Now - GameSession.SecondsPerDay);
        foreach (Neighbour neighbour in world.Neighbours.Where(counts).Take(Shown))
            ranks.Add(new RankList
            {
                userId = neighbour.Id, playerName = neighbour.Name, playerLevel = neighbour.Level, cupPoint = neighbour.Cups,
                allianceName = neighbour.Alliance?.Name ?? "", flagId = neighbour.Flag, playerAvatar = neighbour.Avatar,
                playerAvatarFrame = neighbour.AvatarFrame,
                rankChange = before.Find(neighbour.Id) is { } old ? old.Rank - neighbour.Rank : 0,
            });
        if (me.rank <= Shown) ranks.Insert(me.rank - 1, me);
        for (int i = 0; i < ranks.Count; i++) ranks[i].rank = i + 1;
        return me;
    }

    private static GetAllianceRankReply TellAlliances(GameSession game)
    {
        World world = game.World, before = game.WorldAt(world.Now - GameSession.SecondsPerDay);
        var reply = new GetAllianceRankReply
        {
            result = RESULT.RESULT_SUCCESS, seasonId = ArenaSeason.At(game.Now).Id, updateTime = Update,
            seasonOverline = ArenaSeason.At(game.Now).End - game.Now,
        };
        Dictionary<int, int> old = Enumerable.Range(0, before.Alliances.Count).ToDictionary(i => before.Alliances[i].Id);
        for (int i = 0; i < Math.Min(world.Alliances.Count, Shown); i++)
        {
            WorldAlliance alliance = world.Alliances[i];
            reply.rankList.Add(new AllianceRankList
            {
                rank = i + 1, rankChange = old.GetValueOrDefault(alliance.Id, i) - i, allianceId = alliance.Id,
                allianceName = alliance.Name, playerName = alliance.Leader.Name, cupPoint = alliance.Cups,
                alliancePeople = alliance.Members.Count, flagId = alliance.Leader.Flag,
                flagBG = alliance.Ground, flagDP = alliance.Sign,
            });
        }
        if (AllianceMembers.Own(game) is { } own)
            reply.myAllianceRank = new AllianceRankList
            {
                rank = 1 + world.Alliances.Count(alliance => alliance.Id != own.allianceId && alliance.Cups > own.allianceCup),
                allianceId = own.allianceId, allianceName = own.allianceName, playerName = own.adminName,
                cupPoint = own.allianceCup, alliancePeople = own.alliancePeople, flagId = game.Save.User.nationalFlag,
                flagBG = own.flagBG, flagDP = own.flagDP,
            };
        return reply;
    }
}
