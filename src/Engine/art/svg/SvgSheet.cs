using System.Text.RegularExpressions;

namespace VelkGame.Engine;

/// <summary>
/// The style sheet of a file with drawings. If several classes set the same property, the last rule in the sheet wins.
/// </summary>
internal sealed partial class SvgSheet
{
    private readonly Dictionary<string, List<Rule>> _byClass = [];

    public SvgSheet(string text)
    {
        int order = 0;
        foreach (Match rule in Rules().Matches(Comments().Replace(text, "")))
        {
            string name = rule.Groups[1].Value;
            if (!_byClass.TryGetValue(name, out List<Rule>? rules)) _byClass[name] = rules = [];
            foreach (string line in rule.Groups[2].Value.Split(';',
                StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
            {
                int colon = line.IndexOf(':');
                if (colon > 0) rules.Add(new Rule(order++, line[..colon].TrimEnd(), line[(colon + 1)..].TrimStart()));
            }
        }
    }

    public IEnumerable<Rule> GetRules(string classes)
    {
        if (_byClass.TryGetValue(classes, out List<Rule>? rules)) return rules;
        if (!classes.Contains(' ')) return [];
        return classes.Split(' ').Distinct().SelectMany(name => _byClass.GetValueOrDefault(name) ?? [])
            .OrderBy(rule => rule.Order);
    }

    public readonly record struct Rule(int Order, string Name, string Value);

    [GeneratedRegex(@"/\*.*?\*/", RegexOptions.Singleline)]
    private static partial Regex Comments();

    [GeneratedRegex(@"\.([\w-]+)\s*\{([^}]*)\}")]
    private static partial Regex Rules();
}
