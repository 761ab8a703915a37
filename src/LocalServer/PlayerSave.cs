using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// Everything that is saved about the player. Each domain adds its own part in its own file. Don't rename properties, because
/// saved games contain their names.
/// </summary>
public sealed partial class PlayerSave
{
    /// <summary>Version of the format. See <see cref="SaveUpgrades"/>.</summary>
    public int Version { get; set; } = SaveUpgrades.LatestVersion;

    /// <summary>The player's profile, without the currencies.</summary>
    public Server.User User { get; set; } = new();

    public Dictionary<CURRENCY_TYPE, int> Currencies { get; set; } = [];

    /// <summary>The bag, with one stack for each kind of item.</summary>
    public List<Item> Items { get; set; } = [];

    /// <summary>The last instance ID that was assigned.</summary>
    public int LastId { get; set; }

    /// <summary>
    /// Names of the domains that have been set up for this player, such as "city". See <see cref="RuleBook.OnNewPlayer"/>.
    /// </summary>
    public HashSet<string> Started { get; set; } = [];
}
