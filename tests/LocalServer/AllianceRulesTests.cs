using Client;
using Common;
using Server;
using VelkGame.LocalServer;
using static Common.RESULT;

namespace VelkGame.Tests;

public sealed class AllianceRulesTests : IDisposable
{
    private const int AllianceRoom = 0;

    private readonly ServerGame _player = new();

    public AllianceRulesTests()
    {
        const int day = 86400, zone = 28800, morning = 6 * 3600;
        _player.Clock.Advance(TimeSpan.FromSeconds(day - (_player.Clock.Now + zone) % day + morning));
        _player.Edit(game => game.Save.World.Seed = 7);
    }

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Leader_can_accept_promote_and_remove_members()
    {
        int diamonds = GetDiamonds();
        Assert.Equal(ALLIANCE_FAIL_LENNAME, FoundAlliance("x"));
        Assert.Equal(ALLIANCE_FAIL_NAME, FoundAlliance("ravens"));
        Assert.Equal(ALLIANCE_FAIL_LENNOTICE, Send(new()
        {
            setAllianceCreate = new() { allianceName = "Nightwatch", allianceNotice = new string('x', 121) },
        }).setAllianceCreateReply!.result);
        Assert.Equal(RESULT_SUCCESS, FoundAlliance("Nightwatch"));
        Assert.Equal(ALLIANCE_FAIL_JOINED, FoundAlliance("Another"));
        Assert.Equal(diamonds - 50, GetDiamonds());
        Assert.Equal(("Nightwatch", 1, "Jarl"), (GetOwnAlliance().allianceName, GetOwnAlliance().alliancePeople, GetOwnAlliance().adminName));

        _player.Clock.Advance(TimeSpan.FromDays(2));
        List<AllianceMember> applicants = Send(new() { getAllianceJoinList = new() }).getAllianceJoinListReply!.allianceMember;
        Assert.InRange(applicants.Count, 3, 10);
        Assert.Equal(RESULT_SUCCESS, AnswerApplication(applicants[0].userId, ALLIANCE_JOIN_STATE.SET_REFUSE));
        Assert.Equal(RESULT_SUCCESS, AnswerApplication(0, ALLIANCE_JOIN_STATE.SET_AGREE));
        int friend = applicants[1].userId, other = applicants[2].userId;
        Assert.Equal(applicants.Count, GetOwnAlliance().alliancePeople);
        Assert.Equal(4, GetRank(friend));

        Assert.Equal((3, 2), (Promote(friend).powerLevel, Promote(friend).powerLevel));
        Assert.Equal(ALLIANCE_FAIL_POWERED, Promote(friend).result);
        GetPlayerInfoReply card = Send(new() { getPlayerInfo = new() { userId = friend } }).getPlayerInfoReply!;
        Assert.Equal((2, 2), (GetRank(friend), card.alliancePowerLevel));
        Send(new() { setAllianceKickout = new() { kickUserId = other } });
        Assert.Equal(0, GetRank(other));
        Assert.Equal(ALLIANCE_FAIL_POWER, Send(new() { setAllianceRemove = new() }).setAllianceRemoveReply!.result);
        Send(new() { setAllianceAdmin = new() { adminUserId = friend } });
        Assert.Equal((1, 2), (GetRank(friend), GetRank(PlayerId)));
        Assert.Equal(ALLIANCE_FAIL_POWER, Promote(applicants[3].userId).result);
    }

