using Common;
using VelkGame.LocalServer;

namespace VelkGame.PaceLab;

/// <summary>Records what's new for the player, what holds them up, and how far they are after each visit.</summary>
sealed class Diary(GameSession game)
{
    private static readonly string[] ListedItems =
        ["money", "diamond", "books", "essences", "materials", "minutes", "ticket-sweep", "populace"];

    private readonly List<(int Time, string What)> _news = [];
    private readonly List<Visit> _visits = [];
    private readonly Dictionary<string, string> _obstacles = [];
    private static readonly (int From, int To)[] Phases = [(0, 7), (7, 14), (14, 30), (30, 60), (60, 120)];

    private int _arrivalTime;
    private (int Food, int Ore)? _harvested;

    public void RecordEvent(PlayerEventData data)
    {
        string? news = data.Event switch
        {
            PlayerEvent.BuildingCompleted when data.Subject == (int)EMBuildingType.MainCastle => $"castle {data.Amount}",
            PlayerEvent.BuildingCompleted when data.Amount == 1 => "a field",
            PlayerEvent.HeroObtained => $"hero {game.Save.Heroes.Count}",
            PlayerEvent.HeroPromoted => $"quality {data.Amount}",
            PlayerEvent.HeroStarAdded => $"star {data.Amount}",
            PlayerEvent.ArenaGradeReached => $"arena grade {data.Subject}",
            PlayerEvent.VipLevelReached => $"VIP {data.Amount}",
            PlayerEvent.PlayerLeveledUp when UnlocksFeature(data.Amount) => $"level {data.Amount}",
            PlayerEvent.NodeWon when (data.Subject, data.Amount) == (game.GetUnlockedDungeons()[^1].DungeonID, 1) =>
                $"dungeon {game.GetUnlockedDungeons().Count}",
            _ => null,
        };
        if (news != null) _news.Add((game.Now, news));

        bool UnlocksFeature(int level) => game.Config.FunctionUnlockListConfigs.Value!.Values.Any(row => row.PlayerLevel == level);
    }

    /// <summary>Records why the player can't continue with something. Only the last reason of a visit counts.</summary>
    public void RecordObstacle(string what, string why) => _obstacles[what] = why;

    /// <summary>
    /// Records how full the warehouse is after collecting resources, in percent. Only the first time of a visit counts.
    /// </summary>
    public void RecordHarvest(int food, int ore) => _harvested ??= (food, ore);

    public void StartVisit()
    {
        _harvested = null;
        _arrivalTime = game.Now;
        _obstacles.Clear();
    }

    public void EndVisit(LabPlayer player)
    {
        List<Hero> team = player.Team;
        NewSceneNodeListConfig next = game.GetFarthestNode();
        int chapter = game.GetUnlockedDungeons().Select(dungeon => dungeon.ChapterID).Distinct().Count();
        int nodes = game.Save.Campaign.Values.Sum(dungeon => dungeon.Stars.Count);
        string reached = $"{game.Save.User.level,6}{player.Castle,7}{chapter,8}{nodes,6}{game.Save.Heroes.Count,7}"
            + $"{team.Average(hero => hero.qualityLevel),8:f1}{team.Average(hero => hero.starLevel),6:f1}{player.Power,7}"
            + $"{next.SuggestFighting,7}{game.Save.City.Technologies.Values.Sum(),9}"
            + $"{ArenaRanks.Grade(game.Config, game.Save.Arena.Cups).DanGrading,6}{game.Vip!.VipLevel,4}";
        Dictionary<string, long> held = player.Ledger.GetAmounts();
        (int Food, int Ore) left = (player.GetFillLevel(CURRENCY_TYPE.CURRENCY_TYPE_FOOD), player.GetFillLevel(CURRENCY_TYPE.CURRENCY_TYPE_ORE));
        string things = string.Concat(ListedItems.Select(thing => $"{held.GetValueOrDefault(thing),13}"));
        _visits.Add(new Visit(_arrivalTime, game.Now, reached, things, _harvested!.Value, left, new(_obstacles)));
    }

