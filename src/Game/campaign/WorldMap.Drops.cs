using Common;

namespace VelkGame;

// Rewards of the last fight.
public sealed partial class WorldMap
{
    private const int Experience = (int)CURRENCY_TYPE.CURRENCY_TYPE_EXP, MaxCurrencyId = 999, MinItemId = 1001;

    private List<Item> _drops = [];

    /// <summary>Currencies gained in the last fight, except for experience.</summary>
    public List<Item> DynamicDrop => _drops.FindAll(drop => drop.configId is <= MaxCurrencyId and not Experience);

    /// <summary>Items gained in the last fight.</summary>
    public List<Item> InevitableDrop => _drops.FindAll(drop => drop.configId >= MinItemId);

    /// <summary>Experience gained in the last fight.</summary>
    public float ExpDrop => _drops.Find(drop => drop.configId == Experience)?.count ?? 0;

    /// <summary>Stores the rewards of a fight, with a single entry for each type of item.</summary>
    public void SetDrop(IEnumerable<Item> items) => _drops = PVEMessage.UnionItemList(items);
}
