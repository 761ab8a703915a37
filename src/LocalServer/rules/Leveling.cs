using Common;

namespace VelkGame.LocalServer;

/// <summary>Experience and levels of heroes, soldiers and draugs.</summary>
internal static class Leveling
{
    /// <summary>
    /// Removes items from the bag and adds up the experience that they give. If this returns false, refuse the request, because
    /// some items may be gone. The refusal restores them.
    /// </summary>
    /// <param name="worth">Returns the experience for one item.</param>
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
    /// Pays the coins for gaining experience. Returns the new level and the experience within it, or null if the player doesn't
    /// have enough coins.
    /// </summary>
    /// <param name="top">Maximum level, if it's currently lower than that of the curve.</param>
    public static (int Level, int Exp)? PayForExp(GameSession game, ExpCurve levels, int level, int exp, int gain, int? top = null)
    {
        int before = levels.GetStartExp(level) + exp;
        int after = levels.AddExp(before, gain, top);
        if (!game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, levels.GetPrice(before, after))) return null;
        int reached = levels.LevelAt(after);
        return (reached, after - levels.GetStartExp(reached));
    }
}
