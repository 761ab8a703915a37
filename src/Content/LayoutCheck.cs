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
    private Dictionary<string, string[]> _pagesByController = [];
    private string _package = "", _file = "";

    public List<string> Problems { get; } = [];

    public void Run(string folder)
    {
        LayoutFile[] files = [.. Directory.EnumerateFiles(folder, "*.xml").Order(StringComparer.Ordinal).Select(LoadFile)];
        foreach (LayoutFile file in files)
        {
            foreach (XElement component in file.Components)
                _components.Add($"ui://{file.Package}/{(string?)component.Attribute("name")}");
        }

        Action<string, Exception?> originalSink = EngineLog.Sink;
        // The layout reader logs attributes and values that it doesn't understand. Add an error code, because otherwise the build
        // wouldn't show these messages.
        EngineLog.Sink = (message, _) => Problems.Add(message.Replace("): ", "): error UI1: "));
        foreach (LayoutFile file in files)
        {
            _file = file.Path;
            _package = file.Package;
            foreach (XElement component in file.Components) CheckComponent(component);
        }
        EngineLog.Sink = originalSink;
    }

    private static LayoutFile LoadFile(string path)
    {
        string package = Path.GetFileName(path).Split('.')[0];
        XElement root = XDocument.Load(path, LoadOptions.SetLineInfo).Root!;
        return new LayoutFile(path, package, [.. root.Elements()]);
    }

    private void CheckComponent(XElement component)
    {
        var reader = new LayoutReader(_package, _file);
        // Reading the component reports everything that the game wouldn't understand.
        try { _ = new LayoutComponent(component, reader); }
        catch (FormatException e) { AddProblem(component, e.Message); }

        _pagesByController = component.Elements("controller").ToDictionary(
            controller => (string?)controller.Attribute("name") ?? "",
            controller => AttributeParser.ParseList((string?)controller.Attribute("pages") ?? ""));
        foreach (XElement part in component.DescendantsAndSelf())
        {
            foreach (XAttribute attribute in part.Attributes())
            {
                string? problem = FindProblem(part, attribute.Name.LocalName, attribute.Value, reader);
                if (problem != null) AddProblem(attribute, problem);
            }
        }
    }

    /// <summary>Returns what's wrong with the value of an attribute, or null if it's valid.</summary>
    private string? FindProblem(XElement part, string attribute, string value, LayoutReader reader) => attribute switch
    {
        "show" => FindVisibilityProblem(value),
        "page" => FindPageProblem(value.Split('=', ',')),
        "when" => FindPageProblem(value.Split('=', '>')),

        "name" => DescribeIfMissing(part.Name != "sound" || hasSound(value), $"sound {value}"),
        "sound" => DescribeIfMissing(value == "" || hasSound(value), $"sound {value}"),
        "dots" or "scrolls" => DescribeIfMissing(HasList(part.Parent!, value), $"list {value} beside it"),
        "item" => DescribeIfMissing(_components.Contains(reader.GetFullAddress(value)), $"component {value}"),
        "style" or "fillStyle" => DescribeIfMissing(value == "" || HasStyle(part, value), $"style {value}"),
        "text" or "prompt" or "selectedText" =>
            DescribeIfMissing(IsPlaceholder(part, value) || IsValidText(value), $"text {value}"),
        "icon" or "selectedIcon" => DescribeIfMissing(IsPlaceholder(part, value) || HasIcon(value), $"picture {value}"),
        _ => null,
    };

    private static string? DescribeIfMissing(bool exists, string thing) => exists ? null : $"There is no {thing}";

    private string? FindVisibilityProblem(string rules) => rules
        .Split(' ', StringSplitOptions.RemoveEmptyEntries)
        .Select(rule => FindPageProblem(rule.Split('=', ',')))
        .FirstOrDefault(problem => problem != null);

    private static bool HasList(XElement parent, string name) =>
        parent.Elements("list").Any(list => (string?)list.Attribute("name") == name);

    private bool IsValidText(string text) => !NeedsTranslation(text) || hasText(text);

    private bool HasIcon(string icon) => _components.Contains(icon) || hasPicture(Loader.GetName(icon));

    /// <param name="rule">The name of a controller, followed by some of its pages.</param>
    private string? FindPageProblem(string[] rule)
    {
        string controller = rule[0];
        if (!_pagesByController.TryGetValue(controller, out string[]? pages)) return $"There is no controller {controller}";
        if (rule.Length < 2) return $"{controller} needs a page";

        string? unknownPage = rule.Skip(1).FirstOrDefault(page => !pages.Contains(page) && !IsPageNumber(page));
        return unknownPage == null ? null : $"{controller} has no page {unknownPage}";

        // If a controller doesn't name its pages, every page number is valid.
        bool IsPageNumber(string page) => int.TryParse(page, out int number) && (pages.Length == 0 || number < pages.Length);
    }

    private static bool HasStyle(XElement part, string style)
    {
        XElement styledPart = part.Name == "on" ? part.Parent! : part;
        bool isText = styledPart.Name.LocalName is "text" or "richtext" or "textinput";
        return isText ? Theme.HasTextStyle(style) : Theme.HasStyle(style);
    }

    /// <summary>
    /// Returns whether a text or icon is only a placeholder, which is empty or repeats the end of the part's name.
    /// </summary>
    private static bool IsPlaceholder(XElement part, string value) =>
        value == "" || ((string?)part.Attribute("name"))?.EndsWith(value) == true;

    /// <summary>Returns whether a text needs a translation. Numbers, symbols and single letters don't.</summary>
    private static bool NeedsTranslation(string text) => text.Count(char.IsLetter) > 1;

    private void AddProblem(IXmlLineInfo position, string message) =>
        Problems.Add($"{_file}({position.LineNumber}): error UI1: {message}");

    private sealed record LayoutFile(string Path, string Package, List<XElement> Components);
}
