/*
 * Covers alliances in the local server, whose other members are simulated players: founding and
 * joining, ranks, chat, help with jobs, gifts, the daily Titan and the lists of alliances. The
 * constructor starts each test in its own game at the same time of day and with the same world
 * seed. Tests then send client messages through Send, or change the saved game with Edit where the
 * client has no request for it. After moving the clock, they need another request, often GetInfo,
 * to see what the members did in the meantime. The helpers at the end wrap requests and prepare
 * members, jobs and Titans.
 */
using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.RESULT;

namespace VelkGame.Tests;

public sealed class AllianceRulesTests : IDisposable
{
    private const int AllianceRoom = 0;
    private const string JoinedNews = "AllianceMessage_1", FoundedNews = "AllianceMessage_8";
    private const CURRENCY_TYPE AllianceCoins = CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY;

    private readonly ServerGame _player = new();

    public AllianceRulesTests()
    {
        // Start at six in the morning.
        const int timeZone = 28800, morning = 6 * 3600;
        // At two in the afternoon, 50,400 seconds of the day have passed, so the clock moves by
        // 86,400 - 50,400 + 21,600 = 57,600 seconds, to six o'clock on the next day. The clock
        // never moves back, whatever the time is. Tests can then add up to 18 hours without
        // reaching midnight, where daily limits start again.
        int secondsSinceMidnight = (_player.Clock.Now + timeZone) % GameSession.SecondsPerDay;
        _player.Clock.Advance(TimeSpan.FromSeconds(GameSession.SecondsPerDay - secondsSinceMidnight + morning));
        // What the world derives from its seed is then the same in each run. Several tests expect
        // ranges of applicants, members or defeated Titans, and a changing seed could make them
        // fail by chance.
        _player.Edit(game => game.Save.World.Seed = 7);
    }

    private int PlayerId => _player.Get(game => game.Save.User.userId);

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Alliance_cannot_be_founded_with_an_unsuitable_name_or_a_notice_that_is_too_long()
    {
        Assert.Equal(ALLIANCE_FAIL_LENNAME, FoundAlliance("x"));
        // An alliance named Ravens already exists, so this name is refused although it differs in
        // case.
        Assert.Equal(ALLIANCE_FAIL_NAME, FoundAlliance("ravens"));

        // The name is acceptable, as other tests found alliances with it. The notice of 121
        // characters is therefore the only reason to refuse the request.
        var request = new SetAllianceCreate { allianceName = "Nightwatch", allianceNotice = new string('x', 121) };
        RESULT result = Send(new() { setAllianceCreate = request }).setAllianceCreateReply!.result;
        Assert.Equal(ALLIANCE_FAIL_LENNOTICE, result);
    }

    [Fact]
    public void Founder_pays_diamonds_and_leads_the_alliance()
    {
        int diamonds = GetDiamonds();
        Assert.Equal(RESULT_SUCCESS, FoundAlliance("Nightwatch"));
        Assert.Equal(ALLIANCE_FAIL_JOINED, FoundAlliance("Another"));
        // The balance is checked after both attempts, which also shows that the refused one cost
        // nothing.
        Assert.Equal(diamonds - 50, GetDiamonds());

        Alliance alliance = GetOwnAlliance();
        Assert.Equal(("Nightwatch", 1, "Jarl"), (alliance.allianceName, alliance.alliancePeople, alliance.adminName));
    }

    [Fact]
    public void Founded_alliance_gets_an_id_that_no_other_alliance_has()
    {
        // Puts the counter for new IDs just below the lowest ID of an alliance. If that is 500,
        // the counter becomes 499, and simply counting on would give the founded alliance the ID
        // 500 a second time.
        _player.Edit(game => game.Save.LastId = game.World.Alliances.Min(alliance => alliance.Id) - 1);
        FoundAlliance("Nightwatch");
        // The list doesn't include the player's own alliance, so finding its ID there would mean
        // that another alliance has it too.
        Assert.DoesNotContain(GetOwnAlliance().allianceId, ListAllAlliances().Select(alliance => alliance.allianceId));
    }

    [Fact]
    public void Older_saved_game_can_be_played_even_if_a_founded_alliance_has_the_id_of_another_one()
    {
        FoundAlliance("Nightwatch");
        _player.Edit(game =>
        {
            int otherId = game.World.Alliances[0].Id;
            // The ID is stored in two places, in the world and in the player's own alliance data.
            // Both must change together to reproduce such a saved game, and the world must then be
            // invalidated, since it may have been built with the earlier ID.
            game.Save.World.Founded!.allianceId = otherId;
            game.Save.Alliance.Own!.allianceId = otherId;
            game.InvalidateWorld();
        });
        Assert.Equal("Nightwatch", GetOwnAlliance().allianceName);
        Assert.NotEmpty(ListAllAlliances());
    }

    [Fact]
    public void Leader_can_accept_and_refuse_applicants()
    {
        FoundAlliance("Nightwatch");
        _player.Clock.Advance(TimeSpan.FromDays(2));
        // The list is kept because the applicants disappear from it once they have been answered.
        // Their IDs are needed afterwards to look up the ranks.
        List<AllianceMember> applicants = GetApplicants();
        Assert.InRange(applicants.Count, 3, 10);

        Assert.Equal(RESULT_SUCCESS, AnswerApplication(applicants[0].userId, ALLIANCE_JOIN_STATE.SET_REFUSE));
        Assert.Equal(RESULT_SUCCESS, AcceptAllApplicants());
        // Only the first applicant has been refused. With five applicants, four are accepted, and
        // the alliance has five members including the founder.
        int acceptedCount = applicants.Count - 1;
        Assert.Equal(1 + acceptedCount, GetOwnAlliance().alliancePeople);
        Assert.Equal(0, GetRank(applicants[0].userId));
        Assert.Equal(4, GetRank(applicants[1].userId));
    }

    [Fact]
    public void Members_can_be_promoted_to_officers_but_no_further()
    {
        int member = FoundAllianceWithMembers(2)[0];
        // A lower number is a higher rank: 4 is an ordinary member, 2 an officer and 1 the leader.
        // Two promotions lead from 4 to 2, and a third one is refused, because there can be only
        // one leader.
        Assert.Equal(3, Promote(member).powerLevel);
        Assert.Equal(2, Promote(member).powerLevel);
        Assert.Equal(ALLIANCE_FAIL_POWERED, Promote(member).result);

        Assert.Equal(2, GetRank(member));
        // The profile is a different reply from the member list, and both must show the new rank.
        GetPlayerInfoReply profile = Send(new() { getPlayerInfo = new() { userId = member } }).getPlayerInfoReply!;
        Assert.Equal(2, profile.alliancePowerLevel);
    }

