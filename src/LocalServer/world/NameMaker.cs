namespace VelkGame.LocalServer;

/// <summary>Creates unique names for simulated players.</summary>
internal sealed class NameMaker(WorldTextFile book, SeededDice dice, IEnumerable<string> taken)
{
    private const int MaxLength = 14;

    private readonly HashSet<string> _usedNames = [.. taken];
    private readonly (int Weight, string Pattern)[] _patterns =
        [.. book["patterns"].Select(line => (int.Parse(line[0]), line[1]))];
    private readonly Dictionary<string, string[]> _parts = [];

    public string CreateName(int person)
    {
        for (int attempt = 0; ; attempt++)
        {
            string name = string.Concat(
                PickPattern(person, attempt).Split(['{', '}'], StringSplitOptions.RemoveEmptyEntries)
                    .Select(part => dice.Pick(person, $"{part}{attempt}", GetParts(part))));
            if (name.Length <= MaxLength && _usedNames.Add(name)) return name;
        }
    }

    private string PickPattern(int person, int attempt)
    {
        int left = dice.Roll(person, $"pattern{attempt}", _patterns.Sum(pattern => pattern.Weight));
        return _patterns.First(pattern => (left -= pattern.Weight) < 0).Pattern;
    }

    private string[] GetParts(string list)
    {
        if (_parts.TryGetValue(list, out string[]? parts)) return parts;
        IEnumerable<string> words = book[list].SelectMany(line => line);
        if (list == "number" && words.Select(int.Parse).ToArray() is [var first, var last])
            words = Enumerable.Range(first, last + 1 - first).Select(number => $"{number}");
        return _parts[list] = [.. words];
    }
}
