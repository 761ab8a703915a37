using Common;

namespace VelkGame.LocalServer;

public sealed class CitySave
{
    /// <summary>
    /// All buildings, with their current job. Two fields that the client doesn't use have a special meaning: startWork is the
    /// time at which a resource building was last emptied, and endWork is the time at which the market's daily limit is reset or
    /// the skald's cooldown ends.
    /// </summary>
    public List<Building> Buildings { get; set; } = [];

    /// <summary>All builders. Their instanceId is that of the building they're working on; 0 if they're idle.</summary>
    public List<BuildingQueue> Builders { get; set; } = [];

    /// <summary>The level of each technology, by ID.</summary>
    public Dictionary<int, int> Technologies { get; set; } = [];
}

public sealed partial class PlayerSave
{
    public CitySave City { get; set; } = new();
}