    [Fact]
    public void Leader_can_remove_members_but_not_dissolve_an_alliance_with_members()
    {
        int[] members = FoundAllianceWithMembers(2);
        Send(new() { setAllianceKickout = new() { kickUserId = members[0] } });
        Assert.Equal(0, GetRank(members[0]));
        // One of the two members is still there, so the alliance isn't empty yet, and the leader
        // can't dissolve it.
        Assert.Equal(ALLIANCE_FAIL_POWER, Send(new() { setAllianceRemove = new() }).setAllianceRemoveReply!.result);
    }

    [Fact]
    public void Player_who_appoints_a_new_leader_becomes_an_officer()
    {
        int[] members = FoundAllianceWithMembers(2);
        Send(new() { setAllianceAdmin = new() { adminUserId = members[0] } });
        Assert.Equal((1, 2), (GetRank(members[0]), GetRank(PlayerId)));
        // As an officer, the player has lost the leader's right to promote others.
        Assert.Equal(ALLIANCE_FAIL_POWER, Promote(members[1]).result);
    }

    [Fact]
    public void Officer_takes_over_the_alliance_when_the_leader_leaves()
    {
        FoundAllianceWithMembers(4);
        int allianceId = GetOwnAlliance().allianceId;

        // Promote the last member in the list, who wouldn't become the leader otherwise.
        int officer = _player.Get(game => AllianceMembers.GetOtherMembers(game)[^1].Id);
        // Each call raises the rank by one step, so two are needed to get from 4 to 2.
        Promote(officer);
        Promote(officer);
        var settings = new SetAllianceSetup { allianceNotice = "Hello", joinType = ALLIANCE_JOIN_TYPE.PRIVATE_JOIN };
        // The settings must be sent before the player quits, as only then do they have the right
        // to change them. They are used below to check that the alliance keeps its notice and
        // joining rule under the new leader.
        Send(new() { setAllianceSetup = settings });
        Send(new() { setAllianceQuit = new() });

        GetAllianceInfoReply info = Send(new() { getAllianceInfo = new() { allianceId = allianceId } }).getAllianceInfoReply!;
        // Nobody else was promoted, so exactly one member may be above the ordinary rank of 4, and
        // it must be the former officer with the rank of 1.
        AllianceMember leader = Assert.Single(info.allianceMember, member => member.powerLevel < 4);
        Assert.Equal((officer, 1), (leader.userId, leader.powerLevel));

        Apply(allianceId);
        // The alliance is private now, so the application isn't answered at once. The hour gives
        // it time to accept the player, who comes back as an ordinary member.
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal("Hello", GetOwnAlliance().allianceNotice);
        Assert.Equal(ALLIANCE_JOIN_TYPE.PRIVATE_JOIN, GetOwnAlliance().joinType);
        Assert.Equal((1, 4), (GetRank(officer), GetRank(PlayerId)));
    }

    [Fact]
    public void Leader_keeps_the_position_when_somebody_joins_who_has_played_longer()
    {
        Alliance alliance = JoinAllianceOfRegularPlayers();
        AddLongestServingPlayer();
        // The leader's name was read before the player joined, so neither the player nor the new
        // member may have changed it. If the leader were simply the member who has played longest,
        // the new one could take over.
        Assert.Equal(alliance.adminName, GetOwnAlliance().adminName);
    }

    [Fact]
    public void Successor_of_the_player_keeps_the_position_when_somebody_joins_who_has_played_longer()
    {
        FoundAllianceWithMembers(3);
        int allianceId = GetOwnAlliance().allianceId;
        // None of the three members has been promoted, so the alliance has to choose a successor
        // among ordinary members. That choice must then last, even if somebody joins who would
        // have been chosen instead.
        Send(new() { setAllianceQuit = new() });
        Apply(allianceId);
        _player.Clock.Advance(TimeSpan.FromHours(1));
        string leader = GetOwnAlliance().adminName;
        AddLongestServingPlayer();
        Assert.Equal(leader, GetOwnAlliance().adminName);
    }

    [Fact]
    public void Setting_the_clock_back_does_not_block_alliance_applications_or_jobs()
    {
        // Whatever the game records from here on has a time that lies 400 days in the future once
        // the clock is set back.
        _player.Clock.Advance(TimeSpan.FromDays(400));
        FoundAlliance("Nightwatch");
        Assert.Equal(RESULT_SUCCESS, StartJob());

        _player.Clock.Advance(TimeSpan.FromDays(-400));
        // Lets the server handle a request at the earlier time before the clock moves on, as it
        // would if the player opened the game after correcting the clock.
        GetInfo();
        _player.Clock.Advance(TimeSpan.FromDays(2));
        Assert.NotEmpty(GetApplicants());
        // Starting a second job shows that the one from the future neither blocks the list nor
        // counts as still running.
        Assert.Equal(RESULT_SUCCESS, StartJob());

        RESULT StartJob()
        {
            List<Missions> jobs = Send(new() { getAllianceMissions = new() }).getAllianceMissionsReply!.missionList;
            // If no job is available, Find returns null and the test fails with a null reference
            // on this line, not with a failed assertion.
            int job = jobs.Find(job => job.status == (int)MissionStatus.Available)!.missionId;
            return Send(new() { startAllianceMission = new() { instanceId = job } }).startAllianceMissionReply!.result;
        }
    }

    [Theory]
    [InlineData(100)]
    [InlineData(4000)]
    public void Alliance_members_do_not_leave_when_a_slow_clock_is_corrected(int daysBehind)
    {
        FoundAlliance("Nightwatch");
        // The alliance grows over 20 days. The player has to visit it daily, since applicants join
        // only when accepted, and members would start to leave if the leader stayed away.
        for (int day = 0; day < 20; day++)
        {
            _player.Clock.Advance(TimeSpan.FromDays(1));
            GetInfo();
            AcceptAllApplicants();
        }
        int memberCount = CountMembers();
        Assert.InRange(memberCount, 3, 100);

        // First sets the clock back and then forward by the same number of days, so it ends where
        // it started. New members are allowed after each step, but nobody may be missing.
        foreach (int days in (int[])[-daysBehind, daysBehind])
        {
            _player.Clock.Advance(TimeSpan.FromDays(days));
            GetInfo();
            Assert.InRange(CountMembers(), memberCount, 100);
        }

        // The player leads this alliance. Once the leader has been away for five days, one member leaves every day.
        memberCount = CountMembers();
        // Seven days without a visit are two more than the five that the members tolerate, so two
        // of them leave.
        _player.Clock.Advance(TimeSpan.FromDays(7));
        GetInfo();
        Assert.Equal(memberCount - 2, CountMembers());

        int CountMembers() => _player.Get(game => AllianceMembers.GetOtherMembers(game).Count);
    }

