namespace VelkGame;

/// <summary>A stack of items that the player owns, or an entry in a list of rewards.</summary>
public sealed class ItemBase
{
    internal ItemBase(int instanceId, int configId, int count, ItemListConfig config)
    {
        InstanceId = instanceId;
        ConfigId = configId;
        Count = count;
        Config = config;
    }

    /// <summary>The server's ID for a stack that the player owns; 0 in a list of rewards.</summary>
    public int InstanceId { get; }

    public int ConfigId { get; }
    public int Count { get; set; }
    public ItemListConfig Config { get; }

    /// <summary>Whether the stack has grown since the player last looked at it.</summary>
    public bool IsNew { get; set; }

    public ItemType Type => (ItemType)Config.Type;
    public TableType TabType => (TableType)Config.TabType;
    public string[] values => field ??= Config.Value.Split(';');

    /// <summary>Creates the part of a request that selects the given number of items from this stack.</summary>
    public Common.Item ToItem(int count) => new() { instanceId = InstanceId, configId = ConfigId, count = count };

    /// <summary>
    /// Returns whether both are the same stack. Entries in lists of rewards always count as equal, because their instance ID is
    /// always 0.
    /// </summary>
    public bool Equals(ItemBase? item) => item is not null && item.InstanceId == InstanceId;

    public enum ItemType
    {
        Nil = -1,
        Coin = 0,
        Card = 1,
        Box = 10100,
        RandomBox = 10101,
        SelectBox = 10102,
        ResBox = 10103,
        ItemMaterial = 10200,
        HeroExpItem = 10203,
        DraugExpItem = 10215,
        Hero = 10300,
        HeroPart = 10301,
        Soldier = 10400,
        SoldierPart = 10401,
        Equip = 10500,
        EquipPart = 10501,
        HeradRim = 10600,
    }

    /// <summary>The tab of the bag on which an item appears.</summary>
    public enum TableType
    {
        Other = 0,
        Item = 1,
        Equip = 2,
        Res = 3,
    }

    public enum BagType
    {
        Currency = 0,
        BackPack = 1,
        Hero = 2,
        Soldier = 3,
    }
}
