/*
 * Runs tweens in a headless app and checks what they have written after a given time. A test
 * creates a tween that writes to a field or changes a node, advances the time with Step and
 * compares the result. A tween needs no call to start it, unless it is part of a sequence, which
 * decides when its turn comes. Completion callbacks add to _log, which shows their order and
 * number.
 */
using System.Numerics;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class TweenTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly List<string> _log = [];
    private float _value, _farthestDistance;
    /// <summary>
    /// Starts away from zero, so that a test expecting zero fails if the callback is never called.
    /// </summary>
    private Vector2 _lastOffset = new(1, 1);

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Every_easing_function_goes_from_0_to_1()
    {
        // Curves must not jump just inside either end. Those checks use two decimals instead of
        // three, as a steep curve may already have moved a little.
        const float moment = 1e-5f;
        foreach (Ease ease in Enum.GetValues<Ease>())
        {
            Assert.Equal(0, ease.GetProgress(0), 3);
            Assert.Equal(0, ease.GetProgress(moment), 2);
            Assert.Equal(1, ease.GetProgress(1 - moment), 2);
            Assert.Equal(1, ease.GetProgress(1), 3);
            if (ease.ToString().StartsWith("InOut")) Assert.Equal(0.5f, ease.GetProgress(0.5f), 3);
        }
    }

    [Fact]
    public void Easing_functions_have_different_curves()
    {
        // A quadratic curve that slows down gives 1 - (1 - 0.5)² = 0.75 halfway. OutBack
        // overshoots its target before it settles.
        Assert.Equal(0.75f, Ease.OutQuad.GetProgress(0.5f), 3);
        Assert.True(Ease.OutBack.GetProgress(0.6f) > 1);
    }

    [Fact]
    public void Tween_can_be_delayed_and_run_back_and_forth()
    {
        AnimateValue(0, 10, 1).Delay(0.5).Loops(2, LoopKind.Yoyo).OnComplete(() => _log.Add("complete"));
        // A tween must not write anything during its delay, so this value has to survive the first
        // 0.4 seconds.
        _value = -1;
        _app.Step(0.4);
        Assert.Equal(-1, _value);
        _app.Step(0.6);
        Assert.Equal(5, _value, 2);
        // After 1.75 seconds, the tween has run for 1.25. It is a quarter into its second pass,
        // which leads from 10 back to 0.
        _app.Step(0.75);
        Assert.Equal(7.5, _value, 2);
        Assert.Empty(_log);

        _app.Step(2);
        Assert.Equal(0, _value);
        Assert.Equal(["complete"], _log);
    }

    [Fact]
    public void Stopped_tween_keeps_its_value_and_does_not_call_its_completion_callback()
    {
        var owner = new Scope();
        AnimateValue(0, 10, 1).OwnedBy(owner).OnComplete(() => _log.Add("complete"));
        _app.Step(0.5);
        owner.Dispose();
        _app.Step(1);
        Assert.Equal(5, _value, 2);
        Assert.Empty(_log);
    }

    [Fact]
    public void Unscaled_tween_runs_while_the_game_is_paused()
    {
        _app.App.Clock.TimeScale = 0;
        _app.Step(2);
        // The two seconds before this line must not count, or the tween would be finished after
        // the next step.
        AnimateValue(0, 10, 1).Unscaled();
        _app.Step(0.5);
        Assert.Equal(5, _value, 2);
    }

    [Fact]
    public void Delayed_tween_starts_from_the_value_after_the_delay()
    {
        _value = 3;
        Tween.To(() => _value, 10, 1, value => _value = value).Delay(0.5).Ease(Ease.Linear);
        // The start value is read when the delay ends. Halfway from 6 to 10 is 8; a start value
        // read at creation would give 6.5.
        _value = 6;
        _app.Step(1);
        Assert.Equal(8, _value, 2);
    }

    [Fact]
    public void Tween_sequence_runs_its_parts_in_order()
    {
        // The last part ends between two frames.
        Tween lastPart = Tween.Sequence(AnimateValue(10, 4, 1), Tween.Wait(1.005)).OnComplete(() => _log.Add("last part"));
        // One pass takes 4.005 seconds: 1 up to 10, 1 of waiting, 0 for the callback, 1 down to 4
        // and 1.005 of waiting.
        Tween.Sequence(
                AnimateValue(0, 10, 1).OnComplete(() => _log.Add("first part")),
                Tween.Wait(1),
                Tween.Wait(0).OnComplete(() => _log.Add("callback")),
                lastPart)
            .Loops(2)
            .OnComplete(() => _log.Add("sequence"));

        _app.Step(1.5);
        Assert.Equal(10, _value);
        Assert.Equal(["first part"], _log);

        _app.Step(1);
        Assert.Equal(7, _value, 2);

        // After 4.5 seconds, the second pass has run for 0.495, which gives 4.95. The time left
        // over in the frame that ends the first pass must carry over, or the value falls behind.
        _app.Step(2);
        Assert.InRange(_value, 4.9, 5);
        Assert.Equal(["first part", "callback", "last part"], _log);

        _app.Step(5);
        Assert.Equal(4, _value);
        Assert.Equal(["first part", "callback", "last part", "first part", "callback", "last part", "sequence"], _log);
    }

    [Fact]
    public void Punch_tween_ends_at_the_resting_position()
    {
        Tween.Punch(new Vector2(0, 8), 0.5, RecordOffset);
        _app.Step(1);
        Assert.InRange(_farthestDistance, 3, 8);
        Assert.Equal(Vector2.Zero, _lastOffset);
    }

    [Fact]
    public void Shake_tween_ends_at_the_resting_position()
    {
        Tween.Shake(0.5, new Vector2(8, 8), RecordOffset);
        _app.Step(1);
        // The limit applies to the length of the offset. If both axes could reach 8 at once, the
        // length would be about 11.3.
        Assert.InRange(_farthestDistance, 1, 8.01);
        Assert.Equal(Vector2.Zero, _lastOffset);
    }

    [Fact]
    public void Tweens_can_move_and_fade_a_node()
    {
        Node node = AddNode();
        node.MoveYTo(60, 1);
        node.FadeTo(0, 1);
        _app.Step(1.1);
        Assert.Equal(60, node.Y);
        Assert.Equal(0, node.Alpha);
    }

    [Fact]
    public void Tween_can_move_a_node_to_a_point_on_the_canvas()
    {
        Node node = AddNode();
        // The parent is at x = 100, so the node needs a local x of 100 to appear at 200.
        node.MoveToGlobal(200, 0, 1);
        _app.Step(1.1);
        Assert.Equal((200, 0), node.LocalToGlobal(0, 0));
    }

    [Fact]
    public void Tween_can_count_up_in_a_text()
    {
        Node text = _app.App.Root.Add(new Text());
        text.AnimateNumber(10, 20, 1);
        _app.Step(1.1);
        Assert.Equal("20", text.Text);
    }

    [Fact]
    public void Tweens_end_when_their_node_is_disposed()
    {
        Node node = AddNode();
        node.MoveTo(0, 0, 1);
        node.Dispose();
        // A tween that went on would have moved the node from its position in AddNode to (0, 0).
        _app.Step(1.1);
        Assert.Equal((20, 30), (node.X, node.Y));
    }

    /// <summary>
    /// The curve is linear so that expected values are easy to work out: half the time gives half
    /// the way.
    /// </summary>
    private Tween AnimateValue(float from, float to, double seconds) =>
        Tween.To(from, to, seconds, value => _value = value).Ease(Ease.Linear);

    private Node AddNode()
    {
        Node parent = _app.App.Root.Add(new Node { X = 100 });
        return parent.Add(new Node { X = 20, Y = 30 });
    }

    private void RecordOffset(Vector2 offset)
    {
        _lastOffset = offset;
        _farthestDistance = Math.Max(_farthestDistance, offset.Length());
    }
}
