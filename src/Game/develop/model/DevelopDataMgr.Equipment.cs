namespace VelkGame;

public sealed partial class DevelopDataMgr
{
    /// <summary>The items, and the coins, for making an item in as many steps as it takes.</summary>
    public List<IntInt> GetQuickComposeEquipments(int itemId, int count, out int coins) =>
        QuickCompose.Ingredients(Config, PlayerContext.Instance.GetItemNumByConfigID, itemId, count, out coins);

    public bool CanQuickCompose(int itemId, int count) => Lacking(GetQuickComposeEquipments(itemId, count, out _)).Count == 0;

    /// <summary>Whether all empty slots of a hero can be filled at once; <paramref name="lacking"/> is what is missing.</summary>
    public bool GetHeroEquipmentAllHas(HeroDevelopData hero, out List<IntInt> lacking)
    {
        lacking = Lacking(hero.m_EquipmentList.Where(slot => !slot.m_Equiped).SelectMany(slot =>
            slot.m_State == EMEquipmentState.HasEquipment
                ? [new IntInt(slot.m_EquipmentID, 1)]
                : GetQuickComposeEquipments(slot.m_EquipmentID, 1, out _)));
        return lacking.Count == 0;
    }

    private static List<IntInt> Lacking(IEnumerable<IntInt> items) =>
        QuickCompose.Lacking(PlayerContext.Instance.GetItemNumByConfigID, items);
}
