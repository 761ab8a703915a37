/*
 * Tests the shell functions in machine.sh and the play script inside a small artificial system.
 * The constructor fills a temporary folder with short command scripts, and Run starts bash with
 * that folder as both PATH and HOME, so commands and installed files come from there. Run returns
 * the exit code and the output, which the tests compare with exact values. To simulate an
 * interruption, Run puts a command's name into INTERRUPTED, and the script that AddCommand wrote
 * for it then fails.
 */
using System.Diagnostics;

namespace VelkGame.Tests;

/// <summary>
/// Runs <c>tools/machine.sh</c> as a player who can't install packages, with only a few commands and without .NET.
/// </summary>
public sealed class InstallTests : IDisposable
{
    /// <summary>Prints a script that installs an SDK in the same folders as Microsoft's.</summary>
    private const string Curl = """
        cat <<'END'
        mkdir -p "$4/sdk/10.0.200"
        echo 'cat "${0%/*}/sdk/10.0.200/dotnet.dll"' >"$4/dotnet"
        chmod +x "$4/dotnet"
        touch "$4/sdk/10.0.200/dotnet.dll"
        END
        """;

    /// <summary>
    /// xUnit creates a new instance for each test case, so no case sees files that another one
    /// installed.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("velkgame-").FullName;

    public InstallTests()
    {
        // PATH contains nothing but the temporary folder, so a command that machine.sh needs has
        // to be added here, or bash won't find it.
        string[] realCommands = ["bash", "cat", "chmod", "cp", "dirname", "grep", "mkdir", "mv", "realpath", "rm", "touch"];
        foreach (string name in realCommands) AddCommand(name, $"exec /bin/{name} \"$@\"");
        // A user ID other than 0 means that the player isn't root. The package commands below fail
        // whatever their arguments are.
        AddCommand("id", "echo 1000");
        AddCommand("apt-get", "exit 1");
        AddCommand("apt-cache", "exit 1");
        AddCommand("dpkg-query", "exit 1");
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Missing_packages_are_listed_if_the_player_cannot_install_them()
    {
        if (!OperatingSystem.IsLinux()) return;

        // The blank last line gives the expected text its final line break, because a raw string
        // drops the one before the closing quotes.
        string message = """
            Some packages couldn't be installed. Ask an administrator to run this command:
            apt-get install libgl1 fonts-nanum

            """;
        Assert.Equal((0, message), Run("need libgl1 fonts-nanum"));
    }

    [Theory]
    [InlineData("curl")]
    [InlineData("touch")]
    [InlineData("cp")]
    public void Interrupted_installation_of_dotnet_is_repeated(string interruptedCommand)
    {
        if (!OperatingSystem.IsLinux()) return;
        AddCommand("curl", Curl);
        string sdks = Path.Combine(_folder, ".dotnet/sdk");
        // An older SDK is already there. It must neither count as the needed one nor get lost when
        // an installation fails.
        Directory.CreateDirectory(Path.Combine(sdks, "8.0.100"));

        // Whichever command fails, the script has to exit with 1 and leave no half-installed
        // 10.0.200 folder, which a later run could mistake for a complete SDK.
        Assert.Equal(1, Run("need_dotnet", interruptedCommand).ExitCode);
        Assert.Equal(["8.0.100"], Directory.GetDirectories(sdks).Select(Path.GetFileName));

        Assert.Equal(0, Run("need_dotnet").ExitCode);
        // Sorted as text, "10.0.200" comes before "8.0.100". Sorting is needed because
        // GetDirectories guarantees no order.
        Assert.Equal(["10.0.200", "8.0.100"], Directory.GetDirectories(sdks).Select(Path.GetFileName).Order());

        // From now on, the game starts without a download.
        Assert.Equal((0, $"{_folder}/.dotnet\n"), Run("need_dotnet; dotnet; echo $DOTNET_ROOT", interruptedCommand: "curl"));
    }

    [Fact]
    public void Game_starts_through_a_symbolic_link()
    {
        if (!OperatingSystem.IsLinux()) return;

        string game = Path.Combine(_folder, "game"), link = Path.Combine(_folder, "desktop-link");
        Directory.CreateDirectory(Path.Combine(game, "tools"));
        File.Copy(Path.Combine(AppContext.BaseDirectory, "play"), Path.Combine(game, "play"));
        File.WriteAllText(Path.Combine(game, "tools/machine.sh"), "echo Building the game; exit");
        // The link's target is relative to the link's own folder. The play script has to follow it
        // to find tools next to the real file rather than next to the link.
        File.CreateSymbolicLink(link, "game/play");

        Assert.Equal((0, "Building the game\n"), Run(link));
    }

    private void AddCommand(string name, string script)
    {
        string file = Path.Combine(_folder, name);
        // The first line makes the command exit with 1 if its name is in INTERRUPTED. Otherwise,
        // the given script runs.
        File.WriteAllText(file, $"[ \"$INTERRUPTED\" != {name} ] || exit 1\n{script}\n");
        if (OperatingSystem.IsLinux()) File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserExecute);
    }

    private (int ExitCode, string Output) Run(string command, string interruptedCommand = "")
    {
        string functions = Path.Combine(AppContext.BaseDirectory, "machine.sh");
        // With -e, bash stops at the first failing command, and with -u, at an unset variable.
        // Redirecting stderr first puts errors and normal output into one stream in their real
        // order.
        var start = new ProcessStartInfo("/bin/bash", ["-euc", $"exec 2>&1; . '{functions}'; {command}"])
        {
            RedirectStandardOutput = true,
        };
        // Without this, variables of the developer's machine, such as DOTNET_ROOT, would reach the
        // script and change the result.
        start.Environment.Clear();
        start.Environment["PATH"] = start.Environment["HOME"] = _folder;
        start.Environment["INTERRUPTED"] = interruptedCommand;
        using Process shell = Process.Start(start)!;
        // Read before waiting: if the output filled the pipe while nobody read it, the shell would
        // block and never exit.
        string output = shell.StandardOutput.ReadToEnd();
        shell.WaitForExit();
        return (shell.ExitCode, output);
    }
}
