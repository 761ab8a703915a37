namespace VelkGame.Content;

/// <summary>A row of the item table. Everything that players can own has one, even currencies, heroes and soldiers.</summary>
sealed record Item(int Id, ItemBase.ItemType Type, string Icon)
{
    public string Name { get; init; } = GetNameKey(Id);
    public string Describe { get; init; } = $"{Id:D9}ItemDescribe";

    /// <summary>What the player gets for using the item. The format depends on the item's type.</summary>
    public string Value { get; init; } = "0";

    public int Star { get; init; } = 1;
    public int Price { get; init; }
    public int HeroExp { get; init; }
    public int DraugExp { get; init; }
    public bool IsUsable { get; init; }

    /// <summary>Links to the places where players can get the item.</summary>
    public string[] Sources { get; init; } = [];

    /// <summary>Text in the corner of the item's picture.</summary>
    public string Label { get; init; } = "0";
    public bool IsFragment { get; init; }
    public ItemBase.BagType Bag { get; init; } = ItemBase.BagType.BackPack;

    /// <summary>The bag tab that shows the item. Tokens and tickets have a tab of their own.</summary>
    public ItemBase.TableType Tab { get; init; } = Type is ItemBase.ItemType.Card or ItemBase.ItemType.ItemMaterial
        ? ItemBase.TableType.Other : ItemBase.TableType.Item;

    /// <summary>Links to places where players can get items.</summary>
    public const string Campaign = "2;0;0", Trials = "26;0;0", Shop = "4;0;0", AllianceShop = "4;2;0", Draw = "11;0;0",
        HeroCamp = "20;7;0", SoldierCamp = "20;8;0", Farm = "20;11;0", Mine = "20;13;0", Houses = "20;14;0";

    public static string GetNameKey(int id) => $"{id:D9}ItemName";

    public void AddTo(TableSet tables) => tables.Add(
        new ItemListConfig
        {
            ItemID = Id,
            Type = (int)Type,
            Icon = Icon,
            Name = Name,
            Describe = Describe,
            Value = Value,
            Star = Star,
            IsUsed = IsUsable ? 1 : 0,
            IsFragment = IsFragment ? 1 : 0,
            BagType = (int)Bag,
            TabType = (int)Tab,
            Price = Price,
            HeroExp = HeroExp,
            DraugExp = DraugExp,
            TopNumber = 9999,
            Label = Label,
            Output = Sources.Length > 0 ? Cell.List(Sources) : "0",
            OutputText = "0",
        },
        Id);
}
