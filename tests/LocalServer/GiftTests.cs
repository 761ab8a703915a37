/*
 * Claims rewards through client requests and compares the resulting change in the player's items
 * with what the config tables promise. A Reward pairs a request with a function for its expected
 * contents, and ClaimTwice sends the request twice, expecting the contents first and nothing
 * afterwards. The two table tests repeat this over three simulated days by advancing the player's
 * clock, which separates rewards that come back daily from those that don't. Mail attachments and
 * duplicate heroes have tests of their own.
 */
using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>
/// Checks all free rewards. If you add one, add it to the table of daily rewards or to that of rewards that can be claimed once.
/// </summary>
public sealed class GiftTests : IDisposable
{
    /// <summary>
    /// Currencies share the id space of items, so these numbers can be used in item strings such as
    /// "id;count".
    /// </summary>
    private const int Diamonds = (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, Vigor = (int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;

    private readonly ConfigDataMgr _config = new();
    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Daily_rewards_can_be_claimed_once_a_day()
    {
        const int vipLevel = 5;
        string feast = $"{Vigor};{_config.GetCoefficient("PhysicalGetValue")}";
        _player.Edit(game => game.SimulateProgress(30));
        // Both parts are functions: the request is built anew for each claim, and the contents are
        // looked up on the day itself, as some depend on the player's current state.
        Reward[] rewards =
        [
            new(() => new() { getActivityCheckInReward = new() }, GetSignInReward),
            new(() => new() { getActivityGodsReward = new() { godType = ACT_GOD_TYPE.GOD_SUN } }, () => feast),
            new(() => new() { getActivityGodsReward = new() { godType = ACT_GOD_TYPE.GOD_MOON } }, () => feast),
            new(() => new() { getVipDailyGift = new() { vipLevel = vipLevel } },
                () => GetChestContents(_config.GetVIPLevelConfigByLevel(vipLevel)!.EverydayBox)),
            new(() => new() { getPvpInfo = new() }, GetArenaGift),
            new(() => new() { getAllianceGift = new() }, GetAllianceGift),
        ];
        for (int day = 1; day <= 3; day++)
        {
            // The client sends this request at login. It makes the VIP gift of the day available.
            _player.Send(new() { setVipInfo = new() });
            // GetContents runs before the claim. Afterwards the sign-in count would already
            // include today and point to the wrong row.
            foreach (Reward reward in rewards) ClaimTwice(reward, day, reward.GetContents());
            _player.Clock.Advance(TimeSpan.FromDays(1));
        }

        string GetSignInReward()
        {
            // dayNum counts the days already signed, so the reward due now is one further: after 2
            // signed days it is row 3.
            int signedDays = _player.Send(new() { getActivityCheckInStatus = new() }).getActivityCheckInStatusReply!.dayNum;
            return _config.BuiltInSignConfigs.Value![signedDays + 1]!.Award;
        }

        string GetArenaGift()
        {
            // The gift follows from the cups in two steps: cups give a grade, and the grade's
            // DanGrading selects the gift.
            int cups = _player.Get(game => game.Save.Arena.Cups);
            return ArenaRanks.GetDailyGift(_config, ArenaRanks.GetGrade(_config, cups).DanGrading);
        }

        string GetAllianceGift()
        {
            GetAllianceGiftListReply gift = _player.Send(new() { getAllianceGiftList = new() }).getAllianceGiftListReply!;
            // The alliance gift is read from the server's own list rather than from a table, so
            // this checks that the claim matches what the player was shown.
            return ServerGame.FormatItems(gift.itemList!.item.Select(item => new IntInt(item.configId, item.count)));
        }
    }

    [Fact]
    public void Rewards_without_a_daily_reset_can_be_claimed_only_once()
    {
        // The first three are keys of rows in the config tables. titanDiamonds is an amount chosen
        // here, which PrepareRewards puts into the save.
        const int code = 793, royalChest = 2, fiveDaysTask = 11, titanDiamonds = 7;
        // This has to come before the mission lists are requested, because they are searched for
        // missions that the simulated progress has completed.
        PrepareRewards(titanDiamonds);
        NewSceneDungeonListConfig dungeon = CampaignRules.GetDungeons(_config).First();
        int castleLevel = _player.Get(game => new City(game).CastleLevel);
        _player.Send(new() { getDailyMissions = new() });
        List<Missions> deeds = _player.Send(new() { getAchievementMissions = new() }).getAchievementMissionsReply!.missionList;
        List<Missions> tasks = _player.Send(new() { getStoryMissions = new() }).getStoryMissionsReply!.missionList;
        // The missions are picked once, before any claim. Searching again on a later day could
        // find another completed mission, whose reward would rightly be paid.
        Missions deed = FindCompleted(deeds);
        Missions task = FindCompleted(tasks);
        Reward[] rewards =
        [
            new(() => new() { scoreChestExchange = new() }, () => MissionUtil.GetDailyChests(_config, castleLevel)[0].Award),
            new(() => new() { getFirstPayReward = new() }, () => GetChestContents(_config.GetCoefficient("FirstPayChest"))),
            new(() => new() { getCdkeyReward = new() { cdkey = $"{code}" } },
                () => _config.CDKeyConfigs.Value![code]!.RewardProps),
            new(() => new() { getActivityDiamondReward = new() { boxId = royalChest } },
                () => _config.BuiltInActivityContentConfigs.Value![(int)ACT_BOX_TYPE.KINGS_BOX]![royalChest].Award),
            new(() => new() { getDaysActivityReward = new() { instanceId = fiveDaysTask } },
                () => _config.NewbieActivityContentTaskConfigs.Value![fiveDaysTask]!.Award),
            new(() => new() { getPveStarReward = new() { dungeonId = dungeon.DungeonID, rewardId = 2 } },
                () => GetChestContents(CampaignRules.GetStarChestId(dungeon, 2))),
            new(() => new() { getPveNodeReward = new() { dungeonId = dungeon.DungeonID, nodeId = 1 } },
                () => CampaignRules.GetNodes(_config, dungeon.DungeonID)[1].FirstAward),
            new(() => new() { getAllianceTitanReward = new() }, () => $"{Diamonds};{titanDiamonds}"),
            new(() => new() { missionAward = new() { instanceId = deed.missionId } }, () => GetDeedReward(deed.configId)),
            new(() => new() { missionAward = new() { instanceId = task.missionId } }, () => GetTaskReward(task.configId)),
        ];
        for (int day = 1; day <= 3; day++)
        {
            // The gift for the first purchase is only available after the player has spent diamonds.
            _player.Edit(game => game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 1));
            // From the second day on the expected contents are empty, so both claims must change
            // nothing.
            foreach (Reward reward in rewards) ClaimTwice(reward, day, day == 1 ? reward.GetContents() : "");
            _player.Clock.Advance(TimeSpan.FromDays(1));
        }

        // Find returns null if no mission is completed; the test then fails when the mission's id
        // is read.
        static Missions FindCompleted(List<Missions> missions) =>
            missions.Find(mission => mission.status == (int)MissionStatus.Completed)!;
    }

    [Fact]
    public void Items_attached_to_mail_can_only_be_claimed_once()
    {
        _player.Edit(game =>
        {
            // Other letters would shift the positions used below and add their items to the final
            // claim of all mail.
            game.Save.Letters.Clear();
            // The amounts 1, 2 and 3 tell the mails apart, so a wrong attachment shows up as a
            // wrong number of diamonds.
            for (int diamonds = 1; diamonds <= 3; diamonds++)
                game.SendMail("season-end", [new(Diamonds, diamonds)], "Gold", "7");
        });
        int[] ids = [.. GetMails().Select(mail => mail.mailId)];
        // Reading a mail must change only its read status; the attachment stays unclaimed until it
        // is requested.
        _player.Send(new() { setMailRead = new() { mailId = ids[0] } });
        Assert.Equal([READ_STATUS.STATUS_READ, READ_STATUS.STATUS_UNREAD], GetMails().Take(2).Select(mail => mail.isRead));
        Assert.All(GetMails(), mail => Assert.Equal(RECEIVE_STATUS.STATUS_UNRECEIVE, mail.isReward));

        ReceiveTwice(new() { getMailReward = new() { mailId = ids[0] } }, 1);
        Assert.Equal(RECEIVE_STATUS.STATUS_RECEIVE, GetMails()[0].isReward);
        // With isReward set to 1, deleting a mail also pays out its attachment. The repeated
        // request refers to a mail that is gone and must pay nothing.
        ReceiveTwice(new() { deleteMail = new() { delMailIds = { ids[1] }, isReward = 1 } }, 2);
        // A claimed mail stays in the list; only the deleted one disappears.
        Assert.Equal([ids[0], ids[2]], GetMails().Select(mail => mail.mailId));
        // Only the third mail still has something to give. A result of 4 or 6 diamonds would mean
        // that an earlier attachment was paid again.
        ReceiveTwice(new() { getMailAll = new() }, 3);

        List<Mail> GetMails() => _player.Send(new() { getMailList = new() }).getMailListReply!.mailList;

        void ReceiveTwice(ClientMessage request, int diamonds)
        {
            Assert.Equal($"{Diamonds};{diamonds}", _player.SendAndGetChanges(request));
            Assert.Equal("", _player.SendAndGetChanges(request));
        }
    }

    [Fact]
    public void Second_copy_of_a_hero_is_converted_to_fragments()
    {
        RoleListConfig role = _config.RoleListConfigs.Value!.Values.Last(role => role.Type == ProgressionRules.CollectableHero);
        _player.Edit(game =>
        {
            // Starting without items makes the fragment count below come only from the duplicate
            // hero.
            game.Save.Items.Clear();
            game.GiveItem(role.RoleID, 1);
            game.GiveItem(role.RoleID, 1);
            Assert.Single(game.Save.Heroes, hero => hero.mHeroId == role.RoleID);
            // The second copy is worth as many fragments as it takes to compose this hero.
            Assert.Equal(ProgressionRules.GetFragmentsToCompose(_config, role), game.GetItemCount(role.FragmentID));
        });
    }

    /// <summary>Makes all rewards available to the player.</summary>
    private void PrepareRewards(int titanDiamonds) => _player.Edit(game =>
    {
        game.SimulateProgress(30);
        game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 300);
        // Sets the play time to a full day, for rewards that depend on it.
        game.Save.SecondsPlayed = GameSession.SecondsPerDay;
        // The titan reward is read from the last fight, so a won fight with a known item list is
        // stored directly.
        game.Save.Alliance.LastTitan = new()
        {
            result = RESULT.RESULT_SUCCESS,
            itemList = new() { item = { new Item { configId = Diamonds, count = titanDiamonds } } },
        };
    });

