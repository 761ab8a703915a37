namespace VelkGame;

public sealed partial class DevelopDataMgr
{
    /// <summary>The items, and the coins, for making an item in as many steps as it takes.</summary>
    public List<IntInt> GetQuickComposeEquipments(int itemId, int count, out int coins) =>
        QuickCompose.GetIngredients(Config, PlayerContext.Instance.GetItemNumByConfigID, itemId, count, out coins);

    public bool CanQuickCompose(int itemId, int count) => Lacking(GetQuickComposeEquipments(itemId, count, out _)).Count == 0;

    /// <summary>Whether all empty slots of a hero can be filled at once; <paramref name="lacking"/> is what is missing.</summary>
    public bool GetHeroEquipmentAllHas(HeroDevelopData hero, out List<IntInt> lacking)
    {
        lacking = Lacking(GetFastQualityUpCost(hero, out _));
        return lacking.Count == 0;
    }

    /// <summary>The items that fill a hero's empty slots, and the coins for making what isn't there.</summary>
    public List<IntInt> GetFastQualityUpCost(HeroDevelopData hero, out int coins) => QuickCompose.GetCost(
        Config, PlayerContext.Instance.GetItemNumByConfigID,
        hero.m_EquipmentList.Where(slot => !slot.m_Equiped).Select(slot => slot.m_EquipmentID), out coins);

    private static List<IntInt> Lacking(IEnumerable<IntInt> items) =>
        QuickCompose.GetMissingItems(PlayerContext.Instance.GetItemNumByConfigID, items);
}
