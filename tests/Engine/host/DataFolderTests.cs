/*
 * Checks which folder AppHost.FindDataFolder chooses: one below XDG_DATA_HOME, or a temporary one
 * with the same name if that can't be used. The constructor points the variable to a new folder,
 * and Dispose restores it and deletes what was created. The variable belongs to the whole process,
 * so code that depends on it must not run at the same time. On systems other than Linux, the tests
 * return without checking anything.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class DataFolderTests : IDisposable
{
    private const string HomeVariable = "XDG_DATA_HOME";

    private readonly string? _originalHome = Environment.GetEnvironmentVariable(HomeVariable);
    private readonly string _home = Directory.CreateTempSubdirectory("velkgame-").FullName;
    private readonly string _program, _realFolder, _copy;

    public DataFolderTests()
    {
        // The random name of the home folder makes the program name unique, so the copy can't
        // collide with other folders in the shared temporary folder.
        _program = Path.GetFileName(_home) + "-copy";
        _realFolder = Path.Combine(_home, _program);
        _copy = Path.Combine(Path.GetTempPath(), _program);
        Environment.SetEnvironmentVariable(HomeVariable, _home);
    }

    public void Dispose()
    {
        // If the variable wasn't set before, the value is null, which removes it again.
        Environment.SetEnvironmentVariable(HomeVariable, _originalHome);
        Directory.Delete(_home, recursive: true);
        if (Directory.Exists(_copy)) Directory.Delete(_copy, recursive: true);
    }

    [Fact]
    public void Data_is_saved_in_the_home_folder()
    {
        if (!OperatingSystem.IsLinux()) return;

        string folder = AppHost.FindDataFolder(_program, out bool isPersistent);

        Assert.Equal(_realFolder, folder);
        Assert.True(isPersistent);
    }

    [Fact]
    public void Temporary_folder_is_used_if_the_data_folder_cannot_be_created()
    {
        if (!OperatingSystem.IsLinux()) return;
        // The proc file system doesn't allow new folders, not even for root.
        Environment.SetEnvironmentVariable(HomeVariable, "/proc/data");

        string folder = AppHost.FindDataFolder(_program, out bool isPersistent);

        Assert.Equal(_copy, folder);
        Assert.False(isPersistent);
    }

    [Fact]
    public void Saved_games_are_copied_to_a_temporary_folder_if_the_data_folder_is_not_writable()
    {
        if (!OperatingSystem.IsLinux()) return;
        // The test file can't be created, because there's a folder with its name.
        Directory.CreateDirectory(Path.Combine(_realFolder, "trial"));
        File.WriteAllText(Path.Combine(_realFolder, "player.json"), "saved");

        string folder = AppHost.FindDataFolder(_program, out bool isPersistent);
        Assert.Equal((_copy, false), (folder, isPersistent));
        string copiedFile = Path.Combine(_copy, "player.json");
        Assert.Equal("saved", File.ReadAllText(copiedFile));

        // The next start of the game must not overwrite newer files in the copy.
        File.WriteAllText(copiedFile, "later");
        // The original still contains "saved", so copying it again would replace "later".
        AppHost.FindDataFolder(_program, out _);
        Assert.Equal("later", File.ReadAllText(copiedFile));
    }
}
