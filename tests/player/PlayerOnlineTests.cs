/*
 * Checks that the client's copy of the player follows the save on the local server. Most tests
 * change the save with Server.Edit or advance the server's clock, make the client send a request,
 * and wait until the new value appears in User or in one of the models. A few raise a server
 * message directly instead, to test how the client handles it. Each test starts with a new
 * PlayerGame that is already logged in.
 */
using Client;
using Common;
using Server;

namespace VelkGame.Tests;

/// <summary>Tests the player's state when the client is connected to the local server.</summary>
[Collection("Game")]
public sealed class PlayerOnlineTests : IDisposable
{
    private const CURRENCY_TYPE Vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;

    /// <summary>
    /// Nothing is prepared here, so the currencies that regenerate are full at the start. Several
    /// tests rely on that.
    /// </summary>
    private readonly PlayerGame _game = new();

    private static PlayerContext Player => PlayerContext.Instance;
    private static UserBase User => PlayerContext.UserBase;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Reconnecting_does_not_replace_the_player_data()
    {
        int level = User.Level;
        // The level differs from the current one, so the test would notice if this second login
        // reply were applied.
        var user = new Server.User { level = level + 5 };
        MessagePublisher.Instance.RaiseEvent(new LoginReply { result = RESULT.RESULT_SUCCESS, user = user });
        Assert.Equal(level, User.Level);
    }

    [Fact]
    public void Vigor_regenerates_up_to_the_cap()
    {
        int cap = Player.GetCap(Regeneration.Vigor);
        int secondsPerPoint = Regeneration.Vigor.GetSecondsPerPoint(ConfigDataMgr.Instance, vip: null);
        // Leaves cap - 3 points whatever the amount was. With 62 points and a cap of 62, for
        // example, 62 - 62 + 3 = 3 points are paid and 59 remain.
        _game.Online.Server.Edit(game => game.Pay(Vigor, game.Amount(Vigor) - cap + 3));
        ReloadVigorUntil(cap - 3);
        // The few seconds of tolerance allow for the time that passes until the reply is handled.
        Assert.InRange(Player.GetSecondsToNextPoint(Regeneration.Vigor), secondsPerPoint - 5, secondsPerPoint);

        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(2 * secondsPerPoint));
        ReloadVigorUntil(cap - 1);

