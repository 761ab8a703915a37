namespace VelkGame;

/// <summary>The result of a fight.</summary>
/// <param name="HasWithdrawn">Whether the heroes were withdrawn, because the player left the fight or had no rounds left.</param>
public sealed record FightOutcome(bool Won, int Stars, bool HasWithdrawn)
{
    /// <summary>
    /// The result for the server: the number of stars after a victory, 0 after a defeat, −1 after a withdrawal.
    /// </summary>
    public int ReportedStars
    {
        get
        {
            if (Won) return Stars;
            return HasWithdrawn ? -1 : 0;
        }
    }
}

/// <summary>Describes a fight to start: the place, the opponents and where to return afterward.</summary>
public sealed record FightSetup(EMFightSource Source)
{
    public int ChapterId { get; init; }
    public int DungeonId { get; init; }

    /// <summary>Number of the node in its dungeon, starting at 1.</summary>
    public int NodeId { get; init; }

    /// <summary>Name of the campaign node or trial, as shown on its page.</summary>
    public string Title { get; init; } = "";

    /// <summary>Whether the player followed a link to the node. If so, its page stays open after the fight.</summary>
    public bool IsJump { get; init; }

    /// <summary>Buttons above the board: 0 for none, 1 for all except "leave" and "auto-battle", 2 for all.</summary>
    public int Buttons { get; init; } = 2;

    /// <summary>The node's board, scenery, monsters and maximum number of rounds.</summary>
    public NewSceneNodeListConfig Node { get; init; } = new();

    /// <summary>Maximum number of rounds; null to use the node's limit.</summary>
    public int? MaxBout { get; init; }

    /// <summary>The player's team; null for the default one.</summary>
    public FormationData? Team { get; init; }

    /// <summary>Heroes that replace the player's team, such as in a tutorial.</summary>
    public IReadOnlyList<FighterData>? Heroes { get; init; }

    /// <summary>Enemies that replace the node's monsters: an arena opponent's heroes, or a Titan.</summary>
    public IReadOnlyList<FighterData>? Enemies { get; init; }

    /// <summary>Buffs that the player's heroes start with.</summary>
    public IReadOnlyList<int> EntryBuffs { get; init; } = [];

    /// <summary>
    /// Sends the result to the server. The handler of the reply calls <see cref="FightUtilClient.FightCopyOver"/> and raises the
    /// event that opens the result screen.
    /// </summary>
    public Action<FightOutcome> Report { get; init; } = _ => { };

    /// <summary>Returns to the place where the player chose the fight. Called after the fight has been left.</summary>
    public Action ReturnToOrigin { get; init; } = () => { };
}
