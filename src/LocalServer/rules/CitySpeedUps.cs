using Common;

namespace VelkGame.LocalServer;

/// <summary>Shortens a building's job for diamonds or items.</summary>
internal static class CitySpeedUps
{
    private const int PayWithDiamonds = 1;

    /// <param name="price">Diamonds needed to finish the job instantly.</param>
    /// <param name="kind">Type of the items for this kind of job. Items for all jobs can be used, too.</param>
    /// <param name="seconds">Seconds by which the job was shortened.</param>
    public static RESULT SpeedUp(
        GameSession game, City city, Building building, int payType, List<Item> items, int price, EMPropType kind,
        out int seconds)
    {
        int rest = building.endTime - game.Now;
        seconds = 0;
        if (payType == PayWithDiamonds)
        {
            if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, price)) return RESULT.PAY_FAIL_COST;
            seconds = rest;
        }
        else
        {
            foreach (Item item in items)
            {
                if (game.Config.ItemListConfigs.Value?[item.configId] is not { } row
                    || (EMPropType)row.Type != EMPropType.CommonSpeedupProp && (EMPropType)row.Type != kind
                    || !game.RemoveItem(item.configId, item.count)) return RESULT.PAY_FAIL_ITEM;
                seconds = (int)Math.Min(rest, seconds + (long)CityUtil.GetInt(row.Value)[0] * item.count);
            }
            game.Report(PlayerEvent.SpedUp, amount: seconds / 60);
        }
        // Keep the job's total duration, because the price of the remaining time depends on it.
        building.startTime -= seconds;
        building.endTime -= seconds;
        if (building.endTime <= game.Now) city.FinishJob(building);
        return RESULT.RESULT_SUCCESS;
    }
}
