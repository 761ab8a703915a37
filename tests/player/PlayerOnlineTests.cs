using Client;
using Common;
using Server;

namespace VelkGame.Tests;

/// <summary>The player's state against the local server.</summary>
[Collection("Game")]
public sealed class PlayerOnlineTests : IDisposable
{
    private readonly PlayerGame _game = new();

    private static PlayerContext Player => PlayerContext.Instance;
    private static UserBase User => PlayerContext.UserBase;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Only_the_first_login_of_a_run_fills_the_player()
    {
        int level = User.Level;
        MessagePublisher.Instance.RaiseEvent(
            new LoginReply { result = RESULT.RESULT_SUCCESS, user = new Server.User { level = level + 5 } });
        Assert.Equal(level, User.Level);
    }

    [Fact]
    public void Vigor_comes_back_with_time_up_to_its_top()
    {
        int top = Player.GetCap(Regeneration.Vigor);
        int cooldown = Regeneration.Vigor.GetSecondsPerPoint(ConfigDataMgr.Instance, null);
        const CURRENCY_TYPE vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;
        _game.Online.Server.Edit(game => game.Pay(vigor, game.Amount(vigor) - top + 3));

        Comes(top - 3);
        Assert.InRange(Player.GetSecondsToNextPoint(Regeneration.Vigor), cooldown - 5, cooldown);
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(2 * cooldown));
        Comes(top - 1);
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(5 * cooldown));
        Comes(top);
        Assert.Equal(0, Player.GetSecondsToNextPoint(Regeneration.Vigor));

        void Comes(int amount)
        {
            Player.GetVigorPoint();
            _game.Online.WaitUntil(() => User.PVEStrength == amount);
            _game.Online.Send<GetVigorPointReply>(new ClientMessage { getVigorPoint = new() });
        }
    }

    [Fact]
    public void What_was_full_comes_back_from_its_first_use_on()
    {
        Regeneration[] kinds = [.. Regeneration.All.Where(kind => kind.RestoreType > 0)];
        Assert.All(kinds, kind => Assert.Equal("", Player.GetNextPointText(kind)));
        Assert.Equal(["62/62", "6/6", "3/3"], kinds.Select(kind => Markup.Parse(Player.GetVigorText(kind)).Text));
        _game.Online.Server.Edit(game =>
        {
            foreach (Regeneration kind in kinds) game.Pay(kind.Currency, 1);
        });
        // Who spends them hears how many are left, and not when the next one comes.
        var left = new CurrencyManager();
        left.currency.AddRange(kinds.Select(
            kind => new Currency { type = kind.Currency, num = Player.GetCurrencyNumById(kind.Currency) - 1 }));
        Player.UpdateCurrencyManager4Server(left);
        _game.Online.WaitUntil(() => kinds.All(kind => Player.GetNextPointText(kind) != ""));
    }

    [Fact]
    public void Full_vigor_grows_on_after_a_new_VIP_level()
    {
        const int medal = 1402, medals = 10;
        int top = Player.GetCap(Regeneration.Vigor);
        Assert.Equal((top, 0), (User.PVEStrength, Player.GetSecondsToNextPoint(Regeneration.Vigor)));

        _game.Online.Server.Edit(game => game.GiveItem(medal, medals));
        Player.vipModel.UseExpItem(medal, medals);
        _game.Online.WaitUntil(() => Player.GetSecondsToNextPoint(Regeneration.Vigor) > 0);
        Assert.True(Player.GetCap(Regeneration.Vigor) > top);
    }

    [Fact]
    public void Frames_open_with_what_the_player_reaches()
    {
        HeadItemData[] frames = [.. Player.InfoSettingData.HeadBoxDic.Values.SelectMany(group => group)];
        HeadItemData earned = frames.First(frame => HeadItemData.GetUnlockCondition(frame.Cfg).By == HeadUnlock.ArenaGrade);
        Assert.False(earned.UnLock);

        _game.Online.Server.Edit(game => game.Save.Arena.BestCups = ConfigDataMgr.Instance.GetArenaLevelConfigList()[1].Integral);
        Player.GetVigorPoint();
        _game.Online.WaitUntil(() => earned.UnLock);
        Assert.DoesNotContain(frames, frame => frame.UnLock && HeadItemData.GetUnlockCondition(frame.Cfg).Level > 2);
        Player.InfoSettingData.ChangeHeadBox(earned.ConfigId);
        _game.Online.WaitUntil(() => User.AvatarFrame == earned.ConfigId);
    }

    [Fact]
    public void A_notice_of_an_attack_is_news_for_the_arena()
    {
        LocalizationManager.Instance.Init();
        MessagePublisher.Instance.RaiseEvent(new SystemNoticeReply
        {
            result = RESULT.RESULT_SUCCESS, noticeTextId = "ArenaDefenceLost", noticeInfo = "Hakon",
        });
        Assert.Contains("Hakon", MainScreenGame.Tip);
        Assert.True(Player.arenaData is { isRed: true, hasNewLog: true });

        // What it has cost is known before he goes there.
        _game.Online.Server.Edit(game => LocalServer.ArenaRules.SetCups(game, 321));
        Player.GetVigorPoint();
        _game.Online.WaitUntil(() => (User.Cup, Player.arenaData.Score) == (321, 321));
    }

    [Fact]
    public void The_first_name_is_free_and_a_refused_one_changes_nothing()
    {
        int diamonds = User.Diamond;
        Rename("Sigurd");
        Assert.Equal(("Sigurd", 1, diamonds), (User.Nickname, User.NicknameUpdateNum, User.Diamond));
        Rename("Hakon");
        Assert.Equal(("Hakon", diamonds - 50), (User.Nickname, User.Diamond));

        Rename("狼"); // A wide letter takes the room of two.

        Player.InfoSettingData.ChangeName("X");
        _game.Online.Send<GetVigorPointReply>(new ClientMessage { getVigorPoint = new() });
        Assert.Equal(("狼", 3), (User.Nickname, User.NicknameUpdateNum));

        void Rename(string name)
        {
            Player.InfoSettingData.ChangeName(name);
            _game.Online.WaitUntil(() => User.Nickname == name);
        }
    }

    [Fact]
    public void Heroes_bring_their_heads()
    {
        Assert.Equal(
            PlayerGame.Roster.GetHeroData().Values.Select(hero => hero.m_RoleID).Order(),
            Player.InfoSettingData.HeadDic[2].Where(head => head.UnLock).Select(head => head.ConfigId).Order());

        int heroId = PlayerGame.Roster.GetNotOwnedHeroData().Keys.First();
        Assert.False(Player.InfoSettingData.CheckPlayerInfoRedPoint());
        Player.InfoSettingData.UnLockHead([new Hero { mHeroId = heroId }]);
        Assert.True(Player.InfoSettingData.CheckPlayerInfoRedPoint());
        Player.InfoSettingData.SetHeadNotNew();
        Assert.False(Player.InfoSettingData.CheckPlayerInfoRedPoint());
    }
}
