using SkiaSharp;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class TouchTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly List<string> _log = [];

    private Root Root => _app.App.Root;

    public void Dispose() => _app.Dispose();

    private Node Box(string name, Node parent, float x = 0, float y = 0, float size = 100)
    {
        var node = new Node { Name = name, X = x, Y = y, Width = size, Height = size };
        node.Clicked.Add(e => _log.Add(e.Sender.Name));
        parent.Add(node);
        return node;
    }

    private string Log()
    {
        string log = string.Join(' ', _log);
        _log.Clear();
        return log;
    }

    [Fact]
    public void Click_is_passed_to_the_parents_until_a_handler_stops_it()
    {
        Node outer = Box("outer", Root), inner = Box("inner", outer, 20, 20, 40);
        _app.Click(30, 30);
        Assert.Equal("inner outer", Log());
        inner.Clicked.Add(e => e.Stop());
        _app.Click(30, 30);
        Assert.Equal("inner", Log());
        _app.Click(80, 80);
        Assert.Equal("outer", Log());
        inner.Click();
        Assert.Equal("inner", Log());
    }

    [Fact]
    public void Double_click_that_opens_or_closes_a_window_does_not_click_what_appears()
    {
        var window = new Window { Modal = true, Content = new Component { Width = 10, Height = 10 } };
        window.Clicked.Add(() =>
        {
            _log.Add("window");
            window.Hide();
        });
        Box("opens", Root).Clicked.Add(window.Show);
        _app.Click(50, 50);
        _app.Click(52, 50);
        Assert.Equal("opens", Log());
        _app.Step(1);
        _app.Click(50, 50);
        _app.Click(50, 50);
        Assert.Equal("window", Log());
        _app.Step(0.4);
        _app.Click(50, 50);
        _app.Click(90, 90);
        Assert.Equal("opens window", Log());
    }

    [Fact]
    public void Double_click_that_hides_a_button_does_not_click_what_is_behind_it()
    {
        Box("behind", Root);
        Node button = Box("button", Root);
        button.Clicked.Add(() => button.Visible = false);
        _app.Click(50, 50);
        _app.Click(52, 50);
        Assert.Equal("button", Log());
        _app.Step(1);
        _app.Click(50, 50);
        Assert.Equal("behind", Log());
    }

    [Theory]
    [InlineData(false, "first second")]
    [InlineData(true, "first")]
    public void Button_can_ignore_clicks_until_the_player_has_seen_it(bool costs, string clicked)
    {
        Button second = Add("second"), first = Add("first");
        second.IgnoresHastyClicks = costs;
        first.Clicked.Add(() => first.Visible = false);
        _app.Click(50, 50);
        _app.Step(0.5);
        _app.Click(50, 50);
        Assert.Equal(clicked, Log());
        // A player who taps rapidly doesn't look. A short pause is enough to look.
        _app.Step(0.25);
        _app.Click(50, 50);
        Assert.Equal(costs ? "" : "second", Log());
        _app.Step(0.4);
        _app.Click(50, 50);
        Assert.Equal("second", Log());

        Button Add(string name)
        {
            var button = new Button { Width = 100, Height = 100 };
            button.Clicked.Add(() => _log.Add(name));
            Root.Add(button);
            return button;
        }
    }

    [Fact]
    public void Rapid_taps_that_slide_onto_a_button_are_ignored()
    {
        var button = new Button { X = 50, Width = 100, Height = 100, IgnoresHastyClicks = true };
        button.Clicked.Add(() => _log.Add("button"));
        Box("page", Root, size: 300).Add(button);
        Node above = Box("above", Root, size: 300);
        above.Clicked.Add(() => above.Visible = false);
        _app.Click(50, 50);
        _app.Step(0.4);
        _app.Click(45, 50);
        _app.Step(0.2);
        _app.Click(55, 50);
        Assert.Equal("above page", Log());
        _app.Step(0.9);
        _app.Click(55, 50);
        Assert.StartsWith("button", Log());
    }

    [Fact]
    public void Button_that_appears_late_ignores_clicks_until_the_player_has_seen_it()
    {
        Box("page", Root, size: 300);
        var button = new Button { Width = 100, Height = 100, IgnoresHastyClicks = true, Visible = false };
        button.Clicked.Add(() => _log.Add("button"));
        Root.Add(button);
        _app.Click(50, 50);
        _app.Step(1.5);
        button.Visible = true;
        _app.Step(0.1);
        _app.Click(50, 50);
        Assert.Equal("page", Log());
        _app.Step(0.6);
        _app.Click(50, 50);
        Assert.Equal("button", Log());
    }

    [Theory]
    [InlineData(95)]
    [InlineData(105)]
    public void Tap_right_after_a_near_miss_clicks_the_button(float released)
    {
        Node page = Box("page", Root, size: 300);
        var button = new Button { X = 100, Width = 100, Height = 100, IgnoresHastyClicks = true };
        button.Clicked.Add(e =>
        {
            e.Stop();
            _log.Add("button");
        });
        page.Add(button);
        _app.Drag(95, 50, released, 50);
        _app.Step(0.5);
        _app.Click(105, 50);
        Assert.Equal("page button", Log());
    }

    [Fact]
    public void Handlers_run_once_and_in_order_even_if_one_fails()
    {
        Node box = Box("box", Root);
        void Again() => _log.Add("again");
        box.Clicked.Add(() => throw new InvalidOperationException("on purpose"));
        box.Clicked.Add(Again);
        box.Clicked.Add(Again);
        Action<string, Exception?> sink = EngineLog.Sink;
        EngineLog.Sink = (_, _) => _log.Add("fault");
        _app.Click(10, 10);
        EngineLog.Sink = sink;
        Assert.Equal("box fault again", Log());
        box.Clicked.Set(() => _log.Add("only"));
        _app.Click(10, 10);
        Assert.Equal("only", Log());
    }

    [Theory]
    [InlineData(0, "box")]
    [InlineData(15, "box")]
    [InlineData(40, "")]
    public void Press_that_moves_slightly_is_a_click_but_a_drag_is_not(float way, string clicked)
    {
        Box("box", Root);
        _app.Drag(10, 10, 10 + way, 10);
        Assert.Equal(clicked, Log());
    }

    [Fact]
    public void Hidden_transparent_disabled_and_untouchable_nodes_let_touches_through()
    {
        Box("below", Root);
        Node above = Box("above", Root);
        foreach (Action<bool> change in (Action<bool>[])
            [on => above.Visible = on, on => above.Alpha = on ? 1 : 0, on => above.Enabled = on, on => above.Touchable = on])
        {
            change(false);
            _app.Click(10, 10);
            change(true);
            _app.Click(10, 10);
        }
        Assert.Equal("below above below above below above below above", Log());
    }

    [Fact]
    public void Button_accepts_clicks_up_to_its_edge_but_not_outside_the_canvas()
    {
        var button = new Button { X = -200, Y = 100, Width = 700, Height = 100 };
        button.Clicked.Add(e => _log.Add($"{e.X}"));
        Root.Add(button);
        foreach (float x in (float[])[-10, 1, 498, 501]) _app.Click(x, 150);
        Assert.Equal("1 498", Log());

        // A drag that began on the canvas can leave it.
        button.TouchMoved.Add(e => _log.Add($"{e.X}"));
        _app.Drag(10, 150, -50, 150);
        Assert.EndsWith("-50", Log());
    }

    [Fact]
    public void Holding_a_node_is_a_long_press_and_then_repeats()
    {
        Node box = Box("box", Root);
        int pressed = 0, held = 0;
        box.LongPressed.Add(() => pressed++);
        box.Held.Add(() => held++);
        _app.App.Input.Touch(0, new(10, 10), down: true);
        _app.Step(0.25);
        Assert.Equal(0, pressed);
        _app.Step(1.1);
        Assert.Equal((1, 3), (pressed, held));
        Node cover = Box("cover", Root);
        _app.Step(0.5);
        cover.RemoveFromParent();
        Assert.Equal(3, held);
        _app.App.Input.Touch(0, new(90, 90), down: true);
        _app.Step(1);
        Assert.Equal(3, held);
    }

    [Fact]
    public void Touches_outside_the_allowed_area_are_ignored()
    {
        Box("a", Root);
        Box("b", Root, 200);
        Node? told = null;
        Root.NodeClicked.Add(node => told = node);
        Root.AllowedTouchArea = () => new SKRect(200, 0, 300, 100);
        _app.Click(10, 10);
        Assert.Null(told);
        _app.Click(210, 10);
        Assert.Equal("b", Log());
        Assert.Equal("b", told?.Name);
    }
}
