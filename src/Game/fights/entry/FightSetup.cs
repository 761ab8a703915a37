namespace VelkGame;

/// <summary>How a fight ended.</summary>
/// <param name="HasWithdrawn">The heroes were withdrawn, or ran out of bouts.</param>
public sealed record FightOutcome(bool Won, int Stars, bool HasWithdrawn)
{
    /// <summary>As the server wants to hear it: the stars of a victory, 0 for a defeat, −1 for a withdrawal.</summary>
    public int ReportedStars => Won ? Stars : HasWithdrawn ? -1 : 0;
}

/// <summary>
/// Which fight is meant, with whom, and where it leads back to. Whoever offers a fight makes one; the entry, the screen
/// and the result read it.
/// </summary>
public sealed record FightSetup(EMFightSource Source)
{
    public int ChapterId { get; init; }
    public int DungeonId { get; init; }

    /// <summary>The node's number in its dungeon, from 1.</summary>
    public int NodeId { get; init; }

    /// <summary>What the place is called.</summary>
    public string Title { get; init; } = "";

    /// <summary>The player came here from elsewhere and not from the map: the node's page stays open after the fight.</summary>
    public bool IsJump { get; init; }

    /// <summary>The buttons over the field: 0 none, 1 without those for leaving and for the automatic fight, 2 all.</summary>
    public int Buttons { get; init; } = 2;

    /// <summary>The board, the place, the monsters and the limits.</summary>
    public NewSceneNodeListConfig Node { get; init; } = new();

    /// <summary>The bouts in which the fight must be won; without a number, as many as the node gives.</summary>
    public int? MaxBout { get; init; }

    /// <summary>The player's team; without one, the team that he chose for fights.</summary>
    public FormationData? Team { get; init; }

    /// <summary>Fighters in place of the player's team: the tutorial lends some.</summary>
    public IReadOnlyList<FighterData>? Heroes { get; init; }

    /// <summary>
    /// Enemies in place of the node's monsters: an opponent's heroes, or a Titan with what is left of its life.
    /// </summary>
    public IReadOnlyList<FighterData>? Enemies { get; init; }

    /// <summary>Buffs that the player's heroes bring along.</summary>
    public IReadOnlyList<int> EntryBuffs { get; init; } = [];

    /// <summary>
    /// Sends the result. The reply's handler calls <see cref="FightUtilClient.FightCopyOver"/> and raises the event of its
    /// result screen.
    /// </summary>
    public Action<FightOutcome> Report { get; init; } = _ => { };

    /// <summary>Shows the place where the fight was chosen; runs when the fight has been left.</summary>
    public Action ReturnToOrigin { get; init; } = () => { };
}
