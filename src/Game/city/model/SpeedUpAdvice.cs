namespace VelkGame;

/// <summary>Suggests items that finish a job.</summary>
public static class SpeedUpAdvice
{
    /// <summary>
    /// Returns how many items of one kind the player can use at most. The last one may save more time than necessary.
    /// </summary>
    public static int GetMaxUsefulCount(int seconds, int value) => seconds < 1 ? 0 : seconds / Math.Max(value, 1) + 1;

    /// <summary>Returns which items to use, beginning with the smallest, and how many of each.</summary>
    /// <param name="seconds">Remaining time of the job.</param>
    /// <param name="value">Returns by how many seconds an item shortens the job.</param>
    /// <param name="held">Returns how many of an item the player has.</param>
    public static List<(T Item, int Count)> Choose<T>(int seconds, IEnumerable<T> items, Func<T, int> value, Func<T, int> held)
    {
        List<(T Item, int Count)> chosen = [];
        int saved = 0;
        if (seconds < 1) return chosen;
        foreach (T item in items.Where(item => held(item) > 0).OrderBy(value))
        {
            int count = Math.Min((seconds - saved) / Math.Max(value(item), 1) + 1, held(item));
            chosen.Add((item, count));
            saved += count * value(item);
            if (saved > seconds) break;
        }
        // Together, the items may save more time than necessary. Put back as many as possible, beginning with the largest.
        for (int i = chosen.Count - 1; i >= 0; i--)
        {
            (T item, int count) = chosen[i];
            int spared = Math.Clamp((saved - seconds - 1) / Math.Max(value(item), 1), 0, count);
            chosen[i] = (item, count - spared);
            saved -= spared * value(item);
        }
        chosen.RemoveAll(part => part.Count == 0);
        return chosen;
    }
}
