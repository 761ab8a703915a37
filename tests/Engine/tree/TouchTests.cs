/*
 * Simulates clicks, drags and held fingers on a small tree of nodes and checks which handlers run.
 * Click handlers append a name to one shared list, and TakeClicks joins and empties it, so each
 * assertion on it covers only what happened since the last one. Step lets time pass, in seconds,
 * which the rules for double clicks, hasty taps and long presses depend on. xUnit makes a new
 * instance for each test, so the app and the list start fresh.
 */
using SkiaSharp;

namespace VelkGame.Tests;

/// <summary>
/// xUnit doesn't run tests of the same collection in parallel. This matters because EngineLog.Sink
/// is static and one of the tests replaces it.
/// </summary>
[Collection("Game")]
public sealed class TouchTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly List<string> _clicks = [];

    private Root Root => _app.App.Root;

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Click_is_passed_to_the_parents_until_a_handler_stops_it()
    {
        Node outer = AddBox("outer", Root);
        Node inner = AddBox("inner", outer, 20, 20, size: 40);
        // The inner box covers 20 to 60 in both directions, so (30, 30) hits both boxes and (80,
        // 80) only the outer one.
        _app.Click(30, 30);
        Assert.Equal("inner outer", TakeClicks());

        // This handler comes after the recording one, so the inner box still records the click and
        // only its parent misses it.
        inner.Clicked.Add(e => e.Stop());
        _app.Click(30, 30);
        Assert.Equal("inner", TakeClicks());
        _app.Click(80, 80);
        Assert.Equal("outer", TakeClicks());
        inner.Click();
        Assert.Equal("inner", TakeClicks());
    }

    [Fact]
    public void Second_click_of_a_double_click_is_ignored_if_the_first_opens_or_closes_a_window()
    {
        // The content is too small to contain both (50, 50) and (90, 90), yet clicks at both
        // points must reach the window.
        var window = new Window { Modal = true, Content = new Component { Width = 10, Height = 10 } };
        window.Clicked.Add(() =>
        {
            _clicks.Add("window");
            window.Hide();
        });
        AddBox("button", Root).Clicked.Add(window.Show);

        // The first click opens the window, which then lies under the second one. If that counted,
        // the result would be "button window".
        _app.Click(50, 50).Click(52, 50);
        Assert.Equal("button", TakeClicks());
        _app.Step(1);
        // Here the first click closes the window, and the second would open it again through the
        // button.
        _app.Click(50, 50).Click(50, 50);
        Assert.Equal("window", TakeClicks());

        // Two clicks in different places aren't a double click.
        _app.Step(0.4);
        _app.Click(50, 50).Click(90, 90);
        Assert.Equal("button window", TakeClicks());
    }

    [Fact]
    public void Second_click_of_a_double_click_is_ignored_if_the_first_hides_the_button()
    {
        AddBox("background", Root);
        Node button = AddBox("button", Root);
        button.Clicked.Add(() => button.Visible = false);

        // Hiding the button uncovers the background, which would otherwise get the second click.
        _app.Click(50, 50).Click(52, 50);
        Assert.Equal("button", TakeClicks());
        _app.Step(1).Click(50, 50);
        Assert.Equal("background", TakeClicks());
    }

    [Theory]
    [InlineData(false, "first second", "second")]
    [InlineData(true, "first", "")]
    public void Button_can_ignore_clicks_until_the_player_has_seen_it(bool ignoresHastyClicks, string clicks, string nextClicks)
    {
        // Later siblings lie on top, so "first" covers "second" until it is clicked.
        AddButton("second").IgnoresHastyClicks = ignoresHastyClicks;
        Button first = AddButton("first");
        first.Clicked.Add(() => first.Visible = false);

        // The second button has been in view for about 0.5 seconds at the second click, which is
        // too short if it ignores hasty clicks.
        _app.Click(50, 50).Step(0.5).Click(50, 50);
        Assert.Equal(clicks, TakeClicks());

        // A player who taps rapidly doesn't look at the button. After a short pause, they have had time to see it.
        _app.Step(0.25).Click(50, 50);
        Assert.Equal(nextClicks, TakeClicks());
        // At the previous click, the button had been in view for about 0.75 seconds, but the last
        // tap was only 0.25 seconds ago. A pause of 0.4 seconds is enough.
        _app.Step(0.4).Click(50, 50);
        Assert.Equal("second", TakeClicks());
    }

    [Fact]
    public void Rapid_taps_next_to_a_button_do_not_trigger_it_by_accident()
    {
        Node page = AddBox("page", Root, size: 300);
        page.Add(CreateButton("button", x: 50, ignoresHastyClicks: true));
        Node cover = AddBox("cover", Root, size: 300);
        cover.Clicked.Add(() => cover.Visible = false);

        _app.Click(50, 50);
        // The button begins at x = 50, so 45 misses it by 5 units and reaches the page. The next
        // tap at 55 is on the button but comes too soon, and the page doesn't get it either.
        _app.Step(0.4).Click(45, 50);
        _app.Step(0.2).Click(55, 50);
        Assert.Equal("cover page", TakeClicks());

        _app.Step(0.9).Click(55, 50);
        // The button is a child of the page, so an accepted click is also passed on to the page.
        Assert.StartsWith("button", TakeClicks());
    }

    [Fact]
    public void Button_that_appears_late_ignores_clicks_until_the_player_has_seen_it()
    {
        AddBox("page", Root, size: 300);
        Button button = AddButton("button");
        button.IgnoresHastyClicks = true;
        button.Visible = false;
        // This click reaches the page and is the only one in the first result. The long pause
        // after it doesn't help the button, which has been visible for just 0.1 seconds when it is
        // first clicked.
        _app.Click(50, 50).Step(1.5);

        button.Visible = true;
        _app.Step(0.1).Click(50, 50);
        Assert.Equal("page", TakeClicks());
        _app.Step(0.6).Click(50, 50);
        Assert.Equal("button", TakeClicks());
    }

    [Theory]
    [InlineData(95)]
    [InlineData(105)]
    public void Player_can_tap_a_button_right_after_just_missing_it(float releasedAt)
    {
        Node page = AddBox("page", Root, size: 300);
        Button button = CreateButton("button", x: 100, ignoresHastyClicks: true);
        // Without this, the page would record the click on the button too.
        button.Clicked.Add(e => e.Stop());
        page.Add(button);

        // The press at 95 is on the page, just left of the button. Even if the finger is released
        // at 105, over the button, the click belongs to the page.
        _app.Drag(95, 50, releasedAt, 50).Step(0.5);
        _app.Click(105, 50);
        Assert.Equal("page button", TakeClicks());
    }

    [Fact]
    public void Click_handlers_run_once_and_in_order_even_if_one_fails()
    {
        Node box = AddBox("box", Root);
        box.Clicked.Add(() => throw new InvalidOperationException("on purpose"));
        box.Clicked.Add(AddSecond);
        // Adding the same handler again has no effect, so "second" is expected only once.
        box.Clicked.Add(AddSecond);
        Action<string, Exception?> sink = EngineLog.Sink;
        EngineLog.Sink = (_, _) => _clicks.Add("error");

        _app.Click(10, 10);

        // The sink is restored before the assertion, because a failed assertion throws and would
        // leave the replacement in place for other tests.
        EngineLog.Sink = sink;
        Assert.Equal("box error second", TakeClicks());

        void AddSecond() => _clicks.Add("second");
    }

    [Fact]
    public void Setting_a_click_handler_replaces_all_others()
    {
        Node box = AddBox("box", Root);
        // This also removes the recording handler from AddBox, or the result would begin with
        // "box".
        box.Clicked.Set(() => _clicks.Add("only"));

        _app.Click(10, 10);
        Assert.Equal("only", TakeClicks());
    }

    [Theory]
    [InlineData(0, "box")]
    [InlineData(15, "box")]
    [InlineData(40, "")]
    public void Press_with_a_slight_movement_counts_as_a_click_but_a_drag_does_not(float movement, string clicks)
    {
        AddBox("box", Root);
        // A movement of 15 units still counts as a click, while 40 units make a drag.
        _app.Drag(10, 10, 10 + movement, 10);
        Assert.Equal(clicks, TakeClicks());
    }

    [Fact]
    public void Touches_pass_through_hidden_or_disabled_nodes()
    {
        AddBox("below", Root);
        Node above = AddBox("above", Root);
        Action<bool>[] switches =
        [
            on => above.Visible = on, on => above.Alpha = on ? 1 : 0, on => above.Enabled = on, on => above.Touchable = on
        ];
        // Each switch is turned on again before the next one is tried, so that a single property
        // has to block the touch.
        foreach (Action<bool> setSwitch in switches)
        {
            setSwitch(false);
            _app.Click(10, 10);
            Assert.Equal("below", TakeClicks());

            setSwitch(true);
            _app.Click(10, 10);
            Assert.Equal("above", TakeClicks());
        }
    }

    [Fact]
    public void Button_accepts_clicks_up_to_its_edge_but_not_outside_the_canvas()
    {
        // The button reaches from -200 to 500. The click at -10 is on the button but left of the
        // canvas, and 501 is just past the button. The recorded X is a canvas coordinate: relative
        // to the button, 1 would be 201.
        var button = new Button { X = -200, Y = 100, Width = 700, Height = 100 };
        button.Clicked.Add(e => _clicks.Add($"{e.X}"));
        Root.Add(button);

        _app.Click(-10, 150).Click(1, 150).Click(498, 150).Click(501, 150);
        Assert.Equal("1 498", TakeClicks());
    }

    [Fact]
    public void Drag_that_began_on_the_canvas_can_leave_it()
    {
        Node box = AddBox("box", Root);
        float x = 0;
        box.TouchMoved.Add(e => x = e.X);

        _app.Drag(10, 50, -50, 50);
        Assert.Equal(-50, x);
    }

    [Fact]
    public void Holding_a_node_raises_a_long_press_and_then_repeated_events()
    {
        Node box = AddBox("box", Root);
        int longPresses = 0, repetitions = 0;
        box.LongPressed.Add(() => longPresses++);
        box.Held.Add(() => repetitions++);

        // Nothing releases the finger. After 0.25 seconds, there is no long press yet; after 1.35
        // seconds, there has been one, along with three repetitions.
        _app.App.Input.Touch(0, new(10, 10), down: true);
        _app.Step(0.25);
        Assert.Equal(0, longPresses);
        _app.Step(1.1);
        Assert.Equal((1, 3), (longPresses, repetitions));
    }

    [Fact]
    public void Holding_a_node_has_no_effect_if_it_is_covered_or_the_finger_has_moved()
    {
        Node box = AddBox("box", Root);
        int repetitions = 0;
        box.Held.Add(() => repetitions++);
        _app.App.Input.Touch(0, new(10, 10), down: true);
        _app.Step(1.35);
        Assert.Equal(3, repetitions);

        Node cover = AddBox("cover", Root);
        _app.Step(0.5);
        Assert.Equal(3, repetitions);
        cover.RemoveFromParent();

        // The finger is still down, so this moves it. (90, 90) is inside the box, so it is the
        // movement that ends the repetitions, not leaving the box.
        _app.App.Input.Touch(0, new(90, 90), down: true);
        _app.Step(1);
        Assert.Equal(3, repetitions);
    }

    private Node AddBox(string name, Node parent, float x = 0, float y = 0, float size = 100)
    {
        var box = new Node { Name = name, X = x, Y = y, Width = size, Height = size };
        // The sender is the node whose handlers are running, not the one that was hit. That is why
        // a click that is passed on gives "inner outer".
        box.Clicked.Add(e => _clicks.Add(e.Sender.Name));
        return parent.Add(box);
    }

    private Button AddButton(string name)
    {
        Button button = CreateButton(name);
        Root.Add(button);
        return button;
    }

    private Button CreateButton(string name, float x = 0, bool ignoresHastyClicks = false)
    {
        var button = new Button { X = x, Width = 100, Height = 100, IgnoresHastyClicks = ignoresHastyClicks };
        // Records the given name instead of the sender's, because the button's Name isn't set.
        button.Clicked.Add(() => _clicks.Add(name));
        return button;
    }

    /// <summary>Returns the names of the nodes that have been clicked since the last call.</summary>
    private string TakeClicks()
    {
        string clicks = string.Join(' ', _clicks);
        _clicks.Clear();
        return clicks;
    }
}
