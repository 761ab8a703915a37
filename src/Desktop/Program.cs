using System.Diagnostics;
using System.Runtime.InteropServices;
using System.Text;
using VelkGame;
using VelkGame.Desktop;
using VelkGame.Engine;
using VelkGame.LocalServer;

// The log can contain names and messages of players, in any alphabet.
Console.OutputEncoding = Encoding.UTF8;
if (args is ["sheet", ..]) return SheetCommand.Run(args[1..]);
if (args is ["look", ..]) return LookCommand.Run(args[1..]);
if (args is ["bench", ..]) return Benchmark.Run(args[1..]);

string? samplePlayer = args is ["--player", var name] && SamplePlayer.Names.Contains(name) ? name : null;
int dungeon = 0, node = 0;
bool isTrialFight = args is ["fight", var dungeonText, var nodeText]
    && int.TryParse(dungeonText, out dungeon) && int.TryParse(nodeText, out node);
bool isNormalGame = args is [] or ["--site", not ""];
if (samplePlayer == null && !isTrialFight && !isNormalGame)
{
    Console.WriteLine($"""
        --site HOST              plays on the server of that login site
        --player {string.Join('|', SamplePlayer.Names)}   plays as a new or an advanced player, without changing your own game
        fight DUNGEON NODE       opens the fight at a node of the map, such as 201010001 5
        bench [SCREEN ...]       measures the game on this machine
        """);
    return args is ["--help"] ? 0 : 1;
}

string dataFolder = AppHost.FindDataFolder(Path.Combine("VelkGame", samplePlayer ?? ""), out bool isFolderPermanent);
bool mustRestart;
using (LoginSite? site = isTrialFight ? null : StartSite())
using (WindowHost? host = OpenWindow(dataFolder))
{
    if (host == null) return 1;
    try
    {
        host.SetIcon(Pictures.Get("app-icon"));
        if (isTrialFight) TrialFight.Enter(dungeon, node);
        else GameLogicMgr.StartGame();
        if (host.HadGraphicsFailure) PopUpUtil.ShowMessage(Texts.CardFailed);
    }
    catch (ArgumentException e) when (isTrialFight)
    {
        Console.Error.WriteLine(e.Message);
        return 1;
    }
    catch (Exception e)
    {
        // If files are missing, the game may be unable to show a message, so the operating system does it. The text of the
        // message may be missing, too.
        Logger.LogError($"{e}");
        string message = VelkGame.Localization.Localize(Texts.StartLevelMissing);
        WindowHost.ShowMessageBox(Title, message == Texts.StartLevelMissing ? "A part of the game is missing." : message);
        return 1;
    }

    // Close the window if the user presses Ctrl+C or logs out of the system. A second signal ends the process, in case the game
    // hangs.
    void Close(PosixSignalContext signal)
    {
        signal.Cancel = !host.IsQuitRequested;
        host.Quit();
    }
    using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Close);
    using var end = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Close);
    using var hangUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Close);
    host.Run();
    mustRestart = host.IsRestartRequested;
}
if (mustRestart) Process.Start(GetRestartInfo(Environment.GetCommandLineArgs()[1..]))!.Dispose();
return 0;

// The argument "--site HOST" or the setting "LoginSite" selects a real login site. Otherwise, the game starts its own server.
LoginSite? StartSite()
{
    string realSite = args is ["--site", var host]
        ? host
        : new KeyValueStore(Path.Combine(dataFolder, "settings.json")).GetString("LoginSite");
    if (realSite != "")
    {
        GateKeeper.OverrideLoginSites(realSite);
        return null;
    }

    var site = new LoginSite(StartServer, PopUpUtil.ShowMessage);
    Web.UseHandler(site);
    return site;
}

GameServer StartServer()
{
    string saveFile = Path.Combine(dataFolder, "player.json");
    bool isNew = !SaveFile.Exists(saveFile);
    var server = new GameServer(saveFile);
    if (samplePlayer != null && isNew) SamplePlayer.SetUp(server, samplePlayer);
    if (!isFolderPermanent) server.NotifyPlayer("SaveFolderClosed");
    return server;
}

internal static partial class Program
{
    private const string Title = "VelkGame";

    /// <summary>Opens the game's window. If that fails, tells the player why and returns null.</summary>
    public static WindowHost? OpenWindow(string dataFolder)
    {
        try { return new WindowHost(Title, dataFolder, Path.Combine(AppContext.BaseDirectory, "content")); }
        catch (InvalidOperationException e)
        {
            string message = $"VelkGame can't open a window. {e.Message}";
            Console.Error.WriteLine(message);
            // Release builds for Windows have no terminal.
            if (OperatingSystem.IsWindows()) WindowHost.ShowMessageBox(Title, message);
            return null;
        }
    }

    /// <summary>Returns what's needed to start this program again with other arguments.</summary>
    public static ProcessStartInfo GetRestartInfo(string[] arguments)
    {
        string program = Environment.ProcessPath!;
        // If the program was started with "dotnet VelkGame.dll", the DLL has to be the first argument again.
        bool isStartedByDotnet = Path.GetFileNameWithoutExtension(program) == "dotnet";
        if (isStartedByDotnet) arguments = [Environment.GetCommandLineArgs()[0], .. arguments];
        return new(program, arguments);
    }
}
