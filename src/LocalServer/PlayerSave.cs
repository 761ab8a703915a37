using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// All that the server knows of its player, as it lies in the save file. Each domain adds its own part in a file of its own:
/// plain data, or records as they travel.
/// </summary>
public sealed partial class PlayerSave
{
    /// <summary>The form in which all of this is kept: see <see cref="SaveUpgrades"/>.</summary>
    public int Version { get; set; } = SaveUpgrades.Latest;

    /// <summary>The profile. Currencies are kept in <see cref="Currencies"/>.</summary>
    public Server.User User { get; set; } = new();

    public Dictionary<CURRENCY_TYPE, int> Currencies { get; set; } = [];

    /// <summary>The bag: one stack for each kind of item.</summary>
    public List<Item> Items { get; set; } = [];

    /// <summary>The newest instance id given out, to whatever thing.</summary>
    public int LastId { get; set; }

    /// <summary>The domains whose start values this player has received.</summary>
    public HashSet<string> Started { get; set; } = [];
}
