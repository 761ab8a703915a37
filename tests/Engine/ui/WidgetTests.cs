using SkiaSharp;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class WidgetTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    private T Show<T>(T node, float width = 200, float height = 50) where T : Node
    {
        node.SetSize(width, height);
        _app.App.Root.Add(node);
        return node;
    }

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Check_button_toggles_but_radio_button_stays_selected()
    {
        var button = Show(new Button { Mode = ButtonMode.Check, Title = "off", SelectedTitle = "on" });
        (button.Icon, button.SelectedIcon) = ("icon-cross", "icon-star");
        int changes = 0;
        button.Changed.Add(() => changes++);
        _app.Click(10, 10);
        Assert.Equal((true, "on", "icon-star"), (button.Selected, button.Title, button.Icon));
        button.Selected = false;
        Assert.Equal(("off", "icon-cross"), (button.Title, button.Icon));
        button.Mode = ButtonMode.Radio;
        _app.Click(10, 10).Click(10, 10);
        Assert.Equal((true, 2), (button.Selected, changes));
    }

    [Fact]
    public void Button_ignores_clicks_that_are_too_close_together()
    {
        var button = Show(new Button { ClickInterval = 1 });
        int clicks = 0;
        button.Clicked.Add(() => clicks++);
        _app.Click(10, 10).Click(10, 10);
        Assert.Equal(1, clicks);
        _app.Step(1).Click(10, 10);
        Assert.Equal(2, clicks);
        button.IgnoreClicks(3);
        _app.Step(2).Click(10, 10);
        Assert.Equal(2, clicks);
        _app.Step(1).Click(10, 10);
        Assert.Equal(3, clicks);
    }

    [Fact]
    public void Locked_button_only_explains_why()
    {
        var button = Show(new Button { Mode = ButtonMode.Check });
        var heard = new List<string>();
        button.Clicked.Add(() => heard.Add("click"));
        button.Held.Add(() => heard.Add("held"));
        button.SetLockReason(() => heard.Add("why"));
        _app.Click(10, 10);
        _app.App.Input.Touch(0, new(10, 10), down: true);
        _app.Step(1.5);
        Assert.Equal(["why"], heard);
        Assert.False(button.Selected);
        _app.App.Input.Touch(0, new(10, 10), down: false);
        _app.Step();

        button.SetLockReason(null);
        _app.Click(10, 10);
        Assert.Equal(["why", "click"], heard);
    }

    [Fact]
    public void Button_looks_pressed_only_while_it_can_be_clicked()
    {
        var button = Show(new Probe());
        _app.App.Input.Touch(0, new(10, 10), down: true);
        _app.Step();
        Assert.Equal(BoxState.Pressed, button.State);
        _app.App.Input.Touch(0, new(60, 10), down: true);
        _app.Step();
        Assert.NotEqual(BoxState.Pressed, button.State);
    }

    private sealed class Probe : Button
    {
        public BoxState State => BoxState;
    }

    [Fact]
    public void Disabled_button_uses_the_disabled_text_style()
    {
        Style gold = Theme.Get("button-gold");
        var button = Show(new Button { Style = gold, Text = "Go" });
        button.Enabled = false;
        Assert.Equal(gold.Text(BoxState.Disabled).Color, ((Text)button.Child("title")!).Color);
        button.Enabled = true;
        Assert.Equal(gold.Text().Color, ((Text)button.Child("title")!).Color);
    }

    [Fact]
    public void Slider_reports_only_changes_by_the_player()
    {
        var slider = Show(new Slider { Max = 10, WholeNumbers = true });
        var log = new List<string>();
        slider.Changed.Add(changed => log.Add($"{changed.Value}"));
        slider.GripReleased.Add(() => log.Add("released"));
        slider.Value = 3;
        Assert.Empty(log);
        _app.Drag(100, 25, 150, 25, frames: 1);
        Assert.Equal(["5", "8", "released"], log);

        // Dragging beyond the slider selects its minimum or maximum.
        slider.Min = 2;
        foreach ((float x, int end) in ((float, int)[])[(400, 10), (-50, 2)])
        {
            _app.Drag(100, 25, x, 25);
            Assert.Equal(end, slider.Value);
        }
    }

    [Fact]
    public void Progress_bar_animates_to_a_value_and_shows_it()
    {
        var bar = Show(new ProgressBar { Max = 4000, TitleKind = BarTitle.ValueAndMax });
        bool done = false;
        bar.TweenValue(3200, 0.5, () => done = true);
        _app.Step(0.2);
        Assert.InRange(bar.Value, 1, 3199);
        _app.Step(0.5);
        Assert.Equal((3200, "3200/4000", true), (bar.Value, bar.Title, done));

        bar.TweenValue(4000, 0.5);
        _app.Step(0.2);
        bar.Value = 100;
        _app.Step(0.5);
        Assert.Equal(100, bar.Value);
    }

    [Fact]
    public void Percentage_starts_at_the_minimum()
    {
        var bar = Show(new ProgressBar { Min = 100, Max = 300, TitleKind = BarTitle.Percent, Value = 150 });
        Assert.Equal("25%", bar.Title);
    }

    [Theory]
    [InlineData(FillFrom.Left, 0.5f, "10 10")]
    [InlineData(FillFrom.Right, 0.5f, "01 01")]
    [InlineData(FillFrom.Top, 0.5f, "11 00")]
    [InlineData(FillFrom.Bottom, 0.5f, "00 11")]
    [InlineData(FillFrom.Clockwise, 0.25f, "01 00")]
    [InlineData(FillFrom.CounterClockwise, 0.25f, "10 00")]
    public void Picture_is_filled_from_the_given_side(FillFrom from, float part, string quarters)
    {
        var image = Show(new Loader { Url = "gem", FillFrom = from, Fill = part }, 100, 100);
        using SKBitmap drawn = Pixels.Draw(100, 100, image.DrawAtOrigin);
        Assert.Equal(quarters, $"{At(30, 30)}{At(70, 30)} {At(30, 70)}{At(70, 70)}");

        int At(int x, int y) => drawn.GetPixel(x, y).Alpha > 0 ? 1 : 0;
    }

    [Fact]
    public void Combo_box_shows_its_items_and_reports_the_selected_one()
    {
        var box = Show(new ComboBox { Items = ["one", "two", "three"], Values = ["1", "2", "3"] });
        int told = 0;
        box.ItemSelected.Add(() => told++);
        box.SelectedIndex = 0;
        _app.Click(10, 10);
        Node choice = _app.App.Root.FindDeep("choice2")!;
        var (x, y) = choice.LocalToGlobal(10, 10);
        _app.Click(x, y);
        Assert.Equal(("three", "3", 1), (box.Text, box.Value, told));
        Assert.Null(_app.App.Root.FindDeep("choice2"));
        _app.Click(10, 10).Click(600, 1000);
        Assert.Null(_app.App.Root.FindDeep("choice2"));
        _app.Step(1).Click(10, 10).Step(1).Click(10, 10);
        Assert.Null(_app.App.Root.FindDeep("choice2"));

        _app.Step(1).Click(10, 10).Press(Key.Escape);
        Assert.Null(_app.App.Root.FindDeep("choice2"));

        // If there's no room below, the items are shown above.
        box.Y = 1280;
        _app.Step(1).Click(10, 1290);
        (x, y) = _app.App.Root.FindDeep("choice1")!.LocalToGlobal(10, 10);
        _app.Click(x, y);
        Assert.Equal("2", box.Value);
    }

    [Fact]
    public void Modal_window_blocks_touches_on_everything_below()
    {
        var button = Show(new Button());
        int clicks = 0;
        button.Clicked.Add(() => clicks++);
        var window = new Window { Content = new Component { Width = 300, Height = 200 } };
        window.Show();
        _app.Click(10, 10);
        Assert.Equal((1, 225f, 567f), (clicks, window.Content.X, window.Content.Y));
        window.Modal = true;
        _app.Click(10, 10);
        Assert.Equal(1, clicks);
        window.Hide();
        Assert.False(window.IsShowing);
        _app.Click(10, 10).Step(0.5);
        Assert.Equal((2, 1), (clicks, _app.App.Root.ChildCount));
    }

    [Theory]
    [InlineData("ui://CommonIcon/gem", true, false)]
    [InlineData("gem", true, false)]
    [InlineData("ui://Common/ItemCell", false, true)]
    [InlineData("ui://Nowhere/gem", false, false)]
    [InlineData("", false, false)]
    public void Loader_shows_pictures_and_components(string address, bool picture, bool component)
    {
        LayoutPackages.Register();
        var loader = Show(new Loader { Url = address });
        Assert.Equal((picture, component), (loader.Picture != null, loader.Component != null));
        loader.Url = "";
        Assert.Equal(0, loader.ChildCount);
    }
}