        // Five more points would lead to cap + 4, but the amount stops at the cap, and then no
        // next point is due.
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(5 * secondsPerPoint));
        ReloadVigorUntil(cap);
        Assert.Equal(0, Player.GetSecondsToNextPoint(Regeneration.Vigor));

        // The client asks for its vigor, since just the server's clock was moved. Waiting for the
        // remaining replies as well keeps a late one from disturbing the next check.
        void ReloadVigorUntil(int amount)
        {
            Player.GetVigorPoint();
            _game.Online.WaitUntil(() => User.PVEStrength == amount);
            _game.Online.WaitForReplies();
        }
    }

    [Fact]
    public void Full_currencies_start_to_regenerate_when_they_are_spent()
    {
        Regeneration[] kinds = [.. Regeneration.All.Where(kind => kind.RestoreType > 0)];
        // The text is empty as long as a currency is full.
        Assert.All(kinds, kind => Assert.Equal("", Player.GetRegenerationText(kind)));
        Assert.Equal(["62/62", "6/6", "3/3"], kinds.Select(kind => Markup.Parse(Player.GetVigorText(kind)).Text));

        _game.Online.Server.Edit(game =>
        {
            foreach (Regeneration kind in kinds) game.Pay(kind.Currency, 1);
        });
        // The reply to a purchase only contains the new amounts, so the client has to ask when the next point is due.
        var newAmounts = new CurrencyManager();
        foreach (Regeneration kind in kinds)
        {
            // The client hasn't been told about the payment above, so it still has the old amount.
            // One less is what the server has now.
            int amount = Player.GetCurrencyNumById(kind.Currency) - 1;
            newAmounts.currency.Add(new Currency { type = kind.Currency, num = amount });
        }
        Player.UpdateCurrencyManager4Server(newAmounts);
        _game.Online.WaitUntil(() => kinds.All(kind => Player.GetRegenerationText(kind) != ""));
    }

    [Fact]
    public void Vigor_starts_to_regenerate_when_a_new_VIP_level_raises_its_cap()
    {
        // The points stay the same while the cap rises, so a full amount becomes an incomplete one
        // and starts to regenerate.
        const int medal = 1402, medals = 10;
        int oldCap = Player.GetCap(Regeneration.Vigor);
        Assert.Equal(oldCap, User.PVEStrength);
        Assert.Equal(0, Player.GetSecondsToNextPoint(Regeneration.Vigor));

        _game.Online.Server.Edit(game => game.GiveItem(medal, medals));
        Player.vipModel.UseExpItem(medal, medals);
        _game.Online.WaitUntil(() => Player.GetSecondsToNextPoint(Regeneration.Vigor) > 0);
        Assert.True(Player.GetCap(Regeneration.Vigor) > oldCap);
    }

    [Fact]
    public void Reaching_an_arena_league_unlocks_its_portrait_frame()
    {
        HeadItemData[] frames = [.. Player.InfoSettingData.HeadBoxDic.Values.SelectMany(group => group)];
        // The first frame that depends on the arena belongs to the lowest league that has one.
        HeadItemData arenaFrame = frames.First(frame => HeadItemData.GetUnlockCondition(frame.Cfg).By == HeadUnlock.ArenaGrade);
        Assert.False(arenaFrame.UnLock);

        // Index 1 is the second league, since the list starts at 0. The check below makes sure
        // that no frame above level 2 is unlocked along with it.
        int neededCups = ConfigDataMgr.Instance.GetArenaLevelConfigList()[1].Integral;
        _game.Online.Server.Edit(game => game.Save.Arena.BestCups = neededCups);
        // Any ordinary request will do here. The point is that the frame is unlocked without
        // asking for the arena's data.
        Player.GetVigorPoint();
        _game.Online.WaitUntil(() => arenaFrame.UnLock);
        Assert.DoesNotContain(frames, frame => frame.UnLock && HeadItemData.GetUnlockCondition(frame.Cfg).Level > 2);

        Player.InfoSettingData.ChangeHeadBox(arenaFrame.ConfigId);
        _game.Online.WaitUntil(() => User.AvatarFrame == arenaFrame.ConfigId);
    }

    [Fact]
    public void Attack_in_the_arena_is_announced_by_a_message_and_a_badge()
    {
        // The notice carries the name of a text and not the text itself, so the texts have to be
        // loaded before it's raised.
        LocalizationManager.Instance.Init();
        MessagePublisher.Instance.RaiseEvent(new SystemNoticeReply
        {
            result = RESULT.RESULT_SUCCESS,
            noticeTextId = "ArenaDefenceLost",
            noticeInfo = "Hakon",
        });
        Assert.Contains("Hakon", MainScreenGame.Tip);
        Assert.True(Player.arenaData.isRed);
        Assert.True(Player.arenaData.hasNewLog);
    }

    [Fact]
    public void Cups_are_updated_without_opening_the_arena()
    {
        _game.Online.Server.Edit(game => LocalServer.ArenaRules.SetArenaCups(game, 321));
        Player.GetVigorPoint();
        _game.Online.WaitUntil(() => User.Cup == 321);
        // The cups are kept in two places, the user's data and the arena's model, and both have to
        // be updated.
        _game.Online.WaitUntil(() => Player.arenaData.Score == 321);
    }

    [Fact]
    public void Only_the_first_name_change_is_free()
    {
        int diamonds = User.Diamond;
        // The count goes from 0 to 1 without a charge. The second change costs 50 diamonds.
        ChangeName("Sigurd");
        Assert.Equal(1, User.NicknameUpdateNum);
        Assert.Equal(diamonds, User.Diamond);

        ChangeName("Hakon");
        Assert.Equal(2, User.NicknameUpdateNum);
        Assert.Equal(diamonds - 50, User.Diamond);
    }

    [Fact]
    public void Single_character_is_only_accepted_as_a_name_if_it_is_Chinese()
    {
        ChangeName("狼");

        // Calls the model directly, because the helper below would wait for a name that is never
        // accepted. Once the replies are in, the old name and a count of 1 show that the request
        // had no effect.
        Player.InfoSettingData.ChangeName("X");
        _game.Online.WaitForReplies();
        Assert.Equal("狼", User.Nickname);
        Assert.Equal(1, User.NicknameUpdateNum);
    }

    [Fact]
    public void Portraits_of_owned_heroes_are_unlocked()
    {
        IEnumerable<HeadItemData> unlocked = Player.InfoSettingData.HeadDic[2].Where(portrait => portrait.UnLock);
        // Both lists are sorted, so it's the same set of heroes that counts and not their order.
        Assert.Equal(
            PlayerGame.Roster.GetHeroData().Values.Select(hero => hero.m_RoleID).Order(),
            unlocked.Select(portrait => portrait.ConfigId).Order());
    }

    [Fact]
    public void New_portrait_shows_a_badge_until_the_player_has_seen_it()
    {
        InfoSettingData settings = Player.InfoSettingData;
        Assert.False(settings.CheckPlayerInfoRedPoint());

        // A hero who isn't owned yet is needed, as the portraits of the others are already
        // unlocked.
        int heroId = PlayerGame.Roster.GetNotOwnedHeroData().Keys.First();
        settings.UnLockHead([new Hero { mHeroId = heroId }]);
        Assert.True(settings.CheckPlayerInfoRedPoint());

        settings.SetHeadNotNew();
        Assert.False(settings.CheckPlayerInfoRedPoint());
    }

    /// <summary>
    /// Returns once the client has the new name, so callers can check the count and the diamonds
    /// right away. It's meant for names that are accepted.
    /// </summary>
    private void ChangeName(string name)
    {
        Player.InfoSettingData.ChangeName(name);
        _game.Online.WaitUntil(() => User.Nickname == name);
    }
}
