namespace VelkGame.Tests;

[Collection("Game")]
public sealed class DataFolderTests
{
    [Fact]
    public void Data_folder_that_can_not_be_written_is_replaced_by_a_copy()
    {
        const string variable = "XDG_DATA_HOME";
        if (!OperatingSystem.IsLinux()) return;
        string? home = Environment.GetEnvironmentVariable(variable);
        string folder = Directory.CreateTempSubdirectory("velkgame-").FullName, program = Path.GetFileName(folder) + "-copy";
        try
        {
            Environment.SetEnvironmentVariable(variable, folder);
            string own = Path.Combine(folder, program), copy = Path.Combine(Path.GetTempPath(), program);
            Assert.Equal((own, true), (AppHost.FindDataFolder(program, out bool lasts), lasts));

            // No folder can be created here.
            Environment.SetEnvironmentVariable(variable, "/proc/data");
            Assert.Equal((copy, false), (AppHost.FindDataFolder(program, out lasts), lasts));

            // A folder has the name of the test file. The saved games are copied.
            Environment.SetEnvironmentVariable(variable, folder);
            Directory.CreateDirectory(Path.Combine(own, "trial"));
            File.WriteAllText(Path.Combine(own, "player.json"), "saved");
            Assert.Equal((copy, false), (AppHost.FindDataFolder(program, out lasts), lasts));
            Assert.Equal("saved", File.ReadAllText(Path.Combine(copy, "player.json")));
            // The next start doesn't overwrite newer files in the copy.
            File.WriteAllText(Path.Combine(copy, "player.json"), "later");
            AppHost.FindDataFolder(program, out _);
            Assert.Equal("later", File.ReadAllText(Path.Combine(copy, "player.json")));
        }
        finally
        {
            Environment.SetEnvironmentVariable(variable, home);
            Directory.Delete(folder, recursive: true);
            Directory.Delete(Path.Combine(Path.GetTempPath(), program), recursive: true);
        }
    }
}
