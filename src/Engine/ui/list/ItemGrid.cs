namespace VelkGame.Engine;

public enum ListLayout
{
    /// <summary>One below the other.</summary>
    Column,
    /// <summary>One beside the other.</summary>
    Row,
    /// <summary>Lines from left to right; scrolls down.</summary>
    Grid,
    /// <summary>Columns from top to bottom; scrolls to the right.</summary>
    GridAcross
}

/// <summary>Where a list's items stand. "Along" is the way in which the list scrolls, "across" the other one.</summary>
internal sealed class ItemGrid
{
    private readonly List<(float Along, float Across, float Length)> _places = [];

    /// <summary>The room that all items take along.</summary>
    public float Length { get; private set; }

    public (float Along, float Across, float Length) this[int index] => _places[index];

    /// <param name="sizeOf">Along and across; an item without length along takes no room at all.</param>
    /// <param name="perLine">Items beside each other: 1 for a plain row or column, 0 for as many as fit.</param>
    public void Arrange(int count, Func<int, (float Along, float Across)> sizeOf, int perLine, float room,
        float gapAlong, float gapAcross)
    {
        _places.Clear();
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
            _places.Add((lineStart, across, along));
            if (along <= 0) continue;
            across += width + gapAcross;
            line = Math.Max(line, along);
            inLine++;
            Length = lineStart + line;
        }
    }

    /// <summary>The items that lie at least partly between two places, the last one excluded.</summary>
    public (int First, int End) Between(float from, float to)
    {
        // Hidden items take no room and may stand before the first that is seen.
        int first = FirstFrom(from, byEnd: true);
        return (first, Math.Max(first, FirstFrom(to, byEnd: false)));
    }

    private int FirstFrom(float along, bool byEnd)
    {
        int low = 0, high = _places.Count;
        while (low < high)
        {
            int middle = (low + high) / 2;
            (float start, _, float length) = _places[middle];
            if (byEnd ? start + length > along : start >= along) high = middle;
            else low = middle + 1;
        }
        return low;
    }
}