    [Fact]
    public void Only_members_can_read_the_alliance_chat()
    {
        Assert.Equal(CHAT_FAIL_CHANNEL_NOHAVE, GetChatLog().result);
        JoinAlliance();
        // The news about the player's own arrival must be the first in the log.
        Assert.Equal((JoinedNews, PlayerId), GetNews()[0]);

        Assert.Equal(RESULT_SUCCESS, Send(new() { setAllianceQuit = new() }).setAllianceQuitReply!.result);
        Assert.Equal(CHAT_FAIL_CHANNEL_NOHAVE, GetChatLog().result);

        // A new alliance doesn't show the messages of the old one.
        Assert.Equal(RESULT_SUCCESS, FoundAlliance("Nightwatch"));
        // The comparison covers the whole list, so a single message left over from the first
        // alliance would make it fail.
        Assert.Equal([(FoundedNews, PlayerId)], GetNews());
    }

    [Fact]
    public void Alliance_messages_are_pushed_to_members_in_order()
    {
        JoinAlliance();
        // Opens the alliance room first, so that the messages collected below are those that
        // arrive later without being asked for.
        GetChatLog();
        Send(new() { sendChatMessage = new() { channelId = AllianceRoom, message = "Hello" } });

        var messages = new List<ChatMessageInfo>();
        for (int i = 0; i < 60; i++)
        {
            // Alliance messages still arrive if the player reads another room in between.
            bool readsOtherRoom = i % 2 == 1;
            _player.Clock.Advance(TimeSpan.FromMinutes(2));
            ClientMessage request = readsOtherRoom
                ? new() { getChatChannelLogs = new() { channelId = 1 } }
                : new() { getVigorPoint = new() };
            ServerMessage reply = Send(request);
            // Neither of the two requests asks for the alliance room, so a log of that room can
            // only have been pushed. Replies about the other room are left out here.
            if (reply.getChatChannelLogsReply is { channelId: AllianceRoom } log) messages.AddRange(log.messageList);
        }

        Assert.True(messages.Count > 5, $"There are only {messages.Count} messages in two hours");
        int[] ids = [.. messages.Select(message => message.messageId)];
        // Sorting and removing duplicates must change nothing. The IDs 3, 5, 4 would fail because
        // of their order, and 3, 5, 5 because a message was delivered twice.
        Assert.Equal(ids.Distinct().Order(), ids);
        HashSet<int> members = [.. GetInfo().allianceMember.Select(member => member.userId)];
        // Checks only ordinary messages. Others, such as news, have a different type and are not
        // what a member wrote.
        Assert.All(
            messages.Where(message => message.messageType == MESSAGE_TYPE.MSG_NONE),
            message => Assert.Contains(message.sender!.id, members));
    }

    [Fact]
    public void Alliance_chat_works_if_the_only_other_member_has_the_players_name()
    {
        int member = FoundAllianceWithMembers(1)[0];
        // Writes the name straight into the saved game, because the request for changing it
        // refuses the name of an existing member. The alliance then has no other member with a
        // different name.
        _player.Edit(game => game.Save.User.nickname = game.World.Find(member)!.Name);
        // Twenty minutes with a new message every two minutes give the member many occasions to
        // speak, so a failure in choosing the speaker would show up.
        for (int i = 0; i < 10; i++)
        {
            Send(new() { sendChatMessage = new() { channelId = AllianceRoom, message = "Hello" } });
            _player.Clock.Advance(TimeSpan.FromMinutes(2));
        }
        Assert.Equal(RESULT_SUCCESS, GetChatLog().result);
    }

    [Fact]
    public void Player_cannot_use_the_name_of_another_alliance_member()
    {
        JoinAlliance();
        string name = GetInfo().allianceMember[^1].userName;
        Assert.Equal(FAIL_NICKNAME_EXIST, Send(new() { setNickname = new() { nickname = name } }).setNicknameReply!.result);
    }

    [Fact]
    public void Player_joins_the_first_alliance_that_accepts_the_application()
    {
        // The level is raised so that the player meets the conditions of enough alliances. Six are
        // needed: five for the open applications and one more to exceed the limit.
        _player.Edit(game => game.Save.User.level = 30);
        int[] alliances = [.. FindPrivateAlliances().Take(6)];
        foreach (int id in alliances.Take(5)) Assert.Equal(RESULT_SUCCESS, Apply(id));
        Assert.Equal(ALLIANCE_FAIL_APPLYTOP, Apply(alliances[5]));
        // The player has reached the limit here as well, but a repeated application is reported as
        // such, so this reason takes precedence.
        Assert.Equal(ALLIANCE_FAIL_APPLYED, Apply(alliances[0]));

        // The saved applications map the ID of each alliance to the time of its answer. The
        // smallest time belongs to the alliance that should win.
        int firstToAnswer = _player.Get(game => game.Save.Alliance.Applied.MinBy(answer => answer.Value).Key);
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(firstToAnswer, GetOwnAlliance().allianceId);
        // All answers were due within the day, but only one may lead to joining. A second one
        // would add another message.
        Assert.Single(GetNews(), (JoinedNews, PlayerId));
    }

    [Fact]
    public void Full_alliance_accepts_no_applications()
    {
        _player.Edit(game => game.Save.User.level = 30);
        int allianceId = FindPrivateAlliances().First();
        Assert.Equal(RESULT_SUCCESS, Apply(allianceId));

        // Other players fill the alliance before it answers the application.
        FillAlliance(allianceId, 25);
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(ALLIANCE_FAIL_NOTJOIN, GetInfo().result);
        // The second request must find the application already settled. If it were still open, the
        // player would get another letter of refusal, and the next check would fail.
        Assert.Equal(ALLIANCE_FAIL_NOTJOIN, GetInfo().result);
        Assert.Single(_player.Get(game => game.Save.Letters), mail => mail.Kind == "alliance-refused");
        // The same request succeeded above. Now that the alliance is full, it is refused at once
        // instead of being answered later.
        Assert.Equal(ALLIANCE_FAIL_PEOPLETOP, Apply(allianceId));
    }

    [Fact]
    public void Full_alliance_has_no_room_for_players_who_start_later()
    {
        int allianceId = JoinAllianceOfRegularPlayers().allianceId;
        // The helper counts only simulated members. With 24 of them and the player, the alliance
        // has reached its limit of 25.
        FillAlliance(allianceId, 24);
        _player.Clock.Advance(TimeSpan.FromDays(170));
        Assert.Equal(25, GetOwnAlliance().alliancePeople);
    }

    [Fact]
    public void Leader_cannot_accept_more_applicants_than_there_is_room_for()
    {
        FoundAlliance("Nightwatch");
        FillAlliance(GetOwnAlliance().allianceId, 23);
        // With 23 simulated members and the player, there is one place left for two applicants.
        // They are added directly, because waiting for them would make their number uncertain.
        _player.Edit(game => game.Save.Alliance.Applicants.AddRange(GetFreePlayers(game, 2)));
        Assert.Equal(ACCOUNT_FAIL_LENGTH, AcceptAllApplicants());
        // Nobody has been accepted, not even the one applicant who would have fitted in: the
        // request succeeds for all or for none.
        Assert.Equal(24, GetOwnAlliance().alliancePeople);
    }

