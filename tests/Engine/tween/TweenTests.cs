using System.Numerics;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class TweenTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly List<string> _log = [];
    private float _value;

    public void Dispose() => _app.Dispose();

    private Tween Move(float from, float to, double seconds) =>
        Tween.To(from, to, seconds, value => _value = value).Ease(Ease.Linear);

    [Fact]
    public void Every_ease_goes_from_0_to_1()
    {
        foreach (Ease ease in Enum.GetValues<Ease>())
        {
            Assert.Equal(0, ease.At(0), 3);
            Assert.Equal(0, ease.At(1e-5f), 2);
            Assert.Equal(1, ease.At(1 - 1e-5f), 2);
            Assert.Equal(1, ease.At(1), 3);
            if (ease.ToString().StartsWith("InOut")) Assert.Equal(0.5f, ease.At(0.5f), 3);
        }
        Assert.Equal(0.75f, Ease.OutQuad.At(0.5f), 3);
        Assert.True(Ease.OutBack.At(0.6f) > 1);
    }

    [Fact]
    public void Tween_can_be_delayed_and_run_back_and_forth()
    {
        Move(0, 10, 1).Delay(0.5).Loops(2, LoopKind.Yoyo).OnComplete(() => _log.Add("end"));
        _value = -1;
        _app.Step(0.4);
        Assert.Equal(-1, _value);
        _app.Step(0.6);
        Assert.Equal(5, _value, 2);
        _app.Step(0.75);
        Assert.Equal(7.5, _value, 2);
        Assert.Empty(_log);
        _app.Step(2);
        Assert.Equal(0, _value);
        Assert.Equal(["end"], _log);
    }

    [Fact]
    public void Stopped_tween_keeps_its_value_and_does_not_complete()
    {
        var owner = new Scope();
        Move(0, 10, 1).OwnedBy(owner).OnComplete(() => _log.Add("end"));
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
        Move(0, 10, 1).Unscaled();
        _app.Step(0.5);
        Assert.Equal(5, _value, 2);
    }

    [Fact]
    public void Tween_starts_with_the_value_at_its_first_step()
    {
        _value = 3;
        Tween.To(() => _value, 10, 1, value => _value = value).Delay(0.5).Ease(Ease.Linear);
        _value = 6;
        _app.Step(1);
        Assert.Equal(8, _value, 2);
    }

    [Fact]
    public void Sequence_runs_its_parts_in_order()
    {
        // The last part ends between two frames.
        Tween.Sequence(
            Move(0, 10, 1).OnComplete(() => _log.Add("up")), Tween.Wait(1), Tween.Wait(0).OnComplete(() => _log.Add("call")),
            Tween.Sequence(Move(10, 4, 1), Tween.Wait(1.005)).OnComplete(() => _log.Add("both")))
            .Loops(2).OnComplete(() => _log.Add("end"));
        _app.Step(1.5);
        Assert.Equal(10, _value);
        Assert.Equal(["up"], _log);
        _app.Step(1);
        Assert.Equal(7, _value, 2);
        _app.Step(2);
        Assert.InRange(_value, 4.9, 5);
        Assert.Equal(["up", "call", "both"], _log);
        _app.Step(5);
        Assert.Equal(4, _value);
        Assert.Equal(["up", "call", "both", "up", "call", "both", "end"], _log);
    }

    [Fact]
    public void Punches_and_shakes_end_at_the_resting_position()
    {
        float farthest = 0;
        Vector2 last = new(1, 1);
        void Set(Vector2 offset)
        {
            last = offset;
            farthest = Math.Max(farthest, offset.Length());
        }
        Tween.Punch(new Vector2(0, 8), 0.5, Set);
        _app.Step(1);
        Assert.InRange(farthest, 3, 8);
        Assert.Equal(Vector2.Zero, last);

        farthest = 0;
        Tween.Shake(0.5, new Vector2(8, 8), Set);
        _app.Step(1);
        Assert.InRange(farthest, 1, 8.01);
        Assert.Equal(Vector2.Zero, last);
    }

    [Fact]
    public void Tweens_end_when_their_node_is_disposed()
    {
        Node parent = _app.App.Root.Add(new Node { X = 100 }), node = parent.Add(new Node { X = 20, Y = 30 });
        node.MoveYTo(60, 1);
        node.FadeTo(0, 1);
        _app.Step(1.1);
        Assert.Equal((60, 0), (node.Y, node.Alpha));
        node.MoveToGlobal(200, 0, 1);
        _app.Step(1.1);
        Assert.Equal((100, 0), (node.X, node.Y));
        var text = new Text();
        parent.Add(text);
        text.AnimateNumber(10, 20, 1);
        _app.Step(1.1);
        Assert.Equal("20", text.Text);
        node.MoveTo(0, 0, 1);
        node.Dispose();
        _app.Step(1.1);
        Assert.Equal(100, node.X);
    }
}
