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
        Figure figure = Show();
        int ended = 0;
        figure.Play("Attack", 2, () => ended++);
        _app.Step(Pose.Find("Attack")!.Duration / 2 - .05);
        Assert.Equal(("Attack", 0), (figure.PoseName, ended));
        _app.Step(.1);
        Assert.Equal(("Idle", 1), (figure.PoseName, ended));
        _app.Step(3);
        Assert.Equal(1, ended);
    }

    [Fact]
    public void Callback_is_not_called_if_another_pose_replaces_the_first()
    {
        Figure figure = Show();
        bool ended = false;
        figure.Play("Skill", onComplete: () => ended = true);
        figure.Play("Die");
        _app.Step(5);
        Assert.Equal(("Die", false), (figure.PoseName, ended));
    }

    [Fact]
    public void Callback_can_start_the_next_pose()
    {
        Figure figure = Show();
        figure.Play("Hit", onComplete: () => figure.Play("Victory"));
        _app.Step(1);
        Assert.Equal("Victory", figure.PoseName);
    }

    [Fact]
    public void Frozen_figure_does_not_move()
    {
        Figure figure = Show();
        figure.Play("Run");
        _app.Step(.2);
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

    [Theory]
    [InlineData("Head")]
    [InlineData("Body_F")]
    public void Effects_move_with_the_body_while_the_feet_stay_in_place(string point)
    {
        Figure figure = Show();
        (float x, float y) = figure.Child(point)!.LocalToGlobal(0, 0);
        (float, float) feet = figure.Child("Foot")!.LocalToGlobal(0, 0);
        Assert.Equal((300, 600), feet);
        Assert.True(y < 600);
        figure.Play("Die");
        _app.Step(.6);
        Assert.True(Math.Abs(figure.Child(point)!.LocalToGlobal(0, 0).X - x) > 20);
        Assert.Equal(feet, figure.Child("Foot")!.LocalToGlobal(0, 0));
    }

    [Fact]
    public void Any_name_creates_a_figure() => Assert.All(
        (string[])["hero-2001", "monster-wolf-green", "soldier-1", "", "C0025_UI"],
        name => Assert.NotEmpty(new Figure(name).Children));

    [Fact]
    public void Color_in_a_name_changes_the_element()
    {
        Assert.Equal(("red", "purple", "green"),
            (Wardrobe.GetOutfit("monster-wolf").Element, Wardrobe.GetOutfit("monster-wolf-purple").Element,
                Wardrobe.GetOutfit("hero-77-leaf").Element));
        Assert.Equal(Wardrobe.GetOutfit("monster-wolf").Head, Wardrobe.GetOutfit("monster-wolf-purple").Head);
    }

    private Figure Show()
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