    [Fact]
    public void Players_who_meet_the_conditions_join_a_public_alliance_without_approval()
    {
        _player.Edit(game => game.SimulateProgress(7));
        // A member can't found an alliance, so the player leaves the one that they may have joined
        // during the simulated week.
        Send(new() { setAllianceQuit = new() });
        FoundAlliance("Nightwatch");
        // The setting holds the number of an option, not a level. Option 5 stands for a minimum
        // level of 25.
        const int levelOption = 5, minLevel = 25;
        var settings = new SetAllianceSetup
        {
            joinType = ALLIANCE_JOIN_TYPE.PUBLIC_JOIN,
            joinCup = 1,
            joinLevel = levelOption,
        };
        Send(new() { setAllianceSetup = settings });

        _player.Clock.Advance(TimeSpan.FromDays(3));
        // The player is left out, because the conditions apply to those who join and not to the
        // founder. With a limit of 25, at most 24 others remain.
        AllianceMember[] others = [.. GetInfo().allianceMember.Where(member => member.userId != PlayerId)];
        Assert.InRange(others.Length, 3, 24);
        Assert.All(others, member => Assert.InRange(member.userLevel, minLevel, int.MaxValue));
        // In a public alliance nobody waits for approval, so the list of applicants stays empty
        // although members have joined.
        Assert.Empty(GetApplicants());
    }

    [Fact]
    public void Alliance_texts_are_translated_until_the_player_changes_them()
    {
        JoinAlliance();
        string englishText = GetOwnAlliance().allianceMessage;
        _player.Edit(game =>
        {
            game.Language = "de-DE";
            // Makes the player an officer without waiting for promotions, because ordinary members
            // can't change the settings used below.
            game.Save.Alliance.Position = AllianceMembers.Officer;
            game.Save.User.level = 60;
        });
        Alliance translated = GetOwnAlliance();
        Assert.NotEqual(englishText, translated.allianceMessage);
        // As long as nobody has changed them, the notice repeats the message of the alliance.
        Assert.Equal((translated.allianceMessage, 2), (translated.allianceNotice, translated.allianceflag));

        var settings = new SetAllianceSetup
        {
            allianceMessage = englishText,
            allianceNotice = "Hello",
            allianceFlag = 1,
            joinCup = 1,
            joinLevel = 3,
        };
        Send(new() { setAllianceSetup = settings });
        Alliance changed = GetOwnAlliance();
        // The player has sent the English text while playing in German. It must come back
        // unchanged, since it now counts as written by the player, even though it equals the text
        // that used to be translated.
        Assert.Equal((englishText, "Hello", 1), (changed.allianceMessage, changed.allianceNotice, changed.allianceflag));
        Assert.Equal((1, 3), (changed.joinCup, changed.joinLevel));

        Send(new() { setAllianceQuit = new() });
        Apply(changed.allianceId);
        // The changes belong to the alliance and not to the membership, so they are still there
        // after the player has left and come back.
        Assert.Equal((changed.allianceId, "Hello"), (GetOwnAlliance().allianceId, GetOwnAlliance().allianceNotice));
    }

    [Fact]
    public void Alliance_gift_can_be_claimed_once_a_day()
    {
        JoinAlliance();
        Assert.Equal(RESULT_SUCCESS, ClaimGift());
        Assert.Equal(ALLIANCE_FAIL_GIFT, ClaimGift());
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(RESULT_SUCCESS, ClaimGift());
    }

    [Fact]
    public void Alliance_gift_has_one_star_for_every_five_members_but_at_least_one()
    {
        JoinAlliance();
        // The division drops the remainder, so 23 members give 4 stars. A founder alone would get
        // 1 / 5 = 0, which is why the second half of the test expects the minimum of 1.
        Assert.Equal(GetOwnAlliance().alliancePeople / 5, GetStars());

        Send(new() { setAllianceQuit = new() });
        FoundAlliance("Nightwatch");
        Assert.Equal((1, 1), (GetOwnAlliance().alliancePeople, GetStars()));
        Assert.Equal(RESULT_SUCCESS, ClaimGift());

        int GetStars() => Send(new() { getAllianceGiftList = new() }).getAllianceGiftListReply!.giftLevel;
    }

    [Fact]
    public void Helping_members_earns_coins_up_to_a_daily_limit()
    {
        const int coinsPerHelp = 30, maxCoins = 200;
        JoinAlliance();
        List<AllianceHelp> requests = GetHelpRequests();
        Assert.NotEmpty(requests);

        Assert.Equal(RESULT_SUCCESS, Help(requests[0].helpId));
        Assert.Equal(ALLIANCE_FAIL_HELP_WAS, Help(requests[0].helpId));
        Assert.Equal(coinsPerHelp, GetAmount(AllianceCoins));

        // Help for everybody is requested only if somebody is left. If there was just one request,
        // it has been answered already.
        if (requests.Count > 1) Assert.Equal(RESULT_SUCCESS, HelpAll());
        // Every request counts for the missions, even if it no longer earns coins. With seven
        // requests, the count is 7, but the coins stop at 200 instead of 210.
        Assert.Equal(requests.Count, _player.Get(game => game.Save.Done[MissionKind.Helped]));
        Assert.Equal(Math.Min(coinsPerHelp * requests.Count, maxCoins), GetAmount(AllianceCoins));
        Assert.Empty(GetHelpRequests());

        RESULT Help(int helpId) => Send(new() { setAllianceHelp = new() { helpId = helpId } }).setAllianceHelpReply!.result;
        // An ID of 0 answers all open requests at once.
        RESULT HelpAll() => Help(helpId: 0);
    }

    [Fact]
    public void Members_who_have_been_helped_do_not_ask_again_after_midnight()
    {
        JoinAlliance();
        // The test starts at six, so this is six minutes before midnight. Half an hour later, the
        // next day has begun.
        _player.Clock.Advance(TimeSpan.FromHours(17.9));
        Help();
        _player.Clock.Advance(TimeSpan.FromHours(0.5));
        Help();
        Assert.Empty(GetHelpRequests());

        void Help()
        {
            // Without this check, the test would also pass if nobody had asked for help at all.
            Assert.NotEmpty(GetHelpRequests());
            Assert.Equal(RESULT_SUCCESS, Send(new() { setAllianceHelp = new() }).setAllianceHelpReply!.result);
        }
    }

    [Fact]
    public void Player_is_notified_when_members_ask_for_help()
    {
        JoinAlliance();
        // Reads the requests that are already there, so that the notice four hours later is about
        // new ones.
        GetHelpRequests();
        _player.Clock.Advance(TimeSpan.FromHours(4));
        Assert.Equal(NOTICE_TYPE.NOTICE_ALLIANCE_NEWHELP, GetNotice().noticeType);
    }

