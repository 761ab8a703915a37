using VelkGame.Desktop;
using VelkGame.Engine;

string dataFolder = Path.Combine(
    Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "VelkGame");
using var host = new WindowHost("VelkGame", dataFolder, Path.Combine(AppContext.BaseDirectory, "content"));
if (args is ["bench"]) return Benchmark.Run(host);

host.App.Root.Add(new FirstScene());
host.Run(() => Console.WriteLine("VelkGame is up"));
return 0;
