namespace VelkGame.Tests;

[Collection("Game")]
public sealed class StoreTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-test-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Settings_are_kept_after_a_restart()
    {
        string device;
        using (var first = new HeadlessApp(_folder))
        {
            device = first.App.Host.DeviceId;
            KeyValueStore store = first.App.Store;
            store.SetInt("level", 12);
            store.SetFloat("volume", 0.15f);
            store.SetString("name", "Åse \"the\" Red");
            store.SetInt("gone", 1);
            store.Delete("gone");
        }
        using var second = new HeadlessApp(_folder);
        KeyValueStore again = second.App.Store;
        Assert.Equal((device, 12), (second.App.Host.DeviceId, again.GetInt("level")));
        Assert.Equal(0.15f, again.GetFloat("volume"));
        Assert.Equal("Åse \"the\" Red", again.GetString("name"));
        Assert.False(again.Has("gone"));
        Assert.Equal(7, again.GetInt("name", 7));
        Assert.Equal("x", again.GetString("none", "x"));
        again.Delete("level");
        again.Save();
        Assert.False(new KeyValueStore(Path.Combine(_folder, "settings.json")).Has("level"));
    }

    [Fact]
    public void Settings_file_can_contain_numbers_without_quotes()
    {
        string file = Path.Combine(_folder, "settings.json");
        File.WriteAllText(file, """{ "FightConsole": 1, "volume": 0.5, "name": "Åse" }""");
        var store = new KeyValueStore(file);
        Assert.Equal((1, 0.5f, "Åse"), (store.GetInt("FightConsole"), store.GetFloat("volume"), store.GetString("name")));
    }

    [Fact]
    public void Changes_are_saved_within_a_second()
    {
        using var app = new HeadlessApp(_folder);
        string file = Path.Combine(_folder, "settings.json");
        app.App.Store.SetInt("level", 12);
        app.Step();
        Assert.False(File.Exists(file));
        app.Step(1);
        Assert.True(SpinWait.SpinUntil(() => File.Exists(file), TimeSpan.FromSeconds(30)));
        Assert.Equal(12, new KeyValueStore(file).GetInt("level"));
    }

    [Fact]
    public void Settings_file_is_not_overwritten_if_it_could_not_be_read()
    {
        string file = Path.Combine(_folder, "settings.json");
        File.WriteAllText(file, """{ "level": 3 }""");
        KeyValueStore store;
        using (File.Open(file, FileMode.Open, FileAccess.ReadWrite, FileShare.None)) store = new KeyValueStore(file);
        store.SetInt("level", 4);
        store.Save();
        Assert.Equal(3, new KeyValueStore(file).GetInt("level"));
    }

    [Fact]
    public void Damaged_settings_file_is_kept_as_a_copy()
    {
        string file = Path.Combine(_folder, "settings.json");
        var store = new KeyValueStore(file);
        store.SetInt("level", 3);
        store.Save();
        File.WriteAllText(file + ".new", "{\"lev");
        Assert.Equal(3, new KeyValueStore(file).GetInt("level"));

        File.WriteAllText(file, "{\"lev");
        store = new KeyValueStore(file);
        store.SetInt("level", 4);
        store.Save();
        Assert.Equal(4, new KeyValueStore(file).GetInt("level"));
        Assert.Equal("{\"lev", File.ReadAllText(Assert.Single(Directory.GetFiles(_folder, "*.damaged-*"))));
    }

    [Fact]
    public void Assets_are_found_in_upper_and_lower_case()
    {
        using var app = new HeadlessApp(_folder);
        Assert.Equal("sounds.json", Path.GetFileName(app.App.Assets.Find("Sound\\SOUNDS")));
        Assert.Null(app.App.Assets.Find("no/such/thing"));
    }
}
