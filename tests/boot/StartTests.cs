using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Starting and restarting the game.</summary>
[Collection("Game")]
public sealed class StartTests
{
    [Fact]
    public void Player_and_settings_are_kept_when_the_game_is_closed()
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
            // The server needs the language for its own texts.
            second.Server.Edit(game => Assert.Equal("de-DE", game.Language));
            Assert.Equal(0, SoundManager.Instance.m_BgSoundVolume);
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Restarting_the_game_does_not_leak_screens_or_memory()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        game.App.Step(3);
        string[] screens = GetScreens(game);
        var ended = new List<WeakReference>();
        var memory = new List<long>();
        for (int i = 0; i < 10; i++)
        {
            ended.Add(new WeakReference(PlayerContext.Instance));
            GameUtil.RestartGame(false, "test");
            game.WaitUntil(() => GameLogicMgr.Instance == null);
            game.WaitUntil(() => GameLogicMgr.Instance != null && BootedGame.IsPlayable);
            // Wait until the splash screen has disappeared.
            game.App.Step(3);
            Assert.Equal(screens, GetScreens(game));
            memory.Add(GC.GetTotalMemory(forceFullCollection: true));
        }
        Assert.All(ended.SkipLast(1), player => Assert.False(player.IsAlive));
        // Ignore one-time allocations, which can happen during any restart. A leak shows in most of them.
        long grown = memory.Skip(1).Zip(memory, (after, before) => after - before).Order().ElementAt((memory.Count - 1) / 2);
        Assert.True(grown < 16_000, $"Most restarts leave {grown} bytes behind");
    }

    private static string[] GetScreens(BootedGame game) =>
        [.. game.App.App.Root.Children.Select(node => $"{node.GetType().Name} {node.Name}").Order()];
}
