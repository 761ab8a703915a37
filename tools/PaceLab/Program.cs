using System.Diagnostics;
using VelkGame.PaceLab;

// Lets a new player play for some weeks and tells how far he came and what held him up. Arguments are pairs such as "days=30":
//   days      how long, 60 without it
//   minutes   of each visit, 20 without it; there are two a day, and the first one of all lasts an hour
//   news      so many days are told visit by visit
//   flows     from this day on, count what brings and takes how much of everything
Dictionary<string, string> options = args.Select(arg => arg.Split('=', 2)).ToDictionary(pair => pair[0], pair => pair[^1]);
int Number(string name, int fallback) => options.TryGetValue(name, out string? text) ? int.Parse(text) : fallback;

const double noon = 12, evening = 21.5;
int days = Number("days", 60), minutes = Number("minutes", 20), flows = Number("flows", days);
string folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
long start = Stopwatch.GetTimestamp();
var player = new LabPlayer(folder);
player.WaitUntil(noon);
player.Visit(minutes: 60, away: 9 * 3600);
for (int day = 0; day < days; day++)
{
    if (day == flows) player.Ledger.Clear();
    player.WaitUntil(evening);
    player.Visit(minutes, away: 14 * 3600);
    player.WaitUntil(noon);
    player.Visit(minutes, away: 9 * 3600);
}
Directory.Delete(folder, recursive: true);
player.Diary.Print(Number("news", 0));
if (flows < days) player.Ledger.Print(days - flows);
Console.WriteLine($"Played in {Stopwatch.GetElapsedTime(start).TotalSeconds:f0} seconds");
