/*
 * Checks how touches turn into gestures such as taps, swipes, drags and pinches. The constructor
 * builds a scene with a house and a button outside the scene, and subscribes to the gesture
 * events. The handlers write to a log, so a test can simulate input and compare both the kind and
 * the order of the events. Amounts of pinching are added up instead, as they may arrive in several
 * parts.
 */
using System.Numerics;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class GesturesTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly List<string> _log = [];
    private float _totalSpreadDelta;

    private sealed class TouchableNode : Node
    {
        protected override bool AcceptsTouch(float x, float y) => true;
    }

    public GesturesTests()
    {
        var scene = new Scene { Width = 750, Height = 1334 };
        scene.Add(new TouchableNode { Name = "house", X = 100, Y = 100, Width = 100, Height = 100 });
        _app.App.Root.Add(scene);
        // The button is a child of the root and not of the scene, so touches on it count as
        // touches on the UI.
        Node button = _app.App.Root.Add(new TouchableNode { X = 500, Y = 100, Width = 100, Height = 100 });
        button.Clicked.Add(() => _log.Add("click"));

        // Without a target, the name is null and the entry ends with a space, as in "start ".
        Gestures.TouchStarted.Add(gesture => _log.Add($"start {gesture.Target?.Name}"));
        Gestures.TouchEnded.Add(gesture => _log.Add($"end {gesture.Fingers}"));
        Gestures.Tapped.Add(gesture => _log.Add($"tap {gesture.Target?.Name}"));
        Gestures.Swiped.Add(gesture => _log.Add($"swipe {gesture.Direction}"));
        Gestures.SwipeEnded.Add(() => _log.Add("swipe end"));
        Gestures.DragEnded.Add(() => _log.Add("drag end"));
        Gestures.PinchEnded.Add(() => _log.Add("pinch end"));
        Gestures.UITouchEnded.Add(() => _log.Add("UI touch end"));
        Gestures.Pinched.Add(gesture => _totalSpreadDelta += gesture.SpreadDelta);
    }

    private Gestures Gestures => _app.App.Gestures;

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Tap_event_names_the_tapped_node_when_the_finger_is_lifted()
    {
        _app.Click(150, 150);
        Assert.Equal(["start house", "end 1", "tap house"], _log);

        _log.Clear();
        // This point is in the scene but outside the house, so the tap is reported without a
        // target.
        _app.Click(300, 800);
        Assert.Equal(["start ", "end 1", "tap "], _log);
    }

    /// <summary>
    /// The axis with the larger movement decides: (60, 100) is Down and (100, 60) is Right. Y grows
    /// downwards, so -100 is Up.
    /// </summary>
    [Theory]
    [InlineData(0, -100, "Up")]
    [InlineData(60, 100, "Down")]
    [InlineData(100, 60, "Right")]
    [InlineData(-100, 0, "Left")]
    public void Drag_is_reported_with_its_direction_and_is_not_a_tap(float x, float y, string direction)
    {
        Vector2 movement = default;
        Gestures.Dragged.Add(gesture => movement += gesture.Delta);

        _app.Drag(300, 800, 300 + x, 800 + y);

        Assert.Equal(["start ", "swipe " + direction, "end 1", "swipe end", "drag end"], _log);
        // The parts must add up to the whole way, including the movement before the drag was
        // recognized.
        Assert.Equal(new Vector2(x, y), movement);
    }

    [Fact]
    public void Touch_on_the_UI_does_not_reach_the_scene()
    {
        // The point is on the button, so the log has no start, end or tap entry.
        _app.Click(550, 150);
        Assert.Equal(["click", "UI touch end"], _log);
    }

    [Fact]
    public void Pinch_with_two_fingers_is_not_a_tap_or_a_drag()
    {
        Vector2 center = default;
        Gestures.Pinched.Add(gesture => center = gesture.Position);
        Gestures.Dragged.Add(() => _log.Add("drag"));

        TouchWithTwoFingers(distance: 200, down: true);
        // The fingers move from 100 to 115 above and below y = 600. The center stays at (300, 600)
        // and the distance grows by 30.
        TouchWithTwoFingers(distance: 230, down: true);
        Assert.Equal(new(300, 600), center);
        TouchWithTwoFingers(distance: 230, down: false);
        _app.Step();

        // The last argument is the number of decimal places to compare.
        Assert.Equal(30, _totalSpreadDelta, 2);
        Assert.Contains("pinch end", _log);
        Assert.DoesNotContain(_log, entry => entry.StartsWith("tap") || entry == "drag");
    }

    [Fact]
    public void Mouse_wheel_simulates_a_pinch()
    {
        // The pointer hovers without being pressed, so the wheel must not cause a start, tap or
        // drag entry.
        _app.App.Input.Touch(0, new Vector2(300, 600), down: false);
        _app.App.Input.Wheel = -1;
        _app.Step(1);

        // Turning the wheel by -1 reduces the spread, like two fingers moving together. The full
        // second leaves time for the simulated pinch to finish.
        Assert.InRange(_totalSpreadDelta, -200, -150);
        Assert.Equal(["pinch end"], _log);
    }

    /// <summary>
    /// Both fingers are set before the step, so they change in the same frame and neither counts as
    /// a single touch.
    /// </summary>
    private void TouchWithTwoFingers(float distance, bool down)
    {
        _app.App.Input.Touch(0, new Vector2(300, 600 - distance / 2), down);
        _app.App.Input.Touch(1, new Vector2(300, 600 + distance / 2), down);
        _app.Step();
    }
}
