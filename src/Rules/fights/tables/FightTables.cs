/*
 * Indexes the config rows of fights by ID, or by number pair for colored items and damage factors.
 * The constructor fills every lookup, and the methods then only read them. A missing row has a
 * different result in each kind of lookup: the Find methods return null, GetBoard and
 * GetDamageFactor fall back to a neutral value, and GetItem throws.
 */
namespace VelkGame;

/// <summary>
/// The tables for fights. Each row is parsed once and never changes, so fights on several threads can share them.
/// </summary>
public sealed class FightTables
{
    private readonly Dictionary<string, ElementKind> _elements;
    private readonly Dictionary<int, BuffKind> _buffs;
    private readonly Dictionary<int, SkillKind> _skills;
    private readonly Dictionary<int, BoardLayout> _boards;
    /// <summary>
    /// Indexed directly by the enum values. ElementKind yields colors up to 5 and types up to 7,
    /// hence the sizes 6 and 8.
    /// </summary>
    private readonly ElementKind?[,] _items = new ElementKind?[6, 8];
    /// <summary>
    /// Null means that no row covers the pair, which differs from a row with a factor of 0.
    /// </summary>
    private readonly float?[,] _damageFactors = new float?[6, 6];
    private readonly BoardLayout _plainBoard = new();

    /// <summary>
    /// A table whose value is null counts as empty, so construction still succeeds.
    /// </summary>
    public FightTables(ConfigDataMgr config) : this(
        config.ElementListConfigs.Value?.Values ?? [],
        config.ElementRestrainConfigs.Value?.Values.SelectMany(rows => rows.Values) ?? [],
        config.SceneDungeonChessboardConfigs.Value?.Values ?? [],
        config.RoleSkillListConfigs.Value?.Values ?? [],
        config.NewBuffListConfigs.Value?.Values ?? [])
    {
    }

    public FightTables(
        IEnumerable<ElementListConfig> elements, IEnumerable<ElementRestrainConfig> restraints,
        IEnumerable<SceneDungeonChessboardConfig> boards, IEnumerable<RoleSkillListConfig> skills,
        IEnumerable<NewBuffListConfig> buffs)
    {
        // The items must exist before the loop below and the boards look them up. A repeated ID
        // makes ToDictionary throw.
        _elements = elements.ToDictionary(row => row.ElementID, row => new ElementKind(row));
        for (EMElementColor color = EMElementColor.Red; color <= EMElementColor.Blue; color++)
        {
            for (EMElementType type = EMElementType.Norm; type <= EMElementType.Element; type++)
                _items[(int)color, (int)type] = _elements.GetValueOrDefault(FightUtil.GetElementKey(color, type));
        }

        _buffs = buffs.ToDictionary(row => row.ID, row => new BuffKind(row));
        // Skills receive the parsed buffs, so this must follow the line that fills them.
        _skills = skills.ToDictionary(row => row.ID, row => new SkillKind(row, _buffs));
        _boards = boards.ToDictionary(row => row.ID, row => new BoardLayout(row, _elements));

        foreach (ElementRestrainConfig row in restraints)
        {
            bool isValid = row.Active is >= 0 and < 6 && row.Passivity is >= 0 and < 6;
            // Ratios are in ten-thousandths: 15000 becomes 1.5. If a pair occurs twice, the last
            // row wins.
            if (isValid) _damageFactors[row.Active, row.Passivity] = row.HarmRatio / 10000f;
        }
    }

    /// <summary>Returns the plain or special item of a color.</summary>
    public ElementKind GetItem(EMElementColor color, EMElementType type = EMElementType.Norm) =>
        _items[(int)color, (int)type] ?? throw new KeyNotFoundException($"The element table has no {color} {type}.");

    public ElementKind? FindElement(string id) => _elements.GetValueOrDefault(id);

    public BuffKind? FindBuff(int id) => _buffs.GetValueOrDefault(id);

    public SkillKind? FindSkill(int id) => _skills.GetValueOrDefault(id);

    /// <summary>
    /// All unknown IDs share one plain board.
    /// </summary>
    public BoardLayout GetBoard(int id) => _boards.GetValueOrDefault(id) ?? _plainBoard;

    /// <summary>Returns the damage factor of one element against another.</summary>
    public float GetDamageFactor(int attacker, int target) =>
        attacker is >= 0 and < 6 && target is >= 0 and < 6 ? _damageFactors[attacker, target] ?? 1 : 1;
}