    public void Print(int daysOfNews)
    {
        int[] marks = [0, 1, 2, 3, 5, 7, 10, 14, 21, 30, 45, 60, 90, 120];
        Visit[] shown = [.. marks.Select(day => _visits.Last(page => GetDay(page.Arrived) <= day)).Distinct()];
        Console.WriteLine("day   level castle chapter nodes heroes quality stars  power   next research arena VIP");
        foreach (Visit page in shown) Console.WriteLine($"{GetDay(page.Left),4:f1} {page.Progress}");
        Console.WriteLine($"\nheld{string.Concat(ListedItems.Select(thing => $"{thing,13}"))}");
        foreach (Visit page in shown) Console.WriteLine($"{GetDay(page.Left),4:f1}{page.Amounts}");
        PrintFillLevels();
        PrintObstacles();
        PrintWaitingTimes();
        foreach (Visit page in _visits.Where(page => GetDay(page.Left) < daysOfNews))
            Console.WriteLine($"day {GetDay(page.Arrived):f1}: "
                + string.Join(", ", GetNews(page).Select(news => $"{(news.Time - page.Arrived) / 60}' {news.What}")));
    }

    private void PrintFillLevels()
    {
        Console.WriteLine("\nHow full the stores are on average: after the harvest, when he leaves, and how often they run over");
        foreach ((int from, int to) in Phases)
        {
            if (GetVisits(from, to) is not { Length: > 0 } pages) continue;
            Print("food", page => page.FillAfterHarvest.Food, page => page.FillAtEnd.Food);
            Print("ore", page => page.FillAfterHarvest.Ore, page => page.FillAtEnd.Ore);

            void Print(string store, Func<Visit, int> harvested, Func<Visit, int> kept) => Console.WriteLine(
                $"{store,-9} day {from,2} to {to,3}: {pages.Average(harvested),3:f0} %, {pages.Average(kept),3:f0} %,"
                + $" {100 * pages.Count(page => harvested(page) >= 100) / pages.Length,3} % of the visits");
        }
    }

    private void PrintObstacles()
    {
        Console.WriteLine("\nWhat held him up, in per cent of the visits");
        foreach (string what in _visits.SelectMany(page => page.Obstacles.Keys).Distinct().Order())
        {
            foreach ((int from, int to) in Phases)
            {
                Visit[] pages = GetVisits(from, to);
                IEnumerable<string> shares =
                    from reason in pages.CountBy(page => page.Obstacles.GetValueOrDefault(what, "nothing"))
                    orderby reason.Value descending
                    select $"{reason.Key} {100 * reason.Value / pages.Length}";
                if (pages.Length > 0) Console.WriteLine($"{what,-9} day {from,2} to {to,3}: {string.Join(", ", shares)}");
            }
        }
    }

    private void PrintWaitingTimes()
    {
        int end = _visits[0].Left;
        Console.WriteLine($"\nLongest wait for something new: {GetLongestWait(_visits[0].Arrived, end) / 60} minutes in the first visit,"
            + $" {GetLongestWait(end, _visits[^1].Left) / 86400.0:f1} days later");
        int boring = _visits.Count(page => GetDay(page.Left) <= 7 && !GetNews(page).Any());
        Console.WriteLine($"Visits of the first week that brought nothing new: {boring}");
        int[] days = [.. Enumerable.Range(0, (int)GetDay(_visits[^1].Left)).Except(_news.Select(news => (int)GetDay(news.Time)))];
        Console.WriteLine($"Days without progress: {days.Length} ({string.Join(' ', days)})");

        int GetLongestWait(int from, int to)
        {
            int[] times = [from, .. _news.Select(news => news.Time).Where(time => time > from && time < to), to];
            return times.Zip(times.Skip(1)).Max(pair => pair.Second - pair.First);
        }
    }

    private IEnumerable<(int Time, string What)> GetNews(Visit page) =>
        _news.Where(news => news.Time >= page.Arrived && news.Time <= page.Left);

    private Visit[] GetVisits(int from, int to) => [.. _visits.Where(page => GetDay(page.Left) > from && GetDay(page.Left) <= to)];

    private double GetDay(int time) => (time - _visits[0].Arrived) / 86400.0;

    private sealed record Visit(
        int Arrived, int Left, string Progress, string Amounts, (int Food, int Ore) FillAfterHarvest, (int Food, int Ore) FillAtEnd,
        Dictionary<string, string> Obstacles);
}
