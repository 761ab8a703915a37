using Common;

namespace VelkGame.LocalServer;

/// <summary>The player's standing in the arena.</summary>
public sealed class ArenaSave
{
    public int Cups { get; set; }
    public int BestCups { get; set; }
    public int BestRank { get; set; }

    /// <summary>ID of the player's current season; 0 before the first visit to the arena.</summary>
    public int Season { get; set; }

    /// <summary>Cups at the end of the previous season.</summary>
    public int LastCups { get; set; }

    /// <summary>
    /// Power of the player's strongest heroes at the end of the previous season, which affects the named characters' cups; null
    /// if it's unknown.
    /// </summary>
    public int? LastPower { get; set; }

    /// <summary>Total number of attacks by the player.</summary>
    public int Fights { get; set; }

    /// <summary>The current opponent, if there is one.</summary>
    public ArenaOffer? Offer { get; set; }

    /// <summary>User ID of an opponent who was found but not fought yet; 0 if there's none.</summary>
    public int Found { get; set; }

    /// <summary>ID of the fight in progress; 0 if there's none.</summary>
    public int Granted { get; set; }

    /// <summary>The battle log, oldest first.</summary>
    public List<PvpLog> Log { get; set; } = [];

    /// <summary>Time of the latest attack that the player was notified of.</summary>
    public int Told { get; set; }

    /// <summary>Time up to which attacks on the player have been simulated.</summary>
    public int Defended { get; set; }
}

/// <summary>An opponent and the stakes shown to the player.</summary>
/// <param name="Revenge">ID of the fight that the player is taking revenge for; 0 if it's a normal attack.</param>
public sealed record ArenaOffer(int UserId, int WinCups, int LoseCups, int Plunder, int Revenge);

public sealed partial class PlayerSave
{
    public ArenaSave Arena { get; set; } = new();
}

/// <summary>An arena season. It lasts from Monday to Monday, and its first hour is the settlement of the previous one.</summary>
internal readonly record struct ArenaSeason(int Id)
{
    private const int Week = 604800;
    private const int Settlement = 3600;

    /// <summary>Unix time at the start of the first Monday in 1970, in the server's time zone.</summary>
    private const int FirstMonday = 4 * 86400 - GameSession.TimeZone;

    public int Start => FirstMonday + Id * Week;
    public int End => Start + Week;
    public int Settled => Start + Settlement;

    public static ArenaSeason At(int time) => new((time - FirstMonday) / Week);
}
