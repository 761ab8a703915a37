using Common;

namespace VelkGame.LocalServer;

/// <summary>Turns items into experience, and experience into levels.</summary>
internal static class Leveling
{
    /// <summary>Takes the items that a request names by their stacks, and adds up what they are worth.</summary>
    public static bool TryConsumeItems(GameSession game, List<Item> items, Func<ItemListConfig, int> worth, out int exp)
    {
        long sum = 0;
        exp = 0;
        foreach (Item item in items)
        {
            int id = game.Save.Items.Find(held => held.instanceId == item.instanceId)?.configId ?? 0;
            if (item.count < 1 || game.Config.ItemListConfigs.Value?[id] is not { } row || !game.RemoveItem(id, item.count))
                return false;
            sum += (long)worth(row) * item.count;
        }
        exp = (int)Math.Min(sum, int.MaxValue);
        return exp > 0;
    }

    /// <summary>
    /// The level and the experience within it after a gain, for which the player pays in coins; null if there are too few.
    /// </summary>
    /// <param name="top">A lower level that is the top for now.</param>
    public static (int Level, int Exp)? PayForExp(GameSession game, ExpCurve levels, int level, int exp, int gain, int? top = null)
    {
        int before = levels.GetStartExp(level) + exp;
        int after = levels.AddExp(before, gain, top);
        if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, levels.GetPrice(before, after))) return null;
        int reached = levels.LevelAt(after);
        return (reached, after - levels.GetStartExp(reached));
    }
}
