using static Common.CURRENCY_TYPE;

namespace VelkGame.Content;

/// <summary>Chest items, with their contents and prices.</summary>
static class ChestTables
{
    public const int FirstPurchaseChest = 1500, FreeAllianceChest = 1501, PaidAllianceChest = 1502;
    private const int FirstDailyChest = 1510, FirstPremiumChest = 1530;

    private static readonly string[] Pictures = ["chest-wood", "chest-iron", "chest-silver", "chest-gold", "chest-dragon"];

    public static void Write(TableSet tables)
    {
        WriteChest(tables, FirstPurchaseChest, "chest-dragon", "ChestFirstGift", "ChestDescribe",
            (Goods.HeroToken, 1), (Goods.Coins, 10_000), (Goods.AnyFragment, 10), (Goods.Hour, 2));
        WriteChest(tables, FreeAllianceChest, "chest-wood", "ChestAlliance", "ChestDescribe",
            (Goods.Coins, 2000), (Goods.FiveMinutes, 2));
        WriteChest(tables, PaidAllianceChest, "chest-gold", "ChestAlliance", "ChestDescribe",
            (Goods.AnyFragment, 3), (Goods.Coins, 5000));
    }

    /// <summary>Writes the chest that players get every day at a VIP level, and returns its ID.</summary>
    public static int WriteDailyChest(TableSet tables, int level)
    {
        WriteChest(tables, FirstDailyChest + level, GetChestPicture(level), "ChestDaily", "ChestDailyDescribe",
            (Goods.FiveMinutes, 2 + level / 3), ((int)CURRENCY_TYPE_DIAMOND, 5), (Goods.Coins, 1200 * level),
            (Goods.Book, 2 + level), (Goods.SweepTicket, 3), ((int)CURRENCY_TYPE_RINSE_POINTS, 10 + level));
        return FirstDailyChest + level;
    }

    /// <summary>
    /// Writes the chest that players can buy once at a VIP level. It costs half of what its contents are worth.
    /// </summary>
    public static (int Item, int Price) WritePremiumChest(TableSet tables, int level)
    {
        int id = FirstPremiumChest + level;
        List<(int Item, int Count)> content =
            [(Goods.AnyFragment, 4 + 2 * level), (Goods.SoldierToken, 1 + level / 3), (Goods.Hour, 1 + level)];
        if (level >= 3) content.Insert(0, (Goods.HeroToken, level / 3));
        WriteChest(tables, id, GetChestPicture(level), "ChestPremium", "ChestPremiumDescribe", [.. content]);

        double value = content.Sum(part => part.Count * Goods.GetDiamondValue(part.Item));
        return (id, Cell.Round(value / 2));
    }

    private static string GetChestPicture(int level) => Pictures[(level - 1) / 3];

    /// <summary>Writes a chest with its contents. The first item is marked as the highlight.</summary>
    private static void WriteChest(
        TableSet tables, int id, string icon, string name, string describe, params (int Item, int Count)[] content)
    {
        new Item(id, ItemBase.ItemType.Box, icon) { Name = name, Describe = describe, Star = 4, IsUsable = true }.AddTo(tables);
        for (int i = 0; i < content.Length; i++)
        {
            tables.Add(
                new CommonChestOutputConfig
                {
                    ChestOutputID = id,
                    Sort = i + 1,
                    ItemID = Cell.Pair(content[i].Item, content[i].Count),
                    Weight = 1,
                    IsHint = i == 0 ? 1 : 0,
                },
                id, i + 1);
        }
    }
}
