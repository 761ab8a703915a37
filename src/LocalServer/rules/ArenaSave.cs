using Common;

namespace VelkGame.LocalServer;

/// <summary>The player's standing in the arena.</summary>
public sealed class ArenaSave
{
    public int Cups { get; set; }
    public int BestCups { get; set; }
    public int BestRank { get; set; }

    /// <summary>The season in which the player was last seen; 0 before he first came.</summary>
    public int Season { get; set; }

    /// <summary>The cups with which he ended the season before.</summary>
    public int LastCups { get; set; }

    /// <summary>How often he fought.</summary>
    public int Fights { get; set; }

    /// <summary>Whom he can fight now.</summary>
    public ArenaOffer? Offer { get; set; }

    /// <summary>Whom he has found and not fought yet; 0 for nobody.</summary>
    public int Found { get; set; }

    /// <summary>The fight that was granted and has no result yet; 0 for none.</summary>
    public int Granted { get; set; }

    /// <summary>The oldest first.</summary>
    public List<PvpLog> Log { get; set; } = [];

    /// <summary>When the latest attack on the player came that he has heard of.</summary>
    public int Told { get; set; }

    /// <summary>Until when it is known who attacked the player.</summary>
    public int Defended { get; set; }
}

/// <summary>An opponent, and what was announced.</summary>
/// <param name="Revenge">The fight that is avenged; 0 for none.</param>
public sealed record ArenaOffer(int UserId, int WinCups, int LoseCups, int Plunder, int Revenge);

public sealed partial class PlayerSave
{
    public ArenaSave Arena { get; set; } = new();
}

/// <summary>The arena's season: a week from Monday to Monday, whose first hour settles the one before.</summary>
internal readonly record struct ArenaSeason(int Id)
{
    private const int Week = 604800, Settlement = 3600;

    /// <summary>The first Monday, by the server's clock.</summary>
    private const int FirstMonday = 4 * 86400 - GameSession.TimeZone;

    public int Start => FirstMonday + Id * Week;
    public int End => Start + Week;
    public int Settled => Start + Settlement;

    public static ArenaSeason At(int time) => new((time - FirstMonday) / Week);
}