    [Fact]
    public void Alliance_members_speed_up_the_players_upgrades()
    {
        JoinAlliance();
        Building castle = StartLongJob(EMBuildingType.MainCastle);
        Assert.Equal(RESULT_SUCCESS, AskForHelp());
        // The same job can't be announced twice while the first request is still open.
        Assert.Equal(ALLIANCE_FAIL_HELP, AskForHelp());

        _player.Clock.Advance(TimeSpan.FromMinutes(10));
        SystemNoticeReply notice = GetNotice();
        Assert.Equal(NOTICE_TYPE.NOTICE_ALLIANCE_HELP, notice.noticeType);
        // The text starts with the kind of job, 1 for a building and 2 for research, followed by
        // the building or technology.
        Assert.Equal($"1:{castle.buildingId}", notice.noticeInfo);

        // The alliance hall allows six helpers, and each of them saves 90 seconds.
        _player.Clock.Advance(TimeSpan.FromMinutes(40));
        var request = new GetPlayerBuildingInfo { instanceId = castle.id };
        Building upgraded = Send(new() { getPlayerBuildingInfo = request }).getPlayerBuildingInfoReply!.buildingInfo!;
        // The helper returned a copy, so its end time is still the one from before the help. The
        // difference is 540 seconds, and the job of two hours is still running after 50 minutes.
        Assert.Equal(6 * 90, castle.endTime - upgraded.endTime);

        RESULT AskForHelp() => Send(new() { setAllianceBuildingHelp = new() { instanceId = castle.id } })
            .setAllianceBuildingHelpReply!.result;
    }

    [Fact]
    public void Player_is_notified_of_help_with_each_job_even_if_it_comes_at_the_same_time()
    {
        const int technology = 101;
        JoinAlliance();
        Building castle = StartLongJob(EMBuildingType.MainCastle);
        Building academy = StartLongJob(EMBuildingType.ResearchInstitute, technology);
        Send(new() { setAllianceBuildingHelp = new() { instanceId = castle.id } });
        Send(new() { setAllianceWorkHelp = new() { instanceId = academy.id } });

        _player.Clock.Advance(TimeSpan.FromMinutes(10));
        // A reply has room for one notice only. Each call sends a new request, so the second
        // notice must wait for the next reply and not be lost.
        Assert.Equal($"1:{castle.buildingId}", GetNotice().noticeInfo);
        Assert.Equal($"2:{technology}", GetNotice().noticeInfo);
    }

    [Fact]
    public void New_members_help_a_founder_who_asked_before_they_joined()
    {
        FoundAlliance("Nightwatch");
        Building castle = StartLongJob(EMBuildingType.MainCastle);
        Send(new() { setAllianceBuildingHelp = new() { instanceId = castle.id } });
        _player.Clock.Advance(TimeSpan.FromMinutes(1));
        // Has the server handle the open request while there is nobody to help. It must not be
        // settled by that, or the member who joins next would have nothing to do.
        GetInfo();

        AddLongestServingPlayer();
        _player.Clock.Advance(TimeSpan.FromMinutes(10));
        Assert.Equal(NOTICE_TYPE.NOTICE_ALLIANCE_HELP, GetNotice().noticeType);
    }

    [Fact]
    public void Alliance_members_speed_up_the_players_research()
    {
        const int technology = 101;
        JoinAlliance();
        Building academy = StartLongJob(EMBuildingType.ResearchInstitute, technology);
        Send(new() { setAllianceWorkHelp = new() { instanceId = academy.id } });
        _player.Clock.Advance(TimeSpan.FromMinutes(7));
        Assert.Equal($"2:{technology}", GetNotice().noticeInfo);
    }

    [Theory]
    [InlineData(100, 4)]
    [InlineData(1000, 2)]
    public void Next_Titan_is_stronger_after_a_victory_and_weaker_after_a_defeat(int health, int nextLevel)
    {
        const int damage = 150;
        FoundAlliance("Nightwatch");
        SetTitan(level: 3, health);
        GetAllianceTitanBattleReply attack = AttackTitan(damage);
        // With 100 health, the Titan is left with 0 and the player is credited with 100, not 150.
        // With 1000 health, 850 are left and all 150 count.
        Assert.Equal(Math.Max(health - damage, 0), attack.titanHp);
        Assert.Equal(Math.Min(health, damage), attack.mytitanRank[0].attackDamage);

        _player.Clock.Advance(TimeSpan.FromDays(1));
        // The Titan has level 3 today, so the next one has level 4 after a victory and level 2
        // after a defeat.
        Assert.Equal(nextLevel, GetTitan().titanLevel);
    }

    [Theory]
    [InlineData(100, true)]
    [InlineData(1000, false)]
    public void Titan_reward_includes_diamonds_only_after_a_victory(int health, bool isDefeated)
    {
        const int level = 3;
        FoundAlliance("Nightwatch");
        SetTitan(level, health);
        AttackTitan(150);
        _player.Clock.Advance(TimeSpan.FromDays(1));
        // The first request on the new day concludes yesterday's fight. The balances are read only
        // after that, so the differences below come from claiming the reward.
        GetTitan();

        int coins = GetAmount(AllianceCoins);
        int diamonds = GetDiamonds();
        string changes = _player.SendAndGetChanges(new() { getAllianceTitanReward = new() }, out ServerMessage reply);
        GetAllianceTitanRewardReply reward = reply.getAllianceTitanRewardReply!;
        Assert.Equal(RESULT_SUCCESS, reward.result);
        Assert.True(GetAmount(AllianceCoins) > coins);
        Assert.Equal(isDefeated, GetDiamonds() > diamonds);

        var config = new ConfigDataMgr();
        // The reward depends on the level of the Titan and on the player's rank among the
        // attackers. The award for a victory is added at the end, as the compared text depends on
        // the order of the items.
        List<IntInt> expected = CityUtil.GetIntInt(config.GetTitanRankReward(level, reward.myRank!.rankNumber));
        if (isDefeated) expected.AddRange(CityUtil.GetIntInt(config.AllianceBossInfoConfigs.Value![level]!.KillAward));
        Assert.Equal(ServerGame.FormatItems(expected), changes);
        Assert.Equal(ALLIANCE_FAIL_TITAN_REWARD, ClaimTitanReward());
    }

    [Fact]
    public void Player_who_did_not_attack_the_Titan_gets_no_reward()
    {
        FoundAlliance("Nightwatch");
        SetTitan(level: 3, health: 1000);
        _player.Clock.Advance(TimeSpan.FromDays(1));
        // Requesting the Titan of the next day makes sure that the fight is over. Otherwise, the
        // reward could be refused just because it isn't due yet.
        Assert.Equal(2, GetTitan().titanLevel);

        string changes = _player.SendAndGetChanges(new() { getAllianceTitanReward = new() }, out ServerMessage reply);
        Assert.Equal((ALLIANCE_FAIL_TITAN_REWARD, ""), (reply.getAllianceTitanRewardReply!.result, changes));
    }

