using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>What the player's state makes of what the server sends.</summary>
[Collection("Game")]
public sealed class PlayerStateTests : IDisposable
{
    private const int Drink = 1121, Book = 1101;

    private readonly HeadlessApp _app = new();
    private readonly List<string> _heard = [];

    private static PlayerContext Player => PlayerContext.Instance;

    public void Dispose()
    {
        Singleton.Destroy(false);
        _app.Dispose();
    }

    [Fact]
    public void Amounts_change_only_through_the_server_and_tell_when_they_do()
    {
        foreach (string name in new[] { "EventOnBeforeRefreshCurrencyList", "CURRENCY_TYPE_MONEY", "EventOnRefreshCurrencyList" })
            EventManager.AddListener(name, _ => _heard.Add($"{name} {PlayerContext.UserBase.Coin}"));

        Player.UpdateCurrencyManager4Server(Money(5));
        Player.UpdateCurrencyManager4Server(Money(5));
        Player.UpdateCurrencyManager4Server(Money(7));
        Player.UpdateCurrencyManager4Server(null);

        Assert.Equal(
            [
                "EventOnBeforeRefreshCurrencyList 0", "EventOnRefreshCurrencyList 5",
                "EventOnBeforeRefreshCurrencyList 5", "EventOnRefreshCurrencyList 5",
                "EventOnBeforeRefreshCurrencyList 5", "CURRENCY_TYPE_MONEY 7", "EventOnRefreshCurrencyList 7",
            ],
            _heard);
        Assert.Equal((true, false), (Player.IsCanBuy(2, 7), Player.IsCanBuy(2, 8)));
    }

    [Fact]
    public void Stacks_come_grow_and_go_by_their_own_number()
    {
        Player.UpdateItems4Server(Items((1, Book, 3), (2, Book, 4), (3, Drink, 1), (4, 987654, 1), (5, Drink, 0)));
        Assert.Equal([1, 2, 3], Player.AllItems.Select(item => item.InstanceId));
        Assert.Equal((3, 7), (Player.GetItemNumByConfigID(Book), Player.BackPackData.GetBackPackItemsCountByConfigId(Book)));
        Assert.False(Player.BackPackData.CheckBackPackRedPoint());

        Player.UpdateItems4Server(Items((2, Book, 5), (1, Book, 0)));
        Assert.Equal([(2, 5, true), (3, 1, false)], Player.AllItems.Select(item => (item.InstanceId, item.Count, item.IsNew)));
        Player.UpdateItems4Server(Items((2, Book, 4)));
        Assert.False(Player.BackPackData.CheckBackPackRedPoint());
    }

    [Theory]
    [InlineData(5, -1, "", "5")]        // only today's level opens its free chest
    [InlineData(5, 2, "", "2 3 4 5")]   // levels passed today open theirs
    [InlineData(5, 2, "3:0:1", "2 4 5")]
    [InlineData(0, -1, "", "")]         // the red point doesn't look at level 0
    public void Free_vip_chests_open_with_the_levels_of_the_day(int level, int lowest, string gift, string open)
    {
        var reply = new SetVipInfoReply { result = RESULT.RESULT_SUCCESS, vipLevel = level, todayMinLevel = lowest };
        if (gift.Split(':') is [var of, var paid, var daily])
            reply.vipGift.Add(new VipGift { vipLevel = int.Parse(of), isBuy = int.Parse(paid), isReward = int.Parse(daily) });
        Player.vipData.InitVIPInfo(reply);

        Dictionary<int, IntInt> chests = Player.vipData.m_VIPChestState;
        IEnumerable<int> free = from chest in chests where chest.Key > 0 && chest.Value.m_Value == 0 select chest.Key;
        Assert.Equal(open, string.Join(' ', free));
        Assert.Equal(open != "", Player.vipData.m_HasCanGetChest);
        Assert.Equal(Enumerable.Range(0, level + 1), chests.Where(chest => chest.Value.m_Key == 0).Select(chest => chest.Key));

        Player.vipData.SetLvUpChestState(level, level + 2);
        Assert.Equal((0, 0, 2), (chests[level + 1].m_Key, chests[level + 2].m_Value, chests[level + 3].m_Value));
        Player.vipData.ChangeLevelChestState(level + 1, isFree: true);
        Assert.Equal(1, chests[level + 1].m_Value);
    }

    [Fact]
    public void The_days_greeting_follows_the_servers_days()
    {
        Assert.Equal([false, true, false], new[] { 0, 0, 24 }.Select(hours =>
        {
            EngineUtil.SetServerTime(EngineUtil.GetServerTime() + hours * 3600);
            Player.vipData.InitVIPInfo(new SetVipInfoReply());
            return Player.vipData.m_IsSameDayLogin;
        }));
    }

