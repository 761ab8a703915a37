using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class WorldTests : IDisposable
{
    private readonly ServerGame _player = new();

    public WorldTests() => _player.Edit(game => game.Save.World.Seed = 7);

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Other_players_stay_the_same_after_a_restart_and_grow_stronger_over_time()
    {
        string[] before = Describe(out int power);
        _player.Restart();
        Assert.Equal(before, Describe(out _));
        _player.Clock.Advance(TimeSpan.FromDays(30));
        Assert.NotEqual(before, Describe(out int later));
        Assert.True(later > 1.4 * power, $"{power} became {later}");

        string[] Describe(out int power)
        {
            string[] lines = [];
            int sum = 0;
            _player.Edit(game =>
            {
                SimulatedPlayer[] some = [.. game.World.Players.OrderBy(player => player.Id).Skip(100).Take(50)];
                lines = [.. some.Select(one => $"{one.Id} {one.Name} {one.Level} {one.Cups} {one.Power} {one.Alliance?.Name}")];
                sum = some.Sum(one => one.Power);
            });
            power = sum;
            return lines;
        }
    }

    [Theory]
    [InlineData(-400)]
    [InlineData(4000)]
    public void Other_players_match_the_player_again_after_a_wrong_date_is_corrected(int days)
    {
        int before = Ask();
        _player.Clock.Advance(TimeSpan.FromDays(days));
        Assert.Equal(before, Ask());

        int Ask()
        {
            _player.Send(new() { getVigorPoint = new() });
            return _player.Get(game => game.World.GetPlayersNearPower(game.Power).First().Power);
        }
    }

    [Fact]
    public void Other_players_never_lose_levels_and_named_characters_keep_pace_with_the_player()
    {
        Dictionary<int, int> levels = [];
        for (int visit = 0; visit < 40; visit++)
        {
            int strength = 2000 + 500 * visit;
            _player.Clock.Advance(TimeSpan.FromHours(7));
            _player.Edit(game =>
            {
                game.Save.World.TopPower = strength;
                game.Save.World.Changes++;
                foreach (SimulatedPlayer one in game.World.Players)
                {
                    Assert.True(one.Level >= levels.GetValueOrDefault(one.Id), $"{one.Name} fell to {one.Level}");
                    levels[one.Id] = one.Level;
                    if (one.Character is { } known) Assert.InRange(one.Power / (strength * known.Strength), 0.8, 1.5);
                }
            });
        }
    }

    [Fact]
    public void Players_power_is_that_of_the_strongest_heroes() => _player.Edit(game =>
    {
        foreach (int role in (int[])[2004, 2005, 2006, 2007, 2008]) game.GiveHero(role);
        game.Save.Heroes[^1].qualityLevel = 3;
        int power = game.Power;
        game.Save.Heroes.Reverse();
        Assert.Equal(power, game.Power);
        // Bonds and research increase the power.
        var stranger = new HeroOwner(game.Config);
        Assert.True(power > game.Save.Heroes.Select(hero => new HeroDevelopData(hero, stranger).m_Power)
            .OrderDescending().Take(5).Sum());
        const int sharpBlades = 101;
        game.Save.City.Technologies[sharpBlades] = 5;
        Assert.True(game.Power > power);
    });

    [Fact]
    public void There_are_always_slightly_stronger_opponents()
    {
        foreach ((int days, int power, int level, int cups, int soldiers) in new[]
        {
            (0, 1800, 3, 0, 1), (1, 2700, 10, 0, 2), (6, 7000, 20, 300, 27), (23, 15000, 33, 700, 46), (30, 28000, 47, 1450, 60),
        })
        {
            _player.Clock.Advance(TimeSpan.FromDays(days));
            _player.Edit(game =>
            {
                Assert.Contains(
                    game.World.GetPlayersNearPower(power * 11 / 10).Take(20),
                    near => near.Power > power && near.Power < 1.2 * power);
                // Players of the same power have made similar progress in everything else.
                SimulatedPlayer[] equals = [.. game.World.GetPlayersNearPower(power).Take(20)];
                Assert.InRange(equals.Average(near => near.Level), 0.8 * level - 1, 1.2 * level + 1);
                Assert.InRange(equals.Average(near => near.Cups), 0.7 * cups, 1.3 * cups + 20);
                Assert.InRange(
                    equals.SelectMany(near => near.Soldiers).Average(soldier => soldier.level),
                    0.8 * soldiers - 1, 1.2 * soldiers + 1);
            });
        }
    }

    [Fact]
    public void Other_players_have_unique_names_and_valid_teams()
    {
        _player.Clock.Advance(TimeSpan.FromDays(40));
        _player.Edit(game =>
        {
            World world = game.World;
            Assert.Equal(world.Players.Count, world.Players.DistinctBy(player => player.Name).Count());
            Assert.All(world.Players, player => Assert.True(NameRules.IsValid(player.Name), player.Name));
            foreach (SimulatedPlayer neighbour in world.Players.Where(neighbour => neighbour.Id % 50 == 0))
            {
                FormationData team = FormationData.Create(neighbour.Team);
                Assert.Equal(5, neighbour.Heroes.DistinctBy(hero => hero.mHeroId).Count());
                Assert.Equal(neighbour.Heroes.Select(hero => hero.heroId), team.heroList);
                // Guardians are in front.
                bool[] guards = [.. neighbour.Heroes.Select(hero =>
                    game.Config.GetRoleListConfig4ID(hero.mHeroId)!.profession == 2)];
                Assert.Equal(guards.OrderDescending(), guards);
                Assert.Equal(neighbour.Soldiers.Select(soldier => soldier.warriorId), team.soldierList);
                Assert.NotNull(game.Config.GetPlayerHeadConfig(neighbour.Avatar));
                Assert.NotNull(game.Config.GetPlayerHeadConfig(neighbour.AvatarFrame));
            }
        });
    }

    [Fact]
    public void Players_are_ranked_by_cups_and_grouped_into_alliances() => _player.Edit(game =>
    {
        World world = game.World;
        SimulatedPlayer tenth = world.Players[9];
        Assert.InRange(tenth.Rank, 1, 10);
        Assert.Equal(1, world.RankOf(int.MaxValue));
        Assert.All(world.Alliances, alliance => Assert.InRange(alliance.Members.Count, 1, 24));
        SimulatedAlliance ravens = world.Alliances.Single(alliance => alliance.Name == "Ravens");
        Assert.Equal("Astrid", ravens.Leader.Name);
        Assert.Equal([1, 2, 2, 3], ravens.Members.Take(4).Select(member => member.AlliancePosition));
        Assert.Same(ravens, world.Find(ravens.Leader.Id)!.Alliance);

        Alliance open = ravens.ToMessage("en");
        Assert.Equal((ALLIANCE_JOIN_TYPE.PUBLIC_JOIN, 1, 1), (open.joinType, open.joinCup, open.joinLevel));

        // Players who lose again and again end up with no cups, not with a negative number.
        game.Save.World.AddCups(tenth.Id, -2 * tenth.Cups);
        game.Save.World.Changes++;
        Assert.Equal(0, game.World.Find(tenth.Id)!.Cups);
    });

    [Fact]
    public void Most_members_meet_the_conditions_for_joining_their_alliance()
    {
        _player.Clock.Advance(TimeSpan.FromDays(60));
        _player.Edit(game => Assert.All(game.World.Alliances, alliance =>
        {
            Alliance asked = alliance.ToMessage("en");
            int cups = game.Config.GetJoinCondition(1, asked.joinCup), level = game.Config.GetJoinCondition(2, asked.joinLevel);
            Assert.InRange(
                alliance.Members.Count(member => member.Cups >= cups && member.Level >= level),
                alliance.Members.Count / 2, alliance.Members.Count);
        }));
    }

    [Fact]
    public void Player_has_the_same_data_on_all_screens()
    {
        _player.Clock.Advance(TimeSpan.FromDays(30));
        _player.Edit(game =>
        {
            game.SimulateProgress(30);
            ArenaRules.SetCups(game, 5000);
            (game.Save.User.avatar, game.Save.User.avatarFrame, game.Save.User.nationalFlag) = (102, 202, 3);
        });
        _player.Send(new() { sendChatMessage = new() { channelId = 1, message = "Hello" } });
        UserSummary me = _player.Send(new() { getChatChannelLogs = new() { channelId = 1 } })
            .getChatChannelLogsReply!.messageList.Last(line => line.messageText == "Hello").sender!;
        List<RankList> ranks = _player.Send(new() { getWorldRank = new() }).getWorldRankReply!.rankList;
        Assert.Equal(me.id, ranks[0].userId);
        foreach (RankList rank in ranks.Where(rank => rank.allianceName != "").Take(10))
        {
            GetPlayerInfoReply card =
                _player.Send(new() { getPlayerInfo = new() { userId = rank.userId } }).getPlayerInfoReply!;
            GetAllianceInfoReply alliance = _player.Send(
                new() { getAllianceInfo = new() { allianceId = card.AllianceInfo!.allianceId } }).getAllianceInfoReply!;
            AllianceMember member = alliance.allianceMember.Single(member => member.userId == rank.userId);
            UserSummary speaker = me;
            if (rank.userId != me.id) _player.Edit(game => speaker = game.World.Find(rank.userId)!.Summary);
            string home = alliance.allianceInfo!.allianceName;
            Assert.Equal(
                (alliance.allianceInfo.alliancePeople, alliance.allianceInfo.allianceCup, alliance.allianceInfo.adminName),
                (alliance.allianceMember.Count, alliance.allianceMember.Sum(one => one.userCup),
                    alliance.allianceMember.Single(one => one.powerLevel == 1).userName));
            Assert.Single(new[]
            {
                (rank.playerName, rank.playerLevel, rank.playerAvatar, rank.playerAvatarFrame, rank.allianceName),
                (card.nickname, card.level, card.avatar, card.avatarFrame, card.AllianceInfo.allianceName),
                (member.userName, member.userLevel, member.avatar, member.avatarFrame, home),
                (speaker.name, speaker.level, speaker.avatar, speaker.avatarFrame, speaker.allianceName),
            }.Distinct());
            Assert.Equal((rank.cupPoint, rank.cupPoint, rank.flagId), (card.cup, member.userCup, member.nationalFlag));
            Assert.Single(new[]
            {
                (card.vipLevel, card.alliancePowerLevel), (member.vipLevel, member.powerLevel),
                (speaker.vip, speaker.alliancePower),
            }.Distinct());
        }
    }
}
