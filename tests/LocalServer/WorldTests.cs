/*
 * Exercises the simulated players and alliances of the local server through a ServerGame, using
 * the same world seed in each test. The tests advance the server clock, change the save inside
 * Edit or read values with Get, and compare the result with exact values or tolerance ranges. The
 * last two tests send requests like a client does and check that the ranking, profiles, alliances
 * and chat agree with each other. They start from PlayForAMonthAndGetRanking, which puts the
 * player at the top of the arena, and follow the ids in the ranking with GetProfile and
 * GetAlliance.
 */
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

public sealed class WorldTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of this class for each test case, so no test sees the clock or
    /// save changes of another one.
    /// </summary>
    private readonly ServerGame _player = new();

    /// <summary>
    /// Exact expectations below, such as the alliance Ravens and its leader Astrid, are checked
    /// against the world of this seed. Another seed may need other numbers.
    /// </summary>
    public WorldTests() => _player.Edit(game => game.Save.World.Seed = 7);

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Other_players_stay_the_same_after_a_restart_and_grow_stronger_over_time()
    {
        (string[] Players, int Power) before = Describe();
        // The clock doesn't move here, so a difference would come from the restart alone.
        _player.Restart();
        Assert.Equal(before.Players, Describe().Players);

        _player.Clock.Advance(TimeSpan.FromDays(30));
        (string[] Players, int Power) after = Describe();
        Assert.NotEqual(before.Players, after.Players);
        // Compares the summed power of the 50 sampled players: a total of 100,000 has to grow
        // beyond 140,000 within the 30 days.
        Assert.True(after.Power > 1.4 * before.Power, $"After a month, {before.Power} became {after.Power}");

        (string[] Players, int Power) Describe() => _player.Get(game =>
        {
            // Sorting by id selects the same 50 players at each call, even if the order of
            // World.Players changes over time.
            SimulatedPlayer[] players = [.. game.World.Players.OrderBy(player => player.Id).Skip(100).Take(50)];
            // Building strings inside Get takes a snapshot, so later changes to the player objects
            // can't alter the "before" values.
            string[] descriptions =
            [
                .. players.Select(player =>
                    $"{player.Id} {player.Name} {player.Level} {player.Cups} {player.Power} {player.Alliance?.Name}"),
            ];
            return (descriptions, players.Sum(player => player.Power));
        });
    }

    /// <summary>
    /// Both jumps are longer than a year, one back and one forward. Unlike the 30 days in the test
    /// above, they must not change the strength of the best match at all.
    /// </summary>
    [Theory]
    [InlineData(-400)]
    [InlineData(4000)]
    public void Other_players_keep_their_strength_when_the_date_jumps_by_more_than_a_year(int days)
    {
        int before = GetPowerOfBestMatch();
        _player.Clock.Advance(TimeSpan.FromDays(days));
        Assert.Equal(before, GetPowerOfBestMatch());

        int GetPowerOfBestMatch()
        {
            // The reply isn't used. The request makes the server handle a message at the new time
            // before the world is read.
            _player.Send(new() { getVigorPoint = new() });
            return _player.Get(game => game.World.GetPlayersNearPower(game.Power).First().Power);
        }
    }

    [Fact]
    public void Other_players_never_lose_levels_and_named_characters_keep_pace_with_the_player()
    {
        // Highest level seen so far by player id. A missing id counts as level 0, so the first
        // visit only records the levels.
        Dictionary<int, int> levels = [];
        for (int visit = 0; visit < 40; visit++)
        {
            // Rises from 2000 at the first visit to 21,500 at the fortieth, while the clock moves
            // 7 hours per visit, 280 hours in total.
            int playersPower = 2000 + 500 * visit;
            _player.Clock.Advance(TimeSpan.FromHours(7));
            _player.Edit(game =>
            {
                game.Save.World.TopPower = playersPower;
                // Has to stay between the write to the world's save and the read of game.World in
                // the same callback. The test that calls AddCups keeps the same order.
                game.Save.World.Changes++;
                foreach (SimulatedPlayer player in game.World.Players)
                {
                    int oldLevel = levels.GetValueOrDefault(player.Id);
                    Assert.True(player.Level >= oldLevel, $"{player.Name} fell from level {oldLevel} to {player.Level}");
                    levels[player.Id] = player.Level;

                    // Only named characters have a Character. With a top power of 2000 and a
                    // strength of 1, their power must be between 1600 and 3000.
                    if (player.Character != null)
                        Assert.InRange(player.Power / (playersPower * player.Character.Strength), 0.8, 1.5);
                }
            });
        }
    }

    [Fact]
    public void Players_power_is_the_total_of_their_five_strongest_heroes() => _player.Edit(game =>
    {
        foreach (int role in (int[])[2004, 2005, 2006, 2007, 2008]) game.GiveHero(role);
        // Gives the last hero a different quality, so a total that depended on the order of the
        // list could change when the list is reversed.
        game.Save.Heroes[^1].qualityLevel = 3;
        int power = game.Power;
        game.Save.Heroes.Reverse();
        Assert.Equal(power, game.Power);

        // Bonds and research increase the power.
        var ownerWithoutBonuses = new HeroOwner(game.Config);
        // Calculates the same total by hand, with an owner that knows only the configuration and
        // therefore contributes no bonuses from this save.
        int powerWithoutBonuses = game.Save.Heroes
            .Select(hero => new HeroDevelopData(hero, ownerWithoutBonuses).m_Power)
            .OrderDescending()
            .Take(5)
            .Sum();
        Assert.True(power > powerWithoutBonuses, "Bonds don't increase the power");

        const int sharpBlades = 101;
        // The power is compared with the value measured before the reversal, which the first
        // assertion has shown to be unaffected by order. Only the research can explain an
        // increase.
        game.Save.City.Technologies[sharpBlades] = 5;
        Assert.True(game.Power > power, "Research doesn't increase the power");
    });

    [Fact]
    public void Player_always_has_slightly_stronger_opponents()
    {
        (int DaysLater, int Power, int Level, int Cups, int SoldierLevel)[] stages =
        [
            (0, 1800, 3, 0, 1),
            (1, 2700, 10, 0, 2),
            (6, 7000, 20, 300, 27),
            (23, 15000, 33, 700, 46),
            (30, 28000, 47, 1450, 60),
        ];
        foreach ((int daysLater, int power, int level, int cups, int soldierLevel) in stages)
        {
            _player.Clock.Advance(TimeSpan.FromDays(daysLater));
            _player.Edit(game =>
            {
                // Searches around a power that is 10% higher. For 1800 that is 1980, and at least
                // one of the 20 candidates must be above 1800 and below 2160.
                Assert.Contains(
                    game.World.GetPlayersNearPower(power * 11 / 10).Take(20),
                    player => player.Power > power && player.Power < 1.2 * power);

                // Players of the same power have made similar progress in everything else.
                SimulatedPlayer[] equals = [.. game.World.GetPlayersNearPower(power).Take(20)];
                // Flattens the soldiers of all candidates, so the average below is taken per
                // soldier and not per player.
                IEnumerable<Warrior> soldiers = equals.SelectMany(player => player.Soldiers);
                // The constants added to the percentages keep the ranges usable for small values:
                // level 3 allows 1.4 to 4.6, and 0 cups allow 0 to 20.
                Assert.InRange(equals.Average(player => player.Level), 0.8 * level - 1, 1.2 * level + 1);
                Assert.InRange(equals.Average(player => player.Cups), 0.7 * cups, 1.3 * cups + 20);
                Assert.InRange(soldiers.Average(soldier => soldier.level), 0.8 * soldierLevel - 1, 1.2 * soldierLevel + 1);
            });
        }
    }

    [Fact]
    public void Other_players_have_unique_and_valid_names()
    {
        _player.Clock.Advance(TimeSpan.FromDays(40));
        string[] names = _player.Get<string[]>(game => [.. game.World.Players.Select(player => player.Name)]);
        // The comparison is case-sensitive, so two names that differ only in upper and lower case
        // count as different.
        Assert.Equal(names.Length, names.Distinct().Count());
        Assert.All(names, name => Assert.True(NameRules.IsValid(name), name));
    }

    [Fact]
    public void Other_players_have_valid_teams_and_portraits()
    {
        const int guardian = 2;
        _player.Clock.Advance(TimeSpan.FromDays(40));
        _player.Edit(game =>
        {
            foreach (SimulatedPlayer player in game.World.Players.Where(player => player.Id % 50 == 0))
            {
                // Duplicates would reduce the count, so the team must consist of five different
                // heroes.
                Assert.Equal(5, player.Heroes.DistinctBy(hero => hero.mHeroId).Count());
                FormationData team = FormationData.Create(player.Team);
                // Compares sequences, so the encoded team must list the heroes in the same order
                // as the player does, and likewise the soldiers below.
                Assert.Equal(player.Heroes.Select(hero => hero.heroId), team.heroList);
                Assert.Equal(player.Soldiers.Select(soldier => soldier.warriorId), team.soldierList);

                // Guardians are in front.
                bool[] areGuardians =
                    [.. player.Heroes.Select(hero => game.Config.GetRoleListConfig4ID(hero.mHeroId)!.profession == guardian)];
                // Sorting descending puts true before false. A team such as [true, false, true]
                // would become [true, true, false] and fail the comparison.
                Assert.Equal(areGuardians.OrderDescending(), areGuardians);

                Assert.NotNull(game.Config.GetPlayerHeadConfig(player.Avatar));
                Assert.NotNull(game.Config.GetPlayerHeadConfig(player.AvatarFrame));
            }
        });
    }

    [Fact]
    public void Other_players_are_ranked_by_cups_and_never_have_fewer_than_zero() => _player.Edit(game =>
    {
        SimulatedPlayer tenth = game.World.Players[9];
        // Allows ranks below 10 because players with equal cups may share a rank.
        Assert.InRange(tenth.Rank, 1, 10);
        Assert.Equal(1, game.World.GetRankForCups(int.MaxValue));

        // Takes away twice what the player has: 300 cups would become -300 without a lower limit
        // of zero.
        game.Save.World.AddCups(tenth.Id, -2 * tenth.Cups);
        game.Save.World.Changes++;
        // Looks the player up again, because the variable was read before the change.
        Assert.Equal(0, game.World.Find(tenth.Id)!.Cups);
    });

    [Fact]
    public void Alliances_have_members_with_different_positions() => _player.Edit(game =>
    {
        Assert.All(game.World.Alliances, alliance => Assert.InRange(alliance.Members.Count, 1, 24));
        SimulatedAlliance ravens = game.World.Alliances.Single(alliance => alliance.Name == "Ravens");
        Assert.Equal("Astrid", ravens.Leader.Name);
        // Also checks the order: the leader with position 1 comes first, followed by two members
        // with position 2 and then one with position 3.
        Assert.Equal([1, 2, 2, 3], ravens.Members.Take(4).Select(member => member.AlliancePosition));
        Assert.Same(ravens, game.World.Find(ravens.Leader.Id)!.Alliance);

        // An alliance that's led by a named character accepts everybody.
        Alliance message = ravens.ToMessage("en");
        Assert.Equal((ALLIANCE_JOIN_TYPE.PUBLIC_JOIN, 1, 1), (message.joinType, message.joinCup, message.joinLevel));
    });

    [Fact]
    public void Most_members_meet_the_conditions_for_joining_their_alliance()
    {
        const int cupsCondition = 1, levelCondition = 2;
        _player.Clock.Advance(TimeSpan.FromDays(60));
        _player.Edit(game => Assert.All(game.World.Alliances, alliance =>
        {
            Alliance message = alliance.ToMessage("en");
            // The message holds the number of a condition and not the cups themselves, so it has
            // to be translated before it can be compared with a member. The same goes for the
            // level.
            int minCups = game.Config.GetJoinCondition(cupsCondition, message.joinCup);
            int minLevel = game.Config.GetJoinCondition(levelCondition, message.joinLevel);
            int suitableMembers = alliance.Members.Count(member => member.Cups >= minCups && member.Level >= minLevel);
            // The lower bound is an integer division: an alliance with 5 members needs at least 2
            // suitable ones.
            Assert.InRange(suitableMembers, alliance.Members.Count / 2, alliance.Members.Count);
        }));
    }

    [Fact]
    public void Player_has_the_same_data_on_all_screens()
    {
        List<RankList> ranking = PlayForAMonthAndGetRanking();
        _player.Send(new() { sendChatMessage = new() { channelId = 1, message = "Hello" } });
        // Sending a chat message is how the test gets the player's own summary. Last picks the
        // newest line with this text.
        UserSummary ownSummary = _player.Send(new() { getChatChannelLogs = new() { channelId = 1 } })
            .getChatChannelLogsReply!.messageList.Last(line => line.messageText == "Hello").sender!;
        Assert.Equal(ownSummary.id, ranking[0].userId);

        foreach (RankList row in ranking.Where(row => row.allianceName != "").Take(10))
        {
            GetPlayerInfoReply profile = GetProfile(row.userId);
            GetAllianceInfoReply alliance = GetAlliance(profile.AllianceInfo!.allianceId);
            AllianceMember member = alliance.allianceMember.Single(member => member.userId == row.userId);
            // The player's own summary comes from the chat, while those of simulated players are
            // read from the world.
            UserSummary summary = row.userId == ownSummary.id
                ? ownSummary
                : _player.Get(game => game.World.Find(row.userId)!.Summary);

            // One tuple from the ranking is the reference for the profile, the alliance's member
            // list and the summary. A new shared field has to be added to all four tuples.
            var expected = (row.playerName, row.playerLevel, row.playerAvatar, row.playerAvatarFrame, row.allianceName);
            Assert.Equal(
                expected,
                (profile.nickname, profile.level, profile.avatar, profile.avatarFrame, profile.AllianceInfo.allianceName));
            Assert.Equal(
                expected,
                (member.userName, member.userLevel, member.avatar, member.avatarFrame, alliance.allianceInfo!.allianceName));
            Assert.Equal(expected, (summary.name, summary.level, summary.avatar, summary.avatarFrame, summary.allianceName));

            Assert.Equal((row.cupPoint, row.cupPoint, row.flagId), (profile.cup, member.userCup, member.nationalFlag));
            // The ranking row takes no part in this comparison, so the profile serves as the
            // reference for VIP and alliance levels.
            Assert.Equal((profile.vipLevel, profile.alliancePowerLevel), (member.vipLevel, member.powerLevel));
            Assert.Equal((profile.vipLevel, profile.alliancePowerLevel), (summary.vip, summary.alliancePower));
        }
    }

    [Fact]
    public void Alliance_shows_the_correct_leader_member_count_and_total_cups()
    {
        List<RankList> ranking = PlayForAMonthAndGetRanking();
        foreach (RankList row in ranking.Where(row => row.allianceName != "").Take(10))
        {
            GetAllianceInfoReply alliance = GetAlliance(GetProfile(row.userId).AllianceInfo!.allianceId);
            List<AllianceMember> members = alliance.allianceMember;
            // Single also proves that exactly one member has the leader's level.
            string leader = members.Single(member => member.powerLevel == 1).userName;
            Assert.Equal(
                (members.Count, members.Sum(member => member.userCup), leader),
                (alliance.allianceInfo!.alliancePeople, alliance.allianceInfo.allianceCup, alliance.allianceInfo.adminName));
        }
    }

    /// <summary>Makes the player the best in the arena after 30 days, and returns the ranking.</summary>
    private List<RankList> PlayForAMonthAndGetRanking()
    {
        _player.Clock.Advance(TimeSpan.FromDays(30));
        _player.Edit(game =>
        {
            game.SimulateProgress(30);
            // Set after the simulated month, so that progress made there can't change the 5000
            // cups.
            ArenaRules.SetArenaCups(game, 5000);
            game.Save.User.avatar = 102;
            game.Save.User.avatarFrame = 202;
            game.Save.User.nationalFlag = 3;
        });
        return _player.Send(new() { getWorldRank = new() }).getWorldRankReply!.rankList;
    }

    /// <summary>
    /// A missing reply isn't reported here. It becomes a NullReferenceException where the calling
    /// test first uses the result.
    /// </summary>
    private GetPlayerInfoReply GetProfile(int userId) =>
        _player.Send(new() { getPlayerInfo = new() { userId = userId } }).getPlayerInfoReply!;

    private GetAllianceInfoReply GetAlliance(int allianceId) =>
        _player.Send(new() { getAllianceInfo = new() { allianceId = allianceId } }).getAllianceInfoReply!;
}
