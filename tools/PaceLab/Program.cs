using System.Diagnostics;
using VelkGame.PaceLab;

// Simulates a new player, and prints their progress and what held them up. There are two visits a day, and the very first one
// lasts an hour. The arguments are pairs such as "days=30":
// - days: the number of days to simulate, 60 by default.
// - minutes: the length of a visit, 20 by default.
// - trials: the number of fights in each open daily trial per visit, 1 by default. There are no more than 5.
// - news: the number of days for which to list what was new at every visit, 0 by default.
// - flows: the day from which to count the player's income and expenses. They aren't printed by default.
Dictionary<string, string> options = args.Select(arg => arg.Split('=', 2)).ToDictionary(pair => pair[0], pair => pair[^1]);
int GetNumber(string name, int fallback) => options.TryGetValue(name, out string? text) ? int.Parse(text) : fallback;

const double noon = 12, evening = 21.5;
const int hour = 3600;
int days = GetNumber("days", 60);
int minutes = GetNumber("minutes", 20);
int firstDayOfFlows = GetNumber("flows", days);

string folder = Directory.CreateTempSubdirectory("velkgame-").FullName;
long start = Stopwatch.GetTimestamp();
var player = new LabPlayer(folder, fightsPerTrial: GetNumber("trials", 1));
player.WaitUntil(noon);
player.PlayVisit(minutes: 60, away: 9 * hour);
for (int day = 0; day < days; day++)
{
    if (day == firstDayOfFlows) player.Ledger.Clear();

    player.WaitUntil(evening);
    player.PlayVisit(minutes, away: 14 * hour);
    player.WaitUntil(noon);
    player.PlayVisit(minutes, away: 9 * hour);
}
Directory.Delete(folder, recursive: true);

player.Diary.Print(GetNumber("news", 0));
if (firstDayOfFlows < days) player.Ledger.Print(days - firstDayOfFlows);
Console.WriteLine($"Played in {Stopwatch.GetElapsedTime(start).TotalSeconds:f0} seconds");
