using System.Globalization;

namespace VelkGame;

/// <summary>
/// The board of a fight: its squares and the items on them. Row 0 is at the bottom. Items move up toward the enemies to fill
/// gaps.
/// </summary>
public sealed class FightBoard
{
    public const int Rows = FightUtil.mapRow;
    public const int Columns = FightUtil.mapColumn;

    /// <summary>Up, down, left, right. All rules check neighbors in this order.</summary>
    private static readonly (int Row, int Column)[] Directions = [(1, 0), (-1, 0), (0, -1), (0, 1)];

    private const int Up = 0;
    private const int Down = 1;
    private const int Left = 2;
    private const int Right = 3;

    private const int MinLineLength = 3;

    private static readonly string[] Keys =
    [
        .. from row in Enumerable.Range(0, Rows)
           from column in Enumerable.Range(0, Columns)
           select FormatSquareKey(row, column),
    ];

    private readonly ItemCellData[] _squares = new ItemCellData[Rows * Columns];

    public FightBoard()
    {
        for (int row = Rows - 1; row >= 0; row--)
        {
            for (int column = 0; column < Columns; column++)
            {
                var item = new ItemCellData();
                Items.Add(item);
                PlaceItem(item, row, column);
            }
        }
    }

    /// <summary>All items in the order of their creation, wherever they are now.</summary>
    public List<ItemCellData> Items { get; } = new(Rows * Columns);

    public static bool Contains(int row, int column) => row is >= 0 and < Rows && column is >= 0 and < Columns;

    public static string GetKey(int row, int column) =>
        Contains(row, column) ? Keys[row * Columns + column] : FormatSquareKey(row, column);

    public ItemCellData? At(int row, int column) => Contains(row, column) ? _squares[row * Columns + column] : null;

    public ItemCellData? Find(string key)
    {
        int square = Array.IndexOf(Keys, key);
        return square < 0 ? null : _squares[square];
    }

    public void Swap(ItemCellData one, ItemCellData other)
    {
        (int row, int column) = (one.row, one.column);
        PlaceItem(one, other.row, other.column);
        PlaceItem(other, row, column);
    }

    public NeighborList GetNeighbors(ItemCellData item) => new(this, item);

    /// <summary>Returns an item and all others that are connected to it, depth first.</summary>
    /// <param name="belongs">
    /// Returns whether an item belongs to the group. The arguments are <paramref name="start"/> and that item.
    /// </param>
    public List<ItemCellData> GetConnectedItems(ItemCellData start, Func<ItemCellData, ItemCellData, bool> belongs)
    {
        List<ItemCellData> group = [start];
        // One bit for each of the 63 squares.
        ulong seen = GetSquareBit(start);
        AddConnected(start);
        return group;

        void AddConnected(ItemCellData from)
        {
            foreach (ItemCellData next in GetNeighbors(from))
            {
                bool isSeen = (seen & GetSquareBit(next)) != 0;
                if (isSeen || !belongs(start, next)) continue;

                seen |= GetSquareBit(next);
                group.Add(next);
                AddConnected(next);
            }
        }
    }

    /// <summary>Returns the adjacent items of one color that a tap clears.</summary>
    public List<ItemCellData> GetColorGroup(ItemCellData start) =>
        GetConnectedItems(start, static (first, next) => next.currType == EMElementType.Norm && IsSameKind(first, next));

    /// <summary>Returns the connected obstacles or covers of the same kind.</summary>
    public List<ItemCellData> GetObstacleGroup(ItemCellData start) =>
        GetConnectedItems(start, static (first, next) => next.Obstacle == first.Obstacle);

    /// <summary>Returns whether the item is in a line of three or more.</summary>
    public bool IsInLine(ItemCellData item) =>
        1 + CountSameKindInDirection(item, Up) + CountSameKindInDirection(item, Down) >= MinLineLength
        || 1 + CountSameKindInDirection(item, Left) + CountSameKindInDirection(item, Right) >= MinLineLength;

    /// <summary>Returns the item and all lines of three or more that it's in.</summary>
    public List<ItemCellData> GetItemsInSameLines(ItemCellData item)
    {
        List<ItemCellData> lines = [item];
        AddLineThrough(lines, item, Up, Down);
        AddLineThrough(lines, item, Left, Right);
        return lines;
    }

    /// <summary>Counts the items of the same kind in the item's row and column.</summary>
    public (int Row, int Column) CountSameKindInRowAndColumn(ItemCellData item)
    {
        int inRow = 0;
        int inColumn = 0;
        foreach (ItemCellData other in Items)
        {
            if (other.currType is EMElementType.None or EMElementType.Null or EMElementType.Obstacle) continue;
            if (!IsSameKind(item, other)) continue;

            if (other.row == item.row) inRow++;
            if (other.column == item.column) inColumn++;
        }
        return (inRow, inColumn);
    }

    /// <summary>Adds the other items of the line through an item, if the line has at least three items.</summary>
    private void AddLineThrough(List<ItemCellData> lines, ItemCellData item, int direction, int opposite)
    {
        int ahead = CountSameKindInDirection(item, direction);
        int behind = CountSameKindInDirection(item, opposite);
        int length = ahead + 1 + behind;
        if (length < MinLineLength) return;

        for (int step = 1; step <= ahead; step++) lines.Add(GetItemInDirection(item, direction, step)!);
        for (int step = 1; step <= behind; step++) lines.Add(GetItemInDirection(item, opposite, step)!);
    }

    /// <summary>Counts the consecutive items of the same kind in one direction from an item.</summary>
    private int CountSameKindInDirection(ItemCellData item, int direction)
    {
        int length = 0;
        while (GetItemInDirection(item, direction, length + 1) is { } next && IsSameKind(item, next)) length++;
        return length;
    }

    private ItemCellData? GetItemInDirection(ItemCellData item, int direction, int steps) =>
        At(item.row + Directions[direction].Row * steps, item.column + Directions[direction].Column * steps);

    private static bool IsSameKind(ItemCellData one, ItemCellData other) => one.Kind is not null && one.Kind == other.Kind;

    private static string FormatSquareKey(int row, int column) => string.Create(CultureInfo.InvariantCulture, $"{row}_{column}");

    private static ulong GetSquareBit(ItemCellData item) => 1ul << (item.row * Columns + item.column);

    private void PlaceItem(ItemCellData item, int row, int column)
    {
        item.MoveTo(row, column);
        _squares[row * Columns + column] = item;
    }

    /// <summary>The neighbors of a square, up to four. Enumerating them doesn't allocate memory.</summary>
    public readonly struct NeighborList(FightBoard board, ItemCellData item)
    {
        public Enumerator GetEnumerator() => new(board, item.row, item.column);

        public bool Any(Func<ItemCellData, bool> test)
        {
            foreach (ItemCellData next in this)
                if (test(next)) return true;
            return false;
        }

        public List<ItemCellData> Where(Func<ItemCellData, bool> test)
        {
            List<ItemCellData> found = [];
            foreach (ItemCellData next in this)
                if (test(next)) found.Add(next);
            return found;
        }

        public struct Enumerator(FightBoard board, int row, int column)
        {
            private int _direction = -1;

            public ItemCellData Current { get; private set; } = null!;

            public bool MoveNext()
            {
                while (_direction < Directions.Length - 1)
                {
                    _direction++;
                    (int rows, int columns) = Directions[_direction];
                    ItemCellData? neighbor = board.At(row + rows, column + columns);
                    if (neighbor is null) continue;

                    Current = neighbor;
                    return true;
                }
                return false;
            }
        }
    }
}
