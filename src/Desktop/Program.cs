using System.Globalization;
using VelkGame.Engine;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

string dataFolder = Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "VelkGame");
using var host = new WindowHost("VelkGame", dataFolder, Path.Combine(AppContext.BaseDirectory, "content"));
host.Run(() => Console.WriteLine("VelkGame is up"));
return 0;
