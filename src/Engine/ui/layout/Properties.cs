/*
 * Maps the attribute names used in layouts to Property objects that parse, read and write a node's
 * value and, for numbers and colors, blend it. CreateAll builds the table once, with a factory
 * method for each kind of value, and Find looks names up in it. Setters for a single node type go
 * through ForType, which ignores other nodes, while methods such as SetColor and SetGap pick the
 * target from the node's type. Since a name leads to one shared Property object, PageRules can
 * compare properties by reference.
 */
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The attributes that elements in layouts can have.</summary>
internal static class Properties
{
    /// <summary>
    /// ToDictionary throws on a duplicate name. As this runs in the static initializer, adding an
    /// entry whose name is taken makes every lookup fail, not just the one for that name.
    /// </summary>
    private static readonly Dictionary<string, Property> All = CreateAll().ToDictionary(property => property.Name);

    /// <summary>
    /// Names must match in exact case: "scaleX" is found, but "scalex" gives null.
    /// </summary>
    public static Property? Find(string name) => All.GetValueOrDefault(name);

    /// <summary>
    /// GetCurrentSetting keeps a getter's result as it is, and restoring a node hands that to the
    /// setter without parsing it. Getters for one node type return a fallback such as 0 or false
    /// for other nodes. "scale" writes both axes but reads ScaleX. "order" and "perLine" drop the
    /// fraction, so 2.7 becomes 2. "text" turns a backslash followed by n into a line break. "dots"
    /// and "scrolls" keep a target that was already set when the node appears.
    /// </summary>
    private static IEnumerable<Property> CreateAll() =>
    [
        // All nodes.
        Number("x", n => n.X, (n, v) => n.X = v),
        Number("y", n => n.Y, (n, v) => n.Y = v),
        Number("dx", n => n.OffsetX, (n, v) => n.OffsetX = v),
        Number("dy", n => n.OffsetY, (n, v) => n.OffsetY = v),
        Number("width", n => n.Width, (n, v) => n.Width = v),
        Number("height", n => n.Height, (n, v) => n.Height = v),
        Number("scale", n => n.ScaleX, (n, v) => n.SetScale(v, v)),
        Number("scaleX", n => n.ScaleX, (n, v) => n.ScaleX = v),
        Number("scaleY", n => n.ScaleY, (n, v) => n.ScaleY = v),
        Number("rotation", n => n.Rotation, (n, v) => n.Rotation = v),
        Number("pivotX", n => n.PivotX, (n, v) => n.PivotX = v),
        Number("pivotY", n => n.PivotY, (n, v) => n.PivotY = v),
        Number("alpha", n => n.Alpha, (n, v) => n.Alpha = v),
        Number("order", n => n.SortingOrder, (n, v) => n.SortingOrder = (int)v),
        Flag("visible", n => n.Visible, (n, v) => n.Visible = v),
        Flag("touchable", n => n.Touchable, (n, v) => n.Touchable = v),
        Flag("enabled", n => n.Enabled, (n, v) => n.Enabled = v),
        Flag("grayed", n => n.Grayed, (n, v) => n.Grayed = v),
        Flag("clip", n => n.Clip, (n, v) => n.Clip = v),
        Flag("solid", n => n.Solid, (n, v) => n.Solid = v),
        Color("tint", n => n.Tint, (n, v) => n.Tint = v),
        String("style", GetStyleName, SetStyle),
        String("text", n => n.Text, (n, v) => n.Text = v.Replace("\\n", "\n")),
        String("icon", n => n.Icon, (n, v) => n.Icon = v),

        // Texts.
        Number("font", n => n is Text t ? t.FontSize : 0, ForType<Text, float>((t, v) => t.FontSize = v)),
        Number("stroke", n => n is Text t ? t.Stroke : 0, ForType<Text, float>((t, v) => t.Stroke = v)),
        Number("shadow", n => n is Text t ? t.Shadow : 0, ForType<Text, float>((t, v) => t.Shadow = v)),
        Number("lineHeight", n => n is Text t ? t.LineHeight : 0, ForType<Text, float>((t, v) => t.LineHeight = v)),
        Flag("multiLine", n => n is TextInput { MultiLine: true }, ForType<TextInput, bool>((t, v) => t.MultiLine = v)),
        Flag("password", n => n is TextInput { Password: true }, ForType<TextInput, bool>((t, v) => t.Password = v)),
        Color("color", GetColor, SetColor),
        EnumValue("align", n => n is Text t ? t.Align : 0, ForType<Text, TextAlign>((t, v) => t.Align = v)),
        Number("alignY", n => n is Text t ? t.AlignY : 0, ForType<Text, float>((t, v) => t.AlignY = v)),
        String("fit", n => n is Text t ? t.Fit.ToString() : n is Loader l ? l.Fit.ToString() : "", SetFit),
        String("prompt", n => (n as TextInput)?.Placeholder ?? "",
            ForType<TextInput, string>((t, v) => t.Placeholder = Text.Translate(v))),
        Number("max", n => n is ProgressBar b ? (float)b.Max : 0, SetMax),

        // Pictures and shapes.
        String("colors", n => (n as Image)?.Colors ?? "", ForType<Image, string>((i, v) => i.Colors = v)),
        Number("slice", _ => 0, ForType<Image, float>((i, v) => i.Slice = v)),
        Flag("tiled", n => n is Image { Tiled: true }, ForType<Image, bool>((i, v) => i.Tiled = v)),
        EnumValue("from", n => n is Image i ? i.FillFrom : 0, ForType<Image, FillFrom>((i, v) => i.FillFrom = v)),
        Number("fill", n => n is Image i ? i.Fill : 0, ForType<Image, float>((i, v) => i.Fill = v)),
        EnumValue("shape", n => n is Graph g ? g.Shape : 0, ForType<Graph, Shape>((g, v) => g.Shape = v)),
        Number("corner", n => n is Graph g ? g.CornerRadius : 0, ForType<Graph, float>((g, v) => g.CornerRadius = v)),

        // Components.
        Flag("hollow", n => n is Component { Hollow: true }, ForType<Component, bool>((c, v) => c.Hollow = v)),
        EnumValue("mode", n => n is Button b ? b.Mode : 0, ForType<Button, ButtonMode>((b, v) => b.Mode = v)),
        Flag("selected", n => n is Button { Selected: true }, ForType<Button, bool>((b, v) => b.Selected = v)),
        String("selectedText", n => (n as Button)?.SelectedTitle ?? "", ForType<Button, string>((b, v) => b.SelectedTitle = v)),
        String("selectedIcon", n => (n as Button)?.SelectedIcon ?? "", ForType<Button, string>((b, v) => b.SelectedIcon = v)),
        String("sound", n => (n as Button)?.Sound ?? "", ForType<Button, string>((b, v) => b.Sound = v)),
        Number("min", n => n is ProgressBar b ? (float)b.Min : 0, ForType<ProgressBar, float>((b, v) => b.Min = v)),
        Number("value", n => n is ProgressBar b ? (float)b.Value : 0, ForType<ProgressBar, float>((b, v) => b.Value = v)),
        String("fillStyle", n => (n as ProgressBar)?.FillStyle.Name ?? "",
            ForType<ProgressBar, string>((b, v) => b.FillStyle = Theme.Get(v))),
        Flag("wholeNumbers", n => n is Slider { WholeNumbers: true }, ForType<Slider, bool>((b, v) => b.WholeNumbers = v)),
        EnumValue("title", n => n is ProgressBar b ? b.TitleKind : 0, ForType<ProgressBar, BarTitle>((b, v) => b.TitleKind = v)),

        // Lists, and other nodes that arrange their children.
        String("flow", n => n is List l ? l.Layout.ToString() : n.Flow?.Kind.ToString() ?? "", SetFlow),
        Number("gap", n => n is List l ? l.RowGap : n.Flow?.Gap ?? 0, SetGap),
        Number("padding", n => n.Flow?.Padding ?? 0, (n, v) => GetFlow(n).Padding = v),
        Number("perLine", n => n is List l ? l.ItemsPerLine : 0, ForType<List, float>((l, v) => l.ItemsPerLine = (int)v)),
        Flag("centered", n => n is List { Centered: true }, ForType<List, bool>((l, v) => l.Centered = v)),
        Flag("virtual", n => n is List { Virtual: true }, ForType<List, bool>((l, v) => l.Virtual = v)),
        Flag("loop", n => n is List { Loop: true }, ForType<List, bool>((l, v) => l.Loop = v)),
        Flag("paged", n => n is List { Paged: true }, ForType<List, bool>((l, v) => l.Paged = v)),
        String("dots", n => (n as List)?.PageDots?.Name ?? "",
            ForType<List, string>((l, v) => l.Appeared.Add(() => l.PageDots ??= FindSibling<List>(l, v)))),
        String("scrolls", n => (n as ScrollBar)?.Target?.Name ?? "",
            ForType<ScrollBar, string>((b, v) => b.Appeared.Add(() => b.Target ??= FindSibling<List>(b, v)))),
        EnumValue("selection", n => n is List l ? l.Selection : 0, ForType<List, Selection>((l, v) => l.Selection = v)),
    ];

