namespace VelkGame;

public static class StarRow
{
    /// <summary>Shows a number of stars in a list; those that don't fit beside each other overlap.</summary>
    public static void ShowStars(this List list, int count)
    {
        // Nobody has more; a number from outside may be any.
        count = Math.Clamp(count, 0, 20);
        list.ItemCount = count;
        if (count < 2) return;
        float star = list.Item(0)!.Width;
        list.ColumnGap = Math.Min((list.Width - star * count) / (count - 1), 0);
    }
}
