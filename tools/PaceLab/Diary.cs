/*
 * Collects a simulated player's visits in memory and turns them into printed tables at the end.
 * StartVisit clears the state of a visit, and EndVisit freezes it into a Visit record. Obstacles
 * and fill levels are recorded in between, and RecordFillLevels must be called at least once per
 * visit, or EndVisit throws. News goes into one list with times, and is matched to visits only
 * when printing. Times are in seconds and days count from the first arrival, so Print needs at
 * least one visit.
 */
using Common;
using VelkGame.LocalServer;

namespace VelkGame.PaceLab;

/// <summary>Records the simulated player's progress after each visit, what was new, and what held the player up.</summary>
sealed class Diary(GameSession game)
{
    private const double SecondsPerDay = 86400;

    /// <summary>
    /// These are keys of the ledger's amounts. A key that the ledger doesn't contain is printed as
    /// 0.
    /// </summary>
    private static readonly string[] ListedItems =
        ["money", "diamond", "books", "essences", "materials", "minutes", "ticket-sweep", "populace"];

    /// <summary>The days after which the progress is printed.</summary>
    private static readonly int[] ListedDays = [0, 1, 2, 3, 5, 7, 10, 14, 21, 30, 45, 60, 90, 120];

    /// <summary>The periods for which averages are printed, in days.</summary>
    private static readonly (int From, int To)[] Phases = [(0, 7), (7, 14), (14, 30), (30, 60), (60, 120)];

    /// <summary>
    /// Entries are appended with the current game time. GetLongestWait compares neighbors without
    /// sorting, so the list must stay in order of time.
    /// </summary>
    private readonly List<(int Time, string Text)> _news = [];
    private readonly List<Visit> _visits = [];
    private readonly Dictionary<string, string> _obstacles = [];

    private int _arrivalTime;
    /// <summary>
    /// Null until the first RecordFillLevels call of a visit. Later calls, such as a second harvest
    /// before training, leave the value alone.
    /// </summary>
    private (int Food, int Ore)? _fillAfterHarvest;

    public void RecordEvent(PlayerEventData data)
    {
        // The first matching case wins, so the castle has to come before the check for level 1.
        // Events that match no case give null and leave no trace in the news.
        string? news = data.Event switch
        {
            PlayerEvent.BuildingCompleted when data.Subject == (int)EMBuildingType.MainCastle => $"castle {data.Amount}",
            // Fields are the only buildings that players add. All others exist from the start.
            PlayerEvent.BuildingCompleted when data.Amount == 1 => "a field",
            PlayerEvent.HeroObtained => $"hero {game.Save.Heroes.Count}",
            PlayerEvent.HeroPromoted => $"quality {data.Amount}",
            PlayerEvent.HeroStarAdded => $"star {data.Amount}",
            PlayerEvent.ArenaGradeReached => $"arena grade {data.Subject}",
            PlayerEvent.VipLevelReached => $"VIP {data.Amount}",
            PlayerEvent.PlayerLeveledUp when UnlocksFeature(data.Amount) => $"level {data.Amount}",
            PlayerEvent.NodeWon when IsFirstOfNewDungeon(data.Subject, data.Amount) =>
                $"dungeon {game.GetUnlockedDungeons().Count}",
            _ => null,
        };
        if (news != null) _news.Add((game.Now, news));

        bool UnlocksFeature(int level) =>
            game.Config.FunctionUnlockListConfigs.Value!.Values.Any(row => row.PlayerLevel == level);

        // Compares with the last unlocked dungeon, so winning node 1 of an earlier dungeon isn't
        // news.
        bool IsFirstOfNewDungeon(int dungeon, int node) => node == 1 && dungeon == game.GetUnlockedDungeons()[^1].DungeonID;
    }

    /// <summary>
    /// Records what keeps the player from continuing with an activity. Only the last reason of each visit counts.
    /// </summary>
    public void RecordObstacle(string activity, string reason) => _obstacles[activity] = reason;

    /// <summary>
    /// Records how full the warehouse is after the player has collected food and ore, as percentages of its capacity. Only the
    /// first call of each visit counts.
    /// </summary>
    public void RecordFillLevels(int food, int ore) => _fillAfterHarvest ??= (food, ore);

    public void StartVisit()
    {
        _fillAfterHarvest = null;
        _arrivalTime = game.Now;
        _obstacles.Clear();
    }

