/*
 * Checks how figures play poses, where their attachment points are and how their names select an
 * outfit. Most animation tests get a figure from ShowFigure, start a pose with Play, advance the
 * clock with Step and then read PoseName or compare pictures from Draw. The tests of names need no
 * running animation and use Figure or Wardrobe directly.
 */
using SkiaSharp;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class FigureTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Figure_returns_to_idle_at_the_end_of_a_pose()
    {
        Figure figure = ShowFigure();
        int completionCount = 0;
        figure.Play("Attack", speed: 2, () => completionCount++);
        // Double speed halves the duration. The first step ends .05 seconds before the end of the
        // pose and the next one .05 seconds after it.
        _app.Step(Pose.FindByName("Attack")!.Duration / 2 - .05);
        Assert.Equal("Attack", figure.PoseName);
        Assert.Equal(0, completionCount);

        _app.Step(.1);
        Assert.Equal("Idle", figure.PoseName);
        Assert.Equal(1, completionCount);

        // The callback must not run again while the figure stays idle.
        _app.Step(3);
        Assert.Equal(1, completionCount);
    }

    [Fact]
    public void Callback_of_a_pose_is_not_called_if_another_pose_replaces_it()
    {
        Figure figure = ShowFigure();
        bool isComplete = false;
        figure.Play("Skill", onComplete: () => isComplete = true);
        figure.Play("Die");
        _app.Step(5);
        // Unlike Attack, this pose doesn't give way to Idle, even after 5 seconds. The callback
        // belongs to the replaced pose and is dropped with it.
        Assert.Equal("Die", figure.PoseName);
        Assert.False(isComplete);
    }

    [Fact]
    public void Callback_at_the_end_of_a_pose_can_start_another_pose()
    {
        Figure figure = ShowFigure();
        // The callback starts a pose while the old one is ending, so the return to Idle must not
        // overwrite the new pose afterwards.
        figure.Play("Hit", onComplete: () => figure.Play("Victory"));
        _app.Step(1);
        Assert.Equal("Victory", figure.PoseName);
    }

    [Fact]
    public void Frozen_figure_does_not_move()
    {
        Figure figure = ShowFigure();
        figure.Play("Run");
        _app.Step(.2);
        // Freezing in the middle of the run matters, because a figure that stands still anyway
        // would pass the first comparison. The second comparison shows that the pose goes on after
        // Unfreeze.
        figure.Freeze();
        using SKBitmap before = Draw();
        _app.Step(.1);
        using SKBitmap frozen = Draw();
        Assert.True(Pixels.Same(before, frozen));

        figure.Unfreeze();
        _app.Step(.1);
        using SKBitmap after = Draw();
        Assert.False(Pixels.Same(before, after));
    }

    [Fact]
    public void Arriving_figure_is_invisible_at_first()
    {
        using SKBitmap empty = Draw();
        var figure = new Figure("hero-2004");
        figure.SetPosition(300, 600);
        _app.App.Root.Add(figure);
        // There's no step between Play and the first picture, so the figure must already be
        // invisible at time 0 of the pose. ShowFigure isn't used here, because it would show the
        // figure for a step before the pose starts.
        figure.Play("Ui");
        using SKBitmap start = Draw();
        Assert.True(Pixels.Same(empty, start));

        _app.Step(.2);
        using SKBitmap arrived = Draw();
        Assert.False(Pixels.Same(empty, arrived));
    }

    [Theory]
    [InlineData("Head")]
    [InlineData("Body_F")]
    public void Effects_on_the_body_of_a_figure_move_but_those_at_its_feet_stay_in_place(string pointName)
    {
        Figure figure = ShowFigure();
        Node point = figure.Child(pointName)!;
        Node foot = figure.Child("Foot")!;
        (float startX, float startY) = point.LocalToGlobal(0, 0);
        // The origin of a figure is at its feet, so Foot has the position of the figure itself.
        // Points on the body have a smaller y, because y grows downwards.
        Assert.Equal((300, 600), foot.LocalToGlobal(0, 0));
        Assert.True(startY < 600);

        figure.Play("Die");
        _app.Step(.6);
        // The fall must carry the point more than 20 units sideways, while Foot doesn't move at
        // all.
        Assert.True(Math.Abs(point.LocalToGlobal(0, 0).X - startX) > 20);
        Assert.Equal((300, 600), foot.LocalToGlobal(0, 0));
    }

    /// <summary>
    /// Even an empty name must result in a figure with child nodes.
    /// </summary>
    [Theory]
    [InlineData("hero-2001")]
    [InlineData("monster-wolf-green")]
    [InlineData("soldier-1")]
    [InlineData("")]
    [InlineData("C0025_UI")]
    public void Figure_can_be_created_for_any_name(string name) => Assert.NotEmpty(new Figure(name).Children);

    /// <summary>
    /// The last part of the name decides: purple names the element itself, leaf stands for green,
    /// and a name without such an ending gets red here.
    /// </summary>
    [Theory]
    [InlineData("monster-wolf", "red")]
    [InlineData("monster-wolf-purple", "purple")]
    [InlineData("hero-77-leaf", "green")]
    public void Name_of_a_figure_determines_its_element(string name, string element) =>
        Assert.Equal(element, Wardrobe.GetOutfit(name).Element);

    [Fact]
    public void Figures_that_only_differ_in_color_consist_of_the_same_parts() =>
        Assert.Equal(Wardrobe.GetOutfit("monster-wolf").Head, Wardrobe.GetOutfit("monster-wolf-purple").Head);

    private Figure ShowFigure()
    {
        var figure = new Figure("hero-2004");
        figure.SetPosition(300, 600);
        _app.App.Root.Add(figure);
        _app.Step();
        return figure;
    }

    private SKBitmap Draw()
    {
        using SKImage image = _app.Draw(.5f);
        return SKBitmap.FromImage(image);
    }
}