    /// <summary>
    /// With float.Lerp, a transition passes through the values in between: at progress 0.5 from 10
    /// to 20, the setter gets 15. Setters that cast to int truncate, so "order" at 0.5 from 1 to 2
    /// is still 1.
    /// </summary>
    private static Property Number(string name, Func<Node, float> get, Action<Node, float> set) =>
        new Property<float>(name, AttributeParser.ParseNumber, get, set, float.Lerp);

    /// <summary>
    /// There is no mix function, so a transition holds the earlier key's flag until the eased
    /// progress reaches 1.
    /// </summary>
    private static Property Flag(string name, Func<Node, bool> get, Action<Node, bool> set) =>
        new Property<bool>(name, AttributeParser.ParseFlag, get, set);

    /// <summary>
    /// Colors have a mix function, so a transition fades between two keys instead of switching.
    /// </summary>
    private static Property Color(string name, Func<Node, SKColor> get, Action<Node, SKColor> set) =>
        new Property<SKColor>(name, AttributeParser.ParseColor, get, set, Tween.Lerp);

    /// <summary>
    /// The text is stored as written. Setters that need another type, such as SetFlow and SetFit,
    /// convert it each time, so an unknown flow name throws when the setting is applied, not when
    /// it's parsed.
    /// </summary>
    private static Property String(string name, Func<Node, string> get, Action<Node, string> set) =>
        new Property<string>(name, text => text, get, set);

