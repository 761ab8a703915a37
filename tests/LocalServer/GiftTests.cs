using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>Checks all free rewards.</summary>
public sealed class GiftTests : IDisposable
{
    private const int Diamonds = (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, Vigor = (int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;

    private readonly ConfigDataMgr _config = new();
    private readonly ServerGame _player = new();

    public void Dispose() => _player.Dispose();

    [Fact]
    public void Free_rewards_can_be_claimed_once_or_once_a_day()
    {
        const int code = 793, royalChest = 2, firstTask = 11;
        _player.Edit(game =>
        {
            game.SimulateProgress(30);
            game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 300);
            game.Save.SecondsPlayed = GameSession.SecondsPerDay;
            game.Save.Alliance.LastTitan = new()
            {
                result = RESULT.RESULT_SUCCESS, itemList = new() { item = { new Item { configId = Diamonds, count = 7 } } },
            };
        });
        NewSceneDungeonListConfig dungeon = CampaignRules.GetDungeons(_config).First();
        int castle = _player.Get(game => game.Save.City.Buildings.Max(building => building.level));
        _player.Send(new() { getDailyMissions = new() });
        Missions deed = Done(_player.Send(new() { getAchievementMissions = new() }).getAchievementMissionsReply!.missionList);
        Missions task = Done(_player.Send(new() { getStoryMissions = new() }).getStoryMissionsReply!.missionList);
        (Func<ClientMessage> Take, Func<string> Gift, bool IsDaily)[] gifts =
        [
            (() => new() { getActivityCheckInReward = new() },
                () => _config.BuiltInSignConfigs.Value![SignedDays() + 1]!.Award, true),
            (() => new() { getActivityGodsReward = new() { godType = ACT_GOD_TYPE.GOD_SUN } }, Feast, true),
            (() => new() { getActivityGodsReward = new() { godType = ACT_GOD_TYPE.GOD_MOON } }, Feast, true),
            (() => new() { getVipDailyGift = new() { vipLevel = 5 } },
                () => GetChestContents(_config.GetVIPLevelConfigByLevel(5)!.EverydayBox), true),
            (() => new() { getPvpInfo = new() }, () => ArenaRanks.DailyGift(
                _config, ArenaRanks.Grade(_config, _player.Get(game => game.Save.Arena.Cups)).DanGrading), true),
            (() => new() { getAllianceGift = new() }, () => ServerGame.FormatItems(
                _player.Send(new() { getAllianceGiftList = new() }).getAllianceGiftListReply!.itemList!.item
                    .Select(item => new IntInt(item.configId, item.count))), true),
            (() => new() { scoreChestExchange = new() }, () => MissionUtil.GetDailyChests(_config, castle)[0].Award, false),
            (() => new() { getFirstPayReward = new() }, () => GetChestContents(_config.GetCoefficient("FirstPayChest")), false),
            (() => new() { getCdkeyReward = new() { cdkey = $"{code}" } },
                () => _config.CDKeyConfigs.Value![code]!.RewardProps, false),
            (() => new() { getActivityDiamondReward = new() { boxId = royalChest } },
                () => _config.BuiltInActivityContentConfigs.Value![(int)ACT_BOX_TYPE.KINGS_BOX]![royalChest].Award, false),
            (() => new() { getDaysActivityReward = new() { instanceId = firstTask } },
                () => _config.NewbieActivityContentTaskConfigs.Value![firstTask]!.Award, false),
            (() => new() { getPveStarReward = new() { dungeonId = dungeon.DungeonID, rewardId = 2 } },
                () => GetChestContents(CampaignRules.GetStarChestId(dungeon, 2)), false),
            (() => new() { getPveNodeReward = new() { dungeonId = dungeon.DungeonID, nodeId = 1 } },
                () => CampaignRules.GetNodes(_config, dungeon.DungeonID)[1].FirstAward, false),
            (() => new() { getAllianceTitanReward = new() }, () => $"{Diamonds};7", false),
            (() => new() { missionAward = new() { instanceId = deed.missionId } },
                () => _config.GloryTaskSubListConfigs.Value!.Values.SelectMany(chain => chain.Values)
                    .First(step => step.TaskID == deed.configId).Award, false),
            (() => new() { missionAward = new() { instanceId = task.missionId } },
                () => _config.StageTaskSubListConfigs.Value!.Values.SelectMany(chapter => chapter.Values)
                    .First(step => step.TaskID == task.configId).Award, false),
        ];
        for (int day = 1; day <= 3; day++)
        {
            // Some rewards require that the player logs in or spends diamonds.
            _player.Send(new() { setVipInfo = new() });
            _player.Edit(game => game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 1));
            foreach ((Func<ClientMessage> take, Func<string> gift, bool isDaily) in gifts)
            {
                string name = Envelopes.GetRequests(take()).Single().Name;
                string expected = day == 1 || isDaily ? ServerGame.FormatItems(CityUtil.GetIntInt(gift())) : "";
                Assert.Equal(
                    (day, name, expected, ""), (day, name, _player.SendAndGetChanges(take()), _player.SendAndGetChanges(take())));
            }
            _player.Clock.Advance(TimeSpan.FromDays(1));
        }

        string Feast() => $"{Vigor};{_config.GetCoefficient("PhysicalGetValue")}";
        static Missions Done(List<Missions> missions) =>
            missions.Find(mission => mission.status == (int)MissionStatus.Completed)!;
        int SignedDays() => _player.Send(new() { getActivityCheckInStatus = new() }).getActivityCheckInStatusReply!.dayNum;
    }

