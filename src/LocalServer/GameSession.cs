using Server;

namespace VelkGame.LocalServer;

/// <summary>Gives request handlers access to the player, the tables, the time and the reply.</summary>
public sealed partial class GameSession(ConfigDataMgr config, ServerClock clock, Random? random = null)
{
    /// <summary>
    /// The server's own tables. Pass them to functions in <c>src/Rules</c>, which must not use the client's tables.
    /// </summary>
    public ConfigDataMgr Config => config;

    /// <summary>Current time in the player's world, in Unix seconds.</summary>
    public int Now => clock.Now + Save.ClockAhead;

    /// <summary>Random numbers for all handlers.</summary>
    public Random Random { get; } = random ?? new Random();

    public PlayerSave Save { get; internal set; } = new();

    /// <summary>The message that the reply is sent in. It also carries changed items, currencies, heroes and so on.</summary>
    public ServerMessage Envelope { get; internal set; } = new();

    /// <summary>Returns a new ID for an item, a hero or anything else that belongs to the player.</summary>
    public int NewId() => ++Save.LastId;

    /// <summary>Adds the player's whole profile to the reply.</summary>
    public void PushPlayerProfile() =>
        Envelope.updatePlayerReply = new() { result = Common.RESULT.RESULT_SUCCESS, userData = Save.User };

    /// <summary>Picks one of the items at random. Returns null if there are none.</summary>
    /// <param name="weight">How likely an item is compared with the others.</param>
    public T? PickByWeight<T>(IReadOnlyCollection<T> items, Func<T, int> weight) where T : class
    {
        int roll = Random.Next(Math.Max(items.Sum(weight), 1));
        foreach (T item in items)
        {
            roll -= weight(item);
            if (roll < 0) return item;
        }
        return null;
    }
}