    [Fact]
    public void Alliance_keeps_its_settings_and_is_led_by_its_officer_after_the_leader_leaves()
    {
        FoundAlliance("Nightwatch");
        int id = GetOwnAlliance().allianceId;
        _player.Edit(game =>
        {
            int[] free = [.. game.World.Players.Where(near => near.Alliance == null).Take(4).Select(near => near.Id)];
            foreach (int friend in free) AllianceSimulation.AddMember(game, friend);
        });
        // The last member in the list would not become the leader otherwise.
        int deputy = _player.Get(game => AllianceMembers.GetOthers(game)[^1].Id);
        for (int rank = 3; rank >= 2; rank--) Promote(deputy);
        Send(new() { setAllianceSetup = new() { allianceNotice = "Hello", joinType = ALLIANCE_JOIN_TYPE.PRIVATE_JOIN } });
        Send(new() { setAllianceQuit = new() });

        GetAllianceInfoReply left = Send(new() { getAllianceInfo = new() { allianceId = id } }).getAllianceInfoReply!;
        Assert.Equal([(deputy, 1)], left.allianceMember.Where(member => member.powerLevel < 4)
            .Select(member => (member.userId, member.powerLevel)));
        Send(new() { setAllianceJoin = new() { allianceId = id } });
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(("Hello", ALLIANCE_JOIN_TYPE.PRIVATE_JOIN), (GetOwnAlliance().allianceNotice, GetOwnAlliance().joinType));
        Assert.Equal((1, 4), (GetRank(deputy), GetRank(PlayerId)));
    }

    [Fact]
    public void Setting_the_clock_back_does_not_block_applications_or_jobs()
    {
        _player.Clock.Advance(TimeSpan.FromDays(400));
        FoundAlliance("Nightwatch");
        Assert.Equal(RESULT_SUCCESS, StartJob());
        _player.Clock.Advance(TimeSpan.FromDays(-400));
        GetInfo();
        _player.Clock.Advance(TimeSpan.FromDays(2));
        Assert.NotEmpty(Send(new() { getAllianceJoinList = new() }).getAllianceJoinListReply!.allianceMember);
        Assert.Equal(RESULT_SUCCESS, StartJob());

        RESULT StartJob()
        {
            List<Missions> jobs = Send(new() { getAllianceMissions = new() }).getAllianceMissionsReply!.missionList;
            int offered = jobs.Find(job => job.status == (int)MissionStatus.Available)!.missionId;
            return Send(new() { startAllianceMission = new() { instanceId = offered } }).startAllianceMissionReply!.result;
        }
    }

    [Theory]
    [InlineData(100)]
    [InlineData(4000)]
    public void Members_stay_after_a_slow_clock_is_corrected(int behind)
    {
        FoundAlliance("Nightwatch");
        for (int day = 0; day < 20; day++)
        {
            _player.Clock.Advance(TimeSpan.FromDays(1));
            GetInfo();
            _player.Edit(game => game.Save.Alliance.Applicants.ToList().ForEach(friend => AllianceSimulation.AddMember(game, friend)));
        }
        int friends = Friends();
        Assert.InRange(friends, 3, 100);
        foreach (int days in (int[])[-behind, behind])
        {
            _player.Clock.Advance(TimeSpan.FromDays(days));
            GetInfo();
            Assert.InRange(Friends(), friends, 100);
        }

        // If the leader really stays away, one member leaves each day after the first five.
        friends = Friends();
        _player.Clock.Advance(TimeSpan.FromDays(7));
        GetInfo();
        Assert.Equal(friends - 2, Friends());

        int Friends() => _player.Get(game => AllianceMembers.GetOthers(game).Count);
    }

