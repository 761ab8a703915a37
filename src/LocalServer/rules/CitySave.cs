using Common;

namespace VelkGame.LocalServer;

/// <summary>The player's city as the server keeps it.</summary>
public sealed class CitySave
{
    /// <summary>
    /// The buildings with the one job or work that each can run. What the client doesn't read there holds a time of ours:
    /// startWork when a resource building was emptied, endWork when the market's day or the stage's rest ends.
    /// </summary>
    public List<Building> Buildings { get; set; } = [];

    /// <summary>The builders that are there; the instance id is that of the building they work on, 0 when idle.</summary>
    public List<BuildingQueue> Builders { get; set; } = [];

    /// <summary>The level of each technology by its id.</summary>
    public Dictionary<int, int> Technologies { get; set; } = [];
}

public sealed partial class PlayerSave
{
    public CitySave City { get; set; } = new();
}