    [Fact]
    public void Items_of_a_mail_can_only_be_received_once()
    {
        _player.Edit(game =>
        {
            game.Save.Letters.Clear();
            for (int diamonds = 1; diamonds <= 3; diamonds++) game.SendMail("season-end", [new(Diamonds, diamonds)], "Gold", "7");
        });
        int[] ids = [.. Letters().Select(letter => letter.mailId)];
        _player.Send(new() { setMailRead = new() { mailId = ids[0] } });
        Assert.Equal((READ_STATUS.STATUS_READ, RECEIVE_STATUS.STATUS_UNRECEIVE), (Letters()[0].isRead, Letters()[0].isReward));
        Assert.Equal((READ_STATUS.STATUS_UNREAD, RECEIVE_STATUS.STATUS_UNRECEIVE), (Letters()[1].isRead, Letters()[1].isReward));
        Once(new() { getMailReward = new() { mailId = ids[0] } }, 1);
        Assert.Equal(RECEIVE_STATUS.STATUS_RECEIVE, Letters()[0].isReward);
        Once(new() { deleteMail = new() { delMailIds = { ids[1] }, isReward = 1 } }, 2);
        Assert.Equal([ids[0], ids[2]], Letters().Select(letter => letter.mailId));
        Once(new() { getMailAll = new() }, 3);

        List<Mail> Letters() => _player.Send(new() { getMailList = new() }).getMailListReply!.mailList;
        void Once(ClientMessage request, int diamonds) =>
            Assert.Equal(
                ($"{Diamonds};{diamonds}", ""), (_player.SendAndGetChanges(request), _player.SendAndGetChanges(request)));
    }

    [Fact]
    public void Second_copy_of_a_hero_is_converted_to_fragments()
    {
        RoleListConfig role = _config.RoleListConfigs.Value!.Values.Last(role => role.Type == ProgressionRules.CollectableHero);
        _player.Edit(game =>
        {
            game.Save.Items.Clear();
            for (int i = 0; i < 2; i++) game.GiveItem(role.RoleID, 1);
            Assert.Single(game.Save.Heroes, hero => hero.mHeroId == role.RoleID);
            Assert.Equal(ProgressionRules.GetFragmentsToCompose(_config, role), game.ItemCount(role.FragmentID));
        });
    }

    private string GetChestContents(int chest) => string.Join('|', _config.GetChestOutputByItemID(chest).Values.Select(row => row.ItemID));
}
