using System.Diagnostics;

namespace VelkGame.Content;

/// <summary>Measures how long the game takes to load all tables, and to decode the first row of each.</summary>
static class TableTimes
{
    public static void Print(string folder)
    {
        for (int run = 1; run <= 3; run++)
        {
            var config = new ConfigDataMgr(
                resource => File.ReadAllBytes(Path.Combine(folder, resource.ToLowerInvariant() + ".assets")));
            long start = Stopwatch.GetTimestamp();
            foreach (DataGetterBase table in config.Tables) table.Load();
            TimeSpan load = Stopwatch.GetElapsedTime(start);
            start = Stopwatch.GetTimestamp();
            foreach (DataGetterBase table in config.Tables) _ = table.Content.FirstOrDefault();
            Console.WriteLine($"Run {run}: {config.Tables.Count} tables loaded in {load.TotalMilliseconds:F1} ms, "
                + $"a first row of each in {Stopwatch.GetElapsedTime(start).TotalMilliseconds:F1} ms");
        }
    }
}
