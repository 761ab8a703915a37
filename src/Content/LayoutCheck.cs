using System.Xml;
using System.Xml.Linq;
using VelkGame.Engine;

namespace VelkGame.Content;

/// <summary>
/// Reports references in layouts to things that don't exist: attributes, pages, components, styles, texts, pictures and sounds.
/// Each problem begins with the file and line.
/// </summary>
public sealed class LayoutCheck(Func<string, bool> hasText, Func<string, bool> hasPicture, Func<string, bool> hasSound)
{
    private readonly HashSet<string> _components = [];
    private Dictionary<string, string[]> _controllers = [];
    private string _package = "", _file = "";

    public List<string> Problems { get; } = [];

    public void Run(string folder)
    {
        var files = Directory.EnumerateFiles(folder, "*.xml").Order(StringComparer.Ordinal)
            .Select(file => (Path: file, Package: Path.GetFileName(file).Split('.')[0],
                Components: XDocument.Load(file, LoadOptions.SetLineInfo).Root!.Elements().ToList()))
            .ToList();
        foreach (var file in files)
            foreach (XElement component in file.Components)
                _components.UnionWith([$"ui://{file.Package}/{(string?)component.Attribute("name")}"]);

        Action<string, Exception?> sink = EngineLog.Sink;
        // The layout reader logs attributes and values that it doesn't understand.
        EngineLog.Sink = (message, _) => Problems.Add(message.Replace("): ", "): error UI1: "));
        foreach (var file in files)
        {
            (_file, _package) = (file.Path, file.Package);
            foreach (XElement component in file.Components) Check(component);
        }
        EngineLog.Sink = sink;
    }

    private void Check(XElement component)
    {
        var reader = new LayoutReader(_package, _file);
        try { _ = new LayoutComponent(component, reader); }
        catch (FormatException e) { Report(component, e.Message); }

        _controllers = component.Elements("controller").ToDictionary(
            controller => (string?)controller.Attribute("name") ?? "",
            controller => AttributeParser.List((string?)controller.Attribute("pages") ?? ""));
        foreach (XElement part in component.DescendantsAndSelf())
            foreach (XAttribute attribute in part.Attributes())
                if (FindFault(part, attribute.Name.LocalName, attribute.Value, reader) is { } fault)
                    Report(attribute, fault);
    }

    private string? FindFault(XElement part, string attribute, string value, LayoutReader reader)
    {
        switch (attribute)
        {
            case "name" when part.Name == "sound":
            case "sound" when value != "":
                return hasSound(value) ? null : $"There is no sound {value}";
            case "show":
                return value.Split(' ', StringSplitOptions.RemoveEmptyEntries)
                    .Select(rule => FindPageFault(rule.Split('=', ','))).FirstOrDefault(fault => fault != null);
            case "page": return FindPageFault(value.Split('=', ','));
            case "when": return FindPageFault(value.Split('=', '>'));
            case "dots" or "scrolls":
                return part.Parent!.Elements("list").Any(list => (string?)list.Attribute("name") == value)
                    ? null : $"There is no list {value} beside it";
            case "item": return _components.Contains(reader.GetFullAddress(value)) ? null : $"There is no component {value}";
            case "style" or "fillStyle" when value != "":
                XElement styled = part.Name == "on" ? part.Parent! : part;
                bool exists =
                    styled.Name.LocalName is "text" or "richtext" or "textinput" ? Theme.HasText(value) : Theme.Has(value);
                return exists ? null : $"There is no style {value}";
            // A text or icon that repeats the end of the part's name is a placeholder.
            case "text" or "prompt" or "selectedText" or "icon" or "selectedIcon"
                when value == "" || ((string?)part.Attribute("name"))?.EndsWith(value) == true: return null;
            case "text" or "prompt" or "selectedText":
                return !NeedsTranslation(value) || hasText(value) ? null : $"There is no text {value}";
            case "icon" or "selectedIcon":
                return _components.Contains(value) || hasPicture(Loader.GetName(value)) ? null : $"There is no picture {value}";
            default: return null;
        }
    }

    /// <param name="rule">The name of a controller, followed by some of its pages.</param>
    private string? FindPageFault(string[] rule)
    {
        if (!_controllers.TryGetValue(rule[0], out string[]? pages)) return $"There is no controller {rule[0]}";
        // If a controller doesn't name its pages, every page number is valid.
        string? wrong = rule.Skip(1).FirstOrDefault(page => !pages.Contains(page)
            && !(int.TryParse(page, out int index) && (pages.Length == 0 || index < pages.Length)));
        return rule.Length < 2 ? $"{rule[0]} needs a page" : wrong != null ? $"{rule[0]} has no page {wrong}" : null;
    }

    /// <summary>Whether a text has to be translated. Numbers and symbols don't.</summary>
    private static bool NeedsTranslation(string text) => text.Count(char.IsLetter) > 1;

    private void Report(IXmlLineInfo at, string message) => Problems.Add($"{_file}({at.LineNumber}): error UI1: {message}");
}
