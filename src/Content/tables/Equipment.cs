using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>Materials and equipment. There's a set of six pieces for each hero quality.</summary>
static class EquipmentTables
{
    private const int FirstMaterial = 5001;
    private const int FirstPiece = 5101;
    private const int PiecesPerSet = 10;

    /// <summary>The first equipment set that needs refined materials.</summary>
    private const int FirstLateSet = 3;

    private static readonly string[] Materials =
    [
        "timber", "hide", "thread", "iron", "coal", "bone", "feather", "fang", "amber", "runestone",
        "leather", "cloth", "steel", "gold",
    ];

    /// <summary>Recipes for refined materials.</summary>
    private static readonly (string Product, string[] Parts, int Coins)[] Refined =
    [
        ("leather", ["hide", "hide", "thread"], 200),
        ("cloth", ["thread", "thread", "feather"], 200),
        ("steel", ["iron", "iron", "coal"], 400),
        ("gold", ["amber", "coal", "runestone"], 1500),
    ];

    /// <summary>
    /// The pieces of each equipment set: their bonus in the first set, and their main material in early and late sets.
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

    /// <summary>The second material of each equipment set, which all pieces of the set need.</summary>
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

    /// <summary>Returns the IDs of the equipment that heroes of the given quality wear.</summary>
    public static IEnumerable<int> GetPieceIds(int quality) => Pieces.Select((_, i) => FirstPiece + quality * PiecesPerSet + i);

    /// <summary>Returns how much a complete set of equipment adds to an attribute.</summary>
    public static double GetTotalBonus(FightPropertyType type, int quality) =>
        Pieces.Where(piece => piece.Bonus == type).Sum(piece => piece.Amount) * GetSetFactor(quality);

    /// <summary>IDs of the raw materials, which aren't made from others.</summary>
    public static IEnumerable<int> RawMaterialIds => Enumerable.Range(FirstMaterial, Materials.Length - Refined.Length);

    public static int GetMaterialId(string name) => FirstMaterial + Array.IndexOf(Materials, name);

    /// <summary>Returns the names of the materials that the pieces of a set are made from.</summary>
    public static IEnumerable<string> GetMaterials(int set) =>
        Pieces.Select(piece => set < FirstLateSet ? piece.Early : piece.Late).Append(SecondMaterials[set]).Distinct();

    /// <summary>Returns what a refined material is made from. For a raw material, returns the material itself.</summary>
    public static IEnumerable<string> GetRawMaterials(string material) =>
        Refined.Where(recipe => recipe.Product == material)
            .SelectMany(recipe => recipe.Parts)
            .Distinct()
            .DefaultIfEmpty(material);

    private static double GetSetFactor(int set) => Math.Pow(1.45, set);

    private static void WriteMaterials(TableSet tables)
    {
        for (int i = 0; i < Materials.Length; i++)
        {
            int id = FirstMaterial + i;
            bool isRaw = RawMaterialIds.Contains(id);
            new Item(id, ItemBase.ItemType.EquipPart, "material-" + Materials[i])
            {
                Describe = "MaterialDescribe",
                Star = isRaw ? 1 : 3,
                Tab = ItemBase.TableType.Equip,
                Price = isRaw ? 20 : 150,
                Sources = [Item.Campaign],
            }.AddTo(tables);
        }
        foreach ((string product, string[] parts, int coins) in Refined)
        {
            IEnumerable<string> countedParts =
                parts.CountBy(part => part).Select(count => Cell.Pair(GetMaterialId(count.Key), count.Value));
            AddRecipe(tables, GetMaterialId(product), coins, countedParts);
        }
    }

    private static void WritePiece(TableSet tables, int set, int index)
    {
        (string name, FightPropertyType bonus, double amount, string early, string late) = Pieces[index];
        int number = set + 1;
        // For example, 5101 is the sword of the first set, and 5111 the sword of the second.
        int id = FirstPiece + set * PiecesPerSet + index;
        new Item(id, ItemBase.ItemType.Equip, $"{name}-{number}")
        {
            Describe = "EquipmentDescribe",
            Star = Math.Min(number, 5),
            Tab = ItemBase.TableType.Equip,
            Price = 100 * number,
            Sources = [Item.Campaign],
        }.AddTo(tables);

        string mainBonus = Cell.Flat(bonus, amount * GetSetFactor(set));
        string attributes = AddSecondBonus(name, mainBonus, number);
        tables.Add(new EquipListConfig { EquipID = id, Attribute = attributes }, id);

        int mainMaterial = GetMaterialId(set < FirstLateSet ? early : late);
        int secondMaterial = GetMaterialId(SecondMaterials[set]);
        // The first set needs two of the main material and one of the second. Each later set needs one more of both.
        string[] parts = [Cell.Pair(mainMaterial, number + 1), Cell.Pair(secondMaterial, number)];
        AddRecipe(tables, id, coins: 300 * number * number, parts);
    }

    /// <summary>Adds a second bonus to pieces that have one, such as rings.</summary>
    private static string AddSecondBonus(string piece, string mainBonus, int set) => piece switch
    {
        "ring" => Cell.List(mainBonus, Cell.Rate(ToAllHarmStrength, 0.002 * set)),
        "boots" => Cell.List(mainBonus, Cell.Rate(MissrEnergyGatherStrength, 0.02 * set)),
        "shield" => Cell.List(mainBonus, Cell.Flat(ReboundStrength, 10 * set)),
        _ => mainBonus,
    };

    private static void AddRecipe(TableSet tables, int id, int coins, IEnumerable<string> parts) => tables.Add(
        new EquipCompoundConfig
        {
            EquipID = id,
            CompoundList = Cell.List(parts),
            Consume = coins,
            ConsumeList = Cell.Pair((int)Common.CURRENCY_TYPE.CURRENCY_TYPE_MONEY, coins),
        },
        id);
}
