using System.Diagnostics;
using VelkGame.Desktop;
using VelkGame.Engine;

if (args is ["sheet", ..]) return SheetCommand.Run(args[1..]);

const Environment.SpecialFolder localData = Environment.SpecialFolder.LocalApplicationData;
string dataFolder = Path.Combine(Environment.GetFolderPath(localData, Environment.SpecialFolderOption.Create), "VelkGame");
bool restart;
using (var host = new WindowHost("VelkGame", dataFolder, Path.Combine(AppContext.BaseDirectory, "content")))
{
    host.SetIcon(Pictures.Get("app-icon"));
    if (args is ["bench"])
    {
        host.TargetFrameRate = int.MaxValue;
        host.App.Root.Add(new Benchmark(
            ("A full screen", () => new FullScreen()), ("The town from above", () => new FirstScene { Flies = true }),
            ("The city in use", () => new CityTour())));
    }
    else
    {
        host.App.Root.Add(new FirstScene());
        host.App.Root.Add(new WidgetBoard());
    }
    host.Run(() => Console.WriteLine("VelkGame is up"));
    restart = host.RestartAsked;
}
if (restart) StartAgain();
return 0;

static void StartAgain()
{
    string program = Environment.ProcessPath!;
    // Started as "dotnet VelkGame.dll", the program is an argument of its own.
    bool byDotnet = Path.GetFileNameWithoutExtension(program) == "dotnet";
    Process.Start(program, Environment.GetCommandLineArgs().Skip(byDotnet ? 0 : 1)).Dispose();
}
