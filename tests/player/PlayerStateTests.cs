/*
 * Feeds hand-built server replies into the player's context and checks the amounts, item stacks,
 * chest states and countdowns that result. The state hangs on process-wide singletons, so the
 * class joins the "Game" collection, whose tests don't run in parallel, and each test gets its own
 * HeadlessApp and destroys the singletons when it ends. Currency, items and VIP data are passed
 * straight to the update methods. Vigor replies travel through MessagePublisher instead, so those
 * tests call RegisterServerMessage before they raise one. The last tests leave the replies aside
 * and check regeneration rules, the profile, sound settings and stored preferences.
 */
using Client;
using Common;
using Server;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>Tests how replies from the server change the player's state.</summary>
[Collection("Game")]
public sealed class PlayerStateTests : IDisposable
{
    /// <summary>
    /// Config ids that the item list accepts, unlike 987654 in the test of unknown items.
    /// </summary>
    private const int Drink = 1121, Book = 1101;

    private readonly HeadlessApp _app = new();

    /// <summary>
    /// Looked up at each access, because an instance kept in a static field would outlive the
    /// Destroy call at the end of a test.
    /// </summary>
    private static PlayerContext Player => PlayerContext.Instance;

    public void Dispose()
    {
        // Goes before the app's disposal and without delay, so that no singleton waits for a later
        // step of an app that is gone.
        Singleton.Destroy(delay: false);
        _app.Dispose();
    }

    [Fact]
    public void Currency_update_raises_an_event_for_each_changed_amount()
    {
        List<string> log = [];
        string[] events = ["EventOnBeforeRefreshCurrencyList", "CURRENCY_TYPE_MONEY", "EventOnRefreshCurrencyList"];
        // The amount is read while the event is being raised, so the log tells whether a listener
        // runs before or after the new amount is stored.
        foreach (string name in events) EventManager.AddListener(name, _ => log.Add($"{name} {PlayerContext.UserBase.Coin}"));

        // The four updates give 2, 2, 3 and 0 log entries. The first raises no CURRENCY_TYPE_MONEY
        // although the amount goes from 0 to 5, the second finds 5 unchanged, the third goes from
        // 5 to 7, and null is ignored without even the "before" event.
        Player.UpdateCurrencyManager4Server(CreateCoins(5));
        Player.UpdateCurrencyManager4Server(CreateCoins(5));
        Player.UpdateCurrencyManager4Server(CreateCoins(7));
        Player.UpdateCurrencyManager4Server(null);

        // Each entry shows the amount at the time of the event.
        string[] expected =
        [
            "EventOnBeforeRefreshCurrencyList 0", "EventOnRefreshCurrencyList 5",
            "EventOnBeforeRefreshCurrencyList 5", "EventOnRefreshCurrencyList 5",
            "EventOnBeforeRefreshCurrencyList 5", "CURRENCY_TYPE_MONEY 7", "EventOnRefreshCurrencyList 7",
        ];
        Assert.Equal(expected, log);
    }

    [Fact]
    public void Purchases_require_enough_coins()
    {
        const int coins = 2;
        Player.UpdateCurrencyManager4Server(CreateCoins(7));
        // A price equal to the balance is still affordable: 7 of 7 passes, 8 of 7 fails.
        Assert.True(Player.IsCanBuy(coins, 7));
        Assert.False(Player.IsCanBuy(coins, 8));
    }

    [Fact]
    public void Item_list_ignores_unknown_items_and_empty_stacks()
    {
        // Stacks 1 and 2 hold the same item and stay separate entries. Stack 4 drops out because
        // of its config id, stack 5 because of its count of 0.
        Player.UpdateItems4Server(CreateItems((1, Book, 3), (2, Book, 4), (3, Drink, 1), (4, 987654, 1), (5, Drink, 0)));
        Assert.Equal([1, 2, 3], Player.AllItems.Select(item => item.InstanceId));
    }

    [Fact]
    public void Items_can_be_counted_in_a_single_stack_or_in_all_stacks()
    {
        Player.UpdateItems4Server(CreateItems((1, Book, 3), (2, Book, 4)));
        // The first method returns the size of one stack, 3, and the second the sum 3 + 4 = 7.
        // Code that needs the total must use the second.
        Assert.Equal(3, Player.GetItemNumByConfigID(Book));
        Assert.Equal(7, Player.BackPackData.GetBackPackItemsCountByConfigId(Book));
    }

