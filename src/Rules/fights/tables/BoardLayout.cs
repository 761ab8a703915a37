namespace VelkGame;

/// <summary>A row of the table of boards: the squares at the start, and what refills add.</summary>
public sealed class BoardLayout
{
    private static readonly Cell AnyItem = new(EMElementType.Norm, null);

    private readonly Cell[] _cells = new Cell[FightBoard.Rows * FightBoard.Columns];
    private readonly List<Dictionary<string, ElementKind>> _scriptedRefills = [];
    private readonly Dictionary<int, List<EnergyGift>> _energyGifts = [];

    /// <summary>Creates a full board of plain items without special rules.</summary>
    public BoardLayout() => Array.Fill(_cells, AnyItem);

    public BoardLayout(SceneDungeonChessboardConfig config, IReadOnlyDictionary<string, ElementKind> kinds) : this()
    {
        string[] rows = config.Content.Split('|');
        for (int row = 0; row < Math.Min(rows.Length, FightBoard.Rows); row++)
        {
            string[] codes = rows[row].Split(';');
            for (int column = 0; column < Math.Min(codes.Length, FightBoard.Columns); column++)
                _cells[row * FightBoard.Columns + column] = ParseCell(codes[column], kinds);
        }

        string[] rule = config.Replenishment.Split(';');
        if (rule.Length == 5 && rule[0] == "1" && kinds.TryGetValue(rule[1], out ElementKind? obstacle))
            NewObstacles = new(obstacle, CellParser.ParseInt(rule[2]), CellParser.ParseInt(rule[3]), CellParser.ParseInt(rule[4]));

        foreach (string refill in CellParser.Split(config.ReplenishChess, ';'))
        {
            IEnumerable<(string Key, ElementKind Kind)> items = from pair in refill.Split('|')
                        let fields = pair.Split('=')
                        where fields.Length == 2 && kinds.ContainsKey(fields[1])
                        select (Key: fields[0], Kind: kinds[fields[1]]);
            _scriptedRefills.Add(items.ToDictionary(item => item.Key, item => item.Kind));
        }

        foreach (string gift in CellParser.Split(config.ReplenishSpecial, ';'))
        {
            string[] fields = gift.Split('=');
            if (fields.Length == 2) _energyGifts[CellParser.ParseInt(fields[0])] = [.. fields[1].Split('|').SelectMany(ParseEnergyGift)];
        }
    }

    /// <summary>The obstacles that refills can add; null if there are none.</summary>
    public ObstacleRefill? NewObstacles { get; }

    public Cell At(int row, int column) => _cells[row * FightBoard.Columns + column];

    /// <summary>Returns the item that a refill must put on a square, or null if it's random.</summary>
    /// <param name="refill">Number of the refill, starting at 1.</param>
    public ElementKind? GetScriptedItem(int refill, string key) =>
        refill >= 1 && refill <= _scriptedRefills.Count ? _scriptedRefills[refill - 1].GetValueOrDefault(key) : null;

    public IReadOnlyList<EnergyGift> GetEnergyGifts(int refill) => _energyGifts.TryGetValue(refill, out List<EnergyGift>? gifts) ? gifts : [];

    private static Cell ParseCell(string code, IReadOnlyDictionary<string, ElementKind> kinds) => code switch
    {
        "-2" => new(EMElementType.None, null),
        "-1" => new(EMElementType.Null, null),
        _ when kinds.TryGetValue(code, out ElementKind? kind) => new(kind.IsCover ? EMElementType.Norm : kind.Type, kind),
        _ => AnyItem,
    };

    private static IEnumerable<EnergyGift> ParseEnergyGift(string text)
    {
        string[] fields = text.Split('>');
        if (fields.Length == 2 && fields[0] is "a" or "b")
            yield return new(fields[0] == "a" ? Role.Camp.Red : Role.Camp.Black, CellParser.ParseInts(fields[1], '&'));
    }

    /// <summary>A square at the start of the fight. A plain item without a kind gets a random color.</summary>
    public readonly record struct Cell(EMElementType Type, ElementKind? Kind);

    public sealed record ObstacleRefill(ElementKind Kind, int Probability, int Min, int Max);

    /// <summary>The fighters that get full energy with a refill, by side and position in the stance.</summary>
    public readonly record struct EnergyGift(Role.Camp Camp, int[] Stances);
}
