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
    private static readonly (string Made, string[] Of, int Coins)[] Refined =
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
    private static readonly string[] Trimmings =
        ["thread", "thread", "bone", "feather", "fang", "amber", "runestone", "runestone"];

    public static void Write(TableSet t)
    {
        WriteMaterials(t);
        for (int set = 0; set <= HeroGrowth.TopQuality; set++)
        {
            for (int i = 0; i < Pieces.Length; i++) WritePiece(t, set, i);
        }
    }

    /// <summary>Returns the IDs of the pieces that heroes of a quality wear.</summary>
    public static IEnumerable<int> Set(int quality) => Pieces.Select((_, i) => FirstPiece + quality * PiecesPerSet + i);

    /// <summary>Returns what a complete set adds to an attribute.</summary>
    public static double Total(FightPropertyType type, int quality) =>
        Pieces.Where(piece => piece.Bonus == type).Sum(piece => piece.Amount) * Strength(quality);

    /// <summary>IDs of the materials that aren't made from others.</summary>
    public static IEnumerable<int> Plain => Enumerable.Range(FirstMaterial, Materials.Length - Refined.Length);

    public static int Material(string name) => FirstMaterial + Array.IndexOf(Materials, name);

    /// <summary>Returns the materials that a set requires.</summary>
    public static IEnumerable<string> MaterialsOf(int set) =>
        Pieces.Select(piece => set < 3 ? piece.Early : piece.Late).Append(Trimmings[set]).Distinct();

    /// <summary>Returns what a refined material is made from, or the material itself if it's a plain one.</summary>
    public static IEnumerable<string> RawOf(string material) =>
        Array.Find(Refined, recipe => recipe.Made == material).Of?.Distinct() ?? [material];

    private static double Strength(int set) => Math.Pow(1.45, set);

    private static void WriteMaterials(TableSet t)
    {
        for (int i = 0; i < Materials.Length; i++)
        {
            new Item(FirstMaterial + i, ItemBase.ItemType.EquipPart, "material-" + Materials[i])
            {
                Describe = "MaterialDescribe", Star = i < 10 ? 1 : 3, Tab = ItemBase.TableType.Equip, Price = i < 10 ? 20 : 150,
                Ways = [Item.Campaign],
            }.AddTo(t);
        }
        foreach ((string made, string[] of, int coins) in Refined)
            Recipe(t, Material(made), coins, of.CountBy(name => name).Select(part => Cell.Pair(Material(part.Key), part.Value)));
    }

    private static void WritePiece(TableSet t, int set, int i)
    {
        (string name, FightPropertyType bonus, double amount, string early, string late) = Pieces[i];
        int id = FirstPiece + set * PiecesPerSet + i;
        new Item(id, ItemBase.ItemType.Equip, $"{name}-{set + 1}")
        {
            Describe = "EquipmentDescribe", Star = Math.Min(set + 1, 5), Tab = ItemBase.TableType.Equip, Price = 100 * (set + 1),
            Ways = [Item.Campaign],
        }.AddTo(t);
        string main = Cell.Flat(bonus, amount * Strength(set));
        t.Add(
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
        Recipe(t, id, coins: 300 * (set + 1) * (set + 1),
            [Cell.Pair(Material(set < 3 ? early : late), 2 + set), Cell.Pair(Material(Trimmings[set]), 1 + set)]);
    }

    private static void Recipe(TableSet t, int id, int coins, IEnumerable<string> parts) => t.Add(
        new EquipCompoundConfig
        {
            EquipID = id, CompoundList = Cell.List(parts), Consume = coins,
            ConsumeList = Cell.Pair((int)Common.CURRENCY_TYPE.CURRENCY_TYPE_MONEY, coins),
        },
        id);
}
