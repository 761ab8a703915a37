using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Currencies and items of a new player. They are enough for the first half hour.</summary>
internal static class StartValues
{
    private static readonly (CURRENCY_TYPE Currency, int Amount)[] Currencies =
    [
        (CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 500),
        (CURRENCY_TYPE.CURRENCY_TYPE_MONEY, 20_000),
        (CURRENCY_TYPE.CURRENCY_TYPE_FOOD, 5_000),
        (CURRENCY_TYPE.CURRENCY_TYPE_ORE, 3_000),
        (CURRENCY_TYPE.CURRENCY_TYPE_POPULACE, 30),
        (CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, 62),
        (CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET, 6),
        (CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR, 3),
        (CURRENCY_TYPE.CURRENCY_TYPE_SKILL_POINTS, 20),
        (CURRENCY_TYPE.CURRENCY_TYPE_RINSE_POINTS, 100),
        (CURRENCY_TYPE.CURRENCY_TYPE_EXP, 0),
    ];

    /// <summary>
    /// The first items: lucky tokens, books for heroes, hourglasses, a drink, and materials for the first promotion of two
    /// heroes.
    /// </summary>
    private static readonly (int Item, int Count)[] Items =
    [
        (1001, 5), (1002, 5), (1003, 2), (1101, 20), (1102, 5), (1111, 10), (1121, 2), (1200, 10), (1201, 1),
        (1301, 2), (1311, 2), (5001, 8), (5002, 8), (5003, 12), (5004, 4), (5006, 4),
    ];

    public static void Give(GameSession game)
    {
        foreach ((CURRENCY_TYPE currency, int amount) in Currencies) game.Give(currency, amount);
        foreach ((int item, int count) in Items) game.GiveItem(item, count);
    }

    /// <summary>Gives the player some of every item, and of every currency that doesn't regenerate.</summary>
    public static void SimulateLevelAndItems(GameSession game, int days)
    {
        const int currencyPerDay = 20_000;
        const int itemsPerDay = 3;
        User user = game.Save.User;
        user.level = Math.Max(user.level, TypicalProgress.GetPlayerLevel(days));
        foreach ((int id, ItemListConfig item) in game.Config.ItemListConfigs.Value!)
        {
            if (item.Type is (int)ItemBase.ItemType.Hero or (int)ItemBase.ItemType.Soldier) continue;

            // Currencies are also listed as items, with the same ID.
            var currency = (CURRENCY_TYPE)id;
            if (!game.IsCurrency(id)) game.GiveItem(id, itemsPerDay * days);
            else if (CanAccumulate(currency)) game.Give(currency, currencyPerDay * days);
        }

        int vipLevel = TypicalProgress.GetVipLevel(days);
        VipPrivilegeConfig? vip = game.Config.VipPrivilegeConfigs.Value!.Values.FirstOrDefault(row => row.VipLevel == vipLevel);
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, vip?.TotalExp ?? 0);
    }

    private static bool CanAccumulate(CURRENCY_TYPE currency)
    {
        if (Regeneration.All.Any(regeneration => regeneration.Currency == currency)) return false;

        return currency is not (CURRENCY_TYPE.CURRENCY_TYPE_EXP
            or CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP
            or CURRENCY_TYPE.CURRENCY_TYPE_POPULACE);
    }
}
