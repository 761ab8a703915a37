namespace VelkGame;

/// <summary>Suggests items that finish a job.</summary>
public static class SpeedUpAdvice
{
    /// <summary>
    /// Returns how many items of one kind the player can use at most. The last one may save more time than necessary.
    /// </summary>
    public static int GetMaxUsefulCount(int seconds, int secondsPerItem) =>
        seconds < 1 ? 0 : seconds / Math.Max(secondsPerItem, 1) + 1;

    /// <summary>Returns which items to use, beginning with the smallest, and how many of each.</summary>
    /// <param name="seconds">Remaining time of the job.</param>
    /// <param name="getSeconds">Returns by how many seconds an item shortens the job.</param>
    /// <param name="getCount">Returns how many of an item the player has.</param>
    public static List<(T Item, int Count)> Choose<T>(
        int seconds, IEnumerable<T> items, Func<T, int> getSeconds, Func<T, int> getCount)
    {
        List<(T Item, int Count)> chosen = [];
        if (seconds < 1) return chosen;

        int savedSeconds = 0;
        foreach (T item in items.Where(item => getCount(item) > 0).OrderBy(getSeconds))
        {
            int neededCount = (seconds - savedSeconds) / Math.Max(getSeconds(item), 1) + 1;
            int count = Math.Min(neededCount, getCount(item));
            chosen.Add((item, count));
            savedSeconds += count * getSeconds(item);
            if (savedSeconds > seconds) break;
        }

        // Together, the items may save more time than necessary. Put back as many as possible, beginning with the largest.
        for (int i = chosen.Count - 1; i >= 0; i--)
        {
            (T item, int count) = chosen[i];
            int wastedSeconds = savedSeconds - seconds - 1;
            int spareCount = Math.Clamp(wastedSeconds / Math.Max(getSeconds(item), 1), 0, count);
            chosen[i] = (item, count - spareCount);
            savedSeconds -= spareCount * getSeconds(item);
        }
        chosen.RemoveAll(part => part.Count == 0);
        return chosen;
    }
}
