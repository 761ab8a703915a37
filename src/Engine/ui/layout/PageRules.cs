using System.Xml.Linq;

namespace VelkGame.Engine;

/// <summary>
/// How the selected pages of a component's controllers affect a node: whether it's visible, and which properties change.
/// </summary>
internal sealed class PageRules
{
    private readonly List<(string Controller, string[] Pages)> _visibilityRules = [];
    private readonly List<(string Controller, string[] Pages, List<Setting> Settings)> _settingRules = [];

    /// <summary>Adds rules for when the node is visible, such as "state=open,claimed". Spaces separate several rules.</summary>
    public void AddVisibilityRules(string text)
    {
        foreach (string rule in text.Split(' ', StringSplitOptions.RemoveEmptyEntries)) _visibilityRules.Add(ParseRule(rule));
    }

    public void AddSettingRule(XElement element, LayoutReader reader)
    {
        var settings = new List<Setting>();
        foreach (XAttribute attribute in element.Attributes())
            if (attribute.Name != "page") reader.AddSetting(settings, attribute);

        (string controller, string[] pages) = ParseRule((string?)element.Attribute("page") ?? "");
        _settingRules.Add((controller, pages, settings));
    }

    /// <summary>Parses the name of a controller and one of its pages, such as "state=open".</summary>
    public static (string Controller, string Page) ParsePage(string text)
    {
        string[] parts = text.Split('=');
        return (parts[0], parts[1]);
    }

    public void AttachTo(Node node, Component owner)
    {
        foreach ((string name, _) in _visibilityRules)
            if (owner.FindController(name) is { } controller) controller.PageApplied += () => UpdateVisibility(node, owner);
        UpdateVisibility(node, owner);

        if (_settingRules.Count > 0) ApplySettingRules(node, owner);
    }

    /// <summary>
    /// Applies the settings for the selected pages, now and whenever a controller selects a different page. If several rules set
    /// the same property, the last one wins. If none does, the property gets its original value back.
    /// </summary>
    private void ApplySettingRules(Node node, Component owner)
    {
        IEnumerable<Setting> settings = _settingRules.SelectMany(rule => rule.Settings);
        IEnumerable<Property> properties = settings.Select(setting => setting.Property).Distinct();
        Setting[] originals = [.. properties.Select(property => property.GetCurrentSetting(node))];
        Setting[] current = [.. originals];

        foreach (string name in _settingRules.Select(rule => rule.Controller).Distinct())
            if (owner.FindController(name) is { } controller) controller.PageApplied += UpdateSettings;
        UpdateSettings();

        void UpdateSettings()
        {
            for (int i = 0; i < current.Length; i++)
            {
                Setting next = FindSetting(current[i].Property, owner) ?? originals[i];
                if (next == current[i]) continue;
                current[i] = next;
                next.ApplyTo(node);
            }
        }
    }

    private Setting? FindSetting(Property property, Component owner)
    {
        // If several rules set the property, the last one wins.
        for (int i = _settingRules.Count - 1; i >= 0; i--)
        {
            (string name, string[] pages, List<Setting> settings) = _settingRules[i];
            bool applies = owner.FindController(name)?.IsAnySelected(pages) == true;
            if (!applies) continue;
            if (settings.Find(setting => setting.Property == property) is { } setting) return setting;
        }
        return null;
    }

    private void UpdateVisibility(Node node, Component owner)
    {
        bool isVisible = true;
        foreach ((string name, string[] pages) in _visibilityRules)
            if (owner.FindController(name) is { } controller && !controller.IsAnySelected(pages)) isVisible = false;
        node.HiddenByPage = !isVisible;
    }

    private static (string, string[]) ParseRule(string text)
    {
        string[] parts = text.Split('=', 2);
        return (parts[0], parts.Length > 1 ? parts[1].Split(',') : []);
    }
}
