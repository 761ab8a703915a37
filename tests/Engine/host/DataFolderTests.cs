namespace VelkGame.Tests;

/// <summary>Where the game keeps the player.</summary>
[Collection("Game")]
public sealed class DataFolderTests
{
    [Fact]
    public void A_home_that_can_not_be_written_gives_way_to_a_copy()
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

            // Nobody makes folders there.
            Environment.SetEnvironmentVariable(variable, "/proc/data");
            Assert.Equal((copy, false), (AppHost.FindDataFolder(program, out lasts), lasts));

            // Where a folder lies in the way of the first file, the player goes on with what he has.
            Environment.SetEnvironmentVariable(variable, folder);
            Directory.CreateDirectory(Path.Combine(own, "trial"));
            File.WriteAllText(Path.Combine(own, "player.json"), "saved");
            Assert.Equal((copy, false), (AppHost.FindDataFolder(program, out lasts), lasts));
            Assert.Equal("saved", File.ReadAllText(Path.Combine(copy, "player.json")));
            // What he does there isn't undone by the next start.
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
