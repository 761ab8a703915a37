using System.Numerics;

namespace VelkGame;

/// <summary>
/// An item on the board. A fight always uses the same 63 objects: a refill changes what they contain, and moving items swap their
/// squares.
/// </summary>
public sealed class ItemCellData
{
    /// <summary>Duration of an item's movement after a refill, in seconds.</summary>
    public const float createItemTime = 0.25f;

    private Layer _body;
    private Layer _cover;

    public int row { get; private set; }
    public int column { get; private set; }
    public string key => FightBoard.GetKey(row, column);
    public string UpKey => FightBoard.GetKey(row + 1, column);
    public string DownKey => FightBoard.GetKey(row - 1, column);
    public string LeftKey => FightBoard.GetKey(row, column - 1);
    public string RightKey => FightBoard.GetKey(row, column + 1);
    public Vector2 localPos => new(column * FightUtil.gridCellSize, row * FightUtil.gridCellSize);

    public EMItemActive currActive { get; set; }
    public EMElementType currType { get; set; }
    public EMElementColor currColor { get; private set; }

    /// <summary>
    /// Whether the player tapped or swapped this item. If the clear creates a special item, it appears on this item's square.
    /// </summary>
    public bool isClick { get; set; }

    /// <summary>Whether the item is marked as part of a pair of special items that would fuse.</summary>
    public bool isShowNearSpecial { get; set; }

    /// <summary>Position before the current refill; null if the item hasn't moved.</summary>
    public Vector2? movePos { get; set; }

    /// <summary>Sound to play when the next refill moves the item.</summary>
    public string playReplenishSound { get; set; } = "";

    public ElementKind? Kind => _body.Kind;
    public ElementKind? Cover => _cover.Kind;
    public ElementListConfig? config => _body.Kind?.Config;

    public bool IsCoexist => _cover.Kind is not null;
    public bool IsSpecialType => currType is >= EMElementType.Bomb and <= EMElementType.Element;
    public bool IsNormChange => currType == EMElementType.Norm && !IsCoexist && currColor != EMElementColor.None;
    public bool IsFixedPos => TopLayer.Kind?.Config.IsFixed == 1;
    public bool IsBlocked => TopLayer.Kind?.Config.IsBlocked == 1;

    /// <summary>The cover or, if there's none, the item itself. ClearCounts and CurrBoutCounts refer to the same one.</summary>
    public ElementKind? Obstacle => TopLayer.Kind;
    public int ClearCounts { get => TopLayer.Hits; set => TopLayer.Hits = value; }
    public int CurrBoutCounts { get => TopLayer.Countdown; set => TopLayer.Countdown = value; }

    public float DelAllTime => (config?.DelTime ?? 0) + 0.2f + 0.2f;

    private ref Layer TopLayer => ref _cover.Kind is null ? ref _body : ref _cover;

    /// <summary>Returns a snapshot for the view.</summary>
    public ItemSnapshot GetSnapshot() => new(
        key, localPos, movePos, currType, currColor, _body.Icon, _cover.Icon, isShowNearSpecial, playReplenishSound,
        config?.DelTime ?? 0, ClearCounts, CurrBoutCounts);

    internal void MoveTo(int newRow, int newColumn)
    {
        row = newRow;
        column = newColumn;
    }

    internal void SetKind(ElementKind kind)
    {
        Reset(kind.Type);
        _body = new Layer(kind);
        currColor = kind.Color;
    }

    /// <summary>Changes the color of a plain item and keeps its cover.</summary>
    internal void Recolor(ElementKind kind)
    {
        _body = new Layer(kind);
        currColor = kind.Color;
    }

    /// <summary>
    /// Removes everything from the item. Depending on the type, it becomes a hole, an empty square or a plain item without a
    /// color.
    /// </summary>
    internal void Reset(EMElementType type)
    {
        _body = default;
        _cover = default;
        currActive = EMItemActive.Norm;
        currType = type;
        currColor = EMElementColor.None;
        isClick = false;
        isShowNearSpecial = false;
    }

    internal void AddCover(ElementKind kind) => _cover = new Layer(kind);

    internal void RemoveCover() => _cover = default;

    /// <summary>Keeps the item on the board although it was part of a clear.</summary>
    internal void KeepOnBoard()
    {
        currActive = EMItemActive.Norm;
        if (Kind is not null) currType = Kind.Type;
    }

    /// <summary>An item or a cover, with its remaining hits and countdown.</summary>
    private struct Layer(ElementKind kind)
    {
        public readonly ElementKind? Kind = kind;
        public int Hits = kind.Hits;
        public int Countdown = kind.Countdown;

        public readonly string Icon
        {
            get
            {
                if (Kind is null) return "";
                if (Hits <= 0 || Kind.IconsByHits.Length == 0) return Kind.Config.Icon;
                return Kind.IconsByHits[Math.Min(Hits, Kind.IconsByHits.Length) - 1];
            }
        }
    }
}

/// <summary>A copy of a board item's state, for animations that continue after the item has changed.</summary>
/// <param name="MoveFrom">Where the item's movement to <paramref name="Position"/> starts; null if the item isn't moving.</param>
/// <param name="DelTime">Seconds that the item takes to disappear.</param>
/// <param name="Hits">Remaining hits until an obstacle breaks.</param>
/// <param name="Countdown">Remaining refills until an obstacle takes effect.</param>
public readonly record struct ItemSnapshot(
    string Key, Vector2 Position, Vector2? MoveFrom, EMElementType Type, EMElementColor Color, string Icon, string CoverIcon,
    bool NearSpecial, string Sound, float DelTime, int Hits, int Countdown);
