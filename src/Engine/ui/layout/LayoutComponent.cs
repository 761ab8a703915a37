/*
 * Turns a component's XML element into stored sizes, settings, controllers, transitions and child
 * nodes, then fills components from them. The constructor does the parsing. CreateUntyped makes a
 * bare object, and Build fills the component it's given, reading the stored lists without changing
 * them, so one layout can serve many components.
 */
using System.Xml.Linq;

namespace VelkGame.Engine;

/// <summary>The layout of a component. It's parsed only once, when the first component with this layout is created.</summary>
internal sealed class LayoutComponent
{
    private readonly string _kind;
    private readonly float _width, _height;
    private readonly List<Setting> _settings = [];
    private readonly List<(string Name, string[] Pages)> _controllers = [];
    private readonly List<LayoutTransition> _transitions = [];
    private readonly List<LayoutNode> _children = [];

    public LayoutComponent(XElement element, LayoutReader reader)
    {
        Name = (string)element.Attribute("name")!;
        _kind = element.Name.LocalName;
        foreach (XAttribute attribute in element.Attributes())
        {
            switch (attribute.Name.LocalName)
            {
                case "name" or "id": break;
                // A missing or unreadable size leaves both numbers at 0.
                case "size":
                    (_width, _height) = reader.Read(attribute, AttributeParser.ParseSize);
                    break;
                default: reader.AddSetting(_settings, attribute); break;
            }
        }

        foreach (XElement child in element.Elements())
        {
            switch (child.Name.LocalName)
            {
                case "controller":
                    string[] pages = AttributeParser.ParseList((string?)child.Attribute("pages") ?? "");
                    _controllers.Add(((string)child.Attribute("name")!, pages));
                    break;
                case "transition": _transitions.Add(new LayoutTransition(child, reader)); break;
                default: _children.Add(new LayoutNode(child, reader)); break;
            }
        }
    }

    public string Name { get; }

    /// <summary>
    /// Falls back to a plain component if the kind is unknown or isn't a component: "text" creates
    /// a Text, which is only a Node, so the cast gives null.
    /// </summary>
    public Component CreateUntyped() => LayoutNode.Create(_kind) as Component ?? new Component();

    public void Build(Component component)
    {
        component.SetSize(_width, _height);
        // Controllers must exist before children and transitions are built, because both look them
        // up by name.
        foreach ((string name, string[] pages) in _controllers) component.AddController(new Controller(name, pages));
        foreach (LayoutNode child in _children) component.Add(child.Build(owner: component, parent: component));
        // Transitions come after the children, because their tracks are bound to nodes found by
        // path.
        foreach (LayoutTransition transition in _transitions) component.AddTransition(transition.Build(component));
        component.BindParts();
        foreach (Setting setting in _settings) setting.ApplyTo(component);
        component.OnBuilt();
    }
}
