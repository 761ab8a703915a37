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
        foreach (Match match in Rules().Matches(Comments().Replace(text, "")))
        {
            string className = match.Groups[1].Value;
            if (!_byClass.TryGetValue(className, out List<Rule>? rules))
            {
                rules = [];
                _byClass[className] = rules;
            }

            string[] properties = match.Groups[2].Value.Split(
                ';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
            foreach (string property in properties)
            {
                int colon = property.IndexOf(':');
                if (colon <= 0) continue;

                rules.Add(new Rule(order, property[..colon].TrimEnd(), property[(colon + 1)..].TrimStart()));
                order++;
            }
        }
    }

    /// <summary>Returns the rules for one or more classes, in the order of the sheet.</summary>
    public IEnumerable<Rule> GetRules(string classes)
    {
        if (_byClass.TryGetValue(classes, out List<Rule>? rules)) return rules;
        if (!classes.Contains(' ')) return [];

        return classes.Split(' ')
            .Distinct()
            .SelectMany(name => _byClass.GetValueOrDefault(name) ?? [])
            .OrderBy(rule => rule.Order);
    }

    public readonly record struct Rule(int Order, string Name, string Value)
    {
        public bool IsVariable => Name.StartsWith("--");
    }

    [GeneratedRegex(@"/\*.*?\*/", RegexOptions.Singleline)]
    private static partial Regex Comments();

    [GeneratedRegex(@"\.([\w-]+)\s*\{([^}]*)\}")]
    private static partial Regex Rules();
}
