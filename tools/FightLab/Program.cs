using System.Diagnostics;
using VelkGame;
using VelkGame.FightLab;

// Simulates fights and prints the results. The arguments are pairs such as "node=3":
// - dungeon, node: where to fight. The default is every node of the campaign. In the arena, the team fights itself.
// - count, seed: the number of fights for each node and mode, and the first random seed.
// - mode: Click or Slide. The default is both.
// - player: "human" plays like a person. The default is auto-battle.
// - heroes, helpers: IDs, separated by commas. There are no helpers by default.
// - level, quality, stars: the same for all heroes.
// - match: power of the team, in percent of each node's recommended power. The heroes have the level, quality and stars that are
// typical for it, unless these are given.
// - difficulty: the server's adjustment of the difficulty, from -5 to 5.
// - file: an Excel workbook for statistics of each round.
Dictionary<string, string> options = args.Select(arg => arg.Split('=', 2)).ToDictionary(pair => pair[0], pair => pair[^1]);
int GetNumber(string name, int fallback) => options.TryGetValue(name, out string? text) ? int.Parse(text) : fallback;

int[] GetIds(string name, string fallback) =>
    [.. options.GetValueOrDefault(name, fallback).Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
int[] heroes = GetIds("heroes", "2001,2007,2013,2019,2005"), helpers = GetIds("helpers", "");
EmOperation[] modes =
    options.TryGetValue("mode", out string? mode) ? [Enum.Parse<EmOperation>(mode)] : [EmOperation.Click, EmOperation.Slide];
bool isHuman = options.GetValueOrDefault("player") == "human";
int count = GetNumber("count", 200);
int difficulty = GetNumber("difficulty", 0);

var team = new LabTeam(heroes, GetNumber("level", 1), GetNumber("quality", 0), GetNumber("stars", 0), helpers);
ConfigDataMgr config = ConfigDataMgr.Instance;
IEnumerable<NewSceneNodeListConfig> dailyCopies = config.DailyRaidConfigs.Value!.Values
    .SelectMany(dungeons => dungeons.Values).SelectMany(raids => raids.Values).Select(FightEntry.ToNode);
IEnumerable<NewSceneNodeListConfig> nodes = config.NewSceneNodeListConfigs.Value!.Values.SelectMany(rows => rows.Values)
    .Concat(dailyCopies)
    .Where(node => !options.ContainsKey("dungeon") ? node.DungeonID < 300000000 : node.DungeonID == GetNumber("dungeon", 0))
    .Where(node => !options.ContainsKey("node") || node.Node == GetNumber("node", 0));

LabTeam[] stages = options.Keys.Any(key => key is "level" or "quality" or "stars") ? [team] : LabTeam.CreateTypicalTeams(heroes, helpers);

string who = options.ContainsKey("match") ? "Teams that match each node" : $"A team of power {team.Power}";
Console.WriteLine($"{who}, {count} fights each");
Console.WriteLine("dungeon    node  power  mode   won  stars  bouts  seconds  soldiers/bout  fights/s");
List<FightModelBase> played = [];
foreach (NewSceneNodeListConfig node in nodes)
{
    int power = node.SuggestFighting * GetNumber("match", 0) / 100;
    LabTeam match = stages.LastOrDefault(stage => stage.Power <= power) ?? stages[0];
    foreach (EmOperation way in modes)
    {
        FightEnterData data = power > 0
            ? FightEntry.Create(config, node, match.ScaleToPower(power), node.SuggestFighting, difficulty)
            : node.MonsterGroupID == 0
            ? FightEntry.Create(config, node, team.GetArenaHeroes(), team.Power, difficulty, enemies: team.Heroes)
            : FightEntry.Create(config, node, team.Heroes, team.Power, difficulty);
        long start = Stopwatch.GetTimestamp();
        FightModelBase[] fights = Lab.Play(data, way, count, GetNumber("seed", 1), isHuman);
        double seconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
        played.AddRange(fights);
        Console.WriteLine(
            $"{node.DungeonID} {node.Node,5} {node.SuggestFighting,6}  {way,-5}"
            + $" {fights.Count(fight => fight.isSuccess) * 100 / count,3}%"
            + $" {fights.Where(fight => fight.isSuccess).Select(fight => fight.Stars).DefaultIfEmpty().Average(),6:f1}"
            + $" {fights.Average(fight => fight.RoundCounts.Count),6:f1} {fights.Average(fight => fight.Clock.Now),8:f0}"
            + $" {fights.Average(fight => fight.RoundCounts.Average(bout => bout.Soldiers)),14:f1} {count / seconds,9:f0}");
    }
}
if (options.TryGetValue("file", out string? file)) RoundStatistics.Write(file, played, difficulty);
