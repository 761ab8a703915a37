namespace VelkGame.Engine;

public enum ListLayout
{
    /// <summary>Items one below the other.</summary>
    Column,
    /// <summary>Items side by side.</summary>
    Row,
    /// <summary>Rows of items from left to right. The list scrolls vertically.</summary>
    Grid,
    /// <summary>Columns of items from top to bottom. The list scrolls horizontally.</summary>
    GridAcross
}

/// <summary>
/// Calculates the positions of a list's items. "Along" means in the direction in which the list scrolls, and "across"
/// perpendicular to it.
/// </summary>
internal sealed class ItemGrid
{
    private readonly List<(float Along, float Across, float Length)> _positions = [];

    /// <summary>Total length of all items and the gaps between them.</summary>
    public float Length { get; private set; }

    public (float Along, float Across, float Length) this[int index] => _positions[index];

    /// <summary>Calculates the position of each item, along the direction in which the list scrolls and across it.</summary>
    /// <param name="getSize">Returns the size of an item. An item with a length of 0 takes up no space.</param>
    /// <param name="perLine">Number of items side by side: 1 for a simple row or column, 0 for as many as fit.</param>
    /// <param name="maxAcross">Available space for the items that are side by side.</param>
    public void Arrange(int count, Func<int, (float Along, float Across)> getSize, int perLine, float maxAcross,
        float gapAlong, float gapAcross)
    {
        _positions.Clear();
        Length = 0;
        float lineStart = 0, lineLength = 0, across = 0;
        int itemsInLine = 0;
        for (int i = 0; i < count; i++)
        {
            (float length, float width) = getSize(i);
            bool isHidden = length <= 0;
            // Allow for rounding errors.
            bool fitsAcross = across + width <= maxAcross + 0.5f;
            bool isLineFull = perLine > 0 ? itemsInLine >= perLine : itemsInLine > 0 && !fitsAcross;
            if (isLineFull && !isHidden)
            {
                lineStart += lineLength + gapAlong;
                lineLength = 0;
                across = 0;
                itemsInLine = 0;
            }

            _positions.Add((lineStart, across, length));
            if (isHidden) continue;

            across += width + gapAcross;
            lineLength = Math.Max(lineLength, length);
            itemsInLine++;
            Length = lineStart + lineLength;
        }
    }

    /// <summary>Returns the range of items that are at least partly between two positions. The end is exclusive.</summary>
    public (int First, int End) GetItemsBetween(float from, float to)
    {
        int first = FindFirst(from, endsAfter: true);
        int end = FindFirst(to, endsAfter: false);
        // Hidden items have no length, so the end could come before the start.
        return (first, Math.Max(first, end));
    }

    /// <summary>
    /// Returns the first item that ends after a position. If <paramref name="endsAfter"/> is false, returns the first item that
    /// starts at the position or later.
    /// </summary>
    private int FindFirst(float position, bool endsAfter)
    {
        // The items are sorted by position, so use a binary search.
        int low = 0, high = _positions.Count;
        while (low < high)
        {
            int middle = (low + high) / 2;
            (float start, _, float length) = _positions[middle];
            bool isMatch = endsAfter ? start + length > position : start >= position;
            if (isMatch) high = middle;
            else low = middle + 1;
        }
        return low;
    }
}
