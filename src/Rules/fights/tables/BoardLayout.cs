namespace VelkGame;

/// <summary>A parsed row of the board table: the squares at the start of the fight, and what refills add.</summary>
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

        NewObstacles = ParseObstacleRefill(config.Replenishment, kinds);

        foreach (string refill in CellParser.SplitCell(config.ReplenishChess, ';'))
            _scriptedRefills.Add(ParseScriptedRefill(refill, kinds));

        foreach (string refill in CellParser.SplitCell(config.ReplenishSpecial, ';'))
        {
            string[] fields = refill.Split('=');
            if (fields.Length != 2) continue;

            int number = CellParser.ParseInt(fields[0]);
            _energyGifts[number] = [.. fields[1].Split('|').SelectMany(ParseEnergyGift)];
        }
    }

    /// <summary>The obstacles that refills can add; null if there are none.</summary>
    public ObstacleRefill? NewObstacles { get; }

    public Cell At(int row, int column) => _cells[row * FightBoard.Columns + column];

    /// <summary>Returns the item that a refill must put on a square, or null if it's random.</summary>
    /// <param name="refill">Number of the refill, starting at 1.</param>
    public ElementKind? GetScriptedItem(int refill, string key) =>
        refill >= 1 && refill <= _scriptedRefills.Count ? _scriptedRefills[refill - 1].GetValueOrDefault(key) : null;

    public IReadOnlyList<EnergyGift> GetEnergyGifts(int refill) =>
        _energyGifts.TryGetValue(refill, out List<EnergyGift>? gifts) ? gifts : [];

    private static Cell ParseCell(string code, IReadOnlyDictionary<string, ElementKind> kinds) => code switch
    {
        "-2" => new(EMElementType.None, null),
        "-1" => new(EMElementType.Null, null),
        _ when kinds.TryGetValue(code, out ElementKind? kind) => new(kind.IsCover ? EMElementType.Norm : kind.Type, kind),
        _ => AnyItem,
    };

    /// <summary>
    /// Parses the rule for new obstacles. For example, "1;ice;3000;0;2" adds up to two frozen items per refill.
    /// </summary>
    private static ObstacleRefill? ParseObstacleRefill(string text, IReadOnlyDictionary<string, ElementKind> kinds)
    {
        string[] fields = text.Split(';');
        bool isActive = fields.Length == 5 && fields[0] == "1";
        if (!isActive || !kinds.TryGetValue(fields[1], out ElementKind? obstacle)) return null;

        return new ObstacleRefill(
            obstacle,
            Probability: CellParser.ParseInt(fields[2]),
            Min: CellParser.ParseInt(fields[3]),
            Max: CellParser.ParseInt(fields[4]));
    }

    /// <summary>
    /// Parses which items a refill puts on which squares. "0_0=ice|0_1=2" stands for ice on square 0_0 and item 2 on square 0_1.
    /// </summary>
    private static Dictionary<string, ElementKind> ParseScriptedRefill(
        string text, IReadOnlyDictionary<string, ElementKind> kinds)
    {
        Dictionary<string, ElementKind> items = [];
        foreach (string pair in text.Split('|'))
        {
            string[] fields = pair.Split('=');
            if (fields.Length == 2 && kinds.TryGetValue(fields[1], out ElementKind? kind)) items.Add(fields[0], kind);
        }
        return items;
    }

    /// <summary>
    /// Parses which fighters get full energy with a refill. "a>2&amp;3" stands for positions 2 and 3 in the stance of the
    /// player's team; "b" is the other side. Invalid texts are ignored.
    /// </summary>
    private static IEnumerable<EnergyGift> ParseEnergyGift(string text)
    {
        string[] fields = text.Split('>');
        if (fields.Length != 2 || fields[0] is not ("a" or "b")) yield break;

        Role.Camp side = fields[0] == "a" ? Role.Camp.Red : Role.Camp.Black;
        yield return new(side, CellParser.ParseInts(fields[1], '&'));
    }

    /// <summary>A square at the start of the fight. A plain item without a kind gets a random color.</summary>
    public readonly record struct Cell(EMElementType Type, ElementKind? Kind);

    public sealed record ObstacleRefill(ElementKind Kind, int Probability, int Min, int Max);

    /// <summary>The fighters that get full energy with a refill, by side and position in the stance.</summary>
    public readonly record struct EnergyGift(Role.Camp Camp, int[] Stances);
}
