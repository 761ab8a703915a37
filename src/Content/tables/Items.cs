/*
 * Fills the item table with tokens, experience items, vigor drinks, speed-ups and resource packs,
 * then has EquipmentTables write its part. Write calls one method per group, and each builds Item
 * objects whose AddTo turns them into rows keyed by ID. Many IDs are a start number plus a
 * position in an array, so the order of these arrays is part of the data. LuckyTables and
 * MissionTables refer to some of the items by number, and would hand out different ones if entries
 * moved.
 */
using Common;
using static Common.CURRENCY_TYPE;
using static VelkGame.ItemBase;

namespace VelkGame.Content;

/// <summary>
/// Tokens, consumables and materials. The items for currencies, heroes and soldiers are defined in other files.
/// </summary>
static class ItemTables
{
    /// <summary>
    /// Lengths of the longer speed-ups, in ascending order. The position sets the last digit of the
    /// ID and the star, so new lengths belong at the end.
    /// </summary>
    private static readonly int[] Hours = [1, 3, 8, 24];

    /// <summary>
    /// Must run before LuckyTables.AddDrawLinks, which reads the finished item rows and extends
    /// their links.
    /// </summary>
    public static void Write(TableSet tables)
    {
        WriteTokens(tables);
        WriteExpItems(tables);
        WriteVigorDrinks(tables);
        WriteSpeedUps(tables);
        WriteResourcePacks(tables);
        EquipmentTables.Write(tables);
    }

    /// <summary>
    /// Both item types used here make Item choose the tab for tokens and tickets by default, so no
    /// Tab is set.
    /// </summary>
    private static void WriteTokens(TableSet tables)
    {
        const int runeOfChange = 1008;
        new Item(Goods.ItemToken, ItemType.Card, "token-luck-1") { Star = 3, Sources = [Item.Shop] }.AddTo(tables);
        new Item(Goods.SoldierToken, ItemType.Card, "token-luck-2") { Star = 3, Sources = [Item.Shop] }.AddTo(tables);
        new Item(Goods.HeroToken, ItemType.Card, "token-luck-3") { Star = 4, Sources = [Item.Shop] }.AddTo(tables);
        new Item(Goods.AnyFragment, ItemType.ItemMaterial, "fragment-any")
        {
            Star = 4,
            Price = 100,
            Sources = [Item.Draw, Item.Shop, Item.AllianceShop],
        }.AddTo(tables);
        new Item(Goods.SweepTicket, ItemType.ItemMaterial, "ticket-sweep") { Star = 2, Sources = [Item.Shop] }.AddTo(tables);
        new Item(runeOfChange, ItemType.ItemMaterial, "icon-refresh") { Star = 2, IsUsable = true }.AddTo(tables);
        new Item(Goods.InheritanceRune, ItemType.ItemMaterial, "rune-inherit")
        {
            Star = 5,
            Sources = [Item.Shop, Item.AllianceShop],
        }.AddTo(tables);
    }

    private static void WriteExpItems(TableSet tables)
    {
        // Essences get the IDs 1111 to 1114. LuckyTables uses the first three as literal numbers.
        const int firstBook = Goods.Book, firstEssence = 1111;
        int[] bookExp = [100, 500, 2500, 12000];
        for (int i = 0; i < bookExp.Length; i++)
        {
            // A book and an essence of the same size cost the same, but the essence gives half the
            // experience. The third pair gives 2500 and 1250, for a price of 250 each.
            int exp = bookExp[i], essenceExp = exp / 2;
            int price = exp / 10;
            new Item(firstBook + i, ItemType.HeroExpItem, $"book-hero-{i + 1}")
            {
                Star = i + 1,
                HeroExp = exp,
                Value = $"{exp}",
                Describe = "HeroExpDescribe",
                Price = price,
                Sources = [Item.Campaign, Item.Shop],
            }.AddTo(tables);
            new Item(firstEssence + i, ItemType.DraugExpItem, $"essence-{i + 1}")
            {
                Star = i + 1,
                DraugExp = essenceExp,
                Value = $"{essenceExp}",
                Describe = "DraugExpDescribe",
                Price = price,
                Sources = [Item.Campaign, Item.Shop],
            }.AddTo(tables);
        }
    }

