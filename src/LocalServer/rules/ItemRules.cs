/*
 * Answers requests to list, use and sell the items in the bag, and registers the start values for
 * new players and simulated progress. Using and selling both look up the item's configuration from
 * its instance id, check the request, remove the items and only then give something in return.
 * Using rolls the contents of each copy separately and merges the gains into one reply. Some
 * checks can only run after the gains are given, and they rely on a refused request being undone.
 */
using Client;
using Common;
using Server;

namespace VelkGame.LocalServer;

/// <summary>Lists, uses and sells the items in the player's bag.</summary>
internal static class ItemRules
{
    public static void Register(RuleBook rules)
    {
        rules.OnNewPlayer("items", StartValues.Give);
        rules.OnSimulateProgress(StartValues.SimulateLevelAndItems);
        rules.On<GetItemList, GetItemListReply>(ListItems);
        rules.On<UseItem, UseItemReply>(UseItems);
        rules.On<SellItem, SellItemReply>(SellItems);
    }

    private static GetItemListReply ListItems(GameSession game, GetItemList request)
    {
        var reply = new GetItemListReply { result = RESULT.RESULT_SUCCESS, item = new() };
        reply.item.item.AddRange(game.Save.Items);
        return reply;
    }

    private static UseItemReply UseItems(GameSession game, UseItem request)
    {
        // The request names an instance in the bag, while RemoveItem takes the configuration id,
        // so the lookup has to come first.
        ItemListConfig? item = FindItemConfig(game, request.itemId);
        // IsUsed is 1 if players can use the item from the bag.
        if (item == null || item.IsUsed != 1) return new() { result = RESULT.FAIL_ITEM_EMPTY };
        if (game.Save.User.level < item.UseLevel) return new() { result = RESULT.FAIL_USE_LEVEL_NOT_ENOUGH };
        // Zero and negative counts must stop here, before the count reaches RemoveItem and the
        // loop.
        if (request.itemNum < 1) return new() { result = RESULT.PAY_FAIL_ITEM };
        // Items that raise the VIP level are refused at the top level before any are removed.
        if (GivesVipPoints(game, item) && VipRules.IsMaxLevel(game)) return new() { result = RESULT.UP_FAIL_IVMAX };

        bool areRemoved = game.RemoveItem(item.ItemID, request.itemNum);
        if (!areRemoved) return new() { result = RESULT.PAY_FAIL_ITEM };

        var reply = new UseItemReply { result = RESULT.RESULT_SUCCESS, configId = item.ItemID };
        // Each copy is rolled and given by itself, so three random boxes can yield three different
        // results, and each roll sees the player's level as the previous copy left it.
        for (int i = 0; i < request.itemNum; i++)
        {
            List<Item> gained = game.Give(RollItemContents(game, item));
            MergeItems(reply.item, gained);
        }

        // Check the vigor after giving it, because the contents can be random. Refusing the request undoes the use of the items.
        bool hasGainedVigor = reply.item.Exists(gained => gained.configId == (int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR);
        // Only a use that gained vigor can fail here, so a player who is already above the limit
        // can still open boxes without vigor.
        if (hasGainedVigor && HasTooMuchVigor(game)) return new() { result = RESULT.ADD_FAIL_VIGOR_MAX };

        return reply;
    }

    private static bool GivesVipPoints(GameSession game, ItemListConfig item) =>
        game.Config.GetVIPExpBuyDic().Values.Any(row => row.ItemID == item.ItemID);

    private static bool HasTooMuchVigor(GameSession game)
    {
        PlayerLevelUpConfig? level = game.Config.PlayerLevelUpConfigs.Value?[game.Save.User.level];
        // Ending exactly at the limit is allowed, and without level configurations there is no
        // limit.
        return level != null && game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR) > level.StaminaSaveTop;
    }

    private static SellItemReply SellItems(GameSession game, SellItem request)
    {
        ItemListConfig? item = FindItemConfig(game, request.itemId);
        // A price of zero or less marks an item that can't be sold; it gets the same reply as an
        // unknown instance.
        if (item == null || item.Price <= 0) return new() { result = RESULT.FAIL_ITEM_EMPTY };
        if (request.itemNum < 1) return new() { result = RESULT.PAY_FAIL_ITEM };

        bool areRemoved = game.RemoveItem(item.ItemID, request.itemNum);
        if (!areRemoved) return new() { result = RESULT.PAY_FAIL_ITEM };

        // Multiplying as long avoids an int overflow, and the payout is then capped: 50,000 items
        // at 50,000 coins make 2,500,000,000, but the player gets 2,147,483,647.
        long price = (long)item.Price * request.itemNum;
        game.Give(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, (int)Math.Min(price, int.MaxValue));
        return new() { result = RESULT.RESULT_SUCCESS };
    }

    private static ItemListConfig? FindItemConfig(GameSession game, int instanceId)
    {
        Item? item = game.Save.Items.Find(item => item.instanceId == instanceId);
        return item == null ? null : game.Config.GetItemListConfig(item.configId);
    }

    /// <summary>Returns what the player gets for using one item. The contents can be random.</summary>
    private static List<IntInt> RollItemContents(GameSession game, ItemListConfig item)
    {
        // The type decides how Value is read: as a list of id and count pairs for a ResBox, or as
        // one plain number for vigor, experience and VIP points. Chests ignore Value and take
        // their contents from the chest rows.
        switch (item.Type)
        {
            case (int)ItemBase.ItemType.ResBox:
                return CityUtil.GetIntInt(item.Value);
            case (int)EMPropType.PlayerStrengthProp:
                return [new IntInt((int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, int.Parse(item.Value))];
            case (int)EMPropType.PlayerExpProp:
                return [new IntInt((int)CURRENCY_TYPE.CURRENCY_TYPE_EXP, int.Parse(item.Value))];
            case (int)ItemBase.ItemType.Box:
                // A Box gives the contents of all unlocked rows together, while the next case
                // picks a single row by weight.
                return [.. GetChestRows().SelectMany(row => CityUtil.GetIntInt(row.ItemID))];
            case (int)ItemBase.ItemType.RandomBox or (int)ItemBase.ItemType.SelectBox:
                return CityUtil.GetIntInt(game.PickByWeight(GetChestRows(), row => row.Weight)?.ItemID);
            default:
                // VIP items are recognized by their entry in the VIP table instead of their type;
                // anything else gives an empty list.
                bool givesVipPoints = GivesVipPoints(game, item);
                return givesVipPoints ? [new IntInt((int)CURRENCY_TYPE.CURRENCY_TYPE_VIP_EXP, int.Parse(item.Value))] : [];
        }

        // Rows above the player's level are dropped before the pick, so they can't be drawn; a row
        // that unlocks at exactly the player's level counts.
        List<CommonChestOutputConfig> GetChestRows() =>
            [.. game.Config.GetChestOutputByItemID(item.ItemID).Values.Where(row => row.UnlockLv <= game.Save.User.level)];
    }

    /// <summary>Adds items to a list that contains each kind only once.</summary>
    private static void MergeItems(List<Item> list, List<Item> newItems)
    {
        foreach (Item newItem in newItems)
        {
            // Merging 2 of an item into a list that has 3 of it changes the existing entry to 5
            // and adds no second one.
            Item? sameKind = list.Find(item => item.configId == newItem.configId);
            if (sameKind != null) sameKind.count += newItem.count;
            else list.Add(newItem);
        }
    }
}