    /// <summary>Claims a reward twice, and checks that the player only gets it once.</summary>
    /// <param name="contents">The expected items in the format of the tables; empty if the reward can't be claimed.</param>
    private void ClaimTwice(Reward reward, int day, string contents)
    {
        // Single throws unless the message contains exactly one request, so a Reward must not
        // combine several.
        string name = $"{Envelopes.GetRequests(reward.Request()).Single().Name} on day {day}";
        // Parsing and formatting the table string again gives it the same form as the reported
        // changes, so the two can be compared as text. Empty contents become an empty string.
        string expected = ServerGame.FormatItems(CityUtil.GetIntInt(contents));
        // The name is part of both tuples only so that a failure shows which reward and day it
        // concerns.
        Assert.Equal((name, expected), (name, _player.SendAndGetChanges(reward.Request())));
        Assert.Equal((name, ""), (name, _player.SendAndGetChanges(reward.Request())));
    }

    /// <summary>
    /// The table is nested by deed and step, so it is flattened to search by TaskID. First throws
    /// if the id is unknown.
    /// </summary>
    private string GetDeedReward(int taskId) => _config.GloryTaskSubListConfigs.Value!.Values
        .SelectMany(deed => deed.Values).First(step => step.TaskID == taskId).Award;

    /// <summary>
    /// Story tasks are nested by chapter and need the same flattening, but come from a different
    /// table than deeds.
    /// </summary>
    private string GetTaskReward(int taskId) => _config.StageTaskSubListConfigs.Value!.Values
        .SelectMany(chapter => chapter.Values).First(task => task.TaskID == taskId).Award;

    /// <summary>
    /// Joins the chest's rows into one item string: rows "3;10" and "4;1" become "3;10|4;1".
    /// </summary>
    private string GetChestContents(int chest) =>
        string.Join('|', _config.GetChestOutputByItemID(chest).Values.Select(row => row.ItemID));

    /// <param name="Request">Creates the request that claims the reward.</param>
    /// <param name="GetContents">Returns the expected items in the format of the tables.</param>
    private sealed record Reward(Func<ClientMessage> Request, Func<string> GetContents);
}
