using Common;

namespace VelkGame.LocalServer;

/// <summary>Turns items into experience.</summary>
internal static class Feeding
{
    /// <summary>Takes the items that a request names by their stacks, and adds up what they are worth.</summary>
    public static bool Use(GameSession game, List<Item> items, Func<ItemListConfig, int> worth, out int exp)
    {
        long sum = 0;
        exp = 0;
        foreach (Item item in items)
        {
            int id = game.Save.Items.Find(held => held.instanceId == item.instanceId)?.configId ?? 0;
            if (item.count < 1 || game.Config.ItemListConfigs.Value?[id] is not { } row || !game.TakeItem(id, item.count))
                return false;
            sum += (long)worth(row) * item.count;
        }
        exp = (int)Math.Min(sum, int.MaxValue);
        return exp > 0;
    }
}
