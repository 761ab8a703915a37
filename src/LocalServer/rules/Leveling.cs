using Common;

namespace VelkGame.LocalServer;

/// <summary>Exchanges items and coins for levels of heroes, soldiers and draugs.</summary>
internal static class Leveling
{
    /// <summary>
    /// Removes items from the bag and adds up the experience that they give. If this returns false, refuse the request. Some
    /// items may already have been removed, and refusing the request restores them.
    /// </summary>
    /// <param name="getExp">Returns the experience for one item.</param>
    public static bool TryConsumeItems(GameSession game, List<Item> items, Func<ItemListConfig, int> getExp, out int exp)
    {
        exp = 0;
        long sum = 0;
        foreach (Item item in items)
        {
            int configId = game.Save.Items.Find(owned => owned.instanceId == item.instanceId)?.configId ?? 0;
            ItemListConfig? config = game.Config.ItemListConfigs.Value?[configId];
            if (config == null || item.count < 1) return false;

            bool isRemoved = game.RemoveItem(configId, item.count);
            if (!isRemoved) return false;

            sum += (long)getExp(config) * item.count;
        }

        exp = (int)Math.Min(sum, int.MaxValue);
        return exp > 0;
    }

    /// <summary>
    /// Pays the coins for gaining experience. Returns the new level and the experience toward the next one, or null if the player
    /// doesn't have enough coins.
    /// </summary>
    /// <param name="maxLevel">
    /// The highest level that can be reached at the moment; null if all levels of the curve can be reached.
    /// </param>
    public static (int Level, int Exp)? PayForExp(
        GameSession game, ExpCurve levels, int level, int exp, int gain, int? maxLevel = null)
    {
        int oldTotal = levels.GetLevelStartExp(level) + exp;
        int newTotal = levels.AddExp(oldTotal, gain, maxLevel);
        bool isPaid = game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_MONEY, levels.GetExpPrice(oldTotal, newTotal));
        if (!isPaid) return null;

        int newLevel = levels.GetLevelForExp(newTotal);
        return (newLevel, newTotal - levels.GetLevelStartExp(newLevel));
    }
}