    [Fact]
    public void Stack_that_received_items_is_marked_as_new_until_some_are_used()
    {
        Player.UpdateItems4Server(CreateItems((1, Book, 3), (2, Book, 4), (3, Drink, 1)));
        // The first list marks nothing as new, although the backpack was empty before it.
        Assert.False(Player.BackPackData.CheckBackPackRedPoint());

        // Stack 2 grows by one book, and stack 1 is used up.
        Player.UpdateItems4Server(CreateItems((2, Book, 5), (1, Book, 0)));
        // Stack 3 is missing from the second update and keeps its count, so an update lists
        // changes and doesn't replace the backpack. A count of 0 removes stack 1, and the growth
        // from 4 to 5 marks stack 2.
        Assert.Equal([(2, 5, true), (3, 1, false)], Player.AllItems.Select(item => (item.InstanceId, item.Count, item.IsNew)));

        // A drop from 5 to 4 clears the mark.
        Player.UpdateItems4Server(CreateItems((2, Book, 4)));
        Assert.False(Player.BackPackData.CheckBackPackRedPoint());
    }

    /// <summary>
    /// With level 5 and lowest level 2, chests 2 to 5 are free, and a claimed chest 3 leaves 2, 4
    /// and 5. A lowest level of -1 means that the level didn't change, so just the chest of the
    /// current level counts.
    /// </summary>
    [Theory]
    [InlineData(5, -1, 0, "5")] // no new level today
    [InlineData(5, 2, 0, "2 3 4 5")] // levels 3 to 5 reached today
    [InlineData(5, 2, 3, "2 4 5")] // chest of level 3 already claimed
    [InlineData(0, -1, 0, "")]
    public void Player_gets_a_free_chest_for_each_VIP_level_they_had_today(
        int level, int lowestLevel, int claimedChest, string expected)
    {
        var reply = new SetVipInfoReply { result = RESULT.RESULT_SUCCESS, vipLevel = level, todayMinLevel = lowestLevel };
        // A claimed free chest is a gift entry with isReward = 1. A 0 in the test data stands for
        // no such entry.
        if (claimedChest > 0) reply.vipGift.Add(new VipGift { vipLevel = claimedChest, isBuy = 0, isReward = 1 });
        Player.vipData.InitVIPInfo(reply);

        // In each pair, m_Value is the state of the free chest and m_Key that of the chest for
        // sale.
        Dictionary<int, IntInt> chests = Player.vipData.m_VIPChestState;
        // Nothing sorts the keys here, so the expected text also depends on the dictionary
        // yielding the levels in ascending order.
        IEnumerable<int> levels = chests.Keys.Where(key => key > 0 && chests[key].m_Value == VIPDataMgr.Unlocked);
        Assert.Equal(expected, string.Join(' ', levels));
        // The flag has to agree with the list: it is set as soon as one free chest is waiting, and
        // stays off at level 0.
        Assert.Equal(expected != "", Player.vipData.m_HasCanGetChest);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(5)]
    public void VIP_chests_can_be_bought_up_to_the_current_VIP_level(int level)
    {
        Player.vipData.InitVIPInfo(new SetVipInfoReply { result = RESULT.RESULT_SUCCESS, vipLevel = level, todayMinLevel = -1 });
        Dictionary<int, IntInt> chests = Player.vipData.m_VIPChestState;
        IEnumerable<int> forSale = chests.Where(chest => chest.Value.m_Key == VIPDataMgr.Unlocked).Select(chest => chest.Key);
        // The range starts at 0 and has level + 1 entries: 0 to 5 for level 5, and just chest 0
        // for level 0.
        Assert.Equal(Enumerable.Range(0, level + 1), forSale);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(5)]
    public void New_VIP_levels_unlock_their_chests(int level)
    {
        Player.vipData.InitVIPInfo(new SetVipInfoReply { result = RESULT.RESULT_SUCCESS, vipLevel = level, todayMinLevel = -1 });
        Dictionary<int, IntInt> chests = Player.vipData.m_VIPChestState;

        // Rising from 5 to 7 unlocks the chest for sale of level 6 and the free chest of level 7,
        // while the free chest of level 8 stays locked. The new level itself is therefore part of
        // the unlocked range.
        Player.vipData.SetLvUpChestState(level, level + 2);
        Assert.Equal(VIPDataMgr.Unlocked, chests[level + 1].m_Key);
        Assert.Equal(VIPDataMgr.Unlocked, chests[level + 2].m_Value);
        Assert.Equal(VIPDataMgr.Locked, chests[level + 3].m_Value);

        // With isFree set, claiming changes m_Value.
        Player.vipData.ChangeLevelChestState(level + 1, isFree: true);
        Assert.Equal(VIPDataMgr.Claimed, chests[level + 1].m_Value);
    }