    /// <summary>
    /// The name is parsed when the setting is created, so an unknown one throws there. Getters can
    /// return a literal 0 for other nodes, because C# converts it to the enum's zero value.
    /// </summary>
    private static Property EnumValue<T>(string name, Func<Node, T> get, Action<Node, T> set) where T : struct, Enum =>
        new Property<T>(name, AttributeParser.ParseEnum<T>, get, set);

    /// <summary>
    /// Turns a setter for TNode into one that accepts any node. The type is checked on each call,
    /// because the same setting can be applied to different nodes: "stroke" does nothing on a node
    /// that isn't a Text.
    /// </summary>
    private static Action<Node, T> ForType<TNode, T>(Action<TNode, T> set) where TNode : Node => (node, value) =>
    {
        if (node is TNode typedNode) set(typedNode, value);
    };

    // Call this when the node appears. Earlier, the sibling may not exist yet, because it can come later in the layout.
    private static T? FindSibling<T>(Node node, string name) where T : Node => node.Parent?.Find(name) as T;

    /// <summary>
    /// Creates the Flow on first use, so "flow", "gap" and "padding" can be set in any order and
    /// still end up in the same object.
    /// </summary>
    private static Flow GetFlow(Node node) => node.Flow ??= new Flow();

    /// <summary>
    /// The valid names depend on the node: a List takes those of ListLayout, other nodes those of
    /// FlowKind.
    /// </summary>
    private static void SetFlow(Node node, string kind)
    {
        // ParseEnum ignores hyphens and case, so "grid-across" selects ListLayout.GridAcross.
        if (node is List list) list.Layout = AttributeParser.ParseEnum<ListLayout>(kind);
        else GetFlow(node).Kind = AttributeParser.ParseEnum<FlowKind>(kind);
    }

    private static void SetGap(Node node, float gap)
    {
        if (node is List list)
        {
            // A list has separate gaps for rows and columns, and the one number sets both. A Flow
            // has a single gap.
            list.RowGap = gap;
            list.ColumnGap = gap;
        }
        else GetFlow(node).Gap = gap;
    }

    /// <summary>
    /// Reads from the same place that SetStyle writes to: LookName for texts, the Theme style for
    /// other nodes.
    /// </summary>
    private static string GetStyleName(Node node) => node is Text text ? text.LookName : node.Style?.Name ?? "";

    private static void SetStyle(Node node, string name)
    {
        // Only nodes that aren't texts look the name up in the Theme here. The name that
        // GetStyleName returns for a node without a style sets it back to null.
        if (node is Text text) text.LookName = name;
        else node.Style = name == "" ? null : Theme.Get(name);
    }

    /// <summary>
    /// Distinguishes the same node types as SetColor, so that a color that was read is restored to
    /// the member it came from.
    /// </summary>
    private static SKColor GetColor(Node node) => node switch { Text t => t.Color, Graph g => g.Color, _ => node.Tint };

    private static void SetColor(Node node, SKColor color)
    {
        // On nodes other than texts and graphs, "color" and "tint" write the same value, so the
        // one applied last counts.
        if (node is Text text) text.Color = color;
        else if (node is Graph graph) graph.Color = color;
        else node.Tint = color;
    }

    private static void SetFit(Node node, string fit)
    {
        // Texts and loaders have different enums for this, so the node's type decides how the name
        // is parsed. For other nodes it isn't parsed at all.
        if (node is Text text) text.Fit = AttributeParser.ParseEnum<TextFit>(fit);
        else if (node is Loader loader) loader.Fit = AttributeParser.ParseEnum<LoaderFit>(fit);
    }

    private static void SetMax(Node node, float value)
    {
        // The same attribute is the upper end of a progress bar and the length limit of a text
        // input, where the fraction is dropped.
        if (node is ProgressBar bar) bar.Max = value;
        else if (node is TextInput input) input.MaxLength = (int)value;
    }
}
