using Common;

namespace VelkGame;

// What the last fight brought.
public sealed partial class WorldMap
{
    private const int Experience = (int)CURRENCY_TYPE.CURRENCY_TYPE_EXP, LastCurrency = 999, FirstItem = 1001;

    private List<Item> _drops = [];

    /// <summary>The currencies that the last fight brought, but for the experience.</summary>
    public List<Item> DynamicDrop => _drops.FindAll(drop => drop.configId is <= LastCurrency and not Experience);

    /// <summary>The items that the last fight brought.</summary>
    public List<Item> InevitableDrop => _drops.FindAll(drop => drop.configId >= FirstItem);

    /// <summary>The experience that the last fight brought.</summary>
    public float ExpDrop => _drops.Find(drop => drop.configId == Experience)?.count ?? 0;

    /// <summary>Keeps what a fight brought, each kind once.</summary>
    public void SetDrop(IEnumerable<Item> items) => _drops =
    [
        .. items.GroupBy(item => item.configId)
            .Select(kind => new Item { configId = kind.Key, count = kind.Sum(item => item.count) }),
    ];
}
