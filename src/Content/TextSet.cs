using System.Text;

namespace VelkGame.Content;

/// <summary>The texts of all languages, each combined from several files. Missing translations fall back to English.</summary>
public sealed class TextSet
{
    private const int MaxListedKeys = 10;

    private readonly Dictionary<string, string> _textsByLanguage = [];
    private readonly HashSet<string> _englishKeys;

    public TextSet(string folder, List<string> problems)
    {
        Dictionary<string, HashSet<string>> keys = [];
        foreach (string language in Directory.EnumerateDirectories(folder))
        {
            string code = Path.GetFileName(language);
            IEnumerable<string> files = Directory.EnumerateFiles(language, "*.txt").Order(StringComparer.Ordinal);
            _textsByLanguage[code] = string.Concat(files.Select(File.ReadAllText));
            keys[code] = [];
            foreach ((string key, _) in LanguageFile.Read(_textsByLanguage[code]))
                if (!keys[code].Add(key))
                    problems.Add($"{code}: {key} has two texts");
        }
        _englishKeys = keys[LanguageFile.Default];
        foreach ((string code, HashSet<string> others) in keys)
        {
            problems.AddRange(others.Except(_englishKeys).Select(key => $"{code}: {key} has no English text"));
            string[] missing = [.. _englishKeys.Except(others)];
            if (missing.Length > 0)
                MissingTranslations.Add($"{code} lacks texts ({missing.Length}): {string.Join(", ", missing.Take(MaxListedKeys))}");
        }
    }

    /// <summary>One message for each language with missing translations.</summary>
    public List<string> MissingTranslations { get; } = [];

    public bool Has(string key) => _englishKeys.Contains(key);

    /// <summary>Returns the text of a key in each language that has one.</summary>
    public IEnumerable<string> GetTranslations(string key) =>
        from file in _textsByLanguage.Values from line in LanguageFile.Read(file) where line.Key == key select line.Text;

    /// <summary>
    /// Returns the text files for the game. Each begins with the English texts. Translations follow and replace them.
    /// </summary>
    public IEnumerable<(string Resource, byte[] Content)> GetFiles()
    {
        string english = _textsByLanguage[LanguageFile.Default];
        foreach ((string code, string own) in _textsByLanguage)
            yield return ("Language/" + code, Encoding.UTF8.GetBytes(own == english ? english : english + own));
    }
}
