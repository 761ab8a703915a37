namespace VelkGame;

/// <summary>A board as its table row lays it out: what stands where at the start, and what its refills bring.</summary>
public sealed class BoardLayout
{
    private static readonly Cell AnyItem = new(EMElementType.Norm, null);

    private readonly Cell[] _cells = new Cell[FightBoard.Rows * FightBoard.Columns];
    private readonly List<Dictionary<string, ElementKind>> _refills = [];
    private readonly Dictionary<int, List<EnergyGift>> _gifts = [];

    /// <summary>A full board of plain items without any rule.</summary>
    public BoardLayout() => Array.Fill(_cells, AnyItem);

    public BoardLayout(SceneDungeonChessboardConfig config, IReadOnlyDictionary<string, ElementKind> kinds) : this()
    {
        string[] rows = config.Content.Split('|');
        for (int row = 0; row < Math.Min(rows.Length, FightBoard.Rows); row++)
        {
            string[] codes = rows[row].Split(';');
            for (int column = 0; column < Math.Min(codes.Length, FightBoard.Columns); column++)
                _cells[row * FightBoard.Columns + column] = Read(codes[column], kinds);
        }

        string[] rule = config.Replenishment.Split(';');
        if (rule.Length == 5 && rule[0] == "1" && kinds.TryGetValue(rule[1], out ElementKind? obstacle))
            NewObstacles = new(obstacle, CellParser.Int(rule[2]), CellParser.Int(rule[3]), CellParser.Int(rule[4]));

        foreach (string refill in CellParser.Split(config.ReplenishChess, ';'))
        {
            IEnumerable<(string Key, ElementKind Kind)> items = from pair in refill.Split('|')
                        let fields = pair.Split('=')
                        where fields.Length == 2 && kinds.ContainsKey(fields[1])
                        select (Key: fields[0], Kind: kinds[fields[1]]);
            _refills.Add(items.ToDictionary(item => item.Key, item => item.Kind));
        }

        foreach (string gift in CellParser.Split(config.ReplenishSpecial, ';'))
        {
            string[] fields = gift.Split('=');
            if (fields.Length == 2) _gifts[CellParser.Int(fields[0])] = [.. fields[1].Split('|').SelectMany(ReadGift)];
        }
    }

    /// <summary>The obstacles that refills may bring; none when null.</summary>
    public ObstacleRefill? NewObstacles { get; }

    public Cell At(int row, int column) => _cells[row * FightBoard.Columns + column];

    /// <summary>The kind that refill number <paramref name="refill"/> (from 1) puts on a square, when it is scripted.</summary>
    public ElementKind? Scripted(int refill, string key) =>
        refill >= 1 && refill <= _refills.Count ? _refills[refill - 1].GetValueOrDefault(key) : null;

    public IReadOnlyList<EnergyGift> GiftsOf(int refill) => _gifts.TryGetValue(refill, out List<EnergyGift>? gifts) ? gifts : [];

    private static Cell Read(string code, IReadOnlyDictionary<string, ElementKind> kinds) => code switch
    {
        "-2" => new(EMElementType.None, null),
        "-1" => new(EMElementType.Null, null),
        _ when kinds.TryGetValue(code, out ElementKind? kind) => new(kind.IsCover ? EMElementType.Norm : kind.Type, kind),
        _ => AnyItem,
    };

    private static IEnumerable<EnergyGift> ReadGift(string order)
    {
        string[] fields = order.Split('>');
        if (fields.Length == 2 && fields[0] is "a" or "b")
            yield return new(fields[0] == "a" ? Role.Camp.Red : Role.Camp.Black, CellParser.ParseInts(fields[1], '&'));
    }

    /// <summary>What stands on a square at the start. A plain item without a kind gets its color by chance.</summary>
    public readonly record struct Cell(EMElementType Type, ElementKind? Kind);

    public sealed record ObstacleRefill(ElementKind Kind, int Probability, int Min, int Max);

    /// <summary>Fighters whose energy a refill fills up, by camp and stance position.</summary>
    public readonly record struct EnergyGift(Role.Camp Camp, int[] Stances);
}
