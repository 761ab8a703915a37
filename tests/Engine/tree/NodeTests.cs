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
    public void Search_by_name_returns_the_closest_node()
    {
        Node first = Root.Add(new Node()), second = Root.Add(new Node());
        first.Add(new Node { Name = "box" }).Add(new Node { Name = "sought" });
        Node nearer = second.Add(new Node { Name = "sought" });

        Assert.Same(nearer, Root.FindDeep("sought"));
        nearer.Visible = false;
        Assert.Same(first.Find("box/sought"), Root.FindDeep("sought", onlyVisible: true));
        Assert.Null(Root.FindDeep("nothing"));
        Assert.NotNull(first.Find("box/sought"));
        Assert.Null(first.Find("box/nothing/sought"));
    }

    [Fact]
    public void Members_of_a_group_are_found_like_children_of_its_parent()
    {
        var group = new Group { Name = "all" };
        Node member = group.Add(new Node { Name = "member" });
        Root.Add(group);
        Assert.Same(member, Root.Child("member"));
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
        Root.SetIndex(Root.Child("a")!, 99);
        Assert.Equal("first b a top top2", string.Join(' ', Root.Children.Select(node => node.Name)));
        top.SortingOrder = 0;
        Assert.Equal("first b a top top2", string.Join(' ', Root.Children.Select(node => node.Name)));
        top.BringToFront();
        Assert.Equal(3, Root.IndexOf(top));
    }

    [Fact]
    public void Node_appears_only_when_all_its_parents_are_visible()
    {
        int appeared = 0;
        var parent = new Node();
        Node child = parent.Add(new Node());
        child.Appeared.Add(() => appeared++);

        Assert.False(child.VisibleInTree);
        Root.Add(parent);
        parent.Visible = false;
        child.Visible = false;
        parent.Visible = true;
        child.Visible = true;
        Assert.True(child.VisibleInTree);
        parent.Remove(child);
        Assert.Equal((false, 2), (child.VisibleInTree, appeared));
    }

    [Theory]
    [InlineData(1, 1, 0, false)]
    [InlineData(-1, 1, 0, false)]
    [InlineData(2, 0.5f, 30, true)]
    public void Points_can_be_converted_to_the_canvas_and_back(float scaleX, float scaleY, float rotation, bool anchored)
    {
        var parent = new Node { X = 100, Y = 50, Width = 200, Height = 200, Rotation = 90 };
        var child = new Node
        {
            X = 10, Y = 20, Width = 40, Height = 60, ScaleX = scaleX, ScaleY = scaleY, Rotation = rotation,
            PivotAsAnchor = anchored
        };
        Root.Add(parent);
        parent.Add(child);

        var (x, y) = child.LocalToGlobal(5, 7);
        (x, y) = child.GlobalToLocal(x, y);
        Assert.Equal((5f, 7f), (MathF.Round(x, 3), MathF.Round(y, 3)));
    }

    [Fact]
    public void Children_adapt_when_their_parent_is_resized()
    {
        var panel = new Node { Width = 100, Height = 100 };
        Node right = panel.Add(new Node { X = 80, Width = 10, Relations = Relations.Right | Relations.Bottom });
        Node low = panel.Add(new Node { Y = 80, Height = 10, Relations = Relations.Bottom });
        Node middle = panel.Add(new Node { X = 45, Width = 10, Relations = Relations.Center });
        Node wide = panel.Add(new Node { X = 10, Width = 80, Relations = Relations.Stretch, Height = 50 });
        panel.SetSize(200, 140);
        Assert.Equal((180, 40), (right.X, right.Y));
        Assert.Equal((0, 120), (low.X, low.Y));
        Assert.Equal(95, middle.X);
        Assert.Equal((10, 180, 90), (wide.X, wide.Width, wide.Height));
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 1)]
    [InlineData(false, 0.5f)]
    public void Node_aligned_to_the_center_or_far_edge_stays_there_when_it_grows(bool anchored, float scale)
    {
        var panel = new Node { Width = 200, Height = 200 };
        Node part = panel.Add(new Node { PivotAsAnchor = anchored, X = 50, Y = 50, Width = 40, Height = 40 });
        part.SetScale(scale, scale);
        part.Relations = Relations.Center | Relations.Bottom;
        var before = part.GlobalRect;
        part.SetSize(100, 80);
        var after = part.GlobalRect;
        Assert.Equal((before.MidX, before.Bottom), (after.MidX, after.Bottom));
    }

    [Fact]
    public void Background_stretches_behind_the_arranged_children()
    {
        var box = new Node { Flow = new Flow { Padding = 10 }, Width = 100 };
        Node ground = box.Add(new Node { Width = 100, Relations = Relations.Stretch });
        Node content = box.Add(new Node { Width = 50, Height = 30 });
        Assert.Equal((50f, 10f), (box.Height, content.Y));
        Assert.Equal((100f, 50f, 0f), (ground.Width, ground.Height, ground.Y));
    }

    [Fact]
    public void Node_is_resized_to_fit_its_visible_children()
    {
        var box = new Node { Flow = new Flow { Padding = 10, Gap = 5 } };
        Node first = box.Add(new Node { Width = 50, Height = 20 });
        Node second = box.Add(new Node { Width = 80, Height = 30 });
        Assert.Equal((100f, 75f), (box.Width, box.Height));
        Assert.Equal(35, second.Y);
        first.Visible = false;
        second.Height = 40;
        Assert.Equal((100f, 60f), (box.Width, box.Height));
    }

    [Fact]
    public void Children_are_arranged_in_a_row_or_wrap_to_the_next_line()
    {
        var row = new Node { Flow = new Flow { Kind = FlowKind.Row, Padding = 10, Gap = 5 } };
        var lines = new Node { Width = 100, Flow = new Flow { Kind = FlowKind.Wrap, Gap = 5 } };
        foreach (Node box in (Node[])[row, lines])
            for (int i = 0; i < 3; i++) box.Add(new Node { Width = 40, Height = 20 });
        Assert.Equal((150f, 40f, 100f, 10f), (row.Width, row.Height, row.ChildAt(2).X, row.ChildAt(2).Y));
        Assert.Equal((100f, 45f, 45f), (lines.Width, lines.Height, lines.ChildAt(1).X));
        Assert.Equal((0f, 25f), (lines.ChildAt(2).X, lines.ChildAt(2).Y));
    }

    [Fact]
    public void Position_is_correct_immediately_after_a_text_above_has_grown()
    {
        var column = new Node { Flow = new Flow() };
        Root.Add(column);
        var text = new Text { Text = "one line", Width = 300, Fit = TextFit.GrowDown };
        column.Add(text);
        Node leaf = column.Add(new Node { Width = 50, Height = 20 }).Add(new Node { Width = 5, Height = 5 });
        (_, float before) = leaf.LocalToGlobal(0, 0);
        text.Text = "one line\ntwo lines\nthree lines";
        (_, float after) = leaf.LocalToGlobal(0, 0);
        Assert.InRange(after, before + 20, 1000);
        Assert.Equal(text.Height, after);
    }

    [Fact]
    public void Visible_nodes_are_updated_once_per_frame_even_if_others_are_removed()
    {
        var log = new List<string>();
        Root.Add(new Ticking(node => { log.Add("a"); node.Dispose(); }));
        Root.Add(new Ticking(_ => log.Add("b")));
        Root.Add(new Ticking(_ => log.Add("hidden")) { Visible = false });
        _app.Step();
        _app.Step();
        Assert.Equal(["a", "b", "b"], log);
    }

    [Fact]
    public void Nodes_behind_an_opaque_screen_are_not_drawn()
    {
        int drawn = 0;
        Root.Add(new Painted(() => drawn++));
        Node window = Root.Add(new Node { Width = Root.Width, Height = Root.Height });
        Node ground = window.Add(new Node { Width = Root.Width, Height = Root.Height, Solid = true });
        Assert.False(IsSeen());

        // Now something could be visible behind it.
        window.Alpha = 0.5f;
        Assert.True(IsSeen());
        window.Alpha = 1;
        ground.OffsetX = 40;
        Assert.True(IsSeen());
        ground.OffsetX = 0;
        window.SetScale(0.9f, 0.9f);
        Assert.True(IsSeen());
        window.SetScale(1, 1);
        ground.Visible = false;
        Assert.True(IsSeen());

        bool IsSeen()
        {
            int before = drawn;
            _app.Draw().Dispose();
            return drawn > before;
        }
    }

    [Fact]
    public void Rows_that_are_scrolled_into_view_are_drawn()
    {
        var drawn = new List<int>();
        var rows = new List { X = 300, Y = 600, Width = 100, Height = 100 };
        Root.Add(rows);
        foreach (int row in Enumerable.Range(0, 20))
            rows.Add(new Painted(() => drawn.Add(row)) { Width = 100, Height = 50 });
        rows.ScrollToBottom();
        _app.Draw().Dispose();
        Assert.Equal([18, 19], drawn.TakeLast(2));
        Assert.DoesNotContain(0, drawn);
    }

    [Fact]
    public void Transparency_clipping_and_disabling_also_affect_children()
    {
        Node panel = Root.Add(new Node { Width = 100, Height = 100 });
        panel.Add(new Graph { Shape = Shape.Rectangle, Color = SKColors.Red, Width = 200, Height = 100 });
        Assert.Equal((SKColors.Red, SKColors.Red), (At(50), At(150)));
        panel.Clip = true;
        panel.Alpha = 0.5f;
        Assert.InRange(At(50).Alpha, 126, 129);
        Assert.Equal(0, At(150).Alpha);
        panel.Alpha = 1;
        panel.Enabled = false;
        Assert.NotEqual(SKColors.Red, At(50));

        SKColor At(int x)
        {
            using SKBitmap drawn = Pixels.Draw(200, 100, panel.DrawAtOrigin);
            return drawn.GetPixel(x, 50);
        }
    }

    private sealed class Painted(Action paint) : Node
    {
        protected override void OnDraw(SKCanvas canvas) => paint();
    }

    private sealed class Ticking(Action<Node> tick) : Node
    {
        protected override void OnUpdate(float seconds) => tick(this);
    }

    [Fact]
    public void Disposing_a_node_disposes_its_children_and_ends_their_scopes()
    {
        var node = new Node();
        Node child = node.Add(new Node());
        bool ended = false;
        child.Scope.OnEnd(() => ended = true);
        Root.Add(node);
        node.Dispose();
        Assert.True(ended && child.Disposed);
        Assert.Equal(0, Root.ChildCount);
    }
}
