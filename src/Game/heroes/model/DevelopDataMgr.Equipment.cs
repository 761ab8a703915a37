namespace VelkGame;

public sealed partial class DevelopDataMgr
{
    /// <summary>
    /// Returns the items and coins needed to craft an item. Components that the player lacks are replaced with their own
    /// ingredients.
    /// </summary>
    public List<IntInt> GetQuickComposeEquipments(int itemId, int count, out int coins) =>
        QuickCompose.GetIngredients(Config, PlayerContext.Instance.GetItemNumByConfigID, itemId, count, out coins);

    public bool CanQuickCompose(int itemId, int count)
    {
        List<IntInt> ingredients = GetQuickComposeEquipments(itemId, count, out _);
        return GetMissingItems(ingredients).Count == 0;
    }

    /// <summary>Returns whether the player has or can craft the items for all of a hero's empty equipment slots.</summary>
    /// <param name="missingItems">The items or ingredients that the player lacks.</param>
    public bool GetHeroEquipmentAllHas(HeroDevelopData hero, out List<IntInt> missingItems)
    {
        missingItems = GetMissingItems(GetFastQualityUpCost(hero, out _));
        return missingItems.Count == 0;
    }

    /// <summary>
    /// Returns the items and coins needed to fill a hero's empty equipment slots. Items that the player lacks are replaced with
    /// their ingredients.
    /// </summary>
    public List<IntInt> GetFastQualityUpCost(HeroDevelopData hero, out int coins)
    {
        IEnumerable<int> neededItems = hero.m_EquipmentList.Where(slot => !slot.m_Equiped).Select(slot => slot.m_EquipmentID);
        return QuickCompose.GetCraftingCost(Config, PlayerContext.Instance.GetItemNumByConfigID, neededItems, out coins);
    }

    private static List<IntInt> GetMissingItems(IEnumerable<IntInt> items) =>
        QuickCompose.GetMissingItems(PlayerContext.Instance.GetItemNumByConfigID, items);
}
