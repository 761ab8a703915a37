using Common;

namespace VelkGame.LocalServer;

/// <summary>Takes time off a running job or work, for diamonds or for items.</summary>
internal static class CitySpeedUps
{
    private const int Diamonds = 1;

    /// <param name="price">The diamonds that end it now.</param>
    /// <param name="kind">The items that are made for it; those for everything serve too.</param>
    /// <param name="seconds">What was taken off.</param>
    public static RESULT Apply(
        GameSession game, City city, Building building, int payType, List<Item> items, int price, EMPropType kind,
        out int seconds)
    {
        int rest = building.endTime - game.Now;
        seconds = 0;
        if (payType == Diamonds)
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
        // The whole time stays what it was, for it makes the price of the rest.
        building.startTime -= seconds;
        building.endTime -= seconds;
        if (building.endTime <= game.Now) city.Finish(building);
        return RESULT.RESULT_SUCCESS;
    }
}
