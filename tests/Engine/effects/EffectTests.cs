/*
 * Runs effects in a headless app, whose clock advances only when a test calls Step. The tests add
 * effects to the root node, either through Effect.Show or directly, and then look at the node
 * count, the completion callback or the drawn pixels. Classes in the same xUnit collection don't
 * run in parallel with each other.
 */
using SkiaSharp;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class EffectTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    public void Dispose() => _app.Dispose();

    [Theory]
    [InlineData(null)]
    [InlineData("")]
    [InlineData("0")]
    public void Effect_without_a_name_is_not_shown(string? name)
    {
        Assert.Null(Effect.Show(_app.App.Root, name));
        Assert.Equal(0, _app.App.Root.ChildCount);
    }

    [Fact]
    public void Effect_is_removed_when_it_is_finished()
    {
        int completionCount = 0;
        Effect effect = Effect.Show(_app.App.Root, "fx_UI_unlock", 200, 200, onComplete: () => completionCount++)!;
        // This stops .05 seconds before the end, and the next step goes .05 seconds past it, so
        // completion must happen in between.
        _app.Step(effect.Duration - .05);
        Assert.Equal(0, completionCount);
        Assert.Equal(1, _app.App.Root.ChildCount);

        _app.Step(.1);
        Assert.Equal(1, completionCount);
        Assert.Equal(0, _app.App.Root.ChildCount);
    }

    [Fact]
    public void Looping_effect_runs_until_it_is_stopped()
    {
        bool isComplete = false;
        Effect effect = Effect.Show(_app.App.Root, "fx_UI_build_ZZZ", onComplete: () => isComplete = true)!;
        _app.Step(20);
        Assert.True(effect.Running);

        // A looping effect also calls onComplete and leaves the root, but only after it's stopped.
        effect.Stop();
        _app.Step(1);
        Assert.False(effect.Running);
        Assert.True(isComplete);
        Assert.Equal(0, _app.App.Root.ChildCount);
    }

    [Fact]
    public void Looping_effect_still_moves_after_a_week()
    {
        Effect effect = Effect.Show(_app.App.Root, "fx_UI_build_ZZZ", 375, 600)!;
        const float week = 7 * 86400;
        // At this speed, a step of one second takes the effect a week ahead, to 604800 seconds.
        // Neighboring float values are 1/16 second apart there, so an effect that loses precision
        // could stand still or jerk. The speed is reset before drawing, so that the two pictures
        // are only .1 seconds apart.
        effect.Speed = week;
        _app.Step(1);
        effect.Speed = 1;

        using SKBitmap before = Draw();
        _app.Step(.1);
        using SKBitmap after = Draw();
        Assert.False(Pixels.Same(before, after));
    }

    [Fact]
    public void Every_effect_is_visible()
    {
        // The additional name checks that a name from outside the list is visible, too.
        foreach (string name in Effect.Names.Append("anything"))
        {
            var effect = new Effect(name);
            effect.SetPosition(375, 600);
            _app.App.Root.Add(effect);
            _app.Step(effect.Duration * .4);
            using SKBitmap bitmap = Draw(.4f);
            Assert.False(Pixels.IsEmpty(bitmap), name);
            // An effect that stayed in the root could hide that a later one is invisible.
            effect.Dispose();
        }
    }

    [Fact]
    public void Trail_appears_behind_a_moving_node()
    {
        var ball = new Node { Width = 10, Height = 10, Y = 300 };
        _app.App.Root.Add(ball);
        _app.App.Root.Add(new Trail(ball, (0, SKColors.White), (1, SKColors.Red)) { Seconds = 1 });
        // The ball ends at x = 300 after 30 steps of 10. Of the points checked below, 290 was
        // passed just now, 150 much earlier and 340 not at all, so alpha must fall with age and be
        // 0 in front.
        for (int i = 0; i < 30; i++)
        {
            ball.X += 10;
            _app.Step();
        }

        using SKBitmap bitmap = Draw();
        byte nearAlpha = bitmap.GetPixel(290, 305).Alpha;
        byte farAlpha = bitmap.GetPixel(150, 305).Alpha;
        byte alphaInFront = bitmap.GetPixel(340, 305).Alpha;
        Assert.True(nearAlpha > farAlpha);
        Assert.True(farAlpha > 0);
        Assert.Equal(0, alphaInFront);
    }

    private SKBitmap Draw(float scale = 1)
    {
        using SKImage image = _app.Draw(scale);
        return SKBitmap.FromImage(image);
    }
}