    [Fact]
    public void Alliance_chat_is_pushed_to_members_and_hidden_from_others()
    {
        Assert.Equal(CHAT_FAIL_CHANNEL_NOHAVE, GetChatLog().result);
        JoinAlliance();
        Assert.Equal(("AllianceMessage_1", PlayerId), GetNews(GetChatLog().messageList)[0]);
        // Names of members are unique.
        string taken = GetInfo().allianceMember[^1].userName;
        Assert.Equal(FAIL_NICKNAME_EXIST, Send(new() { setNickname = new() { nickname = taken } }).setNicknameReply!.result);
        Send(new() { sendChatMessage = new() { channelId = AllianceRoom, message = "Hello" } });

        var heard = new List<ChatMessageInfo>();
        for (int i = 0; i < 60; i++)
        {
            _player.Clock.Advance(TimeSpan.FromMinutes(2));
            ServerMessage answer = Send(
                i % 2 == 0 ? new() { getVigorPoint = new() } : new() { getChatChannelLogs = new() { channelId = 1 } });
            if (answer.getChatChannelLogsReply is { channelId: AllianceRoom } told) heard.AddRange(told.messageList);
        }
        HashSet<int> members = [.. GetInfo().allianceMember.Select(member => member.userId)];
        Assert.True(heard.Count > 5, $"{heard.Count} lines in two hours");
        Assert.All(
            heard.Where(line => line.messageType == MESSAGE_TYPE.MSG_NONE), line => Assert.Contains(line.sender!.id, members));
        Assert.Equal(heard.Select(line => line.messageId).Distinct().Order(), heard.Select(line => line.messageId));

        Assert.Equal(RESULT_SUCCESS, Send(new() { setAllianceQuit = new() }).setAllianceQuitReply!.result);
        Assert.Equal(CHAT_FAIL_CHANNEL_NOHAVE, GetChatLog().result);
        Assert.Equal(RESULT_SUCCESS, FoundAlliance("Nightwatch"));
        Assert.Equal([("AllianceMessage_8", PlayerId)], GetNews(GetChatLog().messageList));
    }

    [Fact]
    public void First_alliance_to_answer_an_application_gets_the_player()
    {
        _player.Edit(game => game.Save.User.level = 30);
        List<Alliance> found = Send(new() { getAllianceList = new() { canJoin = 1 } }).getAllianceListReply!.allianceList;
        int[] wanted = [.. found.Where(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PRIVATE_JOIN).Take(6)
            .Select(alliance => alliance.allianceId)];
        // Players can apply to five alliances at once.
        Assert.Equal(
            [.. Enumerable.Repeat(RESULT_SUCCESS, 5), ALLIANCE_FAIL_APPLYTOP, ALLIANCE_FAIL_APPLYED],
            wanted.Append(wanted[0]).Select(id =>
                Send(new() { setAllianceJoin = new() { allianceId = id } }).setAllianceJoinReply!.result));
        int first = _player.Get(game => game.Save.Alliance.Applied.MinBy(answer => answer.Value).Key);
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(first, GetOwnAlliance().allianceId);
        Assert.Single(GetNews(GetChatLog().messageList), ("AllianceMessage_1", PlayerId));
    }

    [Fact]
    public void Full_alliance_accepts_nobody()
    {
        _player.Edit(game => game.Save.User.level = 30);
        int id = Send(new() { getAllianceList = new() { canJoin = 1 } }).getAllianceListReply!.allianceList
            .First(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PRIVATE_JOIN).allianceId;
        Assert.Equal(RESULT_SUCCESS, Knock());
        // Other players join first.
        Fill(25);
        _player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal([ALLIANCE_FAIL_NOTJOIN, ALLIANCE_FAIL_NOTJOIN], [GetInfo().result, GetInfo().result]);
        Assert.Equal(1, _player.Get(game => game.Save.Letters.Count(letter => letter.Kind == "alliance-refused")));
        Assert.Equal(ALLIANCE_FAIL_PEOPLETOP, Knock());

        FoundAlliance("Nightwatch");
        id = GetOwnAlliance().allianceId;
        Fill(23);
        _player.Edit(game => game.Save.Alliance.Applicants.AddRange(
            game.World.Players.Where(near => near.Alliance == null).Take(2).Select(near => near.Id)));
        Assert.Equal(ACCOUNT_FAIL_LENGTH, AnswerApplication(0, ALLIANCE_JOIN_STATE.SET_AGREE));
        Assert.Equal(24, GetOwnAlliance().alliancePeople);

        void Fill(int members) => _player.Edit(game =>
        {
            int more = members - (game.World.FindAlliance(id)?.Members.Count ?? 0);
            foreach (SimulatedPlayer free in game.World.Players.Where(near => near.Alliance == null).Take(more))
                game.Save.World.MoveToAlliance(free.Id, id);
        });
        RESULT Knock() => Send(new() { setAllianceJoin = new() { allianceId = id } }).setAllianceJoinReply!.result;
    }

