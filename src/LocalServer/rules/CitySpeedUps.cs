using Common;

namespace VelkGame.LocalServer;

/// <summary>Shortens a building's job for diamonds or items.</summary>
internal static class CitySpeedUps
{
    private const int PayWithDiamonds = 1;

    /// <summary>Finishes a building's job for diamonds, or uses items that each save a certain time.</summary>
    /// <param name="seconds">Seconds by which the job was shortened.</param>
    public static RESULT SpeedUp(GameSession game, City city, Building building, SpeedUpPayment payment, out int seconds)
    {
        int secondsLeft = building.endTime - game.Now;
        seconds = 0;
        if (payment.Type == PayWithDiamonds)
        {
            bool isPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, payment.Price);
            if (!isPaid) return RESULT.PAY_FAIL_COST;

            seconds = secondsLeft;
        }
        else
        {
            RESULT result = UseSpeedUpItems(game, payment, secondsLeft, out seconds);
            if (result != RESULT.RESULT_SUCCESS) return result;
        }

        City.ShortenJob(building, seconds);
        if (building.endTime <= game.Now) city.FinishJob(building);
        return RESULT.RESULT_SUCCESS;
    }

    /// <param name="seconds">Total number of seconds that the items save. This is at most the time left.</param>
    private static RESULT UseSpeedUpItems(GameSession game, SpeedUpPayment payment, int secondsLeft, out int seconds)
    {
        seconds = 0;
        foreach (Item item in payment.Items)
        {
            ItemListConfig? row = game.Config.ItemListConfigs.Value?[item.configId];
            if (row == null || !IsSuitableSpeedUpItem(row, payment.ItemKind)) return RESULT.PAY_FAIL_ITEM;

            // If there aren't enough items of one kind, refusing the request also returns those that have already been used.
            bool isRemoved = game.RemoveItem(item.configId, item.count);
            if (!isRemoved) return RESULT.PAY_FAIL_ITEM;

            long savedSeconds = (long)CityUtil.GetInt(row.Value)[0] * item.count;
            seconds = (int)Math.Min(secondsLeft, seconds + savedSeconds);
        }
        game.Report(PlayerEvent.SpedUp, amount: seconds / 60);
        return RESULT.RESULT_SUCCESS;
    }

    private static bool IsSuitableSpeedUpItem(ItemListConfig item, EMPropType kind)
    {
        var itemKind = (EMPropType)item.Type;
        return itemKind == kind || itemKind == EMPropType.CommonSpeedupProp;
    }
}

/// <summary>Diamonds or items that shorten a job.</summary>
/// <param name="Price">Diamonds needed to finish the job instantly.</param>
/// <param name="ItemKind">Type of the items for this kind of job. Items for all jobs can be used, too.</param>
internal readonly record struct SpeedUpPayment(int Type, int Price, List<Item> Items, EMPropType ItemKind);
