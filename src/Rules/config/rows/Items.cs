/*
 * Holds the rows for items, equipment and the weighted outputs that yield items or buffs.
 * ItemListConfig describes an item, while the output tables group their entries by an output
 * number of their own, separate from ID. Weights are stored as plain ints, and nothing here draws
 * from them or totals them.
 */
namespace VelkGame;

/// <summary>
/// The three Exp values and their ExpTotal partners are stored independently, so an edit to one
/// doesn't carry over to the other.
/// </summary>
public class ItemListConfig
{
    public int ID { get; set; }
    public int ItemID { get; set; }
    public int Type { get; set; }
    public string internal_name { get; set; } = "";
    public int IsUsed { get; set; }
    public int UseLevel { get; set; }
    public string Icon { get; set; } = "";
    public int Star { get; set; }
    public int IsRecipe { get; set; }
    public int IsFragment { get; set; }
    public string Name { get; set; } = "";
    public string Describe { get; set; } = "";
    public string Value { get; set; } = "";
    public string Label { get; set; } = "";
    public string Output { get; set; } = "";
    public string OutputText { get; set; } = "";
    public int TopNumber { get; set; }
    public int BagType { get; set; }
    public int TabType { get; set; }
    public int Price { get; set; }
    public int HeroExp { get; set; }
    public int DraugExp { get; set; }
    public string ValidDate { get; set; } = "";
    public int SoldierExp { get; set; }
    public int HeroExpTotal { get; set; }
    public int SoldierExpTotal { get; set; }
    public int DraugExpTotal { get; set; }
}

public class CommonChestOutputConfig
{
    public int ID { get; set; }
    public int ChestOutputID { get; set; }
    public int Sort { get; set; }
    /// <summary>
    /// A string, while ItemListConfig.ItemID is an int, so it must be parsed before it can be
    /// looked up there.
    /// </summary>
    public string ItemID { get; set; } = "";
    public int Weight { get; set; }
    public int UnlockLv { get; set; }
    public int IsHint { get; set; }
}

/// <summary>
/// Entries that share an ItemOutputID form one group. Adding an entry with a weight changes the
/// share of the others: 10 of 40 is a quarter, but 10 of 50 a fifth.
/// </summary>
public class CommonItemOutputConfig
{
    public int ID { get; set; }
    public int ItemOutputID { get; set; }
    public int Sort { get; set; }
    public string ItemNumber { get; set; } = "";
    public int Weight { get; set; }
    public int UnlockLv { get; set; }
    public int IsMain { get; set; }
}

public class EquipListConfig
{
    public int ID { get; set; }
    public int EquipID { get; set; }
    public string Attribute { get; set; } = "";
    public string BUFF { get; set; } = "";
}

/// <summary>
/// EquipID also stands on EquipListConfig, which has the attributes; the cost is split here between
/// the int Consume and the text ConsumeList.
/// </summary>
public class EquipCompoundConfig
{
    public int ID { get; set; }
    public int EquipID { get; set; }
    public string CompoundList { get; set; } = "";
    public int Consume { get; set; }
    public int IsFragment { get; set; }
    public string ConsumeList { get; set; } = "";
}

/// <summary>
/// Built like the item outputs, but BuffID is an int and needs no parsing.
/// </summary>
public class CommonBuffOutputConfig
{
    public int ID { get; set; }
    public int BuffOutputID { get; set; }
    public int Sort { get; set; }
    public int BuffID { get; set; }
    public int Weight { get; set; }
    public int UnlockLv { get; set; }
}
