using System.Numerics;

namespace VelkGame;

/// <summary>
/// One item of the board. The 63 records of a fight are never replaced: a refill dresses them anew, and two of them trade
/// squares when something moves.
/// </summary>
public sealed class ItemCellData
{
    /// <summary>Seconds in which an item moves to its new place after a refill.</summary>
    public const float createItemTime = 0.25f;

    private Layer _body;
    private Layer _cover;

    public int row { get; private set; }
    public int column { get; private set; }
    public string key => FightBoard.Key(row, column);
    public string UpKey => FightBoard.Key(row + 1, column);
    public string DownKey => FightBoard.Key(row - 1, column);
    public string LeftKey => FightBoard.Key(row, column - 1);
    public string RightKey => FightBoard.Key(row, column + 1);
    public Vector2 localPos => new(column * FightUtil.gridCellSize, row * FightUtil.gridCellSize);

    public EMItemActive currActive { get; set; }
    public EMElementType currType { get; set; }
    public EMElementColor currColor { get; private set; }

    /// <summary>The tapped item of a clear, or one of the two swapped: a special item made from the clear stands here.</summary>
    public bool isClick { get; set; }

    /// <summary>The item belongs to a pair of special items that fuse when one is tapped.</summary>
    public bool isShowNearSpecial { get; set; }

    /// <summary>Where the refill under way took the item from; none when it didn't move.</summary>
    public Vector2? movePos { get; set; }

    /// <summary>Sounds when the next refill moves the item.</summary>
    public string playReplenishSound { get; set; } = "";

    public ElementKind? Kind => _body.Kind;
    public ElementKind? Cover => _cover.Kind;
    public ElementListConfig? config => _body.Kind?.Config;

    public bool IsCoexist => _cover.Kind is not null;
    public bool IsSpecialType => currType is >= EMElementType.Bomb and <= EMElementType.Element;
    public bool IsNormChange => currType == EMElementType.Norm && !IsCoexist && currColor != EMElementColor.None;
    public bool IsFixedPos => Top.Kind?.Config.IsFixed == 1;
    public bool IsBlocked => Top.Kind?.Config.IsBlocked == 1;

    /// <summary>The cover of a covered item, else the item itself: what obstacle rules are about.</summary>
    public ElementKind? Obstacle => Top.Kind;
    public int ClearCounts { get => Top.Hits; set => Top.Hits = value; }
    public int CurrBoutCounts { get => Top.Countdown; set => Top.Countdown = value; }

    public float DelAllTime => (config?.DelTime ?? 0) + 0.2f + 0.2f;

    private ref Layer Top => ref _cover.Kind is null ? ref _body : ref _cover;

    /// <summary>What a view draws on the item's square, as it stands now.</summary>
    public ItemSnapshot Show() => new(
        key, localPos, movePos, currType, currColor, _body.Icon, _cover.Icon, isShowNearSpecial, playReplenishSound,
        config?.DelTime ?? 0, ClearCounts, CurrBoutCounts);

    internal void Place(int newRow, int newColumn) => (row, column) = (newRow, newColumn);

    internal void Dress(ElementKind kind)
    {
        Empty(kind.Type);
        _body = new Layer(kind);
        currColor = kind.Color;
    }

    /// <summary>Gives a plain item another color and leaves its cover on it.</summary>
    internal void Recolor(ElementKind kind)
    {
        _body = new Layer(kind);
        currColor = kind.Color;
    }

    /// <summary>Takes everything off the item; what stays is a hole, an empty place or a plain item without a color.</summary>
    internal void Empty(EMElementType type)
    {
        _body = _cover = default;
        currActive = EMItemActive.Norm;
        currType = type;
        currColor = EMElementColor.None;
        isClick = isShowNearSpecial = false;
    }

    internal void LayCover(ElementKind kind) => _cover = new Layer(kind);

    internal void TakeCover() => _cover = default;

    /// <summary>Takes the item back from a clear that didn't break it.</summary>
    internal void Keep()
    {
        currActive = EMItemActive.Norm;
        if (Kind is not null) currType = Kind.Type;
    }

    private struct Layer(ElementKind kind)
    {
        public readonly ElementKind? Kind = kind;
        public int Hits = kind.Hits;
        public int Countdown = kind.Countdown;

        public readonly string Icon =>
            Kind is null ? ""
            : Hits > 0 && Kind.Icons.Length > 0 ? Kind.Icons[Math.Min(Hits, Kind.Icons.Length) - 1]
            : Kind.Config.Icon;
    }
}

/// <summary>A board item at a certain time, for animations that continue after the item has changed.</summary>
/// <param name="MoveFrom">Where its move to <paramref name="Position"/> begins; none when it doesn't move.</param>
/// <param name="DelTime">Seconds in which it goes when it is cleared.</param>
/// <param name="Hits">Hits that an obstacle still takes, and the refills until it does something by itself.</param>
public readonly record struct ItemSnapshot(
    string Key, Vector2 Position, Vector2? MoveFrom, EMElementType Type, EMElementColor Color, string Icon, string CoverIcon,
    bool NearSpecial, string Sound, float DelTime, int Hits, int Countdown);
