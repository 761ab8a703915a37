using System.Text;

namespace VelkGame.Content;

/// <summary>The texts of all languages, each combined from several files. Missing translations fall back to English.</summary>
public sealed class TextSet
{
    private const int MostNamed = 10;

    private readonly Dictionary<string, string> _files = [];
    private readonly HashSet<string> _keys;

    public TextSet(string folder, List<string> problems)
    {
        Dictionary<string, HashSet<string>> keys = [];
        foreach (string language in Directory.EnumerateDirectories(folder))
        {
            string code = Path.GetFileName(language);
            IEnumerable<string> files = Directory.EnumerateFiles(language, "*.txt").Order(StringComparer.Ordinal);
            _files[code] = string.Concat(files.Select(File.ReadAllText));
            keys[code] = [];
            foreach ((string key, _) in LanguageFile.Read(_files[code]))
                if (!keys[code].Add(key))
                    problems.Add($"{code}: {key} has two texts");
        }
        _keys = keys[LanguageFile.Default];
        foreach ((string code, HashSet<string> others) in keys)
        {
            problems.AddRange(others.Except(_keys).Select(key => $"{code}: {key} has no English text"));
            string[] missing = [.. _keys.Except(others)];
            if (missing.Length > 0)
                Gaps.Add($"{code} lacks texts ({missing.Length}): {string.Join(", ", missing.Take(MostNamed))}");
        }
    }

    /// <summary>One message for each language with missing translations.</summary>
    public List<string> Gaps { get; } = [];

    public bool Has(string key) => _keys.Contains(key);

    /// <summary>Returns the text of a key in each language that has one.</summary>
    public IEnumerable<string> InAllLanguages(string key) =>
        from file in _files.Values from line in LanguageFile.Read(file) where line.Key == key select line.Text;

    /// <summary>
    /// Returns the text files for the game. Each begins with the English texts. Translations follow and replace them.
    /// </summary>
    public IEnumerable<(string Resource, byte[] Content)> Files()
    {
        string english = _files[LanguageFile.Default];
        foreach ((string code, string own) in _files)
            yield return ("Language/" + code, Encoding.UTF8.GetBytes(own == english ? english : english + own));
    }
}
