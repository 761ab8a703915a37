/*
 * Checks how a list creates, fills, places, scrolls and selects its rows, with and without virtual
 * rows, pages, loops and grids. The constructor's renderer makes each row 90 units high and stores
 * its index in Data. With the gap of 10, row i begins at 100 × i, and the 400 units of the list
 * show four rows; the expected numbers follow from this unless a test changes the layout or the
 * renderer. Setting ItemCount fills the rows, and Step gives the list time for layout, animation
 * and input.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class ListTests : IDisposable
{
    private const string Row = "ui://Common/ItemCell";

    private readonly HeadlessApp _app = new();
    private readonly List _list = new() { DefaultItem = Row, Width = 300, Height = 400, RowGap = 10 };
    /// <summary>
    /// Contains an index for each call of the constructor's renderer, so repeated filling shows up
    /// as repeated numbers.
    /// </summary>
    private readonly List<int> _filledRows = [];

    public ListTests()
    {
        // Rows are created from a layout address, so the packages are registered before a test
        // sets ItemCount.
        LayoutPackages.Register();
        _list.ItemRenderer = (index, item) =>
        {
            item.SetSize(300, 90);
            item.Data = index;
            _filledRows.Add(index);
        };
        _app.App.Root.Add(_list);
    }

    public void Dispose() => _app.Dispose();

    [Fact]
    public void List_refills_its_rows_whenever_the_row_count_is_set()
    {
        _list.ItemCount = 3;
        _list.ItemCount = 3;
        Assert.Equal([0, 1, 2, 0, 1, 2], _filledRows);
        Assert.Equal(200, _list.Item(2)!.Y);
    }

    [Fact]
    public void List_reuses_removed_rows()
    {
        _list.ItemCount = 3;
        Node first = _list.Item(0)!, last = _list.Item(2)!;

        _list.ItemCount = 2;
        // The row that was removed by the lower count comes back as the same object instead of a
        // new one.
        Assert.Same(last, _list.AddItem());
        Assert.Same(first, _list.Item(0));
    }

    [Fact]
    public void List_rows_move_down_when_a_row_above_them_grows()
    {
        _list.ItemCount = 3;
        _app.Step();

        _list.Item(0)!.Height += 20;
        // The rows below are moved during the next frame. Row 1 then begins at 90 + 20 + 10 = 120.
        _app.Step();
        Assert.Equal(120, _list.Item(1)!.Y);
    }

    [Fact]
    public void Virtual_list_only_creates_the_visible_rows()
    {
        _list.Virtual = true;
        _list.ItemCount = 1000;
        _app.Step();
        // Row 4 would begin at 400, exactly at the lower edge, so it isn't created.
        Assert.Equal("0 1 2 3", GetCreatedRows());

        _list.ScrollPosition = 150;
        // The visible range is now 150 to 550. It cuts through row 1, which ends at 190, and row
        // 5, which begins at 500.
        Assert.Equal("1 2 3 4 5", GetCreatedRows());

        _list.ScrollTo(500);
        // The list scrolls only as far as needed, so row 500 is the last one in view.
        Assert.Equal(500, _list.Children.Max(item => (int)item.Data!));
        Assert.InRange(_list.ChildCount, 4, 6);
        Assert.Null(_list.Item(0));

        _list.ScrollToBottom();
        Assert.True(_list.IsAtBottom);
        // The content is 99,990 units high, so the view begins at 99,590. Row 995 ends exactly
        // there and isn't created.
        Assert.Equal("996 997 998 999", GetCreatedRows());
    }

    [Fact]
    public void Virtual_list_scrolls_back_when_rows_are_removed()
    {
        _list.Virtual = true;
        _list.ItemCount = 1000;
        _list.ScrollToBottom();

        _list.ItemCount = 2;
        _app.Step();
        Assert.Equal("0 1", GetCreatedRows());
        Assert.Equal(0, _list.ScrollPosition);

        _filledRows.Clear();
        // Setting the same count again must refill the visible rows, in whatever order.
        _list.ItemCount = 2;
        Assert.Equal([0, 1], _filledRows.Order());
    }

    [Fact]
    public void Scrolling_a_list_to_the_top_does_not_fill_rows_that_no_longer_exist()
    {
        _list.Virtual = true;
        _list.ItemCount = 50;
        _list.ScrollToBottom();
        _filledRows.Clear();

        // If this filled rows at once, rows 2 and 3 would be recorded although the list is about
        // to shrink to two rows.
        _list.ScrollToTop();
        _list.ItemCount = 2;
        _app.Step();

        Assert.Equal("0 1", GetCreatedRows());
        Assert.All(_filledRows, row => Assert.InRange(row, 0, 1));
    }

    [Fact]
    public void Rows_of_a_virtual_list_can_have_different_heights()
    {
        _list.Virtual = true;
        _list.RowGap = 0;
        // The renderer decides the height, so a virtual list can't know the height of a row that
        // it hasn't filled yet. This makes scrolling to a distant row harder than in the other
        // tests.
        _list.ItemRenderer = (index, item) => item.SetSize(300, index % 2 == 0 ? 50 : 150);
        _list.ItemCount = 100;
        _app.Step();
        Assert.Equal([0f, 50, 200, 250], Enumerable.Range(0, 4).Select(index => _list.Item(index)!.Y));

        _list.ScrollTo(5, animated: true);
        _app.Step(1);
        // The list is at the top of the canvas and 400 units high, so a row that has just been
        // scrolled into view from below ends at 400.
        Assert.Equal(400, GetBottom(_list.Item(5)!), 1f);

        // Going to the bottom again and again must not make the position drift as more heights
        // become known.
        for (int i = 0; i < 50; i++)
        {
            _list.ScrollToBottom();
            _app.Step();
        }
        Assert.Equal(400, GetBottom(_list.Item(99)!), 1f);

        static float GetBottom(Node row) => row.LocalToGlobal(0, row.Height).Y;
    }

    [Fact]
    public void Dragging_a_list_scrolls_it_without_clicking_an_item()
    {
        int clicks = 0;
        _list.ItemClicked.Add(() => clicks++);
        _list.ItemCount = 50;

        _app.Drag(100, 300, 100, 200, frames: 5);
        float positionAtRelease = _list.ScrollPosition;
        // The finger moves 100 units, but the list may lag a little behind it, so the range is
        // wide.
        Assert.InRange(positionAtRelease, 60, 110);

        _app.Step(2);
        Assert.True(_list.ScrollPosition > positionAtRelease + 20, "The list doesn't continue after a flick");
        Assert.Equal(0, clicks);
    }

    [Fact]
    public void Dragged_row_can_be_tapped_where_the_finger_left_it()
    {
        int clicked = -1;
        _list.ItemClicked.Add(e => clicked = _list.IndexOfItem(e.Sender));
        _list.ItemCount = 50;
        // This moves the list's upper left corner to (210, 330) and halves its size.
        var window = new Component { X = 200, Y = 300, ScaleX = 0.5f, ScaleY = 0.5f };
        _app.App.Root.Add(window);
        window.Add(_list);
        _list.SetPosition(20, 60);

        // The press is at (500 - 330) / 0.5 = 340 in the list, which is in row 3. The drag is
        // slow, so that the list doesn't continue after the release and row 3 stays under the
        // finger. This only works if the scale is taken into account: 150 units on the canvas are
        // 300 in the list.
        _app.Drag(250, 500, 250, 350, frames: 150).Step(1);
        _app.Click(250, 350);
        Assert.Equal(3, clicked);
    }

    [Fact]
    public void List_that_is_dragged_beyond_its_top_bounces_back()
    {
        _list.ItemCount = 50;
        _app.Drag(100, 100, 100, 300, frames: 30);
        // A negative position means that the list has been pulled below its upper end.
        Assert.True(_list.ScrollPosition < 0);

        _app.Step(1);
        Assert.Equal(0, _list.ScrollPosition);
    }

    [Fact]
    public void Two_lists_can_be_dragged_one_after_the_other()
    {
        _list.ItemCount = 50;
        var other = new List { DefaultItem = Row, X = 350, Width = 300, Height = 400, ItemCount = 50 };
        _app.App.Root.Add(other);
        _app.Drag(100, 100, 100, 300, frames: 30).Step(1);

        // The first list has come to rest by now. It must not react to a drag that belongs to the
        // other one.
        _app.Drag(400, 300, 400, 200, frames: 30).Step(2);
        Assert.True(other.ScrollPosition > 50);
        Assert.Equal(0, _list.ScrollPosition);
    }

    [Fact]
    public void List_follows_the_first_finger_if_a_second_one_touches_it()
    {
        _list.ItemCount = 50;
        Touch(finger: 0, y: 300);
        Touch(finger: 0, y: 200);
        float position = _list.ScrollPosition;

        // The second finger neither takes over the drag nor ends it when it is lifted: the
        // position follows only finger 0, by 10 units each time.
        Touch(finger: 1, y: 50);
        Touch(finger: 0, y: 190);
        Assert.Equal(position + 10, _list.ScrollPosition, 1f);
        Touch(finger: 1, y: 50, isDown: false);
        Touch(finger: 0, y: 180);
        Assert.Equal(position + 20, _list.ScrollPosition, 1f);

        void Touch(int finger, float y, bool isDown = true)
        {
            _app.App.Input.Touch(finger, new(100, y), isDown);
            // A frame after each event lets the list react before the next one.
            _app.Step();
        }
    }

    [Fact]
    public void Handler_can_prevent_dragging_a_list()
    {
        _list.ItemCount = 50;
        _list.DragStarted.Add(e => e.Stop());

        _app.Drag(100, 300, 100, 100);
        Assert.Equal(0, _list.ScrollPosition);
    }

    [Fact]
    public void Tapping_a_moving_list_only_stops_it()
    {
        int clicks = 0;
        _list.ItemClicked.Add(() => clicks++);
        _list.ItemCount = 20;

        // The click comes while the list is still moving after the flick. It must stop the list
        // without reaching a row, so the position stays the same during the next second.
        _app.Drag(100, 390, 100, 10, frames: 5).Click(100, 200);
        float position = _list.ScrollPosition;
        _app.Step(1);
        Assert.Equal((0, position), (clicks, _list.ScrollPosition));

        _app.Click(100, 200);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Flicked_list_stops_at_the_bottom()
    {
        _list.ItemCount = 20;
        _app.Drag(100, 390, 100, 10, frames: 5);
        for (int i = 0; i < 3; i++)
        {
            _app.Drag(100, 300, 100, 150, frames: 2).Step(3);
            // Twenty rows take up 20 × 100 - 10 = 1990 units, so a list 400 units high can scroll
            // by 1590. A flick must not leave it beyond that.
            Assert.InRange(_list.ScrollPosition, 0, 1590);
        }
        Assert.True(_list.IsAtBottom);
    }

    [Fact]
    public void List_can_be_scrolled_even_if_filling_a_row_fails()
    {
        Action<string, Exception?> sink = EngineLog.Sink;
        int errors = 0;
        EngineLog.Sink = (_, _) => errors++;
        _list.Virtual = true;
        _list.ItemCount = 50;
        _list.ItemRenderer = (_, _) => throw new InvalidOperationException("on purpose");

        _app.Drag(100, 300, 100, 100).Step(1);

        // The static sink is restored before the assertions, since a failed one would skip the
        // rest of the test.
        EngineLog.Sink = sink;
        Assert.True(errors > 0);
        Assert.True(_list.ScrollPosition > 100);
    }

    [Fact]
    public void Clicked_list_item_is_selected_and_scrolled_into_view()
    {
        int clicked = -1;
        _list.ItemClicked.Add(e => clicked = _list.IndexOfItem(e.Sender));
        _list.ItemCount = 20;

        // Row 3 covers 300 to 390 and is completely in view.
        _app.Click(100, 385).Step(1);
        Assert.Equal((3, 3), (clicked, _list.SelectedIndex));

        _list.ScrollPosition = 50;
        // At a position of 50, this point is 60 units into the content. It hits row 0, whose upper
        // part is hidden, so the list scrolls back to 0 to show it all.
        _app.Click(100, 10).Step(1);
        Assert.Equal((0, 0), (clicked, _list.ScrollPosition));
    }

    [Fact]
    public void List_row_stays_selected_while_it_is_out_of_view()
    {
        // The rows have to be buttons here, because IsSelected reads their Selected property.
        _list.DefaultItem = "ui://BackPack/Tab";
        _list.Virtual = true;
        _list.ItemCount = 100;
        _list.ScrollPosition = 5000;
        // The click is at 5000 + 250 = 5250, which is in row 52.
        _app.Step().Click(100, 250).Step(1);
        Assert.Equal((52, 5000), (_list.SelectedIndex, _list.ScrollPosition));

        _list.ScrollToTop();
        _app.Step();
        // Row objects are reused, so one that has shown row 52 must not still look selected when
        // it shows another row.
        Assert.DoesNotContain(_list.Children, IsSelected);

        _list.ScrollTo(52, alignToTop: true);
        Assert.Equal(5200, _list.ScrollPosition);
        Assert.Equal(52, Assert.Single(_list.Children, IsSelected).Data);

        _list.RemoveAllItems();
        Assert.Equal(-1, _list.SelectedIndex);

        static bool IsSelected(Node row) => ((Button)row).Selected;
    }

    [Fact]
    public void Vertical_list_does_not_scroll_when_dragged_sideways()
    {
        _list.ItemCount = 50;
        // The finger moves 200 units sideways but only 50 upwards, so this isn't a vertical drag.
        _app.Drag(50, 300, 250, 250);
        Assert.Equal(0, _list.ScrollPosition);
    }

    [Fact]
    public void List_can_ignore_dragging_and_the_mouse_wheel()
    {
        _list.ItemCount = 50;
        _list.TouchScrolls = false;

        _app.Drag(100, 300, 100, 100);
        _app.App.Input.Wheel = -1;
        _app.Step(1);
        Assert.Equal(0, _list.ScrollPosition);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Rows_of_a_list_can_use_different_components(bool isVirtual)
    {
        const string otherRow = "ui://Common/HeroCell";
        int remainder = 1;
        _list.Virtual = isVirtual;
        // For null, the list uses DefaultItem.
        _list.ItemProvider = index => index % 2 == remainder ? otherRow : null;

        _list.ItemCount = 4;
        _app.Step();
        Assert.Equal([Row, otherRow, Row, otherRow], GetAddresses());

        // The provider reads this variable at each call, so the next count gives every remaining
        // row the other component. A row can't keep its old object then.
        remainder = 0;
        _list.ItemCount = 3;
        _app.Step();
        Assert.Equal([otherRow, Row, otherRow], GetAddresses());

        IEnumerable<string> GetAddresses() =>
            Enumerable.Range(0, _list.ItemCount).Select(i => ((Component)_list.Item(i)!).Address);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void List_can_center_its_rows_if_they_do_not_fill_it(bool isVirtual)
    {
        _list.Virtual = isVirtual;
        _list.Centered = true;
        _list.ItemCount = 3;
        _app.Step();

        // The rows take up 290 of the list's 400 units, which leaves 55 above and below them.
        Assert.Equal(55, _list.Item(0)!.Y);
    }

    [Fact]
    public void Several_items_of_a_list_can_be_selected()
    {
        _list.Selection = Selection.Multiple;
        _list.ItemCount = 4;

        // The clicks hit rows 0, 2, 1 and 2 again. A click on a selected row deselects it, so only
        // rows 0 and 1 stay selected.
        _app.Click(100, 10).Click(100, 210).Click(100, 110).Click(100, 210);
        Assert.Equal([true, true, false, false], Enumerable.Range(0, 4).Select(_list.IsSelected));
    }

    [Fact]
    public void Mouse_wheel_scrolls_the_list_under_the_pointer()
    {
        _list.ItemCount = 20;
        // Places the pointer over the list without pressing, as the wheel scrolls what is under
        // it. A negative value scrolls down.
        _app.App.Input.Touch(0, new(100, 100), down: false);
        _app.App.Input.Wheel = -1;
        _app.Step(1);
        Assert.InRange(_list.ScrollPosition, 100, 300);
    }

    [Fact]
    public void Dragging_the_scroll_bar_scrolls_the_list()
    {
        _list.ItemCount = 20;
        _app.App.Root.Add(new ScrollBar { X = 310, Y = 500, Width = 10, Height = 400, Target = _list });

        // The bar covers 500 to 900 on the canvas, so the drag ends just inside its lower end.
        _app.Drag(315, 560, 315, 899);
        Assert.True(_list.IsAtBottom);
        _app.Drag(315, 899, 315, 500);
        Assert.Equal(0, _list.ScrollPosition);
    }

    [Fact]
    public void Paged_list_stops_at_whole_pages()
    {
        SetUpPages();
        Assert.Equal(4, _list.PageCount);
        int reportedPage = 0;
        _list.PageTurned.Add(list => reportedPage = list.Page);

        // A drag of 100 units is only a third of a page, but the list must go on to the next page
        // at 300.
        _app.Drag(250, 50, 150, 50, frames: 6).Step(1);
        Assert.Equal((1, 300, 1), (_list.Page, _list.ScrollPosition, reportedPage));
        _app.Drag(50, 50, 250, 50, frames: 6).Step(1);
        Assert.Equal((0, 0), (_list.Page, reportedPage));

        _list.TurnPage(2);
        _app.Step(1);
        Assert.Equal(600, _list.ScrollPosition);
    }

    [Fact]
    public void Touching_a_moving_paged_list_does_not_leave_it_between_two_pages()
    {
        SetUpPages();

        _list.TurnPage(1);
        _app.Step(0.05);
        Assert.InRange(_list.ScrollPosition, 1, 299);
        // A click stops a moving list in other cases. A paged list has to finish its turn.
        _app.Click(150, 50).Step(1);
        Assert.Equal(300, _list.ScrollPosition);

        // The player can still catch the page and drag it back.
        _list.TurnPage(1);
        _app.Step(0.05);
        // The list was on its way from 300 to 600. Dragging it to the right returns it to 300.
        _app.Drag(150, 50, 250, 50, frames: 6).Step(1);
        Assert.Equal(300, _list.ScrollPosition);
    }

    [Fact]
    public void Dots_below_a_paged_list_show_the_current_page_and_can_change_it()
    {
        SetUpPages();
        var dots = new List { DefaultItem = Row, Layout = ListLayout.Row, X = 0, Y = 500, Width = 700, Height = 100 };
        _app.App.Root.Add(dots);
        _list.PageDots = dots;

        // The target is limited to the last of the four pages, which has index 3.
        _list.TurnPage(9);
        _app.Step(1);
        Assert.Equal((3, 4, 3), (_list.Page, dots.ItemCount, dots.SelectedIndex));

        // If another dot is clicked while the list is still moving, the list also stops at a whole page.
        _app.Click(dots.Item(2)!.X + 10, 510).Step(0.1);
        _app.Click(dots.Item(1)!.X + 10, 510).Step(1);
        Assert.Equal((1, 300, 1), (_list.Page, _list.ScrollPosition, dots.SelectedIndex));
    }

    [Fact]
    public void Scrolling_to_an_item_of_a_paged_list_shows_its_whole_page()
    {
        SetUpPages();
        _list.ItemRenderer = (_, item) => item.SetSize(100, 90);
        _list.ItemCount = 7;

        _list.ScrollTo(4);
        // Three items of 100 units fit on a page, so item 4 is on the second one. Scrolling only
        // as far as needed would stop at 200, between two pages.
        Assert.Equal(300, _list.ScrollPosition);
    }

    [Fact]
    public void Looped_list_continues_with_the_first_row_after_the_last()
    {
        _list.Virtual = true;
        _list.Loop = true;
        _list.ItemCount = 5;

        // The five rows repeat every 500 units. Row 4 therefore also appears at -100, and a
        // position of 700 looks like 200, where row 2 begins.
        _list.ScrollPosition = -100;
        Assert.StartsWith("4 0 1 2", GetCreatedRows());
        Assert.Equal(4, _list.Item(4)?.Data);
        _list.ScrollPosition = 700;
        Assert.StartsWith("2 3 4 0", GetCreatedRows());
    }

    [Fact]
    public void Grid_leaves_no_gaps_for_hidden_items()
    {
        SetUpGrid();
        Node last = _list.Item(6)!;
        Assert.Equal((0, 100), (last.X, last.Y));

        _list.Item(0)!.Visible = false;
        _app.Step();
        // The six visible items move up by one place, so the last one is now third in the second
        // line.
        Assert.Equal((200, 50), (last.X, last.Y));
    }

    [Fact]
    public void List_can_be_resized_to_fit_its_rows()
    {
        SetUpGrid();
        _list.Item(0)!.Visible = false;

        _list.ResizeToFit();
        // Six visible items need two lines of 50 units. If the hidden one counted, there would be
        // three lines.
        Assert.Equal(100, _list.Height);
        _list.ResizeToFit(maxLines: 1);
        Assert.Equal(50, _list.Height);
    }

    /// <summary>Creates four pages with one item each.</summary>
    private void SetUpPages()
    {
        _list.Layout = ListLayout.Row;
        // The constructor's rows are as wide as the list, so without a gap each one fills exactly
        // one page of 300 units.
        _list.ColumnGap = 0;
        _list.Paged = true;
        _list.ItemCount = 4;
        _app.Step();
    }

    /// <summary>Creates seven items in three columns.</summary>
    private void SetUpGrid()
    {
        _list.Layout = ListLayout.Grid;
        _list.CollapsesInvisible = true;
        _list.RowGap = 0;
        _list.ColumnGap = 0;
        _list.ItemRenderer = (_, item) => item.SetSize(100, 50);
        _list.ItemCount = 7;
    }

    /// <summary>
    /// Depends on the index in Data, so it can't be used after a test sets a renderer that doesn't
    /// store it.
    /// </summary>
    private string GetCreatedRows() => string.Join(' ', _list.Children.Select(item => item.Data));
}
