namespace VelkGame.Engine;

public enum ListLayout
{
    /// <summary>One below the other.</summary>
    Column,
    /// <summary>Side by side.</summary>
    Row,
    /// <summary>Rows from left to right. Scrolls vertically.</summary>
    Grid,
    /// <summary>Columns from top to bottom. Scrolls horizontally.</summary>
    GridAcross
}

/// <summary>
/// Calculates the positions of a list's items. "Along" is the direction in which the list scrolls, and "across" the other one.
/// </summary>
internal sealed class ItemGrid
{
    private readonly List<(float Along, float Across, float Length)> _positions = [];

    /// <summary>Total length of the items.</summary>
    public float Length { get; private set; }

    public (float Along, float Across, float Length) this[int index] => _positions[index];

    /// <param name="sizeOf">Returns the size of an item. If its length is 0, it takes up no space.</param>
    /// <param name="perLine">Number of items side by side: 1 for a simple row or column, 0 for as many as fit.</param>
    public void Arrange(int count, Func<int, (float Along, float Across)> sizeOf, int perLine, float room,
        float gapAlong, float gapAcross)
    {
        _positions.Clear();
        Length = 0;
        float across = 0, line = 0, lineStart = 0;
        int inLine = 0;
        for (int i = 0; i < count; i++)
        {
            (float along, float width) = sizeOf(i);
            bool full = perLine > 0 ? inLine >= perLine : inLine > 0 && across + width > room + 0.5f;
            if (full && along > 0)
            {
                lineStart += line + gapAlong;
                (across, line, inLine) = (0, 0, 0);
            }
            _positions.Add((lineStart, across, along));
            if (along <= 0) continue;
            across += width + gapAcross;
            line = Math.Max(line, along);
            inLine++;
            Length = lineStart + line;
        }
    }

    /// <summary>Returns the items that are at least partly between two positions. The end is exclusive.</summary>
    public (int First, int End) GetRange(float from, float to)
    {
        // Hidden items have no length, so the end could otherwise come before the start.
        int first = FindFirst(from, byEnd: true);
        return (first, Math.Max(first, FindFirst(to, byEnd: false)));
    }

    private int FindFirst(float along, bool byEnd)
    {
        int low = 0, high = _positions.Count;
        while (low < high)
        {
            int middle = (low + high) / 2;
            (float start, _, float length) = _positions[middle];
            if (byEnd ? start + length > along : start >= along) high = middle;
            else low = middle + 1;
        }
        return low;
    }
}
