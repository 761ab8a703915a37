using System.Diagnostics;

namespace VelkGame.Tests;

/// <summary>Runs <c>tools/machine.sh</c> as a player who can't install packages, with only a few commands.</summary>
public sealed class InstallTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;

    public InstallTests()
    {
        AddCommand("grep", "exec /bin/grep \"$@\"");
        AddCommand("id", "echo 1000");
        AddCommand("apt-get", "exit 1");
        AddCommand("dpkg-query", "exit 1");
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Missing_packages_are_listed_if_the_player_cannot_install_them()
    {
        if (!OperatingSystem.IsLinux()) return;

        string message = """
            Some packages couldn't be installed. Ask an administrator to run this command:
            apt-get install libgl1 fonts-nanum

            """;
        Assert.Equal((0, message), Run("need libgl1 fonts-nanum"));
    }

    private void AddCommand(string name, string script)
    {
        string file = Path.Combine(_folder, name);
        File.WriteAllText(file, script);
        if (OperatingSystem.IsLinux()) File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserExecute);
    }

    private (int ExitCode, string Output) Run(string command)
    {
        string functions = Path.Combine(AppContext.BaseDirectory, "machine.sh");
        var start = new ProcessStartInfo("/bin/bash", ["-euc", $"exec 2>&1; . '{functions}'; {command}"])
        {
            RedirectStandardOutput = true,
        };
        start.Environment.Clear();
        start.Environment["PATH"] = _folder;
        using Process shell = Process.Start(start)!;
        string output = shell.StandardOutput.ReadToEnd();
        shell.WaitForExit();
        return (shell.ExitCode, output);
    }
}