    [Fact]
    public void First_login_of_the_day_depends_on_server_time()
    {
        // The calls build on each other, so their order matters: the first finds no earlier login,
        // the second falls on the same day, and the third comes a day later.
        Assert.False(IsSameDayAfter(hours: 0));
        Assert.True(IsSameDayAfter(hours: 0));
        Assert.False(IsSameDayAfter(hours: 24));

        static bool IsSameDayAfter(int hours)
        {
            // The clock moves by whole days, 24 * 3600 = 86400 seconds, so the date changes
            // whatever the time of day is. The reply is empty and can't influence the answer.
            EngineUtil.SetServerTime(EngineUtil.GetServerTime() + hours * 3600);
            Player.vipData.InitVIPInfo(new SetVipInfoReply());
            return Player.vipData.m_IsSameDayLogin;
        }
    }

    [Fact]
    public void Vigor_is_requested_again_if_the_server_omits_the_time_of_the_next_point()
    {
        Player.RegisterServerMessage();
        ReceiveNextPointTime(secondsFromNow: 5);
        // Three of the five seconds pass, which leaves about 2. The range allows for rounding and
        // for time spent in the test itself.
        _app.Step(3);
        Assert.InRange(Player.GetSecondsToNextPoint(Regeneration.Vigor), 1, 3);

        // Seven seconds have now passed and the countdown of 5 has run out. The test raises no
        // second reply, so the new countdown near 600 comes from the answer to the client's own
        // request.
        _app.Step(4);
        Assert.InRange(Player.GetSecondsToNextPoint(Regeneration.Vigor), 590, 600);
    }

    [Fact]
    public void Overdue_point_of_vigor_does_not_change_the_countdown()
    {
        Player.RegisterServerMessage();
        ReceiveNextPointTime(secondsFromNow: 5);
        // A time in the past is ignored. The countdown is exactly 5 because the app isn't stepped
        // in between.
        ReceiveNextPointTime(secondsFromNow: -1);
        Assert.Equal(5, Player.GetSecondsToNextPoint(Regeneration.Vigor));
    }

    [Fact]
    public void Point_of_vigor_that_is_due_now_is_requested_a_second_later()
    {
        Player.RegisterServerMessage();
        // Zero still counts as a valid time, unlike -1, but the countdown starts at 1, which
        // delays the request by a second.
        ReceiveNextPointTime(secondsFromNow: 0);
        Assert.Equal(1, Player.GetSecondsToNextPoint(Regeneration.Vigor));
    }

    [Fact]
    public void Player_data_that_the_server_omits_is_kept()
    {
        var user = new UserBase();
        user.UpdateUserData(new User { userId = 7, nickname = "Jarl", nicknameUpdateNum = 2, level = 3, cup = 40 });
        // Just the avatar is set in this message. The five values from the first one must survive,
        // so the update has to tell a field that is absent from one that holds 0.
        user.UpdateUserData(new User { avatar = 2 });
        Assert.Equal((7, "Jarl", 2), (user.UserID, user.Nickname, user.NicknameUpdateNum));
        Assert.Equal((3, 40, 2), (user.Level, user.Cup, user.Avatar));

        // cup and cupHistory are close in name but independent: the history becomes 50 while cup
        // stays 40.
        user.UpdateUserData(new User { cupHistory = 50, rank = 6, rankBest = 5, avatarFrame = 8, nationalFlag = 9 });
        Assert.Equal((40, 50, 6, 5), (user.Cup, user.Cup_history, user.Rank, user.Rank_best));
        Assert.Equal((2, 8, 9), (user.Avatar, user.AvatarFrame, user.NationalFlag));

        // An empty name and 0 cups are set here, so they overwrite "Jarl" and 40. Skipping default
        // values in the update would break this.
        user.UpdateUserData(new User { nickname = "", cup = 0 });
        Assert.Equal(("", 0, 50), (user.Nickname, user.Cup, user.Cup_history));
    }

    [Fact]
    public void VIP_level_raises_the_cap_of_each_regenerating_currency()
    {
        // Four different amounts, so that a cap that reads the wrong field shows up.
        var vip = new VipPrivilegeConfig
        {
            PVEStaminaExtraTop = 1, PVPStaminaExtraTop = 2, TitanStaminaExtraTop = 3, SkillPointsExtraTop = 4,
        };
        const int playerLevel = 7;
        Assert.Equal(1, GetBonus(Regeneration.Vigor));
        Assert.Equal(2, GetBonus(Regeneration.ArenaTickets));
        Assert.Equal(3, GetBonus(Regeneration.TitanVigor));
        Assert.Equal(4, GetBonus(Regeneration.SkillPoints));

        // Subtracting the cap without VIP cancels the configured base, so the test holds when the
        // configuration changes.
        int GetBonus(Regeneration kind) =>
            kind.GetCap(ConfigDataMgr.Instance, playerLevel, vip) - kind.GetCap(ConfigDataMgr.Instance, playerLevel, vip: null);
    }

