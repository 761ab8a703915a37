using System.Diagnostics;
using VelkGame;
using VelkGame.FightLab;

// Simulates fights and prints the results. The arguments are pairs such as "node=3":
// - dungeon, node: where to fight. The default is every node of the campaign and of the trials. In the arena, the team fights
//   itself.
// - count, seed: the number of fights for each node and mode, and the first random seed.
// - mode: Click or Slide. The default is both.
// - player: "human" plays like a person. The default is auto-battle.
// - heroes, helpers: IDs, separated by commas. There are no helpers by default.
// - level, quality, stars: the same for all heroes.
// - match: power of the team, as a percentage of each node's recommended power. Unless level, quality or stars are given, the
//   heroes have values that are typical for a team of this power.
// - difficulty: the server's adjustment of the difficulty, from -5 to 5.
// - file: an Excel workbook for statistics of each round.
const int firstTitanDungeon = 300000000;

Dictionary<string, string> options = args.Select(arg => arg.Split('=', 2)).ToDictionary(pair => pair[0], pair => pair[^1]);
int[] heroIds = GetIds("heroes", "2001,2007,2013,2019,2005");
int[] helperIds = GetIds("helpers", "");
EmOperation[] modes = options.TryGetValue("mode", out string? chosenMode)
    ? [Enum.Parse<EmOperation>(chosenMode)]
    : [EmOperation.Click, EmOperation.Slide];
bool isHuman = options.GetValueOrDefault("player") == "human";
int count = GetNumber("count", 200);
int firstSeed = GetNumber("seed", 1);
int matchPercentage = GetNumber("match", 0);
int difficulty = GetNumber("difficulty", 0);

var team = new LabTeam(heroIds, GetNumber("level", 1), GetNumber("quality", 0), GetNumber("stars", 0), helperIds);
bool hasFixedGrowth = options.Keys.Any(key => key is "level" or "quality" or "stars");
LabTeam[] matchingTeams = hasFixedGrowth ? [team] : LabTeam.CreateTypicalTeams(heroIds, helperIds);

string teamDescription = options.ContainsKey("match") ? "Teams that match each node" : $"A team of power {team.Power}";
Console.WriteLine($"{teamDescription}, {count} fights each");
Console.WriteLine("dungeon    node  power  mode   won  stars rounds  seconds soldiers/round  fights/s");

ConfigDataMgr config = ConfigDataMgr.Instance;
List<FightModelBase> allFights = [];
foreach (NewSceneNodeListConfig node in GetAllNodes().Where(IsSelected))
{
    FightEnterData data = CreateFight(node);
    foreach (EmOperation mode in modes)
    {
        long start = Stopwatch.GetTimestamp();
        FightModelBase[] fights = Lab.SimulateFights(data, mode, count, firstSeed, isHuman);
        PrintResults(node, mode, fights, Stopwatch.GetElapsedTime(start).TotalSeconds);
        allFights.AddRange(fights);
    }
}
if (options.TryGetValue("file", out string? file)) RoundStatistics.Write(file, allFights, difficulty);

int GetNumber(string name, int fallback) => options.TryGetValue(name, out string? text) ? int.Parse(text) : fallback;

int[] GetIds(string name, string fallback) =>
    [.. options.GetValueOrDefault(name, fallback).Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];

IEnumerable<NewSceneNodeListConfig> GetAllNodes()
{
    IEnumerable<NewSceneNodeListConfig> trials = config.DailyRaidConfigs.Value!.Values
        .SelectMany(dungeons => dungeons.Values).SelectMany(nodes => nodes.Values).Select(FightEntry.ToNode);
    return config.NewSceneNodeListConfigs.Value!.Values.SelectMany(nodes => nodes.Values).Concat(trials);
}

bool IsSelected(NewSceneNodeListConfig node)
{
    bool isDungeonChosen = options.ContainsKey("dungeon")
        ? node.DungeonID == GetNumber("dungeon", 0)
        : node.DungeonID < firstTitanDungeon;
    bool isNodeChosen = !options.ContainsKey("node") || node.Node == GetNumber("node", 0);
    return isDungeonChosen && isNodeChosen;
}

FightEnterData CreateFight(NewSceneNodeListConfig node)
{
    int power = node.SuggestFighting * matchPercentage / 100;
    if (power > 0)
    {
        LabTeam match = matchingTeams.LastOrDefault(candidate => candidate.Power <= power) ?? matchingTeams[0];
        return FightEntry.Create(config, node, match.ScaleToPower(power), node.SuggestFighting, difficulty);
    }

    bool isArena = node.MonsterGroupID == 0;
    return isArena
        ? FightEntry.Create(config, node, team.GetArenaHeroes(), team.Power, difficulty, enemies: team.Heroes)
        : FightEntry.Create(config, node, team.Heroes, team.Power, difficulty);
}

void PrintResults(NewSceneNodeListConfig node, EmOperation mode, FightModelBase[] fights, double seconds)
{
    FightModelBase[] victories = [.. fights.Where(fight => fight.isSuccess)];
    int victoryPercentage = victories.Length * 100 / count;
    double stars = victories.Select(fight => fight.Stars).DefaultIfEmpty().Average();
    double rounds = fights.Average(fight => fight.RoundCounts.Count);
    double duration = fights.Average(fight => fight.Clock.Now);
    double soldiers = fights.Average(fight => fight.RoundCounts.Average(round => round.Soldiers));
    Console.WriteLine($"{node.DungeonID} {node.Node,5} {node.SuggestFighting,6}  {mode,-5} {victoryPercentage,3}% {stars,6:f1}"
        + $" {rounds,6:f1} {duration,8:f0} {soldiers,14:f1} {count / seconds,9:f0}");
}
