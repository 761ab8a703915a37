using static VelkGame.ItemBase;

namespace VelkGame.Content;

/// <summary>
/// Tokens, consumables and materials. The items for currencies, heroes and soldiers are defined in other files.
/// </summary>
static class ItemTables
{
    private static readonly int[] Hours = [1, 3, 8, 24];

    public static void Write(TableSet tables)
    {
        WriteTokens(tables);
        WriteExpItems(tables);
        WriteSpeedUps(tables);
        WritePacks(tables);
        EquipmentTables.Write(tables);
    }

    /// <summary>Writes tokens. Code refers to them by ID.</summary>
    private static void WriteTokens(TableSet tables)
    {
        new Item(1001, ItemType.Card, "token-luck-1") { Star = 3, Sources = [Item.Shop] }.AddTo(tables);
        new Item(1002, ItemType.Card, "token-luck-2") { Star = 3, Sources = [Item.Shop] }.AddTo(tables);
        new Item(1003, ItemType.Card, "token-luck-3") { Star = 4, Sources = [Item.Shop] }.AddTo(tables);
        new Item(1004, ItemType.ItemMaterial, "fragment-any")
        {
            Star = 4,
            Price = 100,
            Sources = [Item.Draw, Item.AllianceShop],
        }.AddTo(tables);
        new Item(1007, ItemType.ItemMaterial, "ticket-sweep") { Star = 2, Sources = [Item.Shop] }.AddTo(tables);
        new Item(1008, ItemType.ItemMaterial, "icon-refresh") { Star = 2, IsUsable = true, Sources = [Item.Shop] }.AddTo(tables);
        new Item(1009, ItemType.ItemMaterial, "rune-inherit")
        {
            Star = 5,
            Sources = [Item.Shop, Item.AllianceShop],
        }.AddTo(tables);
    }

    private static void WriteExpItems(TableSet tables)
    {
        int[] exp = [100, 500, 2500, 12000];
        for (int i = 0; i < exp.Length; i++)
        {
            new Item(1101 + i, ItemType.HeroExpItem, $"book-hero-{i + 1}")
            {
                Star = i + 1,
                HeroExp = exp[i],
                Value = $"{exp[i]}",
                Describe = "HeroExpDescribe",
                Price = exp[i] / 10,
                Sources = [Item.Campaign, Item.Shop],
            }.AddTo(tables);
            new Item(1111 + i, ItemType.DraugExpItem, $"essence-{i + 1}")
            {
                Star = i + 1,
                DraugExp = exp[i] / 2,
                Value = $"{exp[i] / 2}",
                Describe = "DraugExpDescribe",
                Price = exp[i] / 10,
                Sources = [Item.Campaign, Item.Shop],
            }.AddTo(tables);
        }
        const ItemType drink = (ItemType)EMPropType.PlayerStrengthProp;
        new Item(1121, drink, "vigor-drink-1") { Star = 2, Value = "30", IsUsable = true }.AddTo(tables);
        new Item(1122, drink, "vigor-drink-2") { Star = 3, Value = "60", IsUsable = true }.AddTo(tables);
    }

    /// <summary>
    /// Writes the speed-up items. Their value is the time that they save, in seconds. Those of the first kind work for every job.
    /// </summary>
    private static void WriteSpeedUps(TableSet tables)
    {
        (EMPropType Type, string Icon)[] kinds =
        [
            (EMPropType.CommonSpeedupProp, "hourglass-any"), (EMPropType.ConstructionSpeedupProp, "hourglass-building"),
            (EMPropType.HeroTrainSpeedupProp, "hourglass-hero"), (EMPropType.SoldierTrainSpeedupProp, "hourglass-soldier"),
            (EMPropType.ResearchSpeedupProp, "hourglass-research"),
        ];
        for (int kind = 0; kind < kinds.Length; kind++)
        {
            const int fiveMinutes = 300, hour = 3600;
            AddItem(kind, size: 0, seconds: fiveMinutes, star: 1, price: 10, label: "SpeedUpMinutes");
            for (int i = 0; i < Hours.Length; i++)
            {
                int hours = Hours[i];
                AddItem(kind, size: i + 1, hours * hour, star: i + 2, price: 50 * hours, label: $"SpeedUpHours{hours}");
            }
        }

        void AddItem(int kind, int size, int seconds, int star, int price, string label)
        {
            (EMPropType type, string icon) = kinds[kind];
            new Item(1200 + kind * 10 + size, (ItemType)type, icon)
            {
                Name = $"SpeedUpName{kind}",
                Describe = $"SpeedUpDescribe{kind}",
                Value = $"{seconds}",
                Star = star,
                Price = price,
                Label = label,
                Sources = [Item.Shop],
            }.AddTo(tables);
        }
    }

    /// <summary>Writes packs of resources. The value of a pack consists of the currency and the amount.</summary>
    private static void WritePacks(TableSet tables)
    {
        (int Currency, string Icon, int Amount)[] packs =
            [(2, "coins", 5000), (5, "food", 2000), (6, "wood", 2000), (7, "ore", 1000), (8, "people", 20), (1, "diamonds", 20)];
        for (int i = 0; i < packs.Length; i++)
        {
            (int currency, string icon, int amount) = packs[i];
            foreach ((int size, string suffix, int factor) in new[] { (1, "small", 1), (2, "large", 10) })
            {
                new Item(1300 + i * 10 + size, ItemType.ResBox, $"{icon}-{suffix}")
                {
                    Value = Cell.Pair(currency, amount * factor),
                    Star = 1 + size,
                    IsUsable = true,
                    Tab = TableType.Res,
                }.AddTo(tables);
            }
        }
    }
}