    public void EndVisit(LabPlayer player)
    {
        Dictionary<string, long> amounts = player.Ledger.GetAmounts();
        int food = player.GetFillLevel(CURRENCY_TYPE.CURRENCY_TYPE_FOOD);
        int ore = player.GetFillLevel(CURRENCY_TYPE.CURRENCY_TYPE_ORE);
        // The obstacles are copied because StartVisit clears the shared dictionary. Without the
        // copy, all visits would show the obstacles of the last one.
        _visits.Add(new Visit(
            _arrivalTime,
            DepartureTime: game.Now,
            DescribeProgress(player),
            string.Concat(ListedItems.Select(item => $"{amounts.GetValueOrDefault(item),13}")),
            _fillAfterHarvest!.Value,
            FillAtEnd: (food, ore),
            new(_obstacles)));
    }

    public void Print(int daysOfNews)
    {
        // Takes the last visit that began by each listed day. The first visit is at day 0, so
        // there is a match for each. If the run ends on day 10, the entries from 10 to 120 all
        // find the same visit, and Distinct leaves one row.
        Visit[] listedVisits = [.. ListedDays.Select(day => _visits.Last(visit => GetDay(visit.ArrivalTime) <= day)).Distinct()];
        Console.WriteLine("day   level castle chapter nodes heroes quality stars  power   next research arena VIP");
        foreach (Visit visit in listedVisits) Console.WriteLine($"{GetDay(visit.DepartureTime),4:f1} {visit.Progress}");

        Console.WriteLine($"\nheld{string.Concat(ListedItems.Select(item => $"{item,13}"))}");
        foreach (Visit visit in listedVisits) Console.WriteLine($"{GetDay(visit.DepartureTime),4:f1}{visit.Amounts}");

        PrintFillLevels();
        PrintObstacles();
        PrintWaitingTimes();
        PrintNews(daysOfNews);
    }

    /// <summary>Returns a row of the progress table that <see cref="Print"/> prints.</summary>
    private string DescribeProgress(LabPlayer player)
    {
        PlayerSave save = game.Save;
        int chapters = game.GetUnlockedDungeons().Select(dungeon => dungeon.ChapterID).Distinct().Count();
        // Counts the nodes that have a star entry, not the stars themselves.
        int nodes = save.Campaign.Values.Sum(dungeon => dungeon.Stars.Count);
        double quality = player.Team.Average(hero => hero.qualityLevel);
        double stars = player.Team.Average(hero => hero.starLevel);
        int nextPower = game.GetFarthestNode().SuggestFighting;
        int technologies = save.City.Technologies.Values.Sum();
        int arenaGrade = ArenaRanks.GetGrade(game.Config, save.Arena.Cups).DanGrading;

        // The column widths must match the header in Print, which is written separately.
        return $"{save.User.level,6}{player.Castle,7}{chapters,8}{nodes,6}{save.Heroes.Count,7}{quality,8:f1}{stars,6:f1}"
            + $"{player.Power,7}{nextPower,7}{technologies,9}{arenaGrade,6}{game.Vip!.VipLevel,4}";
    }

    /// <summary>Prints averages of how full the warehouse is, for food and ore. Fill levels are percentages.</summary>
    private void PrintFillLevels()
    {
        Console.WriteLine("\nHow full the warehouse is on average: after collecting, after the visit, and how often it's full");
        foreach ((int from, int to) in Phases)
        {
            Visit[] visits = GetVisits(from, to);
            // Average throws on an empty sequence and the percentage would divide by zero, so
            // phases that the simulation didn't reach are left out.
            if (visits.Length == 0) continue;

            PrintResource("food", visit => visit.FillAfterHarvest.Food, visit => visit.FillAtEnd.Food);
            PrintResource("ore", visit => visit.FillAfterHarvest.Ore, visit => visit.FillAtEnd.Ore);

            void PrintResource(string name, Func<Visit, int> getFillAfterHarvest, Func<Visit, int> getFillAtEnd)
            {
                double afterHarvest = visits.Average(getFillAfterHarvest);
                double atEnd = visits.Average(getFillAtEnd);
                // Only the level after collecting counts as full here. A warehouse that fills up
                // later in the visit doesn't.
                int fullCount = visits.Count(visit => getFillAfterHarvest(visit) >= 100);
                int fullPercentage = 100 * fullCount / visits.Length;
                Console.WriteLine($"{name,-9} day {from,2} to {to,3}: {afterHarvest,3:f0} %, {atEnd,3:f0} %,"
                    + $" {fullPercentage,3} % of the visits");
            }
        }
    }

