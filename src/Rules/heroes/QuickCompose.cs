namespace VelkGame;

/// <summary>Calculates the cost of crafting an item, including any components that have to be crafted first.</summary>
public static class QuickCompose
{
    /// <summary>
    /// Returns the items needed to craft an item. Components that the player doesn't have are replaced with their own
    /// ingredients.
    /// </summary>
    /// <param name="getOwnedCount">Returns how many of an item the player has.</param>
    /// <param name="coins">The price of crafting the item and the missing components.</param>
    public static List<IntInt> GetIngredients(
        ConfigDataMgr config, Func<int, int> getOwnedCount, int itemId, int count, out int coins)
    {
        coins = 0;
        EquipCompoundConfig? recipe = config.GetEquipmentComposeConfigByID(itemId);
        List<IntInt> components = CityUtil.GetIntInt(recipe?.CompoundList);
        bool canBeCrafted = components.Count > 0;
        if (!canBeCrafted) return [new(itemId, count)];

        List<IntInt> ingredients = [];
        // The item's own price is only charged once, but the prices of missing components are multiplied by the count.
        coins = CityUtil.GetFirstIntInt(recipe?.ConsumeList).m_Value;
        foreach (IntInt component in components)
        {
            int componentId = component.m_Key;
            int neededCount = count * component.m_Value;
            if (getOwnedCount(componentId) >= neededCount)
            {
                ingredients.Add(new(componentId, neededCount));
            }
            else
            {
                ingredients.AddRange(GetIngredients(config, getOwnedCount, componentId, neededCount, out int componentCoins));
                coins += count * componentCoins;
            }
        }
        return ingredients;
    }

    /// <summary>
    /// Returns what it takes to get one of each given item: the item itself if the player has it; otherwise, its ingredients.
    /// </summary>
    public static List<IntInt> GetCraftingCost(
        ConfigDataMgr config, Func<int, int> getOwnedCount, IEnumerable<int> itemIds, out int coins)
    {
        List<IntInt> result = [];
        coins = 0;
        foreach (int itemId in itemIds)
        {
            if (getOwnedCount(itemId) > 0)
            {
                result.Add(new(itemId, 1));
            }
            else
            {
                result.AddRange(GetIngredients(config, getOwnedCount, itemId, count: 1, out int itemCoins));
                coins += itemCoins;
            }
        }
        return result;
    }

    /// <summary>Returns the items that the player doesn't have enough of, and how many of each are missing.</summary>
    public static List<IntInt> GetMissingItems(Func<int, int> getOwnedCount, IEnumerable<IntInt> items) =>
        [.. from item in items
            group item.m_Value by item.m_Key into kind
            let missing = kind.Sum() - getOwnedCount(kind.Key)
            where missing > 0
            select new IntInt(kind.Key, missing)];
}
