namespace VelkGame.LocalServer;

/// <summary>Creates unique names for simulated players.</summary>
internal sealed class NameMaker(WorldTextFile texts, SeededDice dice, IEnumerable<string> usedNames)
{
    private const int MaxLength = 14;

    private readonly HashSet<string> _usedNames = [.. usedNames];
    private readonly (int Weight, string Pattern)[] _patterns =
        [.. texts["patterns"].Select(line => (int.Parse(line[0]), line[1]))];
    private readonly Dictionary<string, string[]> _parts = [];

    /// <summary>
    /// Creates a name from a pattern such as <c>{front}{back}</c>, by replacing each part with a random text. Repeats this until
    /// the name is short enough and isn't used yet.
    /// </summary>
    public string CreateName(int person)
    {
        for (int attempt = 0; ; attempt++)
        {
            string[] parts = PickNamePattern(person, attempt).Split(['{', '}'], StringSplitOptions.RemoveEmptyEntries);
            string name = string.Concat(parts.Select(part => dice.Pick(person, $"{part}{attempt}", GetNameParts(part))));
            if (name.Length > MaxLength) continue;

            bool isUnique = _usedNames.Add(name);
            if (isUnique) return name;
        }
    }

    /// <summary>Picks a random pattern for a name. Patterns with a higher weight are more likely.</summary>
    private string PickNamePattern(int person, int attempt)
    {
        int roll = dice.Roll(person, $"pattern{attempt}", _patterns.Sum(pattern => pattern.Weight));
        int index = 0;
        while (roll >= _patterns[index].Weight)
        {
            roll -= _patterns[index].Weight;
            index++;
        }
        return _patterns[index].Pattern;
    }

    /// <summary>Returns the possible values for a part of a name.</summary>
    private string[] GetNameParts(string list)
    {
        if (_parts.TryGetValue(list, out string[]? parts)) return parts;

        parts = [.. texts[list].SelectMany(line => line)];
        // For numbers, the file only contains the minimum and the maximum.
        if (list == "number")
        {
            int min = int.Parse(parts[0]);
            int max = int.Parse(parts[1]);
            parts = [.. Enumerable.Range(min, max + 1 - min).Select(number => $"{number}")];
        }
        _parts[list] = parts;
        return parts;
    }
}
