using System.Numerics;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class GesturesTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly List<string> _log = [];
    private readonly Node _house;
    private float _spread;

    private sealed class House : Node
    {
        protected override bool AcceptsTouch(float x, float y) => true;
    }

    public GesturesTests()
    {
        var scene = new Scene { Width = 750, Height = 1334 };
        _house = scene.Add(new House { Name = "house", X = 100, Y = 100, Width = 100, Height = 100 });
        _app.App.Root.Add(scene);
        Node button = _app.App.Root.Add(new House { X = 500, Y = 100, Width = 100, Height = 100 });
        button.Clicked.Add(() => _log.Add("click"));

        Gestures gestures = _app.App.Gestures;
        void Note(Listeners<Gesture> kind, string name, Func<Gesture, object?>? detail = null) =>
            kind.Add(gesture => _log.Add(name + detail?.Invoke(gesture)));
        Note(gestures.TouchStarted, "start ", gesture => gesture.Target?.Name);
        Note(gestures.TouchEnded, "up ", gesture => gesture.Fingers);
        Note(gestures.Tapped, "tap ", gesture => gesture.Target?.Name);
        Note(gestures.Swiped, "swipe ", gesture => gesture.Direction);
        Note(gestures.SwipeEnded, "swipe end");
        Note(gestures.DragEnded, "drag end");
        Note(gestures.PinchEnded, "pinch end");
        Note(gestures.UITouchEnded, "over UI");
        gestures.Pinched.Add(gesture => _spread += gesture.SpreadDelta);
    }

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Tap_is_reported_after_the_release_with_the_node_that_was_hit()
    {
        _app.Click(150, 150);
        _app.Click(300, 800);
        Assert.Equal(["start house", "up 1", "tap house", "start ", "up 1", "tap "], _log);
    }

    [Theory]
    [InlineData(0, -100, "Up")]
    [InlineData(60, 100, "Down")]
    [InlineData(100, 60, "Right")]
    [InlineData(-100, 0, "Left")]
    public void Drag_is_reported_with_its_direction_and_is_not_a_tap(float x, float y, string direction)
    {
        Vector2 way = default;
        _app.App.Gestures.Dragged.Add(gesture => way += gesture.Delta);
        _app.Drag(300, 800, 300 + x, 800 + y);
        Assert.Equal(["start ", "swipe " + direction, "up 1", "swipe end", "drag end"], _log);
        Assert.Equal(new Vector2(x, y), way);
    }

    [Fact]
    public void Touches_on_the_UI_or_outside_the_allowed_area_do_not_reach_the_scene()
    {
        _app.Click(550, 150);
        Assert.Equal(["click", "over UI"], _log);
        _log.Clear();
        _app.App.Root.AllowedTouchArea = () => new SkiaSharp.SKRect(90, 90, 210, 210);
        _app.Click(300, 800).Click(550, 150).Click(150, 150);
        Assert.Equal(["start house", "up 1", "tap house"], _log);
    }

    [Fact]
    public void Two_fingers_and_the_mouse_wheel_pinch()
    {
        Input input = _app.App.Input;
        void Touch(float spread, bool down)
        {
            input.Touch(0, new Vector2(300, 600 - spread / 2), down);
            input.Touch(1, new Vector2(300, 600 + spread / 2), down);
            _app.Step();
        }
        Vector2 middle = default;
        _app.App.Gestures.Pinched.Add(gesture => middle = gesture.Position);
        _app.App.Gestures.Dragged.Add(() => _log.Add("drag"));
        Touch(200, true);
        Touch(230, true);
        Assert.Equal(new(300, 600), middle);
        Touch(230, false);
        _app.Step();
        Assert.Equal(30, _spread, 2);
        Assert.Contains("pinch end", _log);
        Assert.DoesNotContain(_log, entry => entry.StartsWith("tap") || entry == "drag");

        _log.Clear();
        _spread = 0;
        input.Wheel = -1;
        _app.Step(1);
        Assert.InRange(_spread, -200, -150);
        Assert.Equal(["pinch end"], _log);
    }
}