    [Fact]
    public void Players_who_meet_the_conditions_join_a_public_alliance_by_themselves()
    {
        _player.Edit(game => game.SimulateProgress(7));
        Send(new() { setAllianceQuit = new() });
        FoundAlliance("Nightwatch");
        const int level = 25;
        var open = new SetAllianceSetup { joinType = ALLIANCE_JOIN_TYPE.PUBLIC_JOIN, joinCup = 1, joinLevel = 5 };
        Send(new() { setAllianceSetup = open });
        _player.Clock.Advance(TimeSpan.FromDays(3));
        AllianceMember[] friends = [.. GetInfo().allianceMember.Where(member => member.userId != PlayerId)];
        Assert.InRange(friends.Length, 3, 24);
        Assert.All(friends, friend => Assert.True(friend.userLevel >= level));
        Assert.Empty(Send(new() { getAllianceJoinList = new() }).getAllianceJoinListReply!.allianceMember);
    }

    [Fact]
    public void Alliance_texts_are_translated_until_the_player_changes_them()
    {
        JoinAlliance();
        string english = GetOwnAlliance().allianceMessage;
        _player.Edit(game => (game.Language, game.Save.Alliance.Position, game.Save.User.level) = ("de-DE", 2, 60));
        Alliance german = GetOwnAlliance();
        Assert.NotEqual(english, german.allianceMessage);
        Assert.Equal((german.allianceMessage, 2), (german.allianceNotice, german.allianceflag));

        var setup = new SetAllianceSetup
        {
            allianceMessage = english, allianceNotice = "Hello", allianceFlag = 1, joinCup = 1, joinLevel = 3,
        };
        Send(new() { setAllianceSetup = setup });
        Assert.Equal((english, "Hello", 1), (GetOwnAlliance().allianceMessage, GetOwnAlliance().allianceNotice, GetOwnAlliance().allianceflag));
        Assert.Equal((1, 3), (GetOwnAlliance().joinCup, GetOwnAlliance().joinLevel));
        int id = GetOwnAlliance().allianceId;
        Send(new() { setAllianceQuit = new() });
        Send(new() { setAllianceJoin = new() { allianceId = id } });
        Assert.Equal((id, "Hello"), (GetOwnAlliance().allianceId, GetOwnAlliance().allianceNotice));
    }

    [Fact]
    public void Alliance_gift_can_be_claimed_once_a_day()
    {
        JoinAlliance();
        // The gift gets a star for every five members.
        Assert.Equal(GetOwnAlliance().alliancePeople / 5, Stars());
        Assert.Equal([RESULT_SUCCESS, ALLIANCE_FAIL_GIFT], [Take(), Take()]);
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(RESULT_SUCCESS, Take());
        // There's a gift in the smallest alliance, too.
        Send(new() { setAllianceQuit = new() });
        FoundAlliance("Nightwatch");
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal((1, 1, RESULT_SUCCESS), (GetOwnAlliance().alliancePeople, Stars(), Take()));

        int Stars() => Send(new() { getAllianceGiftList = new() }).getAllianceGiftListReply!.giftLevel;
        RESULT Take() => Send(new() { getAllianceGift = new() }).getAllianceGiftReply!.result;
    }

