using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Starting and restarting the game.</summary>
[Collection("Game")]
public sealed class StartTests
{
    [Fact]
    public void Progress_and_settings_are_kept_when_the_game_is_closed()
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
            // The server also has to know the language, because it sends localized texts.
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
        var endedRuns = new List<WeakReference>();
        var memory = new List<long>();
        for (int i = 0; i < 10; i++)
        {
            endedRuns.Add(new WeakReference(PlayerContext.Instance));
            Restart(game);
            Assert.Equal(screens, GetScreens(game));
            memory.Add(GetUsedMemory());
        }
        Assert.All(endedRuns.SkipLast(1), run => Assert.False(run.IsAlive));

        // Check the median, because caches still grow during the first restarts and sometimes later. A leak would increase the
        // memory in most restarts.
        IEnumerable<long> growth = memory.Zip(memory.Skip(1), (before, after) => after - before);
        long[] laterGrowth = [.. growth.Skip(2).Order()];
        long medianGrowth = laterGrowth[laterGrowth.Length / 2];
        Assert.True(medianGrowth < 16_000, $"Most restarts leave {medianGrowth} bytes behind");
    }

    private static void Restart(BootedGame game)
    {
        GameUtil.RestartGame(needKillApp: false, "test");
        game.WaitUntil(() => GameLogicMgr.Instance == null);
        game.WaitUntil(() => GameLogicMgr.Instance != null && BootedGame.IsPlayable);
        // Wait until the splash screen has disappeared.
        game.App.Step(3);
    }

    private static string[] GetScreens(BootedGame game) =>
        [.. game.App.App.Root.Children.Select(node => $"{node.GetType().Name} {node.Name}").Order()];

    /// <summary>Returns the size of all objects that are still in use, in bytes.</summary>
    private static long GetUsedMemory()
    {
        // This call is only here to wait for finalizers. Its result isn't precise enough, because it includes memory that's
        // reserved for each thread.
        GC.GetTotalMemory(forceFullCollection: true);
        GC.Collect();
        GCMemoryInfo info = GC.GetGCMemoryInfo(GCKind.FullBlocking);
        return info.HeapSizeBytes - info.FragmentedBytes;
    }
}
