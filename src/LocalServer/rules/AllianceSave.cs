using Common;

namespace VelkGame.LocalServer;

/// <summary>The player's place among the alliances.</summary>
public sealed class AllianceSave
{
    /// <summary>The player's alliance as its leaders set it up; null without one.</summary>
    public Alliance? Own { get; set; }

    /// <summary>The player's rank in it: 1 leads, 2 is an officer, 4 is new.</summary>
    public int Position { get; set; }

    /// <summary>The ranks of members that the player changed, and of those who came while he was there.</summary>
    public Dictionary<int, int> Positions { get; set; } = [];

    public int Joined { get; set; }

    /// <summary>The alliances that the player applied to, and when they answer.</summary>
    public Dictionary<int, int> Applied { get; set; } = [];

    /// <summary>Who wants to join the player's alliance.</summary>
    public List<int> Applicants { get; set; } = [];

    /// <summary>Until when it is known who came and went.</summary>
    public int Watched { get; set; }

    /// <summary>The requests for help that the player has answered today.</summary>
    public HashSet<int> Helped { get; set; } = [];

    /// <summary>What the player asked the others to help with.</summary>
    public List<HelpWanted> Wanted { get; set; } = [];

    public TitanSave? Titan { get; set; }

    /// <summary>The Titan that fell or fled last, until the player has his reward.</summary>
    public Server.GetAllianceTitanRewardReply? LastTitan { get; set; }
}

/// <summary>A building whose job others shorten.</summary>
/// <param name="Asked">When; the others help one after the other.</param>
/// <param name="Given">How many have helped.</param>
public sealed record HelpWanted(int BuildingId, int Asked, int Given);

public sealed partial class PlayerSave
{
    public AllianceSave Alliance { get; set; } = new();
}
