/*
 * Tests that settings survive restarts, crashes and damaged files, and that assets are found by
 * loosely written paths. Each test gets its own temporary folder. A restart is simulated by
 * disposing one headless app and creating another on the same folder, or by creating a second
 * store on the same file, which reads what is on the disk.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class StoreTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-test-").FullName;

    private string SettingsFile => Path.Combine(_folder, "settings.json");

    /// <summary>
    /// Apps and stores in the tests are done with the folder by now, because xUnit calls this after
    /// the test method has returned.
    /// </summary>
    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Settings_are_kept_after_a_restart()
    {
        // The app must be disposed before the next one is created. Nothing here calls Save or
        // advances a frame, so the settings have to be written by the time disposal is over.
        using (var app = new HeadlessApp(_folder))
        {
            KeyValueStore store = app.App.Store;
            store.SetInt("level", 12);
            store.SetFloat("volume", 0.15f);
            store.SetString("name", "Åse \"the\" Red");
        }

        using var restartedApp = new HeadlessApp(_folder);
        KeyValueStore restartedStore = restartedApp.App.Store;
        Assert.Equal(12, restartedStore.GetInt("level"));
        Assert.Equal(0.15f, restartedStore.GetFloat("volume"));
        Assert.Equal("Åse \"the\" Red", restartedStore.GetString("name"));
    }

    [Fact]
    public void Device_id_is_kept_after_a_restart()
    {
        string deviceId;
        using (var app = new HeadlessApp(_folder)) deviceId = app.App.Host.DeviceId;
        using var restartedApp = new HeadlessApp(_folder);
        Assert.Equal(deviceId, restartedApp.App.Host.DeviceId);
    }

    [Fact]
    public void Deleted_settings_are_gone_after_a_restart()
    {
        var store = new KeyValueStore(SettingsFile);
        store.SetInt("new", 1);
        store.SetInt("saved", 1);
        // This key was never on the disk, while "saved" is deleted after the first Save has
        // written it. Both cases must leave no trace in the file.
        store.Delete("new");
        store.Save();
        Assert.False(new KeyValueStore(SettingsFile).HasKey("new"));

        store.Delete("saved");
        store.Save();
        Assert.False(new KeyValueStore(SettingsFile).HasKey("saved"));
    }

    [Fact]
    public void Default_is_returned_for_missing_or_invalid_settings()
    {
        var store = new KeyValueStore(SettingsFile);
        store.SetString("name", "Åse");
        // The key exists but its text isn't a number, so the default is returned instead of an
        // exception.
        Assert.Equal(7, store.GetInt("name", 7));
        Assert.Equal("x", store.GetString("missing", "x"));
    }

    [Fact]
    public void Settings_file_can_contain_numbers_without_quotes()
    {
        File.WriteAllText(SettingsFile, """{ "FightConsole": 1, "volume": 0.5, "name": "Åse" }""");
        var store = new KeyValueStore(SettingsFile);
        Assert.Equal(1, store.GetInt("FightConsole"));
        Assert.Equal(0.5f, store.GetFloat("volume"));
        Assert.Equal("Åse", store.GetString("name"));
    }

    [Fact]
    public void Changed_settings_are_saved_after_a_second()
    {
        using var app = new HeadlessApp(_folder);
        app.App.Store.SetInt("level", 12);
        app.Step();
        Assert.False(File.Exists(SettingsFile));

        app.Step(1);
        // The file can appear after Step has returned, so this waits in real time. The value is
        // read right afterward, which means that the file must be complete as soon as it exists
        // under its final name.
        bool isSaved = SpinWait.SpinUntil(() => File.Exists(SettingsFile), TimeSpan.FromSeconds(30));
        Assert.True(isSaved);
        Assert.Equal(12, new KeyValueStore(SettingsFile).GetInt("level"));
    }

    [Fact]
    public void Settings_file_is_not_overwritten_if_it_could_not_be_read()
    {
        File.WriteAllText(SettingsFile, """{ "level": 3 }""");
        KeyValueStore store;
        // The exclusive lock makes the store's read fail. It is released right after the
        // constructor, so Save would be able to overwrite the file if the store didn't refrain
        // from it.
        using (File.Open(SettingsFile, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
            store = new KeyValueStore(SettingsFile);
        store.SetInt("level", 4);
        store.Save();
        Assert.Equal(3, new KeyValueStore(SettingsFile).GetInt("level"));
    }

    [Fact]
    public void Crash_while_saving_does_not_affect_the_old_settings()
    {
        File.WriteAllText(SettingsFile, """{ "level": 3 }""");
        // This imitates a save that was interrupted halfway. The unfinished file must be ignored
        // in favor of the complete one.
        File.WriteAllText(SettingsFile + ".new", "{\"lev");
        Assert.Equal(3, new KeyValueStore(SettingsFile).GetInt("level"));
    }

    [Fact]
    public void Damaged_settings_file_is_kept_as_a_copy()
    {
        File.WriteAllText(SettingsFile, "{\"lev");
        var store = new KeyValueStore(SettingsFile);
        store.SetInt("level", 4);
        store.Save();
        Assert.Equal(4, new KeyValueStore(SettingsFile).GetInt("level"));

        // The new settings take over the original file name, so the unreadable text must be in
        // exactly one separate copy.
        string copy = Assert.Single(Directory.GetFiles(_folder, "*.damaged-*"));
        Assert.Equal("{\"lev", File.ReadAllText(copy));
    }

    [Fact]
    public void Asset_paths_are_not_case_sensitive()
    {
        using var app = new HeadlessApp(_folder);
        // The path differs from the file in case, uses a backslash and has no extension.
        Assert.Equal("sounds.json", Path.GetFileName(app.App.Assets.FindFile("Sound\\SOUNDS")));
        Assert.Null(app.App.Assets.FindFile("no/such/thing"));
    }
}
