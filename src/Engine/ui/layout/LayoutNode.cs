/*
 * Parses an element of a layout, with its nested elements, into a tree of recipes that Build turns
 * into real nodes. The constructor picks the factory and sorts attributes into place, scale,
 * settings and page rules. Build then runs the factory and applies these in a fixed order, calling
 * itself for the children. The owner stays the same throughout the tree, while the parent changes
 * at each level.
 */
using System.Xml.Linq;

namespace VelkGame.Engine;

/// <summary>An element in a component's layout. It's parsed once, and can then create any number of nodes.</summary>
internal sealed class LayoutNode
{
    private static readonly Dictionary<string, Func<Node>> Kinds = new()
    {
        ["component"] = () => new Component(),
        ["button"] = () => new Button(),
        ["label"] = () => new Label(),
        ["progressbar"] = () => new ProgressBar(),
        ["slider"] = () => new Slider(),
        ["combobox"] = () => new ComboBox(),
        ["scrollbar"] = () => new ScrollBar(),
        ["list"] = () => new List(),
        ["image"] = () => new Image(),
        ["loader"] = () => new Loader(),
        ["graph"] = () => new Graph(),
        ["text"] = () => new Text(),
        ["richtext"] = () => new RichText(),
        ["textinput"] = () => new TextInput(),
        ["group"] = () => new Group(),
    };

    private readonly Func<Node> _create;
    private readonly string _name;
    private readonly Place? _place;
    private readonly float _scale = 1;
    private readonly (string Controller, string Page)? _buttonPage;
    private readonly List<Setting> _settings = [];
    private readonly List<LayoutNode> _children = [];
    private readonly PageRules? _pages;

    public LayoutNode(XElement element, LayoutReader reader)
    {
        string kind = element.Name.LocalName;
        _create = Kinds.GetValueOrDefault(kind) ?? (() => Layouts.Create(reader.GetFullAddress(kind)) ?? new Component());
        _name = (string?)element.Attribute("name") ?? "";

        foreach (XAttribute attribute in element.Attributes())
        {
            switch (attribute.Name.LocalName)
            {
                case "name": break;
                case "scale": _scale = reader.Read(attribute, AttributeParser.ParseNumber); break;
                case "at": _place = reader.Read(attribute, text => new Place(text)); break;
                // The address is completed here because the reader knows the package, which Build
                // doesn't receive.
                case "item": _settings.Add(new ListItemSetting(reader.GetFullAddress(attribute.Value))); break;
                case "page": _buttonPage = reader.Read(attribute, PageRules.ParsePage); break;
                // The rules are created on first use, by this attribute or an "on" element, so
                // they stay null for nodes that don't depend on pages.
                case "show": (_pages ??= new PageRules()).AddVisibilityRules(attribute.Value); break;
                default: reader.AddSetting(_settings, attribute); break;
            }
        }

        foreach (XElement child in element.Elements())
        {
            if (child.Name == "on") (_pages ??= new PageRules()).AddSettingRule(child, reader);
            else _children.Add(new LayoutNode(child, reader));
        }
    }

    /// <summary>
    /// Returns null for an unknown kind. Unlike the constructor, it doesn't try to find a layout
    /// with that name.
    /// </summary>
    public static Node? Create(string kind) => Kinds.GetValueOrDefault(kind)?.Invoke();

    /// <param name="owner">The component whose controllers affect the node.</param>
    /// <param name="parent">The node's future parent, which determines its position and size.</param>
    public Node Build(Component owner, Node parent)
    {
        Node node = _create();
        node.Name = _name;
        node.SetScale(_scale, _scale);
        // Placed before the children are built, because their own places are computed from this
        // node.
        _place?.ApplyTo(node, parent);
        foreach (LayoutNode child in _children) node.Add(child.Build(owner, node));
        foreach (Setting setting in _settings) setting.ApplyTo(node);
        if (node is Button button) LinkToPage(button, owner);
        // Attached last, when the node already has its children and its unconditional settings.
        _pages?.AttachTo(node, owner);
        return node;
    }

    /// <summary>
    /// Runs for each built button, because the controller belongs to the owner instance and not to
    /// the layout. Without a page or a matching controller, the button stays unlinked.
    /// </summary>
    private void LinkToPage(Button button, Component owner)
    {
        if (_buttonPage is not { } page) return;
        if (owner.FindController(page.Controller) is not { } controller) return;
        button.Page = (controller, controller.IndexOf(page.Page));
    }

    // This attribute isn't a Property, because its address can depend on the layout's package.
    private sealed class ListItemSetting(string address) : Setting(null!)
    {
        public override void ApplyTo(Node node)
        {
            // On a node that isn't a list, the attribute has no effect.
            if (node is List list) list.DefaultItem = address;
        }
    }
}