    private void PrintObstacles()
    {
        Console.WriteLine("\nWhat held the player up, as a percentage of the visits");
        // Activities come from all visits, so one that was held up only once still gets a line for
        // each phase that has visits.
        foreach (string activity in _visits.SelectMany(visit => visit.Obstacles.Keys).Distinct().Order())
        {
            foreach ((int from, int to) in Phases)
            {
                Visit[] visits = GetVisits(from, to);
                if (visits.Length == 0) continue;

                // Visits without an obstacle for this activity count as "nothing". Percentages are
                // rounded down, so they may not add up to 100: three visits with different reasons
                // give 33 each.
                IEnumerable<string> shares =
                    from reason in visits.CountBy(visit => visit.Obstacles.GetValueOrDefault(activity, "nothing"))
                    let percentage = 100 * reason.Value / visits.Length
                    orderby reason.Value descending
                    select $"{reason.Key} {percentage}";
                Console.WriteLine($"{activity,-9} day {from,2} to {to,3}: {string.Join(", ", shares)}");
            }
        }
    }

    private void PrintWaitingTimes()
    {
        int firstVisitEnd = _visits[0].DepartureTime;
        int end = _visits[^1].DepartureTime;
        // The first visit is measured separately in whole minutes, as its waits are far shorter
        // than those between visits. If there is only one visit, the second period is empty and
        // its wait is 0.
        int minutes = GetLongestWait(_visits[0].ArrivalTime, firstVisitEnd) / 60;
        double days = GetLongestWait(firstVisitEnd, end) / SecondsPerDay;
        Console.WriteLine($"\nLongest wait for something new: {minutes} minutes in the first visit, {days:f1} days later");

        int visitsWithoutNews = _visits.Count(visit => GetDay(visit.DepartureTime) <= 7 && !GetNews(visit).Any());
        Console.WriteLine($"Visits of the first week that brought nothing new: {visitsWithoutNews}");

        IEnumerable<int> daysWithNews = _news.Select(news => (int)GetDay(news.Time));
        // Only complete days are checked. If the last visit ends at day 3.6, these are days 0, 1
        // and 2, and news on day 3 has no effect.
        int[] daysWithoutNews = [.. Enumerable.Range(0, (int)GetDay(end)).Except(daysWithNews)];
        Console.WriteLine($"Days without progress: {daysWithoutNews.Length} ({string.Join(' ', daysWithoutNews)})");
    }

    private void PrintNews(int days)
    {
        foreach (Visit visit in _visits.Where(visit => GetDay(visit.DepartureTime) < days))
        {
            // The number before each text is the minutes since arrival, rounded down: news 150
            // seconds into the visit is shown with 2'.
            IEnumerable<string> news = GetNews(visit).Select(news => $"{(news.Time - visit.ArrivalTime) / 60}' {news.Text}");
            Console.WriteLine($"day {GetDay(visit.ArrivalTime):f1}: {string.Join(", ", news)}");
        }
    }

    /// <summary>Returns the longest time in a period without anything new, in seconds.</summary>
    private int GetLongestWait(int from, int to)
    {
        // The ends of the period act as news, so the waits before the first and after the last
        // entry count too. For a period from 0 to 100 with news at 30 and 50, the gaps are 30, 20
        // and 50, and the result is 50.
        int[] times = [from, .. _news.Select(news => news.Time).Where(time => time > from && time < to), to];
        return times.Zip(times.Skip(1)).Max(pair => pair.Second - pair.First);
    }

    /// <summary>
    /// Both ends are included, so news recorded at the very moment of arrival or departure belongs
    /// to the visit.
    /// </summary>
    private IEnumerable<(int Time, string Text)> GetNews(Visit visit) =>
        _news.Where(news => news.Time >= visit.ArrivalTime && news.Time <= visit.DepartureTime);

    /// <summary>
    /// The start is excluded and the end included, so adjacent phases don't share a visit. One that
    /// ends at exactly day 7 belongs to 0 to 7, not to 7 to 14.
    /// </summary>
    private Visit[] GetVisits(int fromDay, int toDay) =>
        [.. _visits.Where(visit => GetDay(visit.DepartureTime) > fromDay && GetDay(visit.DepartureTime) <= toDay)];

    /// <summary>Converts a time to the number of days since the player's first visit.</summary>
    private double GetDay(int time) => (time - _visits[0].ArrivalTime) / SecondsPerDay;

    /// <summary>
    /// Progress and Amounts are finished table rows, because the save has moved on by the time they
    /// are printed.
    /// </summary>
    private sealed record Visit(
        int ArrivalTime, int DepartureTime, string Progress, string Amounts,
        (int Food, int Ore) FillAfterHarvest, (int Food, int Ore) FillAtEnd, Dictionary<string, string> Obstacles);
}