    [Fact]
    public void Attack_on_a_Titan_that_is_already_dead_costs_no_vigor()
    {
        FoundAlliance("Nightwatch");
        SetTitan(level: 3, health: 100);
        AttackTitan(150);

        // Read after the deadly attack, so that its cost isn't part of the comparison.
        int vigor = GetAmount(CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR);
        GetAllianceTitanBattleReply attack = AttackTitan(150);
        // The request still succeeds, and only the state tells the client that somebody has
        // already defeated the Titan.
        Assert.Equal((RESULT_SUCCESS, ALLIANCE_TITAN_STATE.TITAN_DIED), (attack.result, attack.titanState));
        Assert.Equal(vigor, GetAmount(CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR));
    }

    /// <param name="min">Minimum number of Titans, out of 50, that the other members defeat without the player.</param>
    [Theory]
    [InlineData(1, 25, 45)]
    [InlineData(5, 5, 20)]
    public void Other_members_defeat_weak_Titans_more_often_than_strong_ones(int level, int min, int max)
    {
        JoinAlliance();
        _player.Edit(game =>
        {
            TitanSave titan = Titan.CreateTitan(game, level);
            int defeated = 0;
            for (int daysAgo = 1; daysAgo <= 50; daysAgo++)
            {
                // Only the day changes, so the same Titan is tried against the attacks of 50
                // different days. These days are over, so each fight has its final result.
                titan.Day = game.Today - daysAgo;
                if (new Titan(game, titan).IsDead) defeated++;
            }
            Assert.InRange(defeated, min, max);
        });
    }

    [Fact]
    public void Unclaimed_Titan_reward_is_sent_by_mail_before_a_new_one_replaces_it()
    {
        JoinAlliance();
        for (int day = 1; day <= 2; day++)
        {
            // On the second morning, the reward of the first day is waiting to be claimed but
            // hasn't been sent. It goes out by mail only when the second day ends and its reward
            // takes the place.
            Assert.Equal(0, CountTitanMails());
            // The damage of all attacks on the same day is added up.
            Assert.Equal(1, AttackTitan(1).mytitanRank[0].attackDamage);
            Assert.Equal(2, AttackTitan(1).mytitanRank[0].attackDamage);
            _player.Clock.Advance(TimeSpan.FromDays(1));
            GetInfo();
        }
        Assert.Equal(1, CountTitanMails());
        Assert.Equal(RESULT_SUCCESS, ClaimTitanReward());
    }

    [Fact]
    public void Player_cannot_fight_a_second_Titan_on_the_same_day_by_changing_alliances()
    {
        JoinAlliance();
        int firstAlliance = GetOwnAlliance().allianceId;
        // A level that a newly founded alliance doesn't start with makes it possible to recognize
        // this Titan at the end of the test.
        _player.Edit(game => game.Save.Alliance.Titan!.Level = 3);
        Assert.Equal(RESULT_SUCCESS, AttackTitan(1).result);
        Send(new() { setAllianceQuit = new() });
        // The player can no longer claim the reward in an alliance that they have left, so it is
        // sent at once, without waiting for the end of the day.
        Assert.Equal(1, CountTitanMails());

        FoundAlliance("Nightwatch");
        // A time of 0 means that there is no Titan to fight at the moment. The new alliance gets
        // its first one on the next day.
        Assert.Equal(0, GetTitan().lastTime);
        Assert.Equal(ALLIANCE_FAIL_TITAN, AttackTitan(1).result);

        // This value is a number of seconds to wait, not a point in time, so it can be added to
        // the clock directly.
        _player.Clock.Advance(TimeSpan.FromSeconds(GetTitan().newTitan));
        Assert.Equal(1, GetTitan().titanLevel);
        Assert.True(GetTitan().lastTime > 0);
        Assert.Equal(RESULT_SUCCESS, AttackTitan(1).result);
        Send(new() { setAllianceQuit = new() });
        Assert.Equal(2, CountTitanMails());

        // The Titan of the first alliance has kept its level.
        Apply(firstAlliance);
        // The player has already fought for the other alliance today, so this Titan can't be
        // attacked either, but its level can be seen.
        Assert.Equal((3, 0), (GetTitan().titanLevel, GetTitan().lastTime));
    }

    [Fact]
    public void Members_of_different_alliances_say_different_things()
    {
        int[] alliances =
        [
            .. ListAlliances(new() { canJoin = 1 })
                .Where(alliance => alliance.joinType != ALLIANCE_JOIN_TYPE.PRIVATE_JOIN)
                .Select(alliance => alliance.allianceId)
                .Take(2),
        ];
        (int, string)[][] conversations = [.. alliances.Select(JoinAndReadChat)];
        // Two empty conversations would have nothing in common either, so the next check needs
        // this one.
        Assert.All(conversations, Assert.NotEmpty);
        // Time and text are compared together. Two alliances may use the same sentence, but not at
        // the same moment.
        Assert.Empty(conversations[0].Intersect(conversations[1]));

        (int, string)[] JoinAndReadChat(int allianceId)
        {
            Assert.Equal(RESULT_SUCCESS, Apply(allianceId));
            List<ChatMessageInfo> messages = GetChatLog().messageList;
            // The player must leave before the next round, as only one alliance can be joined at a
            // time. The news is left out below because its texts are keys that both alliances
            // share.
            Send(new() { setAllianceQuit = new() });
            return
            [
                .. messages.Where(message => message.messageType != MESSAGE_TYPE.MSG_ALLIANCE)
                    .Select(message => (message.messageTime, message.messageText)),
            ];
        }
    }

    [Fact]
    public void Player_without_an_alliance_gets_no_alliance_benefits()
    {
        // A new game starts without an alliance, so nothing has to be prepared. The missions are
        // simply empty, while the other requests are refused, some of them with a reason of their
        // own.
        Assert.Empty(Send(new() { getAllianceMissions = new() }).getAllianceMissionsReply!.missionList);
        Assert.Equal(ALLIANCE_FAIL_NOTJOIN, Send(new() { refreshAllianceMission = new() }).refreshAllianceMissionReply!.result);
        Assert.Equal(ALLIANCE_FAIL_NOTJOIN, Send(new() { setAllianceHelp = new() }).setAllianceHelpReply!.result);
        Assert.Equal(ALLIANCE_FAIL_NOTJOIN, GetTitan().result);
        Assert.Equal(ALLIANCE_FAIL_GIFT, ClaimGift());
        Assert.Equal(ALLIANCE_FAIL_TITAN_REWARD, ClaimTitanReward());
    }

