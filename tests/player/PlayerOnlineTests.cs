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

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Only_the_first_login_of_a_run_fills_the_player()
    {
        int level = PlayerContext.UserBase.Level;
        MessagePublisher.Instance.RaiseEvent(new LoginReply { result = RESULT.RESULT_SUCCESS, user = new User { level = level + 5 } });
        Assert.Equal(level, PlayerContext.UserBase.Level);
    }

    [Fact]
    public void Vigor_comes_back_with_time_up_to_its_top()
    {
        int top = Player.GetTop(Regrowth.Vigor), cooldown = Regrowth.Vigor.Seconds(ConfigDataMgr.Instance, null);
        _game.Online.Server.Edit(game => game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR) - top + 3));

        Comes(top - 3);
        Assert.InRange(Player.GetRestoreSeconds(Regrowth.Vigor), cooldown - 5, cooldown);
        _game.Online.Server.Clock.Advance(TimeSpan.FromSeconds(2 * cooldown));
        Comes(top - 1);
        _game.Online.Server.Clock.Advance(TimeSpan.FromDays(1));
        Comes(top);
        Assert.Equal(0, Player.GetRestoreSeconds(Regrowth.Vigor));

        void Comes(int vigor)
        {
            Player.GetVigorPoint();
            _game.Online.Until(() => PlayerContext.UserBase.PVEStrength == vigor);
            _game.Online.Ask<GetVigorPointReply>(new ClientMessage { getVigorPoint = new() });
        }
    }

    [Fact]
    public void The_first_name_is_free_and_a_refused_one_changes_nothing()
    {
        int diamonds = PlayerContext.UserBase.Diamond;
        Rename("Sigurd");
        Assert.Equal(("Sigurd", 1, diamonds), (PlayerContext.UserBase.Nickname, PlayerContext.UserBase.NicknameUpdateNum, PlayerContext.UserBase.Diamond));
        Rename("Hakon");
        Assert.Equal(("Hakon", diamonds - 50), (PlayerContext.UserBase.Nickname, PlayerContext.UserBase.Diamond));

        Player.InfoSettingData.ChangeName("X");
        _game.Online.Ask<GetVigorPointReply>(new ClientMessage { getVigorPoint = new() });
        Assert.Equal(("Hakon", 2), (PlayerContext.UserBase.Nickname, PlayerContext.UserBase.NicknameUpdateNum));

        void Rename(string name)
        {
            Player.InfoSettingData.ChangeName(name);
            _game.Online.Until(() => PlayerContext.UserBase.Nickname == name);
        }
    }

    [Fact]
    public void New_heroes_bring_their_heads()
    {
        int heroId = PlayerGame.Owned.GetNotOwnedHeroData().Keys.First();
        Assert.False(Player.InfoSettingData.CheckPlayerInfoRedPoint());
        Player.InfoSettingData.UnLockHead([new Hero { mHeroId = heroId }]);
        Assert.True(Player.InfoSettingData.CheckPlayerInfoRedPoint());
        Player.InfoSettingData.SetHeadNotNew();
        Assert.False(Player.InfoSettingData.CheckPlayerInfoRedPoint());
    }
}
