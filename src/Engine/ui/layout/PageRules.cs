using System.Xml.Linq;

namespace VelkGame.Engine;

/// <summary>
/// How the selected pages of a component's controllers affect a node: whether it's visible, and which properties change.
/// </summary>
internal sealed class PageRules
{
    private readonly List<(string Controller, string[] Pages)> _shows = [];
    private readonly List<(string Controller, string[] Pages, List<Setting> Settings)> _looks = [];

    /// <summary>Adds rules such as "state=open,claimed", separated by spaces.</summary>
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

        if (_looks.Count > 0) Follow(node, owner);
    }

    /// <summary>
    /// Applies the settings for the selected pages. If several rules set the same property, the last one wins. If none does, the
    /// property gets its original value back.
    /// </summary>
    private void Follow(Node node, Component owner)
    {
        IEnumerable<Property> changing = _looks.SelectMany(look => look.Settings).Select(setting => setting.Property).Distinct();
        Setting[] plain = [.. changing.Select(property => property.Of(node))];
        Setting[] present = [.. plain];
        foreach (string name in _looks.Select(look => look.Controller).Distinct())
            if (owner.Controller(name) is { } controller) controller.Turned += Turn;
        Turn();

        void Turn()
        {
            for (int i = 0; i < present.Length; i++)
            {
                Setting next = Chosen(present[i].Property, owner) ?? plain[i];
                if (next == present[i]) continue;
                present[i] = next;
                next.Apply(node);
            }
        }
    }

    private Setting? Chosen(Property property, Component owner)
    {
        for (int i = _looks.Count - 1; i >= 0; i--)
        {
            (string name, string[] pages, List<Setting> settings) = _looks[i];
            if (owner.Controller(name)?.IsOn(pages) != true) continue;
            if (settings.Find(setting => setting.Property == property) is { } setting) return setting;
        }
        return null;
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
