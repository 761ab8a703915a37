namespace VelkGame;

public static class StarRow
{
    /// <summary>Shows a number of stars in a list. If they don't fit next to each other, they overlap.</summary>
    public static void ShowStars(this List list, int count)
    {
        const int maxStars = 20;
        // The number may come from the server, so make sure that it's reasonable.
        count = Math.Clamp(count, 0, maxStars);
        list.ItemCount = count;
        if (count < 2) return;

        float starWidth = list.Item(0)!.Width;
        list.ColumnGap = Math.Min((list.Width - starWidth * count) / (count - 1), 0);
    }
}