    [Fact]
    public void Vigor_is_asked_for_again_when_its_next_time_stays_away()
    {
        Player.RegisterServerMessage();
        Hear(nextIn: 5);
        _app.Step(3);
        Assert.InRange(Player.GetSecondsToNextPoint(Regeneration.Vigor), 1, 3);
        _app.Step(4);
        Assert.InRange(Player.GetSecondsToNextPoint(Regeneration.Vigor), 590, 600);
        Hear(nextIn: -1); // It has passed on the way here.
        Assert.InRange(Player.GetSecondsToNextPoint(Regeneration.Vigor), 590, 600);
        Hear(nextIn: 0);
        Assert.Equal(1, Player.GetSecondsToNextPoint(Regeneration.Vigor));

        static void Hear(int nextIn)
        {
            var reply = new GetVigorPointReply { result = RESULT.RESULT_SUCCESS };
            reply.restoreList.Add(new Restore { type = 1, nextTime = (int)EngineUtil.GetServerTime() + nextIn });
            MessagePublisher.Instance.RaiseEvent(reply);
        }
    }

    [Fact]
    public void Fields_that_the_server_leaves_out_keep_their_values()
    {
        var user = new UserBase();
        user.UpdateUserData(new User { userId = 7, nickname = "Jarl", nicknameUpdateNum = 2, level = 3, cup = 40 });
        user.UpdateUserData(new User { avatar = 2 });
        Assert.Equal((7, "Jarl", 3, 40, 2), (user.UserID, user.Nickname, user.Level, user.Cup, user.Avatar));
        Assert.Equal(2, user.NicknameUpdateNum);
        user.UpdateUserData(new User { cupHistory = 50, rank = 6, rankBest = 5, avatarFrame = 8, nationalFlag = 9 });
        Assert.Equal((40, 50, 6, 5), (user.Cup, user.Cup_history, user.Rank, user.Rank_best));
        Assert.Equal((2, 8, 9), (user.Avatar, user.AvatarFrame, user.NationalFlag));
        user.UpdateUserData(new User { nickname = "", cup = 0 });
        Assert.Equal(("", 0, 50), (user.Nickname, user.Cup, user.Cup_history));
    }

    [Fact]
    public void A_VIP_level_raises_the_top_of_each_kind_of_points_by_its_own_amount()
    {
        var vip = new VipPrivilegeConfig
        {
            PVEStaminaExtraTop = 1, PVPStaminaExtraTop = 2, TitanStaminaExtraTop = 3, SkillPointsExtraTop = 4,
            SkillPointsCDTimeReduce = 5,
        };
        ConfigDataMgr config = ConfigDataMgr.Instance;
        Regeneration[] kinds = [Regeneration.Vigor, Regeneration.ArenaTickets, Regeneration.TitanVigor, Regeneration.SkillPoints];
        Assert.Equal([1, 2, 3, 4], kinds.Select(kind => kind.GetCap(config, 7, vip) - kind.GetCap(config, 7, null)));
        Assert.Equal([0, 0, 0, 5], kinds.Select(
            kind => kind.GetSecondsPerPoint(config, null) - kind.GetSecondsPerPoint(config, vip)));
    }

    [Fact]
    public void The_profile_names_the_alliance()
    {
        Player.AllianceModuleData.MyAllianceInfoData.alliance = new Alliance { allianceName = "Wolves" };
        Assert.Equal("Wolves", Player.InfoSettingData.InfoList[^1].value);
    }

    [Fact]
    public void Switches_and_volumes_are_kept_and_heard()
    {
        InfoSettingData settings = Player.InfoSettingData;
        Assert.Equal((true, 100), (settings.MusicSwitch, settings.MusicVolume));
        settings.MusicVolume = 40;
        settings.MusicSwitch = false;
        Assert.Equal((0, 1), (SoundManager.Instance.m_BgSoundVolume, SoundManager.Instance.m_ClipSoundVolume));
        settings.MusicSwitch = true;
        Assert.Equal((0.4f, 1), (SoundManager.Instance.m_BgSoundVolume, SoundManager.Instance.m_ClipSoundVolume));
    }

    [Fact]
    public void Objects_are_stored_field_by_field()
    {
        PlayerPrefsPro.Save("stored", new Stored { Count = 0, Share = 0.5f, Note = "n" });
        Stored read = PlayerPrefsPro.GetValue<Stored>("stored"), fresh = PlayerPrefsPro.GetValue<Stored>("never");
        Assert.Equal((3, 0.5f, "n"), (read.Count, read.Share, read.Note));
        Assert.Equal((3, 0f, ""), (fresh.Count, fresh.Share, fresh.Note));
        Assert.False(PlayerPrefsPro.GetValue<bool>("flag"));
        PlayerPrefsPro.Save("flag", true);
        Assert.True(PlayerPrefsPro.GetValue<bool>("flag"));
    }

    private static CurrencyManager Money(int amount)
    {
        var manager = new CurrencyManager();
        manager.currency.Add(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_MONEY, num = amount });
        return manager;
    }

    private static ItemManager Items(params (int Instance, int Config, int Count)[] items)
    {
        var manager = new ItemManager();
        foreach ((int instance, int config, int count) in items)
            manager.item.Add(new Item { instanceId = instance, configId = config, count = count });
        return manager;
    }

    private sealed class Stored
    {
        public int Count = 3;
        public float Share = 1;
        public string? Note;
    }
}
