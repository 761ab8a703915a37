using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>From nothing to the main screen, and again.</summary>
[Collection("Game")]
public sealed class StartTests
{
    [Fact]
    public void The_same_player_goes_on_after_closing()
    {
        string folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
        using (BootedGame first = new BootedGame(folder).WaitUntilPlayable())
        {
            first.Server.Edit(game => game.Save.User.nickname = "Astrid");
            App.Current.Store.SetInt(PlayerPrefsKey.UseSystemLanguage, 0);
            App.Current.Store.SetString(PlayerPrefsKey.Language, "de-DE");
            PlayerContext.Instance.InfoSettingData.MusicSwitch = false;
        }
        using (BootedGame second = new BootedGame(folder).WaitUntilPlayable())
        {
            Assert.Equal("Astrid", PlayerContext.UserBase.Nickname);
            // Others speak the language that the player has chosen.
            second.Server.Edit(game => Assert.Equal("de-DE", game.Language));
            Assert.Equal(0, SoundManager.Instance.m_BgSoundVolume);
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Ten_restarts_give_the_same_game_and_nothing_grows()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        game.App.Step(3);
        string[] screens = Nodes(game);
        var ended = new List<WeakReference>();
        var memory = new List<long>();
        for (int i = 0; i < 10; i++)
        {
            ended.Add(new WeakReference(PlayerContext.Instance));
            GameUtil.RestartGame(false, "test");
            game.WaitUntil(() => GameLogicMgr.Instance == null);
            game.WaitUntil(() => GameLogicMgr.Instance != null && BootedGame.IsPlayable);
            // The game's name fades over everything.
            game.App.Step(3);
            Assert.Equal(screens, Nodes(game));
            memory.Add(GC.GetTotalMemory(forceFullCollection: true));
        }
        Assert.All(ended.SkipLast(1), player => Assert.False(player.IsAlive));
        // What is made once, whenever that is, doesn't count: a leak shows after most restarts.
        long grown = memory.Skip(1).Zip(memory, (after, before) => after - before).Order().ElementAt((memory.Count - 1) / 2);
        Assert.True(grown < 16_000, $"Most restarts leave {grown} bytes behind");
    }

    private static string[] Nodes(BootedGame game) =>
        [.. game.App.App.Root.Children.Select(node => $"{node.GetType().Name} {node.Name}").Order()];
}
