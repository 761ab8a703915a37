/*
 * Tests buttons, sliders, progress bars, pictures, combo boxes, windows and placeholders inside a
 * headless app. Add gives a widget a known size and puts it under the root, so that clicks, drags
 * and touches at fixed coordinates hit it. Many tests count events to tell input by the player,
 * which is reported, from changes by code, which are silent. Time passes only through the app, so
 * intervals, holds and animations are checked by stepping it.
 */
using SkiaSharp;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class WidgetTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Clicking_a_check_button_toggles_its_title_and_icon()
    {
        // Title and Icon return what is currently shown, so reading them after a click reveals the
        // variant for the selected state.
        var button = Add(new Button { Mode = ButtonMode.Check, Title = "off", SelectedTitle = "on" });
        button.Icon = "icon-cross";
        button.SelectedIcon = "icon-star";

        _app.Click(10, 10);
        Assert.Equal((true, "on", "icon-star"), (button.Selected, button.Title, button.Icon));
        _app.Click(10, 10);
        Assert.Equal((false, "off", "icon-cross"), (button.Selected, button.Title, button.Icon));
    }

    [Fact]
    public void Radio_button_stays_selected_when_it_is_clicked_again()
    {
        var button = Add(new Button { Mode = ButtonMode.Radio });
        // The second click would switch a check button off again, but a radio button keeps its
        // selection.
        _app.Click(10, 10).Click(10, 10);
        Assert.True(button.Selected);
    }

    [Fact]
    public void Button_only_reports_selection_changes_by_the_player()
    {
        var button = Add(new Button { Mode = ButtonMode.Radio });
        int changes = 0;
        button.Changed.Add(() => changes++);

        // The first click selects the button and the second changes nothing, so there is one
        // event. Clearing the selection by code adds none.
        _app.Click(10, 10).Click(10, 10);
        Assert.Equal(1, changes);
        button.Selected = false;
        Assert.Equal(1, changes);
    }

    [Fact]
    public void Button_ignores_clicks_that_are_too_close_together()
    {
        var button = Add(new Button { ClickInterval = 1 });
        int clicks = 0;
        button.Clicked.Add(() => clicks++);

        // The second click follows well within the interval of one second and is dropped. After a
        // step of a full second the next one counts.
        _app.Click(10, 10).Click(10, 10);
        Assert.Equal(1, clicks);
        _app.Step(1).Click(10, 10);
        Assert.Equal(2, clicks);
    }

    [Fact]
    public void Button_can_ignore_clicks_for_a_few_seconds()
    {
        var button = Add(new Button());
        int clicks = 0;
        button.Clicked.Add(() => clicks++);

        // The click after 2 seconds falls into the blocked time, the one after 2 + 1 = 3 seconds
        // no longer does.
        button.IgnoreClicks(3);
        _app.Step(2).Click(10, 10);
        Assert.Equal(0, clicks);
        _app.Step(1).Click(10, 10);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Clicking_a_locked_button_only_explains_why_it_is_locked()
    {
        var button = Add(new Button { Mode = ButtonMode.Check });
        var log = new List<string>();
        button.Clicked.Add(() => log.Add("click"));
        button.Held.Add(() => log.Add("held"));
        button.SetLockReason(() => log.Add("reason"));

        _app.Click(10, 10);
        // Holds the finger down for 1.5 seconds. While locked, the button reports neither the hold
        // nor a click and does not toggle, and the hold does not give the reason a second time.
        Touch(10, 10, down: true);
        _app.Step(1.5);
        Touch(10, 10, down: false);
        Assert.Equal(["reason"], log);
        Assert.False(button.Selected);

        // Null unlocks the button, and clicks are reported again.
        button.SetLockReason(null);
        _app.Click(10, 10);
        Assert.Equal(["reason", "click"], log);
    }

    [Fact]
    public void Button_no_longer_looks_pressed_once_the_finger_has_moved_too_far_for_a_click()
    {
        var button = Add(new TestButton());
        Touch(10, 10, down: true);
        Assert.Equal(BoxState.Pressed, button.State);

        // The finger is still down and, at x = 60, still inside the 200 wide button. It is the
        // distance of 50 that ends the pressed look, not leaving the button.
        Touch(60, 10, down: true);
        Assert.NotEqual(BoxState.Pressed, button.State);
    }

    [Fact]
    public void Disabled_button_uses_the_disabled_text_style()
    {
        Style style = Theme.Get("button-gold");
        var button = Add(new Button { Style = style, Text = "Go" });
        var title = (Text)button.Child("title")!;

        button.Enabled = false;
        // The color is read right after Enabled changes, without a frame in between, so the style
        // must be applied at once.
        Assert.Equal(style.GetTextLook(BoxState.Disabled).Color, title.Color);
        button.Enabled = true;
        Assert.Equal(style.GetTextLook().Color, title.Color);
    }

    [Fact]
    public void Slider_only_reports_changes_by_the_player()
    {
        var slider = Add(new Slider { Max = 10, WholeNumbers = true });
        var log = new List<string>();
        slider.Changed.Add(changed => log.Add($"{changed.Value}"));
        slider.GripReleased.Add(() => log.Add("released"));

        slider.Value = 3;
        Assert.Empty(log);
        // The slider is 200 wide for a range of 10, so x = 100 gives 5 and x = 150 gives 7.5,
        // rounded to 8. A single frame of movement avoids values in between. The 3 set by code is
        // not in the log.
        _app.Drag(100, 25, 150, 25, frames: 1);
        Assert.Equal(["5", "8", "released"], log);
    }

    /// <summary>
    /// The drag starts inside the 200 wide slider and leaves it on either side. Continued in
    /// proportion, x = 400 would give 2 + 2 × 8 = 18, so the value has to be limited to the range.
    /// </summary>
    [Theory]
    [InlineData(400, 10)]
    [InlineData(-50, 2)]
    public void Dragging_beyond_the_slider_selects_its_minimum_or_maximum(float x, double value)
    {
        var slider = Add(new Slider { Min = 2, Max = 10 });
        _app.Drag(100, 25, x, 25);
        Assert.Equal(value, slider.Value);
    }

    [Fact]
    public void Progress_bar_animates_to_a_value_and_shows_it()
    {
        var bar = Add(new ProgressBar { Max = 4000, TitleKind = BarTitle.ValueAndMax });
        bool isComplete = false;
        bar.TweenValue(3200, 0.5, () => isComplete = true);

        _app.Step(0.2);
        // After 0.2 of 0.5 seconds the value must have left 0 without having reached 3200, which
        // rules out a jump.
        Assert.InRange(bar.Value, 1, 3199);
        _app.Step(0.5);
        Assert.Equal((3200, "3200/4000"), (bar.Value, bar.Title));
        Assert.True(isComplete);
    }

    [Fact]
    public void Setting_the_value_stops_the_animation_of_a_progress_bar()
    {
        var bar = Add(new ProgressBar { Max = 4000 });
        bar.TweenValue(4000, 0.5);
        _app.Step(0.2);

        // The animation still has 0.3 seconds to run. If it were not stopped, the step below would
        // carry the value on to 4000.
        bar.Value = 100;
        _app.Step(0.5);
        Assert.Equal(100, bar.Value);
    }

    [Fact]
    public void Percentage_on_a_progress_bar_is_relative_to_its_range()
    {
        // (150 - 100) / (300 - 100) = 25%. Leaving out the minimum would give 50%.
        var bar = Add(new ProgressBar { Min = 100, Max = 300, TitleKind = BarTitle.Percent, Value = 150 });
        Assert.Equal("25%", bar.Title);
    }

    /// <param name="quarters">
    /// The upper two quarters of the picture and the lower two, with 1 for visible ones: "10 10" is the left half.
    /// </param>
    [Theory]
    [InlineData(FillFrom.Left, 0.5f, "10 10")]
    [InlineData(FillFrom.Right, 0.5f, "01 01")]
    [InlineData(FillFrom.Top, 0.5f, "11 00")]
    [InlineData(FillFrom.Bottom, 0.5f, "00 11")]
    [InlineData(FillFrom.Clockwise, 0.25f, "01 00")]
    [InlineData(FillFrom.CounterClockwise, 0.25f, "10 00")]
    public void Partly_visible_picture_is_filled_from_the_given_side(FillFrom from, float fill, string quarters)
    {
        // The square size puts one sampled point into each quarter. The circular fills start at
        // the top, so a quarter clockwise covers the upper right and a quarter counterclockwise
        // the upper left.
        var image = Add(new Loader { Url = "gem", FillFrom = from, Fill = fill }, 100, 100);
        using SKBitmap drawn = Pixels.Draw(100, 100, image.DrawAtOrigin);
        Assert.Equal(quarters, $"{IsVisible(30, 30)}{IsVisible(70, 30)} {IsVisible(30, 70)}{IsVisible(70, 70)}");

        int IsVisible(int x, int y) => drawn.GetPixel(x, y).Alpha > 0 ? 1 : 0;
    }

    [Fact]
    public void Combo_box_shows_its_items_and_reports_the_selected_one()
    {
        ComboBox box = AddComboBox();
        int selections = 0;
        box.ItemSelected.Add(() => selections++);
        // Set by code after the handler was added, so the single selection counted below can only
        // come from the click.
        box.SelectedIndex = 0;

        _app.Click(10, 10);
        // Item names count from 0, so "choice2" is the third item, with the text "three" and the
        // value "3". Selecting it also removes the list.
        ClickItem("choice2");
        Assert.Equal(("three", "3", 1), (box.Text, box.Value, selections));
        Assert.Null(FindItem("choice2"));
    }

    [Fact]
    public void Combo_box_can_be_closed_without_selecting_an_item()
    {
        AddComboBox();
        _app.Click(10, 10);
        Assert.NotNull(FindItem("choice2"));
        // The list can be closed in three ways, tried in turn: a click elsewhere, a second click
        // on the box and Escape.
        _app.Click(600, 1000);
        Assert.Null(FindItem("choice2"));

        _app.Step(1).Click(10, 10).Step(1).Click(10, 10);
        Assert.Null(FindItem("choice2"));

        _app.Step(1).Click(10, 10).Press(Key.Escape);
        Assert.Null(FindItem("choice2"));
    }

    [Fact]
    public void Combo_box_opens_upward_if_there_is_no_room_below_it()
    {
        ComboBox box = AddComboBox();
        // The root is 1334 high, as the centered window below shows, and the box is 50 high. Only
        // 4 remain beneath it, so the list must end at or above the top of the box.
        box.Y = 1280;
        _app.Click(10, 1290);
        Assert.InRange(FindItem("choice1")!.GlobalRect.Bottom, 0, box.Y);

        ClickItem("choice1");
        Assert.Equal("2", box.Value);
    }

    [Fact]
    public void Window_content_is_centered()
    {
        var window = new Window { Content = new Component { Width = 300, Height = 200 } };
        window.Show();
        // The root measures 750 by 1334: (750 - 300) / 2 = 225 and (1334 - 200) / 2 = 567.
        Assert.Equal((225, 567), (window.Content.X, window.Content.Y));
    }

    [Fact]
    public void Only_modal_windows_block_touches_on_what_is_below_them()
    {
        var button = Add(new Button());
        int clicks = 0;
        button.Clicked.Add(() => clicks++);
        var window = new Window { Content = new Component { Width = 300, Height = 200 } };
        window.Show();
        // The centered content starts at x = 225, so this click misses it. It reaches the button
        // until the window becomes modal, which takes effect while the window is already showing.
        _app.Click(10, 10);
        Assert.Equal(1, clicks);

        window.Modal = true;
        _app.Click(10, 10);
        Assert.Equal(1, clicks);

        window.Hide();
        Assert.False(window.IsShowing);
        _app.Click(10, 10).Step(0.5);
        Assert.Equal(2, clicks);
        // Only the button may remain under the root, so hiding the window must also remove
        // whatever showing it has added there.
        Assert.Equal(1, _app.App.Root.ChildCount);
    }

    [Fact]
    public void New_content_of_a_placeholder_replaces_the_previous_one()
    {
        var placeholder = Add(new Graph());
        var hero = new Component();
        placeholder.SetContent(new Component());
        placeholder.SetContent(hero);
        // Assert.Single fails if the first component is still a child, and otherwise returns the
        // remaining one.
        Assert.Same(hero, Assert.Single(placeholder.Children));
    }

    /// <summary>
    /// A picture is found by its full address or by its bare name. An unknown package or an empty
    /// address yields neither a picture nor a component, and no exception.
    /// </summary>
    [Theory]
    [InlineData("ui://CommonIcon/gem", true, false)]
    [InlineData("gem", true, false)]
    [InlineData("ui://Common/ItemCell", false, true)]
    [InlineData("ui://Nowhere/gem", false, false)]
    [InlineData("", false, false)]
    public void Loader_shows_pictures_and_components(string address, bool isPicture, bool isComponent)
    {
        // Comes before the loader gets its address, because the result is expected right after the
        // assignment, without a frame in between.
        LayoutPackages.Register();
        var loader = Add(new Loader { Url = address });
        Assert.Equal((isPicture, isComponent), (loader.Picture != null, loader.Component != null));

        loader.Url = "";
        Assert.Equal(0, loader.ChildCount);
    }

    /// <summary>
    /// Overwrites any size the node had and returns the same node with its own type, so that a test
    /// can create, add and keep it in one expression.
    /// </summary>
    private T Add<T>(T node, float width = 200, float height = 50) where T : Node
    {
        node.SetSize(width, height);
        _app.App.Root.Add(node);
        return node;
    }

    /// <summary>
    /// Unlike a click, this leaves the finger down until it is called with down set to false.
    /// Calling it again with down set to true at another point moves the same finger. The step lets
    /// the app handle the input.
    /// </summary>
    private void Touch(float x, float y, bool down)
    {
        _app.App.Input.Touch(0, new(x, y), down);
        _app.Step();
    }

    /// <summary>
    /// Items are the displayed texts and Values the results, matched by index, so both lists need
    /// the same length.
    /// </summary>
    private ComboBox AddComboBox() => Add(new ComboBox { Items = ["one", "two", "three"], Values = ["1", "2", "3"] });

    /// <summary>
    /// Searches the whole tree from the root, so null means that the list is closed.
    /// </summary>
    private Node? FindItem(string name) => _app.App.Root.FindDeep(name);

    private void ClickItem(string name)
    {
        // Converts a point inside the item to global coordinates, so the click hits it whether the
        // list opened upward or downward. The list must be open, or there is no item to convert
        // from.
        var (x, y) = FindItem(name)!.LocalToGlobal(10, 10);
        _app.Click(x, y);
    }

    /// <summary>
    /// Exposes the button's inherited BoxState, so that a test can check the pressed look without
    /// drawing anything.
    /// </summary>
    private sealed class TestButton : Button
    {
        public BoxState State => BoxState;
    }
}