    [Fact]
    public void Players_without_an_alliance_can_see_the_alliance_ranking()
    {
        GetAllianceRankReply ranking = Send(new() { getAllianceRank = new() }).getAllianceRankReply!;
        Assert.Equal(RESULT_SUCCESS, ranking.result);
        Assert.Equal(100, ranking.rankList.Count);
        // There is no entry for the player's own alliance, but the ranking itself must still
        // arrive with its 100 places.
        Assert.Null(ranking.myAllianceRank);
    }

    [Theory]
    [InlineData(2, 4, ALLIANCE_FAIL_POWER)]
    [InlineData(4, 3, ALLIANCE_FAIL_POWER)]
    [InlineData(11, 2, RESULT_SUCCESS)]
    public void Player_is_promoted_after_some_days_in_an_alliance(int days, int rank, RESULT result)
    {
        JoinAlliance();
        _player.Clock.Advance(TimeSpan.FromDays(days));
        Assert.Equal(rank, GetRank(PlayerId));
        // The empty settings only test the right to change them. Rank 3, reached after four days,
        // isn't enough; rank 2, after eleven days, is.
        Assert.Equal(result, Send(new() { setAllianceSetup = new() }).setAllianceSetupReply!.result);
    }

    [Fact]
    public void Alliances_can_be_searched_by_name_and_listed_page_by_page()
    {
        // The search ignores the leading space and the case, and finds a part of the name. Single
        // fails if other alliances match as well.
        Assert.Equal("Ravens", ListAlliances(new() { allianceName = " raven" }).Single().allianceName);

        int[] all = [.. ListAllAlliances().Select(alliance => alliance.allianceId)];
        Assert.Equal(_player.Get(game => game.World.Alliances.Count), all.Length);
        // The number alone isn't enough: an alliance that appears on two pages could make up for
        // one that is missing.
        Assert.Equal(all.Length, all.Distinct().Count());
    }

    [Fact]
    public void Suggested_alliances_have_members_of_a_similar_level()
    {
        _player.Clock.Advance(TimeSpan.FromDays(60));
        _player.Edit(game =>
        {
            game.Save.User.level = 30;
            game.Save.Arena.Cups = 5000;
        });
        // The alliance of named characters comes first, followed by those of a similar level.
        int[] suggested = [.. ListAlliances(new() { canJoin = 1 }).Skip(1).Take(5).Select(alliance => alliance.allianceId)];
        Assert.Equal(5, suggested.Length);
        // The player has level 30, so the average level of the members may differ from it by up to
        // 8.
        _player.Edit(game => Assert.All(suggested, id =>
            Assert.InRange(game.World.FindAlliance(id)!.Members.Average(member => member.Level), 22, 38)));
    }

    [Fact]
    public void Alliance_refuses_players_with_too_few_cups_or_a_low_level()
    {
        _player.Clock.Advance(TimeSpan.FromDays(60));
        Alliance[] alliances = ListAllAlliances();
        Assert.Equal(ALLIANCE_FAIL_CUP, Apply(alliances.First(alliance => GetMinCups(alliance) > 0).allianceId));

        // An alliance that also asked for cups could refuse the player for that reason. Without
        // such a condition, only the level is left.
        Alliance withLevelOnly = alliances.First(alliance => GetMinCups(alliance) == 0 && GetMinLevel(alliance) > 1);
        Assert.Equal(ALLIANCE_FAIL_LEVEL, Apply(withLevelOnly.allianceId));

        // An alliance stores the number of an option, and the configuration gives the minimum for
        // it. The first argument selects the kind of condition: 1 for cups and 2 for levels.
        static int GetMinCups(Alliance alliance) => new ConfigDataMgr().GetJoinCondition(1, alliance.joinCup);
        static int GetMinLevel(Alliance alliance) => new ConfigDataMgr().GetJoinCondition(2, alliance.joinLevel);
    }

    private ServerMessage Send(ClientMessage request) => _player.Send(request);

    private int GetAmount(CURRENCY_TYPE currency) => _player.Get(game => game.Amount(currency));

    private int GetDiamonds() => GetAmount(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND);

    private GetAllianceInfoReply GetInfo() => Send(new() { getAllianceInfo = new() }).getAllianceInfoReply!;

    /// <summary>
    /// Works only for a player who is in an alliance. Otherwise there is no alliance in the reply,
    /// and the test fails with a null reference when it uses the result.
    /// </summary>
    private Alliance GetOwnAlliance() => GetInfo().allianceInfo!;

    /// <summary>Returns a member's rank; 0 if the player isn't a member.</summary>
    private int GetRank(int userId) => GetInfo().allianceMember.Find(member => member.userId == userId)?.powerLevel ?? 0;

    private List<AllianceMember> GetApplicants() =>
        Send(new() { getAllianceJoinList = new() }).getAllianceJoinListReply!.allianceMember;

    private List<Alliance> ListAlliances(GetAllianceList request) =>
        Send(new() { getAllianceList = request }).getAllianceListReply!.allianceList;

    /// <summary>
    /// Asks for a fixed number of pages, far more than needed, and relies on those after the last
    /// one being empty.
    /// </summary>
    private Alliance[] ListAllAlliances() =>
        [.. Enumerable.Range(0, 100).SelectMany(page => ListAlliances(new() { page = page }))];

    /// <summary>Returns the IDs of alliances that the player can apply to.</summary>
    private IEnumerable<int> FindPrivateAlliances() => ListAlliances(new() { canJoin = 1 })
        .Where(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PRIVATE_JOIN)
        .Select(alliance => alliance.allianceId);

    /// <summary>Joins a public alliance or applies to a private one.</summary>
    private RESULT Apply(int allianceId) =>
        Send(new() { setAllianceJoin = new() { allianceId = allianceId } }).setAllianceJoinReply!.result;

    /// <summary>
    /// Takes the first alliance that is offered to the player, and checks that it is a public one:
    /// an application that has to be answered first would leave the calling test without an
    /// alliance. The profile must show the same alliance.
    /// </summary>
    private void JoinAlliance()
    {
        int allianceId = ListAlliances(new() { canJoin = 1 })[0].allianceId;
        ServerMessage reply = Send(new() { setAllianceJoin = new() { allianceId = allianceId } });
        Assert.Equal(ALLIANCE_APPLY_STATE.IS_JOIN, reply.setAllianceJoinReply!.applyState);

        GetPlayerInfoReply profile = Send(new() { getPlayerInfo = new() { userId = PlayerId } }).getPlayerInfoReply!;
        Assert.Equal(allianceId, profile.AllianceInfo!.allianceId);
    }

    /// <summary>Joins a public alliance without named characters, and returns its data from before.</summary>
    private Alliance JoinAllianceOfRegularPlayers()
    {
        Alliance alliance = ListAlliances(new() { canJoin = 1 })
            .First(other => other.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN && other.allianceName != "Ravens");
        Assert.Equal(RESULT_SUCCESS, Apply(alliance.allianceId));
        return alliance;
    }

