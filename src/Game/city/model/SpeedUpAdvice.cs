namespace VelkGame;

/// <summary>Chooses the items that finish a job.</summary>
public static class SpeedUpAdvice
{
    /// <summary>
    /// Returns how many items of one kind the player can use at most. The last one may save more time than necessary.
    /// </summary>
    public static int GetMaxUsefulCount(int seconds, int value) => seconds < 1 ? 0 : seconds / Math.Max(value, 1) + 1;

    /// <summary>How many of each item to use, the small ones first; nothing for a job that is over.</summary>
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
        // The last item may save so much that the player can keep some of the others, the large ones first.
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