    [Fact]
    public void Members_help_each_other_for_coins_and_time()
    {
        JoinAlliance();
        List<AllianceHelp> wanted = Send(new() { getAllianceHelpList = new() }).getAllianceHelpListReply!.allianceHelpList;
        Assert.NotEmpty(wanted);
        Assert.Equal(RESULT_SUCCESS, Help(wanted[0].helpId));
        Assert.Equal(ALLIANCE_FAIL_HELP_WAS, Help(wanted[0].helpId));
        int coins = _player.Get(game => game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY));
        Assert.Equal(30, coins);
        if (wanted.Count > 1) Assert.Equal(RESULT_SUCCESS, Help(0));
        Assert.Equal(wanted.Count, _player.Get(game => game.Save.Done[MissionKind.Helped]));
        Assert.Equal(
            Math.Min(30 * wanted.Count, 200), _player.Get(game => game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY)));
        Assert.Empty(Send(new() { getAllianceHelpList = new() }).getAllianceHelpListReply!.allianceHelpList);

        // The player is notified when others ask for help later.
        _player.Clock.Advance(TimeSpan.FromHours(4));
        Assert.Equal(
            NOTICE_TYPE.NOTICE_ALLIANCE_NEWHELP, Send(new() { getVigorPoint = new() }).SystemNoticeReply!.noticeType);

        Building castle = null!;
        _player.Edit(game =>
        {
            game.Save.City.Buildings.Add(new() { id = 77, buildingId = (int)EMBuildingType.AllianceHall, level = 1 });
            castle = game.Save.City.Buildings[0];
            (castle.startTime, castle.endTime) = (game.Now, game.Now + 7200);
        });
        (int id, int end) = (castle.id, castle.endTime);
        Assert.Equal(RESULT_SUCCESS, AskForHelp());
        Assert.Equal(ALLIANCE_FAIL_HELP, AskForHelp());
        _player.Clock.Advance(TimeSpan.FromMinutes(10));
        SystemNoticeReply notice = Send(new() { getVigorPoint = new() }).SystemNoticeReply!;
        Assert.Equal((NOTICE_TYPE.NOTICE_ALLIANCE_HELP, $"1:{castle.buildingId}"), (notice.noticeType, notice.noticeInfo));
        // The alliance hall allows six helpers, and each of them saves 90 seconds.
        _player.Clock.Advance(TimeSpan.FromMinutes(40));
        Send(new() { getVigorPoint = new() });
        Assert.Equal(6 * 90, end - _player.Get(game => game.Save.City.Buildings[0].endTime));

        // Members help with research, too.
        _player.Edit(game =>
        {
            Building academy = new City(game).Find(EMBuildingType.ResearchInstitute)!;
            (academy.workId, academy.workStatus) = (101, WORK_STATUS.WORK_STATUS_PROGRESS);
            (academy.startTime, academy.endTime, id) = (game.Now, game.Now + 7200, academy.id);
        });
        Send(new() { setAllianceWorkHelp = new() { instanceId = id } });
        _player.Clock.Advance(TimeSpan.FromMinutes(7));
        Assert.Equal("2:101", Send(new() { getVigorPoint = new() }).SystemNoticeReply!.noticeInfo);

        RESULT Help(int helpId) => Send(new() { setAllianceHelp = new() { helpId = helpId } }).setAllianceHelpReply!.result;
        RESULT AskForHelp() =>
            Send(new() { setAllianceBuildingHelp = new() { instanceId = id } }).setAllianceBuildingHelpReply!.result;
    }

    [Theory]
    [InlineData(100, 150, 4, true)]
    [InlineData(1000, 150, 2, true)]
    [InlineData(1000, 0, 2, false)]
    public void Titan_rewards_attackers_and_the_next_one_matches_the_alliance(int life, int damage, int next, bool pays)
    {
        FoundAlliance("Nightwatch");
        Send(new() { getAllianceTitan = new() });
        _player.Edit(game => game.Save.Alliance.Titan = new TitanSave
        {
            Day = game.Today, Level = 3, MaxHp = life, Dungeon = game.Save.Alliance.Titan!.Dungeon,
        });
        if (damage > 0)
        {
            var fight = new GetAllianceTitanBattle { titanList = { new AllianceTitan { titanHp = damage } } };
            GetAllianceTitanBattleReply fought = Fight();
            Assert.Equal(Math.Max(life - damage, 0), fought.titanHp);
            Assert.Equal(Math.Min(life, damage), fought.mytitanRank[0].attackDamage);
            if (fought.titanHp == 0)
            {
                // Attacks that end after the Titan's defeat are free, and count as victories.
                int vigor = Vigor();
                Assert.Equal((RESULT_SUCCESS, ALLIANCE_TITAN_STATE.TITAN_DIED), (Fight().result, Fight().titanState));
                Assert.Equal(vigor, Vigor());
            }

            GetAllianceTitanBattleReply Fight() => Send(new() { getAllianceTitanBattle = fight }).getAllianceTitanBattleReply!;
            int Vigor() => _player.Get(game => game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR));
        }
        _player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(next, Send(new() { getAllianceTitan = new() }).getAllianceTitanReply!.titanLevel);

        int coins = _player.Get(game => game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY)), diamonds = GetDiamonds();
        string taken = _player.SendAndGetChanges(new() { getAllianceTitanReward = new() }, out ServerMessage answer);
        GetAllianceTitanRewardReply reward = answer.getAllianceTitanRewardReply!;
        Assert.Equal(pays ? RESULT_SUCCESS : ALLIANCE_FAIL_TITAN_REWARD, reward.result);
        var config = new ConfigDataMgr();
        string promised = !pays ? "" : config.GetTitanRankReward(3, reward.myRank!.rankNumber)
            + (life <= damage ? "|" + config.AllianceBossInfoConfigs.Value![3]!.KillAward : "");
        Assert.Equal(ServerGame.FormatItems(CityUtil.GetIntInt(promised)), taken);
        Assert.Equal(pays, _player.Get(game => game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY)) > coins);
        Assert.Equal(life <= damage, GetDiamonds() > diamonds);
        Assert.Equal(ALLIANCE_FAIL_TITAN_REWARD, ClaimTitanReward());
    }

    /// <param name="least">Minimum number of 50 Titans that other members defeat without the player.</param>
    [Theory]
    [InlineData(1, 25, 45)]
    [InlineData(5, 5, 20)]
    public void Alliance_defeats_weak_Titans_more_often_than_strong_ones_without_the_player(int level, int least, int most)
    {
        JoinAlliance();
        _player.Edit(game =>
        {
            TitanSave titan = Titan.CreateTitan(game, level);
            Assert.InRange(
                Enumerable.Range(1, 50).Count(days =>
                {
                    titan.Day = game.Today - days;
                    return new Titan(game, titan).IsDead;
                }),
                least, most);
        });
    }

    [Fact]
    public void Unclaimed_Titan_reward_is_sent_by_mail_before_the_next_one()
    {
        JoinAlliance();
        for (int day = 1; day <= 2; day++)
        {
            Assert.Equal(0, Letters());
            // All attacks of a day count.
            for (int damage = 1; damage <= 2; damage++)
            {
                var blow = new GetAllianceTitanBattle { titanList = { new AllianceTitan { titanHp = 1 } } };
                GetAllianceTitanBattleReply fought = Send(new() { getAllianceTitanBattle = blow }).getAllianceTitanBattleReply!;
                Assert.Equal(damage, fought.mytitanRank[0].attackDamage);
            }
            _player.Clock.Advance(TimeSpan.FromDays(1));
            GetInfo();
        }
        Assert.Equal((1, RESULT_SUCCESS), (Letters(), ClaimTitanReward()));

        int Letters() => _player.Get(game => game.Save.Letters.Count(letter => letter.Kind is "titan-fallen" or "titan-escaped"));
    }

    [Fact]
    public void Changing_the_alliance_allows_no_second_Titan_fight_a_day()
    {
        JoinAlliance();
        int first = GetOwnAlliance().allianceId;
        _player.Edit(game => game.Save.Alliance.Titan!.Level = 3);
        Assert.Equal(RESULT_SUCCESS, Fight());
        Send(new() { setAllianceQuit = new() });
        Assert.Equal(1, Rewards());

        FoundAlliance("Nightwatch");
        Assert.Equal(0, Titan().lastTime);
        Assert.Equal(ALLIANCE_FAIL_TITAN, Fight());
        _player.Clock.Advance(TimeSpan.FromSeconds(Titan().newTitan));
        Assert.Equal((1, true), (Titan().titanLevel, Titan().lastTime > 0));
        Assert.Equal(RESULT_SUCCESS, Fight());
        Send(new() { setAllianceQuit = new() });
        Assert.Equal(2, Rewards());

        Send(new() { setAllianceJoin = new() { allianceId = first } });
        Assert.Equal((3, 0), (Titan().titanLevel, Titan().lastTime));

        GetAllianceTitanReply Titan() => Send(new() { getAllianceTitan = new() }).getAllianceTitanReply!;
        RESULT Fight() => Send(new() { getAllianceTitanBattle = new() { titanList = { new AllianceTitan { titanHp = 1 } } } })
            .getAllianceTitanBattleReply!.result;
        int Rewards() => _player.Get(game => game.Save.Letters.Count(letter => letter.Kind.StartsWith("titan")));
    }

    [Fact]
    public void Players_without_an_alliance_get_none_of_its_benefits()
    {
        Assert.Empty(Send(new() { getAllianceMissions = new() }).getAllianceMissionsReply!.missionList);
        Assert.Equal(ALLIANCE_FAIL_NOTJOIN, Send(new() { refreshAllianceMission = new() }).refreshAllianceMissionReply!.result);
        Assert.Equal(ALLIANCE_FAIL_NOTJOIN, Send(new() { setAllianceHelp = new() }).setAllianceHelpReply!.result);
        Assert.Equal(ALLIANCE_FAIL_NOTJOIN, Send(new() { getAllianceTitan = new() }).getAllianceTitanReply!.result);
        Assert.Equal(ALLIANCE_FAIL_GIFT, Send(new() { getAllianceGift = new() }).getAllianceGiftReply!.result);
        Assert.Equal(ALLIANCE_FAIL_TITAN_REWARD, ClaimTitanReward());
        GetAllianceRankReply ranking = Send(new() { getAllianceRank = new() }).getAllianceRankReply!;
        Assert.Equal((RESULT_SUCCESS, 100, true), (ranking.result, ranking.rankList.Count, ranking.myAllianceRank == null));
    }

    [Fact]
    public void Members_are_promoted_after_some_days()
    {
        JoinAlliance();
        foreach ((int days, int rank) in new[] { (2, 4), (2, 3), (7, 2) })
        {
            _player.Clock.Advance(TimeSpan.FromDays(days));
            Assert.Equal(rank, GetRank(PlayerId));
            Assert.Equal(
                rank == 2 ? RESULT_SUCCESS : ALLIANCE_FAIL_POWER,
                Send(new() { setAllianceSetup = new() }).setAllianceSetupReply!.result);
        }
    }

    [Fact]
    public void Alliances_can_be_found_by_name_page_and_level()
    {
        Assert.Equal("Ravens", List(new() { allianceName = " raven" }).Single().allianceName);
        int[] all = [.. All().Select(found => found.allianceId)];
        Assert.Equal((_player.Get(game => game.World.Alliances.Count), all.Length), (all.Length, all.Distinct().Count()));

        _player.Clock.Advance(TimeSpan.FromDays(60));
        var config = new ConfigDataMgr();
        // The alliance of named characters comes first, followed by those of a similar level.
        _player.Edit(game => (game.Save.User.level, game.Save.Arena.Cups) = (30, 5000));
        int[] near = [.. List(new() { canJoin = 1 }).Skip(1).Take(5).Select(found => found.allianceId)];
        _player.Edit(game => Assert.All(near, id =>
            Assert.InRange(game.World.FindAlliance(id)!.Members.Average(member => member.Level), 22, 38)));
        _player.Edit(game => (game.Save.User.level, game.Save.Arena.Cups) = (1, 0));
        Alliance[] choosy = All();
        Assert.Equal(ALLIANCE_FAIL_CUP, Knock(choosy.First(found => config.GetJoinCondition(1, found.joinCup) > 0)));
        Assert.Equal(ALLIANCE_FAIL_LEVEL, Knock(choosy.First(found =>
            config.GetJoinCondition(1, found.joinCup) == 0 && config.GetJoinCondition(2, found.joinLevel) > 1)));

        Alliance[] All() => [.. Enumerable.Range(0, 100).SelectMany(page => List(new() { page = page }))];
        List<Alliance> List(GetAllianceList wanted) =>
            Send(new() { getAllianceList = wanted }).getAllianceListReply!.allianceList;
        RESULT Knock(Alliance at) =>
            Send(new() { setAllianceJoin = new() { allianceId = at.allianceId } }).setAllianceJoinReply!.result;
    }

    private int PlayerId => _player.Get(game => game.Save.User.userId);

    private static (string, int)[] GetNews(IEnumerable<ChatMessageInfo> lines) =>
    [
        .. lines.Where(line => line.messageType == MESSAGE_TYPE.MSG_ALLIANCE)
            .Select(line => (line.messageText, line.sender?.id ?? 0)),
    ];

    private ServerMessage Send(ClientMessage request) => _player.Send(request);

    private int GetDiamonds() => _player.Get(game => game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND));

    private GetChatChannelLogsReply GetChatLog() =>
        Send(new() { getChatChannelLogs = new() { channelId = AllianceRoom } }).getChatChannelLogsReply!;

    private RESULT ClaimTitanReward() => Send(new() { getAllianceTitanReward = new() }).getAllianceTitanRewardReply!.result;

    private GetAllianceInfoReply GetInfo() => Send(new() { getAllianceInfo = new() }).getAllianceInfoReply!;

    private Alliance GetOwnAlliance() => GetInfo().allianceInfo!;

    private int GetRank(int userId) => GetInfo().allianceMember.Find(member => member.userId == userId)?.powerLevel ?? 0;

    private void JoinAlliance()
    {
        Alliance open = Send(new() { getAllianceList = new() { canJoin = 1 } }).getAllianceListReply!.allianceList[0];
        ServerMessage answer = Send(new() { setAllianceJoin = new() { allianceId = open.allianceId } });
        Assert.Equal(ALLIANCE_APPLY_STATE.IS_JOIN, answer.setAllianceJoinReply!.applyState);
        Assert.Equal(open.allianceId, Send(new() { getPlayerInfo = new() { userId = PlayerId } }).getPlayerInfoReply!.AllianceInfo!.allianceId);
    }

    private RESULT FoundAlliance(string name) => Send(new()
    {
        setAllianceCreate = new() { allianceName = name, joinType = ALLIANCE_JOIN_TYPE.PRIVATE_JOIN, joinCup = 1, joinLevel = 1 },
    }).setAllianceCreateReply!.result;

    private RESULT AnswerApplication(int userId, ALLIANCE_JOIN_STATE answer) =>
        Send(new() { setAllianceJoinAdmin = new() { userId = userId, applyState = answer } }).setAllianceJoinAdminReply!.result;

    private SetAlliancePowerReply Promote(int userId) => Send(new()
    {
        SetAlliancePower = new() { memberId = userId, PowerLevel = ALLIANCE_SET_POWER.POWER_UP },
    }).SetAlliancePowerReply!;
}
