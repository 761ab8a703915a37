namespace VelkGame;

/// <summary>Calculates what crafting an item costs if missing components are crafted, too.</summary>
public static class QuickCompose
{
    /// <summary>
    /// Returns the items needed to craft an item. Components that the player doesn't have are replaced with their own
    /// ingredients.
    /// </summary>
    public static List<IntInt> GetIngredients(ConfigDataMgr config, Func<int, int> getOwnedCount, int itemId, int count, out int coins)
    {
        coins = 0;
        if (config.GetEquipmentComposeConfigByID(itemId) is not { } recipe) return [new(itemId, count)];
        List<IntInt> parts = CityUtil.GetIntInt(recipe.CompoundList);
        if (parts.Count == 0) return [new(itemId, count)];

        List<IntInt> result = [];
        coins = CityUtil.GetFirstIntInt(recipe.ConsumeList).m_Value;
        foreach (IntInt part in parts)
        {
            int needed = count * part.m_Value;
            if (getOwnedCount(part.m_Key) >= needed)
            {
                result.Add(new(part.m_Key, needed));
                continue;
            }
            result.AddRange(GetIngredients(config, getOwnedCount, part.m_Key, needed, out int partCoins));
            coins += count * partCoins;
        }
        return result;
    }

    /// <summary>
    /// Returns the items needed to have one of each item: those that the player already has, and the ingredients of the others.
    /// </summary>
    public static List<IntInt> GetCost(ConfigDataMgr config, Func<int, int> getOwnedCount, IEnumerable<int> itemIds, out int coins)
    {
        List<IntInt> result = [];
        coins = 0;
        foreach (int itemId in itemIds)
        {
            if (getOwnedCount(itemId) > 0)
            {
                result.Add(new(itemId, 1));
                continue;
            }
            result.AddRange(GetIngredients(config, getOwnedCount, itemId, 1, out int itemCoins));
            coins += itemCoins;
        }
        return result;
    }

    /// <summary>Returns the items that the player doesn't have enough of, with the missing amounts.</summary>
    public static List<IntInt> GetMissingItems(Func<int, int> getOwnedCount, IEnumerable<IntInt> items) =>
        [.. from item in items
            group item.m_Value by item.m_Key into kind
            let missing = kind.Sum() - getOwnedCount(kind.Key)
            where missing > 0
            select new IntInt(kind.Key, missing)];
}
