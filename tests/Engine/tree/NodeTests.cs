/*
 * Tests the tree of nodes that makes up the user interface: searching, order, visibility,
 * coordinates, layout, updating, drawing and disposal. Layout tests mostly use a detached node and
 * read the results right after a change, because sizes and positions must be correct without a
 * frame. Tests of updating and drawing attach nodes to the app's root and use Step or Draw, with
 * small node classes that report each call. One test instead draws a node into a bitmap and checks
 * its pixels.
 */
using SkiaSharp;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class NodeTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    private Root Root => _app.App.Root;

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Empty_tree_can_be_drawn() => _app.Draw().Dispose();

    [Fact]
    public void Search_by_name_prefers_nodes_at_higher_levels_of_the_tree()
    {
        Node first = Root.Add(new Node());
        // This item is three levels below the root and the next one only two. It is added first,
        // so a search that goes through one branch completely before the next would find the wrong
        // node.
        Node farther = first.Add(new Node { Name = "box" }).Add(new Node { Name = "item" });
        Node closer = Root.Add(new Node()).Add(new Node { Name = "item" });

        Assert.Same(closer, Root.FindDeep("item"));
        closer.Visible = false;
        Assert.Same(farther, Root.FindDeep("item", onlyVisible: true));
        Assert.Null(Root.FindDeep("missing"));
    }

    [Fact]
    public void Node_is_found_by_a_path_of_names()
    {
        Node item = Root.Add(new Node { Name = "box" }).Add(new Node { Name = "item" });

        Assert.Same(item, Root.Find("box/item"));
        // A missing name in the middle of the path ends the search, even though an item exists
        // farther down.
        Assert.Null(Root.Find("box/missing/item"));
    }

    [Fact]
    public void Members_of_a_group_count_as_children_of_its_parent()
    {
        var group = new Group { Name = "all" };
        Node member = group.Add(new Node { Name = "member" });
        Root.Add(group);

        Assert.Same(member, Root.Child("member"));
        // The group can still be used as a step in a path, although its members also count as the
        // root's children.
        Assert.Same(member, Root.Find("all/member"));
    }

    [Fact]
    public void Sorting_order_determines_which_nodes_are_on_top()
    {
        Node top = Root.Add(new Node { Name = "top", SortingOrder = 5 });
        Root.Add(new Node { Name = "a" });
        Root.Add(new Node { Name = "b" });
        Root.Add(new Node { Name = "top2", SortingOrder = 5 });
        Root.AddAt(new Node { Name = "first" }, 0);
        // The index is far too high and is limited to the end of the nodes with the same sorting
        // order, so "a" moves behind "b" but stays below both top nodes.
        Root.SetIndex(Root.Child("a")!, 99);
        Assert.Equal("first b a top top2", GetNames());

        // The node now belongs to the lower nodes and becomes the last of them, so the visible
        // order is the same as before.
        top.SortingOrder = 0;
        Assert.Equal("first b a top top2", GetNames());
        top.BringToFront();
        // Bringing a node to the front doesn't lift it above a higher sorting order: top2 is still
        // at index 4.
        Assert.Equal(3, Root.IndexOf(top));

        string GetNames() => string.Join(' ', Root.Children.Select(node => node.Name));
    }

    [Fact]
    public void Node_appears_only_when_all_its_parents_are_visible()
    {
        int appearances = 0;
        var parent = new Node();
        Node child = parent.Add(new Node());
        child.Appeared.Add(() => appearances++);
        // The node itself is visible, but its parent isn't attached to the root yet.
        Assert.False(child.VisibleInTree);

        Root.Add(parent);
        Assert.Equal(1, appearances);

        parent.Visible = false;
        child.Visible = false;
        // Showing the parent must not raise the event, because the child has been hidden in the
        // meantime. The second appearance comes when the child is shown too.
        parent.Visible = true;
        Assert.False(child.VisibleInTree);
        child.Visible = true;
        Assert.True(child.VisibleInTree);
        Assert.Equal(2, appearances);

        parent.Remove(child);
        Assert.False(child.VisibleInTree);
        Assert.Equal(2, appearances);
    }

    /// <summary>
    /// The cases are a plain child, a mirrored one, and one with unequal scales, a rotation and its
    /// position measured at the pivot. The parent is rotated in all of them, so the conversion has
    /// to undo two transformations in the right order.
    /// </summary>
    [Theory]
    [InlineData(1, 1, 0, false)]
    [InlineData(-1, 1, 0, false)]
    [InlineData(2, 0.5f, 30, true)]
    public void Points_can_be_converted_to_the_canvas_and_back(float scaleX, float scaleY, float rotation, bool pivotAsAnchor)
    {
        var parent = new Node { X = 100, Y = 50, Width = 200, Height = 200, Rotation = 90 };
        var child = new Node
        {
            X = 10, Y = 20, Width = 40, Height = 60, ScaleX = scaleX, ScaleY = scaleY, Rotation = rotation,
            PivotAsAnchor = pivotAsAnchor
        };
        Root.Add(parent);
        parent.Add(child);

        var (globalX, globalY) = child.LocalToGlobal(5, 7);
        var (x, y) = child.GlobalToLocal(globalX, globalY);

        Assert.Equal(5, x, 0.001f);
        Assert.Equal(7, y, 0.001f);
    }

    [Fact]
    public void Children_adapt_when_their_parent_is_resized()
    {
        var panel = new Node { Width = 100, Height = 100 };
        Node corner = panel.Add(new Node { X = 80, Width = 10, Relations = Relations.Right | Relations.Bottom });
        Node bottom = panel.Add(new Node { Y = 80, Height = 10, Relations = Relations.Bottom });
        Node center = panel.Add(new Node { X = 45, Width = 10, Relations = Relations.Center });
        Node stretched = panel.Add(new Node { X = 10, Width = 80, Relations = Relations.Stretch, Height = 50 });

        // The panel becomes 100 wider and 40 higher. Right and bottom relations move a node by the
        // full difference, Center by half of the extra width (45 + 50 = 95), and Stretch adds the
        // difference to the size (80 + 100 = 180 and 50 + 40 = 90).
        panel.SetSize(200, 140);

        Assert.Equal((180, 40), (corner.X, corner.Y));
        Assert.Equal((0, 120), (bottom.X, bottom.Y));
        Assert.Equal(95, center.X);
        Assert.Equal((10, 180, 90), (stretched.X, stretched.Width, stretched.Height));
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 1)]
    [InlineData(false, 0.5f)]
    public void Centered_or_bottom_aligned_node_stays_aligned_when_it_grows(bool pivotAsAnchor, float scale)
    {
        var panel = new Node { Width = 200, Height = 200 };
        Node part = panel.Add(new Node { PivotAsAnchor = pivotAsAnchor, X = 50, Y = 50, Width = 40, Height = 40 });
        part.SetScale(scale, scale);
        part.Relations = Relations.Center | Relations.Bottom;
        SKRect before = part.GlobalRect;

        // Here the node itself grows, not its parent. Without a pivot anchor and at full scale,
        // its center stays at 70 and its bottom at 90, so its position has to change from (50, 50)
        // to (20, 10).
        part.SetSize(100, 80);

        Assert.Equal(before.MidX, part.GlobalRect.MidX);
        Assert.Equal(before.Bottom, part.GlobalRect.Bottom);
    }

    [Fact]
    public void Background_stretches_behind_the_arranged_children()
    {
        var box = new Node { Flow = new Flow { Padding = 10 }, Width = 100 };
        // A stretched child is left out of the arrangement. Otherwise the box would have to fit a
        // child that itself grows with the box.
        Node background = box.Add(new Node { Width = 100, Relations = Relations.Stretch });
        Node content = box.Add(new Node { Width = 50, Height = 30 });

        // The height is 10 + 30 + 10, from the content and the padding alone.
        Assert.Equal(50, box.Height);
        Assert.Equal(10, content.Y);
        Assert.Equal((100, 50, 0), (background.Width, background.Height, background.Y));
    }

    [Fact]
    public void Node_is_resized_to_fit_its_visible_children()
    {
        var box = new Node { Flow = new Flow { Padding = 10, Gap = 5 } };
        Node first = box.Add(new Node { Width = 50, Height = 20 });
        Node second = box.Add(new Node { Width = 80, Height = 30 });
        // The width is that of the widest child plus padding, 80 + 20, and the height is 10 + 20 +
        // 5 + 30 + 10.
        Assert.Equal((100, 75), (box.Width, box.Height));
        Assert.Equal(35, second.Y);

        first.Visible = false;
        second.Height = 40;
        // A hidden child gives up its gap as well as its height, which leaves 10 + 40 + 10.
        Assert.Equal((100, 60), (box.Width, box.Height));
    }

    [Fact]
    public void Children_can_be_arranged_in_a_row()
    {
        var row = new Node { Flow = new Flow { Kind = FlowKind.Row, Padding = 10, Gap = 5 } };
        for (int i = 0; i < 3; i++) row.Add(new Node { Width = 40, Height = 20 });

        // The width is 10 + 3 × 40 + 2 × 5 + 10 = 150, and the third child starts at 10 + 2 × 45 =
        // 100.
        Assert.Equal((150, 40), (row.Width, row.Height));
        Assert.Equal((100, 10), (row.ChildAt(2).X, row.ChildAt(2).Y));
    }

    [Fact]
    public void Children_can_wrap_to_the_next_line()
    {
        var box = new Node { Width = 100, Flow = new Flow { Kind = FlowKind.Wrap, Gap = 5 } };
        for (int i = 0; i < 3; i++) box.Add(new Node { Width = 40, Height = 20 });

        // Two children take up 40 + 5 + 40 = 85 of the 100 units. A third would need 130, so it
        // goes to a second line at 20 + 5 = 25. The fixed width is kept and the height grows to
        // 45.
        Assert.Equal((100, 45), (box.Width, box.Height));
        Assert.Equal(45, box.ChildAt(1).X);
        Assert.Equal((0, 25), (box.ChildAt(2).X, box.ChildAt(2).Y));
    }

    [Fact]
    public void Node_moves_down_immediately_when_a_text_above_it_grows()
    {
        var column = new Node { Flow = new Flow() };
        Root.Add(column);
        var text = new Text { Text = "one line", Width = 300, Fit = TextFit.GrowDown };
        column.Add(text);
        // The variable refers to the inner node, not to the child of the column, so its canvas
        // position is correct only if the move of its parent is taken into account.
        Node node = column.Add(new Node { Width = 50, Height = 20 }).Add(new Node { Width = 5, Height = 5 });
        float before = node.LocalToGlobal(0, 0).Y;

        text.Text = "one line\ntwo lines\nthree lines";
        // The position is read before the text's height and without a frame in between, so asking
        // for it must be enough to bring the layout up to date.
        float after = node.LocalToGlobal(0, 0).Y;

        Assert.InRange(after, before + 20, 1000);
        // The column has no padding or gap, so the node starts exactly where the text ends.
        Assert.Equal(text.Height, after);
    }

    [Fact]
    public void Visible_nodes_are_updated_once_per_frame_even_if_others_are_removed()
    {
        var log = new List<string>();
        Root.Add(new UpdatedNode(node =>
        {
            log.Add("removed");
            // The node leaves the tree while its siblings are being updated. The one after it must
            // be neither skipped nor updated twice.
            node.Dispose();
        }));
        Root.Add(new UpdatedNode(_ => log.Add("visible")));
        Root.Add(new UpdatedNode(_ => log.Add("hidden")) { Visible = false });

        _app.Step();
        Assert.Equal(["removed", "visible"], log);
        _app.Step();
        Assert.Equal(["removed", "visible", "visible"], log);
    }

    [Fact]
    public void Nodes_behind_an_opaque_screen_are_not_drawn()
    {
        int drawn = 0;
        Root.Add(new DrawnNode(() => drawn++));
        Node window = Root.Add(new Node { Width = Root.Width, Height = Root.Height });
        Node ground = window.Add(new Node { Width = Root.Width, Height = Root.Height, Solid = true });
        // The solid node covers the whole canvas, so the node behind the window can be skipped.
        // Each of the following changes breaks one condition for this and is undone before the
        // next, so the cases don't hide each other.
        Assert.False(IsBackgroundDrawn());

        window.Alpha = 0.5f;
        Assert.True(IsBackgroundDrawn(), "The window is transparent");
        window.Alpha = 1;

        ground.OffsetX = 40;
        Assert.True(IsBackgroundDrawn(), "The window is still moving");
        ground.OffsetX = 0;

        window.SetScale(0.9f, 0.9f);
        Assert.True(IsBackgroundDrawn(), "The window is smaller than the canvas");
        window.SetScale(1, 1);

        ground.Visible = false;
        Assert.True(IsBackgroundDrawn(), "The opaque node is hidden");

        bool IsBackgroundDrawn()
        {
            // The counter keeps rising during the test, so only the difference made by this
            // drawing counts.
            int before = drawn;
            _app.Draw().Dispose();
            return drawn > before;
        }
    }

    [Fact]
    public void Rows_that_are_scrolled_into_view_are_drawn()
    {
        var drawn = new List<int>();
        // The list isn't at the origin, so confusing its own coordinates with those of the canvas
        // would select the wrong rows.
        var list = new List { X = 300, Y = 600, Width = 100, Height = 100 };
        Root.Add(list);
        foreach (int row in Enumerable.Range(0, 20))
            list.Add(new DrawnNode(() => drawn.Add(row)) { Width = 100, Height = 50 });

        list.ScrollToBottom();
        _app.Draw().Dispose();

        // The 20 rows are 1000 high and the list shows 100, so the last two rows fill it at the
        // bottom. Rows just outside the view may be drawn before them, but the first row must not
        // be.
        Assert.Equal([18, 19], drawn.TakeLast(2));
        Assert.DoesNotContain(0, drawn);
    }

    [Fact]
    public void Visual_changes_to_a_node_also_affect_its_children()
    {
        Node panel = Root.Add(new Node { Width = 100, Height = 100 });
        // The child is twice as wide as its panel, so x = 50 is inside the panel and x = 150
        // outside it.
        panel.Add(new Graph { Shape = Shape.Rectangle, Color = SKColors.Red, Width = 200, Height = 100 });
        Assert.Equal(SKColors.Red, GetColor(x: 50));
        Assert.Equal(SKColors.Red, GetColor(x: 150));

        panel.Clip = true;
        Assert.Equal(0, GetColor(x: 150).Alpha);

        panel.Alpha = 0.5f;
        // Half of 255 is 127.5, and the range leaves room for rounding.
        Assert.InRange(GetColor(x: 50).Alpha, 126, 129);
        panel.Alpha = 1;

        panel.Enabled = false;
        Assert.NotEqual(SKColors.Red, GetColor(x: 50));

        SKColor GetColor(int x)
        {
            using SKBitmap drawn = Pixels.Draw(200, 100, panel.DrawAtOrigin);
            return drawn.GetPixel(x, 50);
        }
    }

    [Fact]
    public void Disposing_a_node_disposes_its_children_and_ends_their_scopes()
    {
        Node node = Root.Add(new Node());
        Node child = node.Add(new Node());
        bool hasEnded = false;
        child.Scope.OnEnd(() => hasEnded = true);

        node.Dispose();

        Assert.True(hasEnded);
        Assert.True(child.Disposed);
        // Disposing the node also takes it out of its parent.
        Assert.Equal(0, Root.ChildCount);
    }

    private sealed class DrawnNode(Action onDraw) : Node
    {
        protected override void OnDraw(SKCanvas canvas) => onDraw();
    }

    /// <summary>
    /// Passes itself to the callback, so that a test can dispose the node in the middle of its own
    /// update.
    /// </summary>
    private sealed class UpdatedNode(Action<Node> onUpdate) : Node
    {
        protected override void OnUpdate(float seconds) => onUpdate(this);
    }
}
