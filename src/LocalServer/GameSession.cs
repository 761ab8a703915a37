using Server;

namespace VelkGame.LocalServer;

/// <summary>What a rule works with: the player, the tables, the time, and the answer that is being filled.</summary>
public sealed partial class GameSession(ConfigDataMgr config, ServerClock clock, Random? random = null)
{
    /// <summary>The server's own tables: hand them to the rule functions, which must not touch the client's.</summary>
    public ConfigDataMgr Config => config;

    /// <summary>Unix seconds on the clock of this player's world.</summary>
    public int Now => clock.Now + Save.ClockAhead;

    /// <summary>All chance of the server's rules.</summary>
    public Random Random { get; } = random ?? new Random();

    public PlayerSave Save { get; internal set; } = new();

    /// <summary>What goes back beside the reply: changes of items, currencies, heroes and the like.</summary>
    public ServerMessage Envelope { get; internal set; } = new();

    /// <summary>An instance id that nothing else of this player has.</summary>
    public int NewId() => ++Save.LastId;

    /// <summary>Tells the client the player's whole profile.</summary>
    public void PushUser() => Envelope.updatePlayerReply = new() { result = Common.RESULT.RESULT_SUCCESS, userData = Save.User };

    /// <summary>One of several things at random, by weight; null if there is nothing to draw.</summary>
    public T? PickByWeight<T>(IReadOnlyCollection<T> items, Func<T, int> weight) where T : class
    {
        int left = Random.Next(Math.Max(items.Sum(weight), 1));
        return items.FirstOrDefault(item => (left -= weight(item)) < 0);
    }
}
