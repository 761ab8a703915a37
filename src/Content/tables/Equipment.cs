using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>Materials and equipment. There's a set of six pieces for each quality of heroes.</summary>
static class EquipmentTables
{
    private const int FirstMaterial = 5001;
    private const int FirstPiece = 5101;
    private const int PiecesPerSet = 10;

    private static readonly string[] Materials =
    [
        "timber", "hide", "thread", "iron", "coal", "bone", "feather", "fang", "amber", "runestone",
        "leather", "cloth", "steel", "gold",
    ];

    /// <summary>Materials that are made from others.</summary>
    private static readonly (string Product, string[] Parts, int Coins)[] Refined =
    [
        ("leather", ["hide", "hide", "thread"], 200),
        ("cloth", ["thread", "thread", "feather"], 200),
        ("steel", ["iron", "iron", "coal"], 400),
        ("gold", ["amber", "coal", "runestone"], 1500),
    ];

    /// <summary>
    /// The pieces of a set: their bonus in the first set, and their material in the first three sets and in later ones.
    /// </summary>
    private static readonly (string Name, FightPropertyType Bonus, double Amount, string Early, string Late)[] Pieces =
    [
        ("sword", Attack, 10, "iron", "steel"),
        ("helmet", Defense, 3, "hide", "leather"),
        ("armour", Life, 110, "hide", "steel"),
        ("boots", Life, 60, "timber", "leather"),
        ("shield", Defense, 4, "timber", "steel"),
        ("ring", Attack, 5, "bone", "gold"),
    ];

    /// <summary>Second material of each set.</summary>
    private static readonly string[] SecondMaterials =
        ["thread", "thread", "bone", "feather", "fang", "amber", "runestone", "runestone"];

    public static void Write(TableSet tables)
    {
        WriteMaterials(tables);
        for (int set = 0; set <= HeroGrowth.MaxQuality; set++)
        {
            for (int i = 0; i < Pieces.Length; i++) WritePiece(tables, set, i);
        }
    }

    /// <summary>Returns the IDs of the pieces that heroes of a quality wear.</summary>
    public static IEnumerable<int> GetPieces(int quality) => Pieces.Select((_, i) => FirstPiece + quality * PiecesPerSet + i);

    /// <summary>Returns what a complete set adds to an attribute.</summary>
    public static double GetTotalBonus(FightPropertyType type, int quality) =>
        Pieces.Where(piece => piece.Bonus == type).Sum(piece => piece.Amount) * GetSetFactor(quality);

    /// <summary>IDs of the materials that aren't made from others.</summary>
    public static IEnumerable<int> PlainMaterials => Enumerable.Range(FirstMaterial, Materials.Length - Refined.Length);

    public static int GetMaterialId(string name) => FirstMaterial + Array.IndexOf(Materials, name);

    /// <summary>Returns the materials that a set requires.</summary>
    public static IEnumerable<string> GetMaterials(int set) =>
        Pieces.Select(piece => set < 3 ? piece.Early : piece.Late).Append(SecondMaterials[set]).Distinct();

    /// <summary>Returns what a refined material is made from, or the material itself if it's a plain one.</summary>
    public static IEnumerable<string> GetRawMaterials(string material) =>
        Array.Find(Refined, recipe => recipe.Product == material).Parts?.Distinct() ?? [material];

    private static double GetSetFactor(int set) => Math.Pow(1.45, set);

    private static void WriteMaterials(TableSet tables)
    {
        for (int i = 0; i < Materials.Length; i++)
        {
            new Item(FirstMaterial + i, ItemBase.ItemType.EquipPart, "material-" + Materials[i])
            {
                Describe = "MaterialDescribe", Star = i < 10 ? 1 : 3, Tab = ItemBase.TableType.Equip, Price = i < 10 ? 20 : 150,
                Sources = [Item.Campaign],
            }.AddTo(tables);
        }
        foreach ((string made, string[] of, int coins) in Refined)
            AddRecipe(tables, GetMaterialId(made), coins, of.CountBy(name => name).Select(part => Cell.Pair(GetMaterialId(part.Key), part.Value)));
    }

    private static void WritePiece(TableSet tables, int set, int i)
    {
        (string name, FightPropertyType bonus, double amount, string early, string late) = Pieces[i];
        int id = FirstPiece + set * PiecesPerSet + i;
        new Item(id, ItemBase.ItemType.Equip, $"{name}-{set + 1}")
        {
            Describe = "EquipmentDescribe", Star = Math.Min(set + 1, 5), Tab = ItemBase.TableType.Equip, Price = 100 * (set + 1),
            Sources = [Item.Campaign],
        }.AddTo(tables);
        string main = Cell.Flat(bonus, amount * GetSetFactor(set));
        tables.Add(
            new EquipListConfig
            {
                EquipID = id,
                Attribute = name switch
                {
                    "ring" => Cell.List(main, Cell.Flat(Crit, 50 * (set + 1))),
                    "boots" => Cell.List(main, Cell.Flat(AntiCrit, 50 * (set + 1))),
                    "shield" => Cell.List(main, Cell.Flat(Block, 50 * (set + 1))),
                    _ => main,
                },
            },
            id);
        AddRecipe(tables, id, coins: 300 * (set + 1) * (set + 1),
            [Cell.Pair(GetMaterialId(set < 3 ? early : late), 2 + set), Cell.Pair(GetMaterialId(SecondMaterials[set]), 1 + set)]);
    }

    private static void AddRecipe(TableSet tables, int id, int coins, IEnumerable<string> parts) => tables.Add(
        new EquipCompoundConfig
        {
            EquipID = id, CompoundList = Cell.List(parts), Consume = coins,
            ConsumeList = Cell.Pair((int)Common.CURRENCY_TYPE.CURRENCY_TYPE_MONEY, coins),
        },
        id);
}
