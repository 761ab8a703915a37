using System.Diagnostics;

namespace VelkGame.Content;

/// <summary>Measures how long the game takes to load all tables, and to decode the first row of each.</summary>
static class TableTimes
{
    public static void Print(string folder)
    {
        // The first run is the slowest, because .NET compiles the code while it runs.
        for (int run = 1; run <= 3; run++)
        {
            var config = new ConfigDataMgr(
                resource => File.ReadAllBytes(Path.Combine(folder, resource.ToLowerInvariant() + ".assets")));

            long start = Stopwatch.GetTimestamp();
            foreach (DataGetterBase table in config.Tables) table.Load();
            double loadingTime = Stopwatch.GetElapsedTime(start).TotalMilliseconds;

            start = Stopwatch.GetTimestamp();
            foreach (DataGetterBase table in config.Tables) _ = table.Content.FirstOrDefault();
            double decodingTime = Stopwatch.GetElapsedTime(start).TotalMilliseconds;

            Console.WriteLine($"Run {run}: {config.Tables.Count} tables loaded in {loadingTime:F1} ms, "
                + $"the first row of each decoded in {decodingTime:F1} ms");
        }
    }
}
