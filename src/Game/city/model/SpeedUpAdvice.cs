namespace VelkGame;

/// <summary>Suggests items that finish a job.</summary>
public static class SpeedUpAdvice
{
    /// <summary>
    /// Returns the maximum number of items of one kind that are useful for a job. The last one may save more time than necessary.
    /// </summary>
    public static int GetMaxUsefulCount(int seconds, int secondsPerItem) =>
        seconds < 1 ? 0 : GetCountToExceed(seconds, secondsPerItem);

    /// <summary>
    /// Returns which items to use, and how many of each. Adds items until they save more than the remaining time, or until the
    /// player has none left. Items that save the least time are used first.
    /// </summary>
    /// <param name="seconds">Remaining time of the job.</param>
    /// <param name="getSeconds">Returns how many seconds an item saves.</param>
    /// <param name="getCount">Returns how many of an item the player has.</param>
    public static List<(T Item, int Count)> ChooseItems<T>(
        int seconds, IEnumerable<T> items, Func<T, int> getSeconds, Func<T, int> getCount)
    {
        if (seconds < 1) return [];

        List<(T Item, int Count)> chosen = [];
        int savedSeconds = 0;
        foreach (T item in items.Where(item => getCount(item) > 0).OrderBy(getSeconds))
        {
            int neededCount = GetCountToExceed(seconds - savedSeconds, getSeconds(item));
            int count = Math.Min(neededCount, getCount(item));
            chosen.Add((item, count));
            savedSeconds += count * getSeconds(item);
            if (savedSeconds > seconds) break;
        }

        // The last items may save so much time that some of the others aren't needed anymore.
        int neededSeconds = seconds + 1;
        PutBackUnnecessaryItems(chosen, wastedSeconds: savedSeconds - neededSeconds, getSeconds);
        return chosen;
    }

    /// <summary>Removes items that aren't needed to finish the job, beginning with those that save the most time.</summary>
    private static void PutBackUnnecessaryItems<T>(
        List<(T Item, int Count)> chosen, int wastedSeconds, Func<T, int> getSeconds)
    {
        for (int i = chosen.Count - 1; i >= 0; i--)
        {
            (T item, int count) = chosen[i];
            int unnecessaryCount = Math.Clamp(wastedSeconds / Math.Max(getSeconds(item), 1), 0, count);
            chosen[i] = (item, count - unnecessaryCount);
            wastedSeconds -= unnecessaryCount * getSeconds(item);
        }
        chosen.RemoveAll(part => part.Count == 0);
    }

    /// <summary>Returns how many items it takes to save more than the given number of seconds.</summary>
    private static int GetCountToExceed(int seconds, int secondsPerItem) => seconds / Math.Max(secondsPerItem, 1) + 1;
}
