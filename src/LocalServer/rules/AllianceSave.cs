using Common;

namespace VelkGame.LocalServer;

/// <summary>The player's alliance, and what the player does in it.</summary>
public sealed class AllianceSave
{
    /// <summary>
    /// The player's alliance, with the settings that its leaders have chosen; null if the player isn't in an alliance.
    /// </summary>
    public Alliance? Own { get; set; }

    /// <summary>The player's rank: 1 for the leader, 2 for officers, 3 for veterans, 4 for new members.</summary>
    public int Position { get; set; }

    /// <summary>
    /// Ranks of the members that the player has promoted or demoted, and of those who joined after the player, by user ID.
    /// </summary>
    public Dictionary<int, int> Positions { get; set; } = [];

    public int Joined { get; set; }

    /// <summary>Times at which alliances will answer the player's applications, by alliance ID.</summary>
    public Dictionary<int, int> Applied { get; set; } = [];

    /// <summary>IDs of the players who want to join the player's alliance.</summary>
    public List<int> Applicants { get; set; } = [];

    /// <summary>Time up to which changes to the alliance's membership have been simulated.</summary>
    public int Watched { get; set; }

    /// <summary>IDs of the open help requests that the player has helped with.</summary>
    public HashSet<int> Helped { get; set; } = [];

    /// <summary>Help that the player has asked for.</summary>
    public List<HelpWanted> Wanted { get; set; } = [];

    public TitanSave? Titan { get; set; }

    /// <summary>Reward for the last Titan; null if the player has claimed it.</summary>
    public Server.GetAllianceTitanRewardReply? LastTitan { get; set; }
}

/// <summary>A request for help with the job of a building.</summary>
/// <param name="Asked">Time of the request.</param>
/// <param name="Given">Number of members who have helped so far.</param>
public sealed record HelpWanted(int BuildingId, int Asked, int Given);

public sealed partial class PlayerSave
{
    public AllianceSave Alliance { get; set; } = new();
}
