/*
 * Checks the delivery of events that are declared as GameEvent fields, enum members or plain
 * strings. Each test registers listeners that write to a list, sends events and compares the list,
 * so order and number of calls both matter. Listeners live in static state, which is why the app
 * is created and disposed for each test.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class EventManagerTests : IDisposable
{
    /// <summary>
    /// It shares its name with the field below, and sending it reaches the listener without
    /// parameters that was added for that field.
    /// </summary>
    private enum PlainEvent { Refresh }

    private static readonly GameEvent<int> Refresh = new();

    private readonly HeadlessApp _app = new();
    private readonly List<string> _log = [];

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Events_reach_all_types_of_listeners()
    {
        EventManager.AddListenerT(Refresh, number => _log.Add($"int {number}"));
        EventManager.AddListenerT(Refresh, () => _log.Add("plain"));
        EventManager.AddListener("Refresh", values => _log.Add($"values {values.Length}"));

        EventManager.BrocastT(Refresh, 7);
        EventManager.BrocastT(PlainEvent.Refresh);
        EventManager.Brocast("Refresh", 1, "two");

        Assert.Equal(["int 7", "plain", "plain", "values 2"], _log);
    }

    [Fact]
    public void Listener_that_throws_or_unsubscribes_does_not_affect_the_others()
    {
        // The variable is declared first so that the lambda can refer to itself and remove the
        // very delegate that was added.
        Call leaving = null!;
        leaving = _ =>
        {
            EventManager.RemoveListener("Walk", leaving);
            _log.Add("leaving");
        };
        EventManager.AddListener("Walk", leaving);
        EventManager.AddListener("Walk", _ => throw new InvalidOperationException("thrown by the test"));
        EventManager.AddListener("Walk", _ => _log.Add("last"));

        EventManager.Brocast("Walk");
        EventManager.Brocast("Walk");

        Assert.Equal(["leaving", "last", "last"], _log);
    }

    [Fact]
    public void Listeners_are_removed_when_their_owner_ends_or_the_game_restarts()
    {
        using var owner = new Scope();
        EventManager.AddListener("Owned", _ => _log.Add("owned"), owner);
        EventManager.AddListener("Owned", _ => _log.Add("free"));
        owner.Dispose();
        EventManager.Brocast("Owned");
        // Disposing the owner removed one listener, and this call removes the other, so "free" is
        // logged once.
        Singleton.Destroy(false);
        EventManager.Brocast("Owned");

        Assert.Equal(["free"], _log);
    }
}