    [Fact]
    public void Skill_points_are_the_only_currency_that_regenerates_faster_at_a_higher_VIP_level()
    {
        var vip = new VipPrivilegeConfig { SkillPointsCDTimeReduce = 5 };
        Assert.Equal(5, GetReduction(Regeneration.SkillPoints));
        Assert.Equal(0, GetReduction(Regeneration.Vigor));
        Assert.Equal(0, GetReduction(Regeneration.ArenaTickets));
        Assert.Equal(0, GetReduction(Regeneration.TitanVigor));

        // The order is reversed compared with the caps, because the VIP value shortens the time: a
        // reduction of 5 seconds gives +5.
        int GetReduction(Regeneration kind) =>
            kind.GetSecondsPerPoint(ConfigDataMgr.Instance, vip: null) - kind.GetSecondsPerPoint(ConfigDataMgr.Instance, vip);
    }

    [Fact]
    public void Profile_contains_the_name_of_the_alliance()
    {
        Player.AllianceModuleData.MyAllianceInfoData.alliance = new Alliance { allianceName = "Wolves" };
        // The alliance is expected as the last entry, so a new entry has to go before it. The list
        // is read after the alliance is set.
        Assert.Equal("Wolves", Player.InfoSettingData.InfoList[^1].value);
    }

    [Fact]
    public void Music_volume_is_kept_while_music_is_turned_off()
    {
        InfoSettingData settings = Player.InfoSettingData;
        SoundManager sound = SoundManager.Instance;
        Assert.True(settings.MusicSwitch);
        Assert.Equal(100, settings.MusicVolume);

        settings.MusicVolume = 40;
        settings.MusicSwitch = false;
        // Turning music off silences the player but leaves the setting at 40, which the next
        // switch restores.
        Assert.Equal(0, sound.m_BgSoundVolume);

        settings.MusicSwitch = true;
        // The setting is a percentage and the sound manager takes a fraction: 40 becomes 0.4. The
        // volume of clips isn't touched.
        Assert.Equal(0.4f, sound.m_BgSoundVolume);
        Assert.Equal(1, sound.m_ClipSoundVolume);
    }

    [Fact]
    public void Objects_are_saved_in_the_settings_field_by_field()
    {
        // A Count of 0 reads back as 3, the field's initial value, whereas Share and Note return
        // what was saved.
        PlayerPrefsPro.Save("stored", new Stored { Count = 0, Share = 0.5f, Note = "n" });
        Stored saved = PlayerPrefsPro.GetValue<Stored>("stored");
        Assert.Equal((3, 0.5f, "n"), (saved.Count, saved.Share, saved.Note));

        // For a key that was never saved, Count keeps its initial 3, but Share becomes 0 instead
        // of 1 and Note "" instead of null.
        Stored missing = PlayerPrefsPro.GetValue<Stored>("never");
        Assert.Equal((3, 0f, ""), (missing.Count, missing.Share, missing.Note));
    }

    [Fact]
    public void Boolean_setting_is_off_until_it_is_saved()
    {
        Assert.False(PlayerPrefsPro.GetValue<bool>("flag"));
        PlayerPrefsPro.Save("flag", true);
        Assert.True(PlayerPrefsPro.GetValue<bool>("flag"));
    }

    /// <summary>
    /// Raises a reply as if it had come from the server, so the handlers must be registered first.
    /// nextTime is an absolute server time in seconds, and the entry of type 1 is the one that the
    /// vigor countdown reads.
    /// </summary>
    private static void ReceiveNextPointTime(int secondsFromNow)
    {
        var reply = new GetVigorPointReply { result = RESULT.RESULT_SUCCESS };
        reply.restoreList.Add(new Restore { type = 1, nextTime = (int)EngineUtil.GetServerTime() + secondsFromNow });
        MessagePublisher.Instance.RaiseEvent(reply);
    }

    private static CurrencyManager CreateCoins(int amount) =>
        new() { currency = { new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_MONEY, num = amount } } };

    private static ItemManager CreateItems(params (int Instance, int Config, int Count)[] items)
    {
        var manager = new ItemManager();
        foreach ((int instance, int config, int count) in items)
            manager.item.Add(new Item { instanceId = instance, configId = config, count = count });
        return manager;
    }

    /// <summary>
    /// The initial values differ from what the types default to, which shows where a value that was
    /// read comes from.
    /// </summary>
    private sealed class Stored
    {
        public int Count = 3;
        public float Share = 1;
        public string? Note;
    }
}
