namespace VelkGame.Content;

/// <summary>One row of the item list. Everything that a player can hold has one: currencies, heroes and soldiers too.</summary>
sealed record Item(int Id, ItemBase.ItemType Type, string Icon)
{
    public string Name { get; init; } = NameOf(Id);
    public string Describe { get; init; } = $"{Id:D9}ItemDescribe";

    /// <summary>What using it gives, as its type says.</summary>
    public string Value { get; init; } = "0";

    public int Star { get; init; } = 1;
    public int Price { get; init; }
    public int HeroExp { get; init; }
    public int DraugExp { get; init; }
    public bool IsUsed { get; init; }
    public bool IsFragment { get; init; }
    public ItemBase.BagType Bag { get; init; } = ItemBase.BagType.BackPack;
    public ItemBase.TableType Tab { get; init; } = ItemBase.TableType.Item;

    public static string NameOf(int id) => $"{id:D9}ItemName";

    public void AddTo(TableSet t) => t.Add(
        new ItemListConfig
        {
            ItemID = Id, Type = (int)Type, Icon = Icon, Name = Name, Describe = Describe, Value = Value, Star = Star,
            IsUsed = IsUsed ? 1 : 0, IsFragment = IsFragment ? 1 : 0, BagType = (int)Bag, TabType = (int)Tab,
            Price = Price, HeroExp = HeroExp, DraugExp = DraugExp, TopNumber = 9999, Label = "0", Output = "0", OutputText = "0",
        },
        Id);
}