    /// <summary>
    /// Returns the result without checking it, because some tests expect a refusal. The alliance is
    /// private, so others have to apply and wait for the player's answer.
    /// </summary>
    private RESULT FoundAlliance(string name)
    {
        var request = new SetAllianceCreate
        {
            allianceName = name,
            joinType = ALLIANCE_JOIN_TYPE.PRIVATE_JOIN,
            joinCup = 1,
            joinLevel = 1,
        };
        return Send(new() { setAllianceCreate = request }).setAllianceCreateReply!.result;
    }

    /// <summary>Founds an alliance, adds members and returns their IDs.</summary>
    private int[] FoundAllianceWithMembers(int count)
    {
        FoundAlliance("Nightwatch");
        int[] members = _player.Get(game => GetFreePlayers(game, count));
        // Adds the members directly, without applications, so that their number and IDs are known.
        // They start as ordinary members.
        _player.Edit(game => Array.ForEach(members, member => AllianceSimulation.AddAllianceMember(game, member)));
        return members;
    }

    /// <summary>Adds the player without an alliance who has played the longest to the player's alliance.</summary>
    private void AddLongestServingPlayer() => _player.Edit(game =>
    {
        IEnumerable<SimulatedPlayer> candidates = game.World.Players.Where(player => player.Alliance == null);
        AllianceSimulation.AddAllianceMember(game, candidates.MinBy(player => player.Joined)!.Id);
    });

    /// <summary>Adds simulated players to an alliance until it has the given number of members.</summary>
    private void FillAlliance(int allianceId, int memberCount) => _player.Edit(game =>
    {
        // An alliance without any simulated members may not be found, which counts as 0. If there
        // are enough members already, the number is zero or negative, and nobody is added.
        int missing = memberCount - (game.World.FindAlliance(allianceId)?.Members.Count ?? 0);
        // The players are selected into an array before the first one moves. A query evaluated
        // during the loop would be affected by the moves, as it depends on who has no alliance.
        foreach (int player in GetFreePlayers(game, missing)) game.Save.World.MoveToAlliance(player, allianceId);
    });

    /// <summary>Returns the IDs of players without an alliance.</summary>
    private static int[] GetFreePlayers(GameSession game, int count) =>
        [.. game.World.Players.Where(player => player.Alliance == null).Take(count).Select(player => player.Id)];

    private RESULT AnswerApplication(int userId, ALLIANCE_JOIN_STATE answer)
    {
        var request = new SetAllianceJoinAdmin { userId = userId, applyState = answer };
        return Send(new() { setAllianceJoinAdmin = request }).setAllianceJoinAdminReply!.result;
    }

    /// <summary>
    /// A user ID of 0 addresses all applicants instead of a single one.
    /// </summary>
    private RESULT AcceptAllApplicants() => AnswerApplication(userId: 0, ALLIANCE_JOIN_STATE.SET_AGREE);

    private SetAlliancePowerReply Promote(int userId)
    {
        var request = new SetAlliancePower { memberId = userId, PowerLevel = ALLIANCE_SET_POWER.POWER_UP };
        return Send(new() { SetAlliancePower = request }).SetAlliancePowerReply!;
    }

    private GetChatChannelLogsReply GetChatLog() =>
        Send(new() { getChatChannelLogs = new() { channelId = AllianceRoom } }).getChatChannelLogsReply!;

    /// <summary>
    /// Returns the text key of each news message in the alliance chat, and the ID of the player that it's about.
    /// </summary>
    private (string, int)[] GetNews() =>
    [
        .. GetChatLog().messageList
            .Where(message => message.messageType == MESSAGE_TYPE.MSG_ALLIANCE)
            .Select(message => (message.messageText, message.sender?.id ?? 0)),
    ];

    private RESULT ClaimGift() => Send(new() { getAllianceGift = new() }).getAllianceGiftReply!.result;

    private List<AllianceHelp> GetHelpRequests() =>
        Send(new() { getAllianceHelpList = new() }).getAllianceHelpListReply!.allianceHelpList;

    /// <summary>
    /// Notices come along with replies to unrelated requests. If there is none, this returns null,
    /// and the test fails when it reads the notice.
    /// </summary>
    private SystemNoticeReply GetNotice() => Send(new() { getVigorPoint = new() }).SystemNoticeReply!;

    /// <summary>
    /// Builds an alliance hall, and starts a two-hour job at another building. Returns a copy of that building.
    /// </summary>
    private Building StartLongJob(EMBuildingType type, int technology = 0) => _player.Get(game =>
    {
        // The hall is needed for asking the members for help. It is added to the saved city
        // directly, without costs or building time.
        game.Save.City.Buildings.Add(new() { id = game.NewId(), buildingId = (int)EMBuildingType.AllianceHall, level = 1 });
        Building building = new City(game).Find(type)!;
        building.startTime = game.Now;
        building.endTime = game.Now + 7200;
        // Only research has a technology. For a building job, the start and end times are enough.
        if (technology > 0)
        {
            building.workId = technology;
            building.workStatus = WORK_STATUS.WORK_STATUS_PROGRESS;
        }
        // The game goes on changing its own building, for example when members shorten the job.
        // The copy keeps the original times, so that tests can compare them.
        return ProtocolSerializer.Clone(building);
    });

    private GetAllianceTitanReply GetTitan() => Send(new() { getAllianceTitan = new() }).getAllianceTitanReply!;

    private void SetTitan(int level, int health)
    {
        // The dungeon is taken from a Titan that the game creates for this level, so that only the
        // health is made up.
        int dungeon = _player.Get(game => Titan.CreateTitan(game, level).Dungeon);
        // The Titan belongs to today, so it can be attacked at once and is replaced on the next
        // day. Its health is chosen by the test, which thereby decides whether one attack is
        // enough.
        _player.Edit(game => game.Save.Alliance.Titan = new TitanSave
        {
            Day = game.Today,
            Level = level,
            MaxHp = health,
            Dungeon = dungeon,
        });
    }

    private GetAllianceTitanBattleReply AttackTitan(int damage)
    {
        // In this request, the field for the Titan's health carries the damage that the player has
        // done.
        var request = new GetAllianceTitanBattle { titanList = { new AllianceTitan { titanHp = damage } } };
        return Send(new() { getAllianceTitanBattle = request }).getAllianceTitanBattleReply!;
    }

    private RESULT ClaimTitanReward() =>
        Send(new() { getAllianceTitanReward = new() }).getAllianceTitanRewardReply!.result;

    /// <summary>
    /// Counts the letters whose kind starts with this word, whether the player has read them or
    /// not.
    /// </summary>
    private int CountTitanMails() => _player.Get(game => game.Save.Letters.Count(mail => mail.Kind.StartsWith("titan")));
}
