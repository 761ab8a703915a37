using System.Xml.Linq;

namespace VelkGame.Engine;

/// <summary>How a node follows its component's controllers: on which pages it shows, and what is different on some.</summary>
internal sealed class PageRules
{
    private readonly List<(string Controller, string[] Pages)> _shows = [];
    private readonly List<(string Controller, string[] Pages, List<Setting> Settings)> _looks = [];

    /// <summary>Reads "controller=page,page", several of them separated by blanks.</summary>
    public void AddShow(string text)
    {
        foreach (string rule in text.Split(' ', StringSplitOptions.RemoveEmptyEntries)) _shows.Add(Rule(rule));
    }

    public void AddLook(XElement element, LayoutReader reader)
    {
        var settings = new List<Setting>();
        foreach (XAttribute attribute in element.Attributes())
            if (attribute.Name != "page") reader.AddSetting(settings, attribute);
        (string controller, string[] pages) = Rule((string?)element.Attribute("page") ?? "");
        _looks.Add((controller, pages, settings));
    }

    public static (string Controller, string Page) Page(string text)
    {
        string[] parts = text.Split('=');
        return (parts[0], parts[1]);
    }

    public void Attach(Node node, Component owner)
    {
        foreach ((string name, _) in _shows)
            if (owner.Controller(name) is { } controller) controller.Turned += () => Show(node, owner);
        Show(node, owner);

        foreach ((string name, string[] pages, List<Setting> settings) in _looks)
        {
            if (owner.Controller(name) is not { } controller) continue;
            List<Setting> plain = settings.ConvertAll(setting => setting.Property.Of(node));
            bool active = false;
            void Turn()
            {
                if (controller.IsOn(pages) == active) return;
                active = !active;
                foreach (Setting setting in active ? settings : plain) setting.Apply(node);
            }
            controller.Turned += Turn;
            Turn();
        }
    }

    private void Show(Node node, Component owner)
    {
        bool shown = true;
        foreach ((string name, string[] pages) in _shows) shown &= owner.Controller(name)?.IsOn(pages) ?? true;
        node.HiddenByPage = !shown;
    }

    private static (string, string[]) Rule(string text)
    {
        string[] parts = text.Split('=', 2);
        return (parts[0], parts.Length > 1 ? parts[1].Split(',') : []);
    }
}
