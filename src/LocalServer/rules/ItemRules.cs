using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>The bag: listing, using and selling items.</summary>
internal static class ItemRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnNewPlayer("items", StartValues.Give);
        rules.OnSimulateProgress(StartValues.SimulateProgress);
        rules.On<GetItemList, GetItemListReply>(GetItems);
        rules.On<UseItem, UseItemReply>(Use);
        rules.On<SellItem, SellItemReply>(Sell);
    }

    private static GetItemListReply GetItems(GameSession game, GetItemList request)
    {
        var reply = new GetItemListReply { result = RESULT.RESULT_SUCCESS, item = new() };
        reply.item.item.AddRange(game.Save.Items);
        return reply;
    }

    private static UseItemReply Use(GameSession game, UseItem request)
    {
        if (FindConfig(game, request.itemId, out int id) is not { IsUsed: 1 } item) return new() { result = RESULT.FAIL_ITEM_EMPTY };
        if (game.Save.User.level < item.UseLevel) return new() { result = RESULT.FAIL_USE_LEVEL_NOT_ENOUGH };
        if (request.itemNum < 1 || !game.RemoveItem(id, request.itemNum)) return new() { result = RESULT.PAY_FAIL_ITEM };

        var reply = new UseItemReply { result = RESULT.RESULT_SUCCESS, configId = id };
        for (int i = 0; i < request.itemNum; i++) MergeItems(reply.item, game.Give(RollContent(game, item)));
        int mostVigor = game.Config.PlayerLevelUpConfigs.Value?[game.Save.User.level]?.StaminaSaveTop ?? int.MaxValue;
        bool tooMuch = reply.item.Any(gain => gain.configId == (int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR) &&
                       game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR) > mostVigor;
        return tooMuch ? new() { result = RESULT.ADD_FAIL_VIGOR_MAX } : reply;
    }

    private static SellItemReply Sell(GameSession game, SellItem request)
    {
        if (FindConfig(game, request.itemId, out int id) is not { Price: > 0 } item) return new() { result = RESULT.FAIL_ITEM_EMPTY };
        if (request.itemNum < 1 || !game.RemoveItem(id, request.itemNum)) return new() { result = RESULT.PAY_FAIL_ITEM };
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, (int)Math.Min((long)item.Price * request.itemNum, int.MaxValue));
        return new() { result = RESULT.RESULT_SUCCESS };
    }

    private static ItemListConfig? FindConfig(GameSession game, int instanceId, out int configId)
    {
        configId = game.Save.Items.Find(item => item.instanceId == instanceId)?.configId ?? 0;
        return configId == 0 ? null : game.Config.GetItemListConfig(configId);
    }

    /// <summary>Returns what the player gets for using one item. It can be random.</summary>
    private static List<IntInt> RollContent(GameSession game, ItemListConfig item)
    {
        switch (item.Type)
        {
            case (int)ItemBase.ItemType.ResBox:
                return CityUtil.GetIntInt(item.Value);
            case (int)EMPropType.PlayerStrengthProp:
                return [new IntInt((int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, int.Parse(item.Value))];
            case (int)EMPropType.PlayerExpProp:
                return [new IntInt((int)CURRENCY_TYPE.CURRENCY_TYPE_EXP, int.Parse(item.Value))];
            case (int)ItemBase.ItemType.Box:
                return [.. GetChestRows().SelectMany(row => CityUtil.GetIntInt(row.ItemID))];
            case (int)ItemBase.ItemType.RandomBox or (int)ItemBase.ItemType.SelectBox:
                return CityUtil.GetIntInt(game.PickByWeight(GetChestRows(), row => row.Weight)?.ItemID);
            default:
                bool bringsPoints = game.Config.GetVIPExpBuyDic().Values.Any(row => row.ItemID == item.ItemID);
                return bringsPoints ? [new IntInt((int)CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, int.Parse(item.Value))] : [];
        }

        List<CommonChestOutputConfig> GetChestRows() =>
            [.. game.Config.GetChestOutputByItemID(item.ItemID).Values.Where(row => row.UnlockLv <= game.Save.User.level)];
    }

    private static void MergeItems(List<Item> all, List<Item> gained)
    {
        foreach (Item gain in gained)
        {
            if (all.Find(item => item.configId == gain.configId) is { } known) known.count += gain.count;
            else all.Add(gain);
        }
    }
}