    private static void WriteVigorDrinks(TableSet tables)
    {
        // The item type column holds a plain number, so a value of the other enum can be cast to
        // ItemType and written unchanged.
        const ItemType drink = (ItemType)EMPropType.PlayerStrengthProp;
        new Item(1121, drink, "vigor-drink-1") { Star = 2, Value = "30", IsUsable = true }.AddTo(tables);
        new Item(1122, drink, "vigor-drink-2") { Star = 3, Value = "60", IsUsable = true }.AddTo(tables);
    }

    /// <summary>
    /// Writes the speed-up items. Their value is the time that they save, in seconds. The first kind works for any job, the
    /// others only for one type of job.
    /// </summary>
    private static void WriteSpeedUps(TableSet tables)
    {
        (EMPropType Type, string Icon)[] kinds =
        [
            (EMPropType.CommonSpeedupProp, "hourglass-any"), (EMPropType.ConstructionSpeedupProp, "hourglass-building"),
            (EMPropType.HeroTrainSpeedupProp, "hourglass-hero"), (EMPropType.SoldierTrainSpeedupProp, "hourglass-soldier"),
            (EMPropType.ResearchSpeedupProp, "hourglass-research"),
        ];
        // The index of the kind becomes part of the ID and the text keys, so reordering the kinds
        // would change both.
        for (int kind = 0; kind < kinds.Length; kind++)
        {
            const int fiveMinutes = 300, secondsPerHour = 3600;
            AddItem(kind, size: 0, seconds: fiveMinutes, star: 1, price: 10, label: "SpeedUpMinutes");
            for (int i = 0; i < Hours.Length; i++)
            {
                int hours = Hours[i];
                // For i = 2, this adds the item for 8 hours: size 3, 28,800 seconds, 4 stars and a
                // price of 400.
                AddItem(kind, size: i + 1, hours * secondsPerHour, star: i + 2, price: 50 * hours, label: $"SpeedUpHours{hours}");
            }
        }

        void AddItem(int kind, int size, int seconds, int star, int price, string label)
        {
            (EMPropType type, string icon) = kinds[kind];
            // Each kind has a block of ten IDs, so sizes must stay below 10. MissionTables adds a
            // goal's index to the smallest item's ID to get a longer speed-up, which needs
            // consecutive IDs in order of length.
            new Item(Goods.FiveMinutes + kind * 10 + size, (ItemType)type, icon)
            {
                // All sizes of a kind share their name and description; the label tells them
                // apart.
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

    /// <summary>Writes the resource packs. A pack's value consists of the currency and the amount.</summary>
    private static void WriteResourcePacks(TableSet tables)
    {
        const int firstPack = 1300;
        (CURRENCY_TYPE Currency, string Icon, int Amount)[] packs =
        [
            (CURRENCY_TYPE_MONEY, "coins", 5000), (CURRENCY_TYPE_FOOD, "food", 2000), (CURRENCY_TYPE_WOOD, "wood", 2000),
            (CURRENCY_TYPE_ORE, "ore", 1000), (CURRENCY_TYPE_POPULACE, "people", 20), (CURRENCY_TYPE_DIAMOND, "diamonds", 20),
        ];
        // Coins must stay first, because LuckyTables gives out the small coin pack as item 1301.
        for (int i = 0; i < packs.Length; i++)
        {
            (CURRENCY_TYPE currency, string icon, int amount) = packs[i];
            foreach ((int size, string suffix, int factor) in new[] { (1, "small", 1), (2, "large", 10) })
            {
                // For example, 1311 is the small pack of food, and 1312 the large one.
                int id = firstPack + i * 10 + size;
                new Item(id, ItemType.ResBox, $"{icon}-{suffix}")
                {
                    // The large pack holds ten times the small one, such as 20,000 food instead of
                    // 2000.
                    Value = Cell.Amount(currency, amount * factor),
                    Star = 1 + size,
                    IsUsable = true,
                    Tab = TableType.Res,
                }.AddTo(tables);
            }
        }
    }
}
