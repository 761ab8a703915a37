/*
 * Checks who hears an event sent through the static EventManager, what happens if a listener fails
 * or leaves, and when listeners are dropped. Listeners write to a list, so the assertions cover
 * the order of the calls as well as their number.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class EventManagerTests : IDisposable
{
    /// <summary>
    /// Both enums have a member of the same name, which shows that events are matched by that name
    /// and not by the enum's type.
    /// </summary>
    private enum First { Refresh }
    private enum Second { Refresh }

    private readonly HeadlessApp _app = new();
    private readonly List<string> _heard = [];

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Typed_events_reach_listeners_of_exactly_their_types_by_name()
    {
        EventManager.AddListenerT(First.Refresh, (int number) => _heard.Add($"int {number}"));
        EventManager.AddListenerT("Refresh", (object value) => _heard.Add($"object {value}"));
        EventManager.AddListener("Refresh", values => _heard.Add($"values {values.Length}"));

        EventManager.BrocastT(Second.Refresh, 7);
        // Nobody hears this one: the value is a string, and a listener for object isn't an exact
        // match.
        EventManager.BrocastT("Refresh", "seven");
        EventManager.Brocast("Refresh", 1, "two");

        Assert.Equal(["int 7", "values 2"], _heard);
    }

    [Fact]
    public void A_listener_that_throws_or_leaves_takes_nobody_along()
    {
        Call leaving = null!;
        leaving = _ =>
        {
            EventManager.RemoveListener("Walk", leaving);
            _heard.Add("leaving");
        };
        EventManager.AddListener("Walk", leaving);
        EventManager.AddListener("Walk", _ => throw new InvalidOperationException("as the test wants"));
        EventManager.AddListener("Walk", _ => _heard.Add("last"));

        // The first round logs "leaving" and "last" despite the exception in between. In the
        // second, the listener that removed itself is gone.
        EventManager.Brocast("Walk");
        EventManager.Brocast("Walk");

        Assert.Equal(["leaving", "last", "last"], _heard);
    }

    [Fact]
    public void Listeners_end_with_their_owner_and_with_a_restart()
    {
        using var owner = new Scope();
        EventManager.AddListener("Owned", _ => _heard.Add("owned"), owner);
        EventManager.AddListener("Owned", _ => _heard.Add("free"));
        owner.Dispose();
        EventManager.Brocast("Owned");
        Singleton.Destroy(false);
        EventManager.Brocast("Owned");

        Assert.Equal(["free"], _heard);
    }
}
